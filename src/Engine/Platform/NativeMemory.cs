using System.Runtime.InteropServices;

namespace Vantry.Engine;

/// <summary>Manages the memory that native libraries use for pictures.</summary>
public static partial class NativeMemory
{
    private const int c_TrimThreshold = -1;
    private const int c_MmapThreshold = -3;
    private const int c_LargeBlockBytes = 1 << 17;
    private const int c_MaxKeptBytes = 1 << 24;
    private const int c_UnusedFrames = 5;
    private const float c_CollectionSeconds = 1;

    private static long s_LowestWorkingSet;

    /// <summary>Megabytes added since the last clean-up, or since the lowest value after it, because memory that waits for the GPU is freed later.</summary>
    public static long Growth
    {
        get
        {
            long now = Environment.WorkingSet;
            s_LowestWorkingSet = Math.Min(s_LowestWorkingSet, now);
            return (now - s_LowestWorkingSet) >> 20;
        }
    }

    /// <summary>
    /// Makes the C library return large blocks as soon as they are free. On Linux it would keep some 70 MB that were only needed to decode pictures.
    /// </summary>
    internal static void GiveBackLargeBlocks()
    {
        if (!OperatingSystem.IsLinux())
        {
            return;
        }

        try
        {
            mallopt(c_MmapThreshold, c_LargeBlockBytes);
            // Drawing needs some megabytes of small blocks in each frame. Returning them each time can make frames twice as long.
            mallopt(c_TrimThreshold, c_MaxKeptBytes);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries return them anyway.
        }
    }

    /// <summary>Frees the memory that loading and closed forms have left behind. It takes some 20 ms. Without a window there is hardly any.</summary>
    public static void FreeUnusedMemory()
    {
        if (!Display.IsRendering)
        {
            return;
        }

        PaintCache.RemoveUnused(c_UnusedFrames);
        // Each size of a text has a font of its own, even if the text had this size for only one frame while it grew.
        SKGraphics.PurgeFontCache();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        Display.Gpu?.PurgeUnlockedResources(false);
        Trim();
        s_LowestWorkingSet = Environment.WorkingSet;
    }

    /// <summary>Does the same while the player looks on, in steps that are each short enough for a frame.</summary>
    public static IEnumerator<Wait> FreeUnusedMemoryInSteps()
    {
        PaintCache.RemoveUnused(c_UnusedFrames);
        yield return Wait.Frame;
        SKGraphics.PurgeFontCache();
        yield return Wait.Frame;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        // Pictures that nobody has any more are only given back then.
        yield return Wait.Seconds(c_CollectionSeconds);
        Display.Gpu?.PurgeUnlockedResources(false);
        yield return Wait.Frame;
        // It takes as long as several frames, and one that needs native memory meanwhile has to wait. So it comes last, when the player rests. Without it the game
        // keeps some 50 MB more.
        Task.Run(static () =>
        {
            Trim();
            s_LowestWorkingSet = Environment.WorkingSet;
        });
    }

    private static void Trim()
    {
        if (!OperatingSystem.IsLinux())
        {
            return;
        }

        try
        {
            malloc_trim(0);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries return free memory by themselves.
        }
    }

    [LibraryImport("libc")]
    private static partial int malloc_trim(nint pad);

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
