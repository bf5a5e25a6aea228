using System.Diagnostics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Forms full of pictures that nobody has seen yet: the longest frame while they open.</summary>
internal static class FormsBench
{
    private const int c_Frames = 45;

    private static readonly UIFormId[] s_Forms =
        [UIFormId.IllustratedForm, UIFormId.ElfListForm, UIFormId.WarehouseForm, UIFormId.PostCardBookForm, UIFormId.CookbookIllustratedForm, UIFormId.TravelMapForm];

    public static void Run(long _)
    {
        Log.Level = LogLevel.Warning;
        using var window = BenchCommand.OpenWindow(720, 1280);
        using var stage = Stage.Island(window);
        GameWindow.FrameRate = 1000;
        var longest = new List<double>();
        foreach (var form in s_Forms)
        {
            stage.Hand.Wait(0.5f);
            double most = 0;
            for (int i = 0; i < c_Frames; i++)
            {
                long start = Stopwatch.GetTimestamp();
                if (i == 1)
                {
                    GameEntry.UI.OpenUIForm(form, Gallery.SampleFor(form));
                }
                stage.Hand.Frame();
                most = Math.Max(most, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
            longest.Add(most);
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
        }
        BenchCommand.Print("forms opened first, longest frames", string.Join(", ", longest.Select(static time => $"{time:0}")) + " ms");
    }
}
