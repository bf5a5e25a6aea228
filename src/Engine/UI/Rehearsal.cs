using System.Diagnostics;

namespace Vantry.Engine;

/// <summary>
/// Draws an opening form without showing it until everything on it is loaded, so that no frame has to wait. Surfaces are painted and
/// pictures loaded on other threads, and the time per frame for sending them to the GPU is limited.
/// </summary>
internal static class Rehearsal
{
    private const double c_Milliseconds = 5;

    private static long s_Frame, s_Start;
    private static bool s_IsOn, s_IsWaiting;

    /// <summary>Whether forms can be rehearsed. This needs a window, in which more frames follow soon.</summary>
    public static bool IsPossible { get; set; }

    /// <summary>Whether the current drawing isn't shown. Painting on another thread doesn't count, because its result will be shown.</summary>
    public static bool IsOn => s_IsOn && !Aside.IsHere;

    /// <summary>Whether this frame has time left to send pictures to the GPU.</summary>
    public static bool HasTime => Stopwatch.GetElapsedTime(s_Start).TotalMilliseconds < c_Milliseconds;

    /// <summary>Notes that something is left out because it is still loading. Returns its argument.</summary>
    public static bool Lacks(bool isLacking)
    {
        s_IsWaiting |= isLacking;
        return isLacking;
    }

    /// <summary>Draws without showing. Returns true if nothing was left out.</summary>
    public static bool Run(Action<SKCanvas> draw)
    {
        if (s_Frame != Clock.Frame)
        {
            (s_Frame, s_Start) = (Clock.Frame, Stopwatch.GetTimestamp());
        }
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
}
