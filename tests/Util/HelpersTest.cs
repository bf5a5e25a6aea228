using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Timer = Vantry.Game.Timer;

namespace Vantry.Tests.Util;

/// <summary>Small things that many parts of the game lean on.</summary>
public sealed class HelpersTest : Engine.EngineTest
{
    [Fact]
    public void Ranges_know_their_ends()
    {
        RangeF wide = new(2, 6);
        Assert.Equal((4, 4, 3, 0.25f), (wide.Span, wide.Midpoint, wide.GetValueAtPercentOfRange(0.25f), wide.GetPercentOfRangeAtValue(3)));
        Assert.Equal((2, 5, 6), (wide.ClampF(1), wide.ClampF(5), wide.ClampF(7)));
        Assert.Equal([false, true, true, false], ((float[])[1.9f, 2, 6, 6.1f]).Select(wide.Contains));
        RangeI whole = new(2, 6);
        Assert.Equal([false, true, true, false], ((int[])[1, 2, 5, 6]).Select(whole.Contains));
        Assert.Equal([2, 3, 4, 5], Enumerable.Range(0, 400).Select(_ => whole.Random()).Distinct().Order());
        Assert.Equal(("2-6", "3"), (whole.ToReadableString(), new RangeI(3, 3).ToReadableString()));
    }

    [Fact]
    public void A_countdown_runs_out_and_starts_again()
    {
        var timer = new Timer(0, 1, 20);
        timer.Update(20);
        Assert.Equal((60, 0.75f, 0.25f, true, false), (timer.TimeLeft, timer.PercentLeft, timer.PercentElapsed, timer.Going, timer.Done));
        timer.Invert();
        Assert.Equal(20, timer.TimeLeft);
        timer.Update(30, clamp: true);
        Assert.Equal((0, true), (timer.TimeLeft, timer.Done));
        timer.Reset();
        Assert.Equal(80, timer.TimeLeft);
        timer.SetOriginalTime(40);
        Assert.Equal((40, 1), (timer.TimeLeft, timer.PercentLeft));
    }

    [Fact]
    public void A_curve_leaves_towards_its_control_point_and_ends_where_it_should()
    {
        Vector3 end = new(4, 0, 0);
        Assert.Equal([new(2, 2, 0), end], CommonUtility.Bezier2Path(default, new(2, 4, 0), end, 2));
        Assert.Equal(new Vector3(3, 1, 0), CommonUtility.GetLemniscate(new(1, 1, 0), 0, 2));
    }

    [Theory]
    [InlineData("Level,0,None,5", Condition.Level, 5)]
    [InlineData("Level,0,None", null, 0)]
    [InlineData("Nonsense,0,None,5", null, 0)]
    public void Conditions_are_read(string text, Condition? kind, int value)
    {
        var read = CommonUtility.ParseConditionParam(text);
        Assert.Equal((kind, value), (read?.Condition, read?.C ?? 0));
    }

    [Fact]
    public void What_a_request_needs_later_is_handed_back_once()
    {
        var kept = new OperationComponent();
        var data = new TransferData();
        data.SetValue("count", 3);
        Assert.Equal(
            (3, 0, true, false),
            (data.GetValue<int>("count"), data.GetValue<int>("other"), data.HasValue("count"), data.HasValue("other"))
        );
        int first = kept.Store(data);
        int second = kept.Store("second");
        Assert.NotEqual(first, second);
        kept.AddOperationData(first, "late");
        Assert.Single(Errors);
        Assert.Same(data, kept.GetOperationData(first));
        Assert.Same(data, kept.Take<TransferData>(first));
        Assert.Null(kept.Take<TransferData>(first));
        Assert.Null(kept.Take<string>(null));
        Assert.True(kept.HasOperationData(second));
        kept.RemoveOperationData(second);
        Assert.False(kept.HasOperationData(second));
    }
}
