using System.Diagnostics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>A journey under way: its country goes by while three elves walk.</summary>
internal static class JourneyBench
{
    private const int c_Frames = 300, c_Travellers = 3, c_Place = 101;

    public static void Run(long _)
    {
        string folder = Directory.CreateTempSubdirectory("vantry-bench").FullName;
        Log.Level = LogLevel.Warning;
        using (var window = BenchCommand.OpenWindow(720, 1280))
        using (var game = new LocalGame(folder, true, true) { IsGuided = false })
        {
            var loop = game.Start();
            var hand = new Hand(loop, window);
            hand.WaitForIsland();
            var travel = TravelMgr.Instance;
            travel.DestinationId = c_Place;
            travel.ActionTicketCount = 1;
            travel.TravelIngElfIds.AddRange(ElfMgr.Instance.AllElfDic.Keys.Take(c_Travellers));
            GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
            hand.Get(nameof(TravelingForm));
            hand.Wait(2);
            GameWindow.FrameRate = 1000;
            hand.KeepsTime = false;
            double busy = 0;
            long start = Stopwatch.GetTimestamp();
            for (int i = 0; i < c_Frames; i++)
            {
                hand.Frame();
                busy += window?.BusyTime.TotalMilliseconds ?? 0;
            }
            double frame = Stopwatch.GetElapsedTime(start).TotalMilliseconds / c_Frames;
            BenchCommand.Print("frame on a journey", $"{frame:0.0} ms, {busy / c_Frames:0.0} of it on the main thread, budget 16.7");
            loop.End();
            Log.ToFile(null);
        }
        Directory.Delete(folder, true);
    }
}
