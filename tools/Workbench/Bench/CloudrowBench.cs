using System.Diagnostics;
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures Cloudrow with everything on it: the time to enter it, and a frame while the camera moves.</summary>
internal static class CloudrowBench
{
    private const float c_CameraRadius = 22;

    // The time in which the clouds close and open.
    private const double c_CloudSeconds = 1.333 + 0.833;

    public static void Run(long _)
    {
        using var window = BenchCommand.OpenWindow(1280, 720);
        using var stage = GameSession.OpenStreet(window, 9);
        var hand = stage.Hand;
        hand.GoTo(1);
        hand.Wait(1);
        long start = Stopwatch.GetTimestamp();
        MapMgr.Instance.ChangeMap(Map.Cloudrow);
        hand.WaitFor(
            "Cloudrow",
            static () =>
                MapMgr.Instance is { IsInHomeMap: true, MapDataLoadComplete: true, IsLoading: false }
                && Hand.Find(nameof(MockMainForm)) != null
        );
        BenchCommand.Print(
            "Cloudrow, entered again",
            $"{Stopwatch.GetElapsedTime(start).TotalSeconds - c_CloudSeconds:0.00} s besides the clouds, budget 1"
        );
        hand.Wait(2);
        BenchCommand.PrintFrame("Cloudrow, panning", BenchCommand.MeasurePanning(hand, window, new Vector2(8, 20), c_CameraRadius));
    }
}
