using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Every form as somebody at level 40 opens it first: for how long one frame keeps the main thread, and which forms keep it too long.</summary>
internal static class FormsBench
{
    private const int c_Level = 40, c_Frames = 30;
    private const double c_Budget = 50;

    public static void Run(long _)
    {
        Log.Level = LogLevel.Error;
        using var window = BenchCommand.OpenWindow(720, 1280);
        GameWindow.FrameRate = 1000;
        var longest = new List<(UIFormId Form, double Time)>();
        foreach (var home in Gallery.Openable.GroupBy(static form => DrawCommand.HomeOf($"{form}")))
        {
            using var stage = DrawCommand.StageOf($"{home.First()}", c_Level, window);
            stage.Hand.Wait(2);
            foreach (var form in home)
            {
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                stage.Hand.Wait(0.2f);
                longest.Add((form, LongestFrame(stage.Hand, form)));
            }
        }
        var late = longest.Where(static each => each.Time > c_Budget).OrderByDescending(static each => each.Time).ToArray();
        BenchCommand.Print("forms opened first, the longest frame", $"{longest.Average(static each => each.Time):0} ms of the main thread on average");
        BenchCommand.Print($"of {longest.Count} forms above {c_Budget} ms", $"{late.Length}, budget 0");
        foreach (var (form, time) in late)
        {
            BenchCommand.Print($"  {form}", $"{time:0} ms");
        }
    }

    private static double LongestFrame(Hand hand, UIFormId form)
    {
        object? sample = Gallery.SampleFor(form);
        double longest = 0;
        for (int i = 0; i < c_Frames; i++)
        {
            var start = CpuTime.Now;
            if (i == 0)
            {
                GameEntry.UI.OpenUIForm(form, sample);
            }
            hand.Frame();
            longest = Math.Max(longest, (CpuTime.Now - start).TotalMilliseconds);
        }
        return longest;
    }
}
