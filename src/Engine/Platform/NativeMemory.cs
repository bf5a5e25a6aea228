using System.Runtime.InteropServices;

namespace Vantry.Engine;

/// <summary>Memory that native libraries take for pictures.</summary>
public static partial class NativeMemory
{
    private const int c_MmapThreshold = -3, c_Large = 1 << 17, c_Moment = 5;

    private static long s_Least;

    /// <summary>
    /// Has large blocks given back as soon as they are free. Linux would keep for good what decoding pictures needs for a moment, some 70 MB.
    /// </summary>
    internal static void GiveBackLargeBlocks()
    {
        if (!OperatingSystem.IsLinux())
        {
            return;
        }
        try
        {
            mallopt(c_MmapThreshold, c_Large);
        }
        catch (EntryPointNotFoundException)
        {
            // Other C libraries give them back anyway.
        }
    }

    /// <summary>Megabytes that have come since it was tidied up last. Some of what was there then only waited for the graphics card.</summary>
    public static long Growth
    {
        get
        {
            long now = Environment.WorkingSet;
            s_Least = Math.Min(s_Least, now);
            return (now - s_Least) >> 20;
        }
    }

    /// <summary>Gives back what loading and forms have left behind. It takes some 20 ms.</summary>
    public static void TidyUp()
    {
        Baked.Forget(c_Moment);
        // Each size of a text keeps a font of its own, also those that it had for a frame while it grew.
        SKGraphics.PurgeFontCache();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, true, true);
        Display.Gpu?.PurgeUnlockedResources(false);
        if (OperatingSystem.IsLinux())
        {
            try
            {
                malloc_trim(0);
            }
            catch (EntryPointNotFoundException)
            {
                // As above.
            }
        }
        s_Least = Environment.WorkingSet;
    }

    [LibraryImport("libc")]
    private static partial int malloc_trim(nint pad);

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
