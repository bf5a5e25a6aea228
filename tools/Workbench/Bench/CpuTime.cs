using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Vantry.Workbench;

/// <summary>Measures the working time of the calling thread. Unlike a clock, it isn't affected by other programs.</summary>
internal static partial class CpuTime
{
    private const int c_LinuxThreadClock = 3;
    private const int c_MacThreadClock = 16;

    public static TimeSpan Now
    {
        get
        {
            if (OperatingSystem.IsWindows())
            {
                return Stopwatch.GetElapsedTime(0);
            }

            clock_gettime(OperatingSystem.IsMacOS() ? c_MacThreadClock : c_LinuxThreadClock, out var time);
            return TimeSpan.FromSeconds(time.Seconds) + TimeSpan.FromMicroseconds(time.Nanoseconds / 1000.0);
        }
    }

    [LibraryImport("libc")]
    private static partial int clock_gettime(int clock, out Time time);

    private struct Time
    {
        public nint Seconds;
        public nint Nanoseconds;
    }
}
