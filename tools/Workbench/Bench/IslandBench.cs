using System.Diagnostics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures the real program with its server: the time until the island is loaded, and a frame while panning.</summary>
internal static class IslandBench
{
    private const int c_RainyNight = 5;

    public static void Run(long start)
    {
        string folder = Directory.CreateTempSubdirectory("vantry-bench").FullName;
        Log.Level = LogLevel.Warning;
        using (var window = BenchCommand.OpenWindow(720, 1280))
        using (var game = new LocalGame(folder, isSilent: true, isDebug: true) { IsGuided = false })
        {
            var loop = game.Start();
            var hand = new Hand(loop, window);
            hand.WaitForNode("ChangeTransitionForm");
            BenchCommand.Print("start until the clouds close", $"{Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s, budget 2");
            long closing = Stopwatch.GetTimestamp();
            hand.WaitForNode("MergeMainForm");
            BenchCommand.Print(
                "until they part over the island",
                $"{Stopwatch.GetElapsedTime(closing).TotalSeconds:0.0} s, 2.2 of it clouds"
            );
            _ = GMManager.Instance;
            GMManager.C_GM_UNLOCK_FOG();
            BenchCommand.PrintMemory(hand);
            foreach (var (width, height) in ((int, int)[])[(720, 1280), (1080, 1920)])
            {
                hand.Resize(width, height);
                BenchCommand.PrintFrame(
                    $"panning the island at {width} x {height}",
                    BenchCommand.MeasurePanning(hand, window, GameEntry.CameraManager.Position2D, 20)
                );
            }

            // The most demanding weather, with rain, puddles and lamps.
            hand.Resize(720, 1280);
            WeatherMgr.Instance.ShowWeather(c_RainyNight, isFriendMap: true);
            BenchCommand.PrintFrame(
                "panning through a rainy night",
                BenchCommand.MeasurePanning(hand, window, GameEntry.CameraManager.Position2D, 20)
            );
            loop.End();
            Log.ToFile(null);
        }

        Directory.Delete(folder, recursive: true);
    }
}
