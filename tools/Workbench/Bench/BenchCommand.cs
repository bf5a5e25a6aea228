using System.Diagnostics;
using System.Numerics;

namespace Vantry.Workbench;

/// <summary>Measures the figures in docs/figures.md, each part in a process of its own. Needs a release build and an otherwise idle machine.</summary>
internal static class BenchCommand
{
    private const int c_Frames = 300;
    private const float c_ReleaseSeconds = 8;

    private static readonly Dictionary<string, (string What, Action<long> Run)> s_Parts = new()
    {
        ["island"] = ("the start of a new player, the memory, and panning the island", IslandBench.Run),
        ["full"] = ("a player at level 40 with everything open: the login, the memory, panning", FullBench.Run),
        ["cloudrow"] = ("Cloudrow: entering and panning", CloudrowBench.Run),
        ["journey"] = ("frames of a journey", JourneyBench.Run),
        ["elves"] = ("frames with 30 elves at work", ElvesBench.Run),
        ["balls"] = ("frames of the ball game with a full cot", BallsBench.Run),
        ["scene"] = ("frames of a scene fuller than any of the game", SceneBench.Run),
        ["forms"] = (
            "every form, or those with parts of names, when it opens first at level 40: which keep the main thread above 50 ms",
            FormsBench.Run
        ),
        ["tables"] = ("reading all tables", TablesBench.Run),
        ["damage"] = ("what survives when the server's files are garbled", DamageBench.Run),
    };

    /// <summary>Parts of names that select what is measured, if a part measures many things.</summary>
    public static string[] NameFilters { get; private set; } = [];

    public static int Run(string[] args)
    {
        if (args is [var part, var start, .. var names] && long.TryParse(start, out long time))
        {
            NameFilters = names;
            s_Parts[part].Run(time);
            return 0;
        }

        if (args is [var name, ..] && !s_Parts.ContainsKey(name))
        {
            Console.Error.WriteLine(
                "bench [PART] measures all, or one of these:\n"
                    + string.Join('\n', s_Parts.Select(static each => $"  {each.Key, -10}{each.Value.What}"))
            );
            return 1;
        }

        int failed = 0;
        foreach (string each in args is [var only, ..] ? [only] : s_Parts.Keys.ToArray())
        {
            Console.WriteLine($"{each}: {s_Parts[each].What}");
            failed += RunInProcess(each, args.Skip(1)) == 0 ? 0 : 1;
        }

        return failed;
    }

    /// <summary>Runs a part in a process of its own.</summary>
    public static int RunInProcess(string part, params IEnumerable<string> names)
    {
        // All processes read the same clock, so the part can tell how long ago it was started.
        using var process = Process.Start(
            Environment.ProcessPath!,
            [typeof(BenchCommand).Assembly.Location, "bench", part, $"{Stopwatch.GetTimestamp()}", .. names]
        );
        process.WaitForExit();
        return process.ExitCode;
    }

    public static void Print(string what, string figure) => Console.WriteLine($"  {what, -42}{figure}");

    public static void PrintFrame(string what, (double Frame, double Busy) time) =>
        Print(what, $"{time.Frame:0.0} ms a frame, {time.Busy:0.0} of it on the main thread, budget 16.7");

    public static void PrintMemory(Hand hand)
    {
        // What loading has left behind is released after a rest.
        hand.Wait(c_ReleaseSeconds);
        long onCard = 0;
        Display.Gpu?.GetResourceCacheUsage(out int _, out onCard);
        Print(
            "memory on the island",
            $"{Environment.WorkingSet >> 20} MB, {onCard >> 20} of it what a graphics card would hold, budget 400, or 350 without that"
        );
    }

    /// <summary>Opens a window, or ends the program if there is no screen, because frames without a screen say nothing about those that players see.</summary>
    public static GameWindow OpenWindow(int width, int height)
    {
        try
        {
            return new GameWindow("Bench", width, height);
        }
        catch (PlatformNotSupportedException error)
        {
            throw new PlatformNotSupportedException(
                $"  Not measured, for this needs a screen, or one that xvfb-run pretends. {error.Message}",
                error
            );
        }
    }

    /// <summary>Moves the camera around a place. Returns the milliseconds per frame, and those in which the main thread is busy.</summary>
    public static (double Frame, double Busy) MeasurePanning(Hand hand, GameWindow window, Vector2 middle, float reach)
    {
        GameWindow.FrameRate = 1000;
        long start = 0;
        double busy = 0;
        for (int i = -60; i < c_Frames; i++)
        {
            if (i == 0)
            {
                start = Stopwatch.GetTimestamp();
                busy = 0;
            }

            var (sin, cos) = MathF.SinCos(i * 0.02f);
            Camera.Main.LocalPosition = new Vector3(middle.X + reach * cos, middle.Y + reach * 0.67f * sin, -10);
            hand.RunFrame();
            busy += window.BusyTime.TotalMilliseconds;
        }

        return (Stopwatch.GetElapsedTime(start).TotalMilliseconds / c_Frames, busy / c_Frames);
    }

    /// <summary>Prints how much memory the main thread allocates per frame, as median and average, because some frames allocate much more.</summary>
    public static void PrintAllocated(string what, Hand hand, int frames)
    {
        long[] taken = new long[frames];
        for (int i = 0; i < frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            hand.RunFrame();
            taken[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }

        Array.Sort(taken);
        Print(what, $"{taken[frames / 2]} bytes, budget 0; {taken.Average():0} with all that happens now and then");
    }
}
