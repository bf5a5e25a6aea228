using System.Runtime.InteropServices;

namespace Vantry.Engine;

/// <summary>Memory that native libraries take for pictures.</summary>
internal static partial class NativeMemory
{
    private const int c_MmapThreshold = -3, c_Large = 1 << 20;

    /// <summary>
    /// Has large blocks given back as soon as they are free. Linux would keep for good what decoding pictures needs for a moment, some 70 MB.
    /// </summary>
    public static void GiveBackLargeBlocks()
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

    [LibraryImport("libc")]
    private static partial int mallopt(int option, int value);
}
