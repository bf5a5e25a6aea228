using System.Diagnostics;

namespace Vantry.Engine;

/// <summary>
/// A form that opens in a window is drawn to nobody until all that it shows is at hand, so that no frame has to wait for it: surfaces are painted and
/// pictures read on other threads, and only so much a frame is brought to the graphics card.
/// </summary>
internal static class Rehearsal
{
    private const double c_Milliseconds = 5;

    // What is brought to the graphics card takes its time only when the frame ends.
    private const long c_Pixels = 1 << 20;

    private static long s_Frame, s_Start, s_Pixels, s_LastRun;
    private static bool s_IsOn, s_IsWaiting;

    /// <summary>More frames follow soon, so a form may take some before it is seen.</summary>
    public static bool IsPossible { get; set; }

    /// <summary>What is drawn now is seen by nobody. What another thread paints meanwhile is.</summary>
    public static bool IsOn => s_IsOn && !Aside.IsHere;

    /// <summary>This frame may still do something.</summary>
    public static bool HasTime
    {
        get
        {
            Begin();
            return s_Pixels < c_Pixels && Stopwatch.GetElapsedTime(s_Start).TotalMilliseconds < c_Milliseconds;
        }
    }

    /// <summary>A form is coming, and more for it has to wait for the next frame.</summary>
    public static bool IsFull => s_LastRun >= Clock.Frame - 1 && !HasTime;

    /// <summary>Counts what this frame brings to the graphics card.</summary>
    public static void Bring(SKImageInfo picture)
    {
        Begin();
        s_Pixels += (long)picture.Width * picture.Height;
    }

    /// <summary>Notes whether something is left out that comes in a later frame.</summary>
    public static bool Lacks(bool isLacking)
    {
        s_IsWaiting |= isLacking;
        return isLacking;
    }

    /// <summary>True once nothing was left out.</summary>
    public static bool Run(Action<SKCanvas> draw)
    {
        Begin();
        s_LastRun = Clock.Frame;
        using var nobody = new SKNoDrawCanvas(Screen.Width, Screen.Height);
        (s_IsOn, s_IsWaiting) = (true, false);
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

    private static void Begin()
    {
        if (s_Frame != Clock.Frame)
        {
            (s_Frame, s_Start, s_Pixels) = (Clock.Frame, Stopwatch.GetTimestamp(), 0);
        }
    }
}
