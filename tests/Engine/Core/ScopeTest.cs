/*
 * Checks who ends what: a scope ends the things it owns once, newest first, and lets go of those
 * that another scope takes over. The tests register callbacks, delays and tweens, end the scopes
 * and look at the recorded order or at what is still alive.
 */
namespace Vantry.Tests.Engine;

public sealed class ScopeTest : EngineTest
{
    [Fact]
    public void EverythingEndsWithItsOwnerOnceAndInReverseOrder()
    {
        var scope = new Scope("owner");
        List<string> ended = [];
        scope.OnEnd(() => ended.Add("first"));
        scope.OnEnd(() => ended.Add("second"));
        // Ending the registration takes the callback back without running it.
        scope.OnEnd(() => ended.Add("taken back")).End();
        scope.Delay(1, () => ended.Add("delayed"));
        var tween = scope.Tween(0, 1, 1, _ => { }).OnKill(() => ended.Add("tween")).OnComplete(() => ended.Add("complete"));
        RunFrames(10);

        scope.End();
        scope.End();
        // Two seconds, longer than the delay and the tween, so anything that had survived the end
        // would show up in the list.
        RunFrames(120);

        Assert.Equal(["tween", "second", "first"], ended);
        Assert.False(tween.IsAlive);
        Assert.False(scope.Delay(0, () => ended.Add("too late")).IsAlive);
    }

    [Fact]
    public void WhatGetsAnotherOwnerEndsWithThatOneAlone()
    {
        var first = new Scope("first");
        var second = new Scope("second");
        var third = new Scope("third");
        var tween = second.Own(first.Tween(0, 1, 1, _ => { }));
        first.End();
        Assert.True(tween.IsAlive);
        second.End();
        // Taking over a tween that has already ended registers nothing, so the count stays 0.
        third.Own(tween);
        Assert.Equal((false, 0, 0, 0), (tween.IsAlive, first.Count, second.Count, third.Count));
    }

    [Fact]
    public void AThrowingEndStopsNoOther()
    {
        var scope = new Scope("owner");
        bool ended = false;
        scope.OnEnd(() => ended = true);
        // Added last and therefore run first, so the callback above is reached only if the
        // exception is caught in between.
        scope.OnEnd(() => throw new InvalidOperationException("boom"));

        scope.End();

        Assert.True(ended);
        Assert.Contains(Errors, line => line.Contains("owner") && line.Contains("boom"));
    }
}
