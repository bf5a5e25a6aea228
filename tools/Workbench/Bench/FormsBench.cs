using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Opens every form for the first time at level 40, and lists those that block the main thread too long in one frame.</summary>
internal static class FormsBench
{
    private const int c_Level = 40;
    private const int c_Frames = 30;
    private const double c_BudgetMilliseconds = 50;

    public static void Run(long _)
    {
        Log.Level = LogLevel.Error;
        using var window = BenchCommand.OpenWindow(720, 1280);
        GameWindow.FrameRate = 1000;
        var longest = new List<(UIFormId Form, double Time)>();
        var closed = new List<UIFormId>();
        var forms = Gallery.OpenableForms.Where(static form =>
            BenchCommand.NameFilters.Length == 0 || BenchCommand.NameFilters.Any($"{form}".Contains)
        );
        foreach (var home in forms.GroupBy(static form => DrawCommand.MapTypeFor($"{form}")))
        {
            using var stage = DrawCommand.OpenSessionFor($"{home.First()}", c_Level, window);
            stage.Hand.Wait(2);
            foreach (var form in home)
            {
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                stage.Hand.Wait(0.2f);
                if (LongestFrame(stage.Hand, form) is { } time)
                {
                    longest.Add((form, time));
                }
                else
                {
                    closed.Add(form);
                }
            }
        }

        var late = longest.Where(static each => each.Time > c_BudgetMilliseconds).OrderByDescending(static each => each.Time).ToArray();
        BenchCommand.Print(
            "forms opened first, the longest frame",
            $"{longest.Average(static each => each.Time):0} ms of the main thread on average"
        );
        BenchCommand.Print($"of {longest.Count} forms above {c_BudgetMilliseconds} ms", $"{late.Length}, budget 0");
        foreach (var (form, time) in late)
        {
            BenchCommand.Print($"  {form}", $"{time:0} ms");
        }

        if (closed.Count > 0)
        {
            BenchCommand.Print("not measured, for they didn't open", string.Join(", ", closed));
        }
    }

    // Returns null if the form didn't open.
    private static double? LongestFrame(Hand hand, UIFormId form)
    {
        object? sample = Gallery.SampleFor(form);
        double longest = 0;
        bool isOpen = false;
        for (int i = 0; i < c_Frames; i++)
        {
            var start = CpuTime.Now;
            if (i == 0)
            {
                GameEntry.UI.OpenUIForm(form, sample);
            }

            hand.RunFrame();
            longest = Math.Max(longest, (CpuTime.Now - start).TotalMilliseconds);
            isOpen |= GameEntry.UI.HasUIForm(form);
        }

        return isOpen ? longest : null;
    }
}
