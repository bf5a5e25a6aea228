using System.Diagnostics;

namespace Vantry.Engine;

/// <summary>
/// Draws an opening form without showing it until everything on it is loaded, so that no frame has to wait. Surfaces are painted and
/// pictures loaded on other threads, and the time per frame for sending them to the GPU is limited.
/// </summary>
internal static class FormWarmup
{
    private const double c_MillisecondsPerFrame = 5;

    // The GPU takes its time for them only at the end of the frame, so limiting the measured time is not enough.
    private const long c_PixelsPerFrame = 1 << 20;

    private static long s_Frame;
    private static long s_FrameStart;
    private static long s_UploadedPixels;
    private static long s_LastRunFrame;
    private static bool s_IsDrawing;
    private static bool s_IsIncomplete;

    /// <summary>Whether forms are warmed up at all. This needs a window, because more frames have to follow soon.</summary>
    public static bool IsEnabled { get; set; }

    /// <summary>Whether what is drawn now isn't shown. Painting on another thread doesn't count, because its result will be shown.</summary>
    public static bool IsRunning => s_IsDrawing && !PaintThread.IsCurrent;

    /// <summary>Whether this frame has time left to send pictures to the GPU.</summary>
    public static bool HasTime
    {
        get
        {
            BeginFrame();
            return s_UploadedPixels < c_PixelsPerFrame && Stopwatch.GetElapsedTime(s_FrameStart).TotalMilliseconds < c_MillisecondsPerFrame;
        }
    }

    /// <summary>Whether a form is being warmed up and this frame has no time left for it.</summary>
    public static bool IsOverBudget => s_LastRunFrame >= Clock.Frame - 1 && !HasTime;

    /// <summary>Counts the pixels that this frame sends to the GPU.</summary>
    public static void CountUpload(SKImageInfo picture)
    {
        BeginFrame();
        s_UploadedPixels += (long)picture.Width * picture.Height;
    }

    /// <summary>Remembers if something was left out because it is still loading. Returns its argument.</summary>
    public static bool NoteMissing(bool isMissing)
    {
        s_IsIncomplete |= isMissing;
        return isMissing;
    }

    /// <summary>Draws without showing. Returns true if nothing was left out.</summary>
    public static bool Run(Action<SKCanvas> draw)
    {
        BeginFrame();
        s_LastRunFrame = Clock.Frame;
        using var canvas = new SKNoDrawCanvas(Screen.Width, Screen.Height);
        s_IsDrawing = true;
        s_IsIncomplete = false;
        try
        {
            draw(canvas);
            return !s_IsIncomplete;
        }
        finally
        {
            s_IsDrawing = false;
        }
    }

    private static void BeginFrame()
    {
        if (s_Frame != Clock.Frame)
        {
            s_Frame = Clock.Frame;
            s_FrameStart = Stopwatch.GetTimestamp();
            s_UploadedPixels = 0;
        }
    }
}
