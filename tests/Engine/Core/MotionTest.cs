/*
 * Checks tweens, sequences, repeats and routines against exact times. Each test starts motions
 * through a scope or a node, turns frames of a known length with RunFrames and compares the value
 * with what linear easing gives at that moment. Since nothing moves between frames, the expected
 * numbers follow from frame count times frame length.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class MotionTest : EngineTest
{
    /// <summary>
    /// C# runs field initializers before the base constructor, so this scope exists before the
    /// engine is set up; motions are added to it later, in the tests.
    /// </summary>
    private readonly Scope m_Scope = new("test");

    [Fact]
    public void ASequencePlaysStepsInOrderAndCallsEachCallbackOnce()
    {
        float a = 0;
        float b = 0;
        List<string> called = [];
        m_Scope
            .Sequence()
            .Append(m_Scope.Tween(() => a, to => a = to, 10, 1).SetEase(Eases.Linear).OnComplete(() => called.Add("a")))
            .AppendCallback(() => called.Add("between"))
            .AppendInterval(0.5f)
            .Append(m_Scope.Tween(() => b, to => b = to, 4, 1).SetEase(Eases.Linear))
            .OnComplete(() => called.Add("all"));

        // The sequence lasts 1 + 0.5 + 1 seconds. At 0.5 s a is halfway to 10; at 2 s the second
        // tween, begun at 1.5 s, is halfway to 4; at 3 s all is over.
        RunFrames(5, 0.1f);
        Assert.Equal((5, 0), (MathF.Round(a, 3), b));
        RunFrames(15, 0.1f);
        Assert.Equal((10, 2), (a, MathF.Round(b, 3)));
        RunFrames(10, 0.1f);
        Assert.Equal((10, 4), (a, b));
        Assert.Equal(["a", "between", "all"], called);
    }

    [Theory]
    [InlineData(LoopType.Restart, 0.25f)]
    [InlineData(LoopType.Yoyo, 0.75f)]
    public void LoopsGoOnFromTheStartOrBackAndForth(LoopType type, float expected)
    {
        float value = 0;
        var tween = m_Scope.Tween(() => value, to => value = to, 1, 1).SetEase(Eases.Linear).SetLoops(-1, type);
        // Twenty steps of 0.0625 make 1.25 s, a quarter into the second loop: 0.25 from the start
        // again, or 0.75 on the way back. The step is a power of two, so the sum has no rounding
        // error.
        RunFrames(20, 0.0625f);
        Assert.Equal(expected, value, 3);

        tween.End();
        RunFrames(10, 0.0625f);
        Assert.Equal(expected, value, 3);
    }

    [Fact]
    public void WhatMovesForDaysStillMovesEvenly()
    {
        float value = 0;
        m_Scope.Tween(() => value, to => value = to, 1, 1).SetEase(Eases.Linear).SetLoops(-1).RunInRealTime();
        // The huge step has to end on a loop boundary without losing fractions of a second, so
        // that thirty frames of 1/60 s then lead to 0.5.
        RunFrames(1, 3 * World.Day);
        RunFrames(30);
        Assert.Equal(0.5f, value, 2);
    }

    [Fact]
    public void ALoopingSequenceRepeatsItsCallbacksAndPutsItsTweensBack()
    {
        float value = 0;
        int turns = 0;
        m_Scope
            .Sequence()
            .Append(m_Scope.Tween(() => value, to => value = to, 1, 0.5f).SetEase(Eases.Linear))
            .AppendCallback(() => turns++)
            .AppendInterval(0.5f)
            .SetLoops(3);

        // A turn takes 1 s. At 0.625 s the first tween is done and its callback has run; at 1.25 s
        // the second turn is halfway through its tween; at 3.75 s all three turns are over.
        RunFrames(10, 0.0625f);
        Assert.Equal((1, 1), (value, turns));
        RunFrames(10, 0.0625f);
        Assert.Equal((0.5f, 1), (MathF.Round(value, 3), turns));
        RunFrames(40, 0.0625f);
        Assert.Equal((1, 3), (value, turns));
    }

    [Fact]
    public void MotionsFollowGameTimeAndCanBePausedByTarget()
    {
        var node = new Node();
        Roots.World.Add(node);
        int ticks = 0;
        node.MoveTo(new Vector3(10, 0, 0), 1).SetEase(Eases.Linear);
        m_Scope.Repeat(0.45f, () => ticks++);

        RunFrames(5, 0.1f);
        Clock.TimeScale = 0;
        RunFrames(5, 0.1f);
        Clock.TimeScale = 1;
        // This stops the node's move but not the repeat. The move gets 0.5 + 0.3 s and reaches 8,
        // while the repeat gets 1 s in all and ticks at 0.45 and 0.9.
        Motions.PauseAll(node);
        RunFrames(2, 0.1f);
        Motions.PauseAll(node, pause: false);
        Assert.Equal(5, node.LocalPosition.X, 3);
        RunFrames(3, 0.1f);

        Assert.Equal(8, node.LocalPosition.X, 3);
        Assert.Equal(2, ticks);
        node.Destroy();
        RunFrames(1);
        // The move went with its node; the repeat belongs to m_Scope and is the one motion left.
        Assert.Equal(1, Motions.Count);
    }

    [Fact]
    public void ARoutineWaitsForTimeConditionsAndOtherThings()
    {
        List<string> steps = [];
        bool ready = false;
        IEnumerator<Wait> Steps()
        {
            steps.Add("start");
            yield return Wait.Seconds(0.2f);
            steps.Add("later");
            yield return Wait.Until(() => ready);
            steps.Add("ready");
            yield return Wait.For(m_Scope.Tween(0, 1, 0.2f, _ => { }));
            steps.Add("end");
        }

        m_Scope.Run(Steps());
        // Run goes to the first yield at once, before any frame.
        Assert.Equal(["start"], steps);

        RunFrames(5, 0.1f);
        Assert.Equal(["start", "later"], steps);
        ready = true;
        RunFrames(1, 0.1f);
        Assert.Equal("ready", steps[^1]);
        RunFrames(5, 0.1f);
        Assert.Equal("end", steps[^1]);
    }
}
