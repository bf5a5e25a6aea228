/*
 * Checks how events reach their handlers: Fire queues an event until the next frame, which
 * RunFrames brings about, while FireNow calls the handlers at once. Note is an event with
 * arguments from the ReferencePool, which go back there after the last handler, so their words
 * must not be read later.
 */
namespace Vantry.Tests.Engine;

public sealed class EventPoolTest : EngineTest
{
    [Fact]
    public void QueuedEventsArriveInOrderAtTheNextUpdateWithTheStateOfThatMoment()
    {
        List<string> heard = [];
        Events.Subscribe(Note.EventId, (_, e) => heard.Add("a" + string.Concat(((Note)e).Words!)));
        Events.Subscribe(Note.EventId, (_, e) => heard.Add("b" + string.Concat(((Note)e).Words!)));
        var words = new List<string> { "1" };

        Events.Fire(this, Note.Create(words));
        Events.Fire(this, Note.Create(["2"]));
        // The event holds the list itself and no copy, so what is added after Fire is still heard:
        // "a1!" and not "a1".
        words.Add("!");
        Assert.Empty(heard);
        RunFrames(1);

        Assert.Equal(["a1!", "b1!", "a2", "b2"], heard);
    }

    [Fact]
    public void AHandlerMayLeaveWhileItRunsAndTheOthersStillHear()
    {
        int once = 0;
        int always = 0;
        void Once(object? sender, GameEventArgs e)
        {
            once++;
            Events.Unsubscribe(Note.EventId, Once);
        }

        Events.Subscribe(Note.EventId, Once);
        Events.Subscribe(Note.EventId, (_, _) => throw new InvalidOperationException("noise"));
        Events.Subscribe(Note.EventId, (_, _) => always++);

        // In the first round Once leaves, the next handler throws, and the last one still counts.
        // In the second only the last one counts, which gives 1 and 2.
        Events.FireNow(this, Note.Create([]));
        Events.FireNow(this, Note.Create([]));

        Assert.Equal((1, 2), (once, always));
        Assert.False(Events.Check(Note.EventId, Once));
        Assert.Throws<InvalidOperationException>(() => Events.Unsubscribe(Note.EventId, Once));
    }

    [Fact]
    public void ArgumentsAreClearedAfterTheLastHandlerAndUsedAgain()
    {
        var first = Note.Create(["x"]);
        Events.Fire(this, first);
        RunFrames(1);

        Assert.Null(first.Words);
        // The pool hands out the very object that the first event gave back.
        Assert.Same(first, Note.Create([]));
    }

    private sealed class Note : GameEventArgs
    {
        public static readonly int EventId = EventIds.Next();
        public override int Id => EventId;
        public List<string>? Words { get; private set; }

        public static Note Create(List<string> words)
        {
            var args = ReferencePool.Acquire<Note>();
            args.Words = words;
            return args;
        }

        public override void Clear() => Words = null;
    }
}
