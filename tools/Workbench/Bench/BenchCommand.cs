using System.Diagnostics;
using System.Numerics;

namespace Vantry.Workbench;

/// <summary>Measures what the readme promises, each part in a program of its own. Run it from a release build, on a machine with nothing else to do.</summary>
internal static class BenchCommand
{
    private const int c_Frames = 300;

    private static readonly Dictionary<string, Action<long>> s_Parts = new()
    {
        ["island"] = IslandBench.Run,
        ["cloudrow"] = CloudrowBench.Run,
        ["journey"] = JourneyBench.Run,
        ["elves"] = ElvesBench.Run,
        ["scene"] = SceneBench.Run,
        ["forms"] = FormsBench.Run,
        ["tables"] = TablesBench.Run,
        ["people"] = PeopleBench.Run,
        ["damage"] = DamageBench.Run,
        ["month"] = MonthBench.Run,
    };

    public static int Run(string[] args)
    {
        if (args is [var part, var start])
        {
            s_Parts[part](long.Parse(start));
            return 0;
        }
        if (args is [var name] && !s_Parts.ContainsKey(name))
        {
            Console.Error.WriteLine("bench [PART], one of: " + string.Join(", ", s_Parts.Keys));
            return 1;
        }
        foreach (string each in args is [var only] ? [only] : s_Parts.Keys.ToArray())
        {
            // All programs of a machine read the same clock, so the part knows how long ago it was called.
            using var process = Process.Start(Environment.ProcessPath!, [typeof(BenchCommand).Assembly.Location, "bench", each, $"{Stopwatch.GetTimestamp()}"]);
            process.WaitForExit();
        }
        return 0;
    }

    public static void Print(string what, string figure) => Console.WriteLine($"{what,-38}{figure}");

    public static GameWindow? OpenWindow(int width, int height)
    {
        try
        {
            return new GameWindow("Bench", width, height);
        }
        catch (PlatformNotSupportedException)
        {
            Screen.Resize(width, height);
            return null;
        }
    }

    /// <summary>Moves the camera about a place, and returns the milliseconds of a frame, and those of it that keep the main thread.</summary>
    public static (double Frame, double Busy) Sweep(Hand hand, GameWindow? window, Vector2 middle, float reach)
    {
        GameWindow.FrameRate = 1000;
        hand.KeepsTime = false;
        long start = 0;
        double busy = 0;
        for (int i = -60; i < c_Frames; i++)
        {
            if (i == 0)
            {
                (start, busy) = (Stopwatch.GetTimestamp(), 0);
            }
            var (sin, cos) = MathF.SinCos(i * 0.02f);
            Camera.Main.LocalPosition = new Vector3(middle.X + reach * cos, middle.Y + reach * 0.67f * sin, -10);
            hand.Frame();
            if (window == null)
            {
                using var picture = Display.Capture();
            }
            busy += window?.BusyTime.TotalMilliseconds ?? 0;
        }
        return (Stopwatch.GetElapsedTime(start).TotalMilliseconds / c_Frames, busy / c_Frames);
    }
}
