using System.Diagnostics;

namespace Vantry.Engine;

/// <summary>
/// Draws an opening form without showing it until everything on it is loaded, so that no frame has to wait. Surfaces are painted and
/// pictures loaded on other threads, and the time per frame for sending them to the GPU is limited.
/// </summary>
internal static class FormWarmup
{
    private const double c_MillisecondsPerFrame = 5;

    // Pixels per frame. Sending them takes its time only at the end of the frame, so the clock alone is not enough.
    private const long c_PixelsPerFrame = 1 << 20;

    private static long s_Frame;
    private static long s_Start;
    private static long s_Pixels;
    private static long s_LastRun;
    private static bool s_IsOn;
    private static bool s_IsWaiting;

    /// <summary>Whether forms can be rehearsed. This needs a window, in which more frames follow soon.</summary>
    public static bool IsEnabled { get; set; }

    /// <summary>Whether the current drawing isn't shown. Painting on another thread doesn't count, because its result will be shown.</summary>
    public static bool IsRunning => s_IsOn && !PaintThread.IsCurrent;

    /// <summary>Whether this frame has time left to send pictures to the GPU.</summary>
    public static bool HasTime
    {
        get
        {
            BeginFrame();
            return s_Pixels < c_PixelsPerFrame && Stopwatch.GetElapsedTime(s_Start).TotalMilliseconds < c_MillisecondsPerFrame;
        }
    }

    /// <summary>Whether a form is being rehearsed and this frame has no time left for it.</summary>
    public static bool IsOverBudget => s_LastRun >= Clock.Frame - 1 && !HasTime;

    /// <summary>Counts the pixels that this frame sends to the GPU.</summary>
    public static void CountUpload(SKImageInfo picture)
    {
        BeginFrame();
        s_Pixels += (long)picture.Width * picture.Height;
    }

    /// <summary>Notes that something is left out because it is still loading. Returns its argument.</summary>
    public static bool NoteMissing(bool isLacking)
    {
        s_IsWaiting |= isLacking;
        return isLacking;
    }

    /// <summary>Draws without showing. Returns true if nothing was left out.</summary>
    public static bool Run(Action<SKCanvas> draw)
    {
        BeginFrame();
        s_LastRun = Clock.Frame;
        using var nobody = new SKNoDrawCanvas(Screen.Width, Screen.Height);
        s_IsOn = true;
        s_IsWaiting = false;
        try
        {
            draw(nobody);
            return !s_IsWaiting;
        }
        finally
        {
            s_IsOn = false;
        }
    }

    private static void BeginFrame()
    {
        if (s_Frame != Clock.Frame)
        {
            s_Frame = Clock.Frame;
            s_Start = Stopwatch.GetTimestamp();
            s_Pixels = 0;
        }
    }
}
