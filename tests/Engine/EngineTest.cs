/*
 * Sets up and takes down the static engine around each test and gives tests the means to turn
 * frames. The constructor clears what an earlier test left, registers the basic components and
 * starts them; derived constructors add their own afterwards. Because the engine is shared static
 * state, tests must not run side by side.
 */
namespace Vantry.Tests.Engine;

/// <summary>A fresh engine for each test, turned by hand.</summary>
public abstract class EngineTest : IDisposable
{
    protected readonly TemplateComponent Templates;
    protected readonly EventPool Events;
    protected readonly List<string> Errors = [];

    protected EngineTest()
    {
        Framework.ShutDownComponents();
        Roots.Clear();
        Templates = Framework.Register(new TemplateComponent());
        Events = Framework.Register(new EventPool());
        Framework.Register(new Motions());
        Framework.Start();
        // Subscribed after the start and removed before the shutdown, so Errors holds what was
        // logged during the test itself.
        Log.Written += OnLogWritten;
    }

    public virtual void Dispose()
    {
        Log.Written -= OnLogWritten;
        Framework.ShutDownComponents();
        GC.SuppressFinalize(this);
    }

    protected static void RunFrames(int count, float seconds = 1 / 60f)
    {
        for (int i = 0; i < count; i++)
        {
            Framework.Update(seconds);
        }
    }

    /// <summary>Turns frames in real time until something that other threads work on has come.</summary>
    protected static async Task RunUntil(Func<bool> condition)
    {
        // At 10 ms or more per turn this gives up after about a minute, and the assertion below
        // then fails the test. A condition that is met at the start turns no frame.
        for (int i = 0; i < 6000 && !condition(); i++)
        {
            await Task.Delay(10);
            RunFrames(1);
        }

        Assert.True(condition());
    }

    private void OnLogWritten(LogLevel level, string line)
    {
        if (level >= LogLevel.Warning)
        {
            Errors.Add(line);
        }
    }
}
