using System.Numerics;
using System.Runtime.InteropServices;

namespace Vantry.Engine;

public enum TouchPhase : byte
{
    Began,
    Moved,
    Stationary,
    Ended,
    Canceled,
}

/// <summary>A finger, or the left mouse button, which counts as finger 0.</summary>
public readonly record struct Touch(int FingerId, Vector2 Position, TouchPhase Phase)
{
    /// <summary>Whether an earlier frame has shown it moving.</summary>
    internal bool WasMoving { get; init; }
}

/// <summary>
/// The state of fingers, mouse and keys in this frame. The window, tests and scripts report changes by the same calls. Positions are points
/// of the screen with the origin at the lower left.
/// </summary>
public static class Input
{
    private static readonly List<Touch> s_Touches = [];
    private static readonly List<Touch> s_WaitingTouches = [];
    private static readonly List<KeyPress> s_Keys = [];
    private static readonly List<KeyPress> s_WaitingKeys = [];
    private static float s_WaitingWheel;

    // How many of the waiting keys were typed before the caret moved.
    private static int s_TypedBefore;

    public static IReadOnlyList<Touch> Touches => s_Touches;
    public static Vector2 MousePosition { get; private set; }

    /// <summary>Whether the left mouse button or the first finger is down.</summary>
    public static bool IsDown { get; private set; }
    public static bool WasPressedThisFrame { get; private set; }
    public static bool WasReleasedThisFrame { get; private set; }

    /// <summary>How far the wheel turned in this frame: 0.1 per notch, positive away from the player.</summary>
    public static float MouseWheel { get; private set; }

    /// <summary>The keys pressed and the text typed in this frame, in order.</summary>
    public static IReadOnlyList<KeyPress> Keys => s_Keys;

    public static void Press(int finger, Vector2 position)
    {
        MarkCaretMove();
        s_WaitingTouches.Add(new Touch(finger, position, TouchPhase.Began));
    }

    public static void Release(int finger, Vector2 position) => s_WaitingTouches.Add(new Touch(finger, position, TouchPhase.Ended));

    public static void Cancel(int finger, Vector2 position) => s_WaitingTouches.Add(new Touch(finger, position, TouchPhase.Canceled));

    /// <summary>Reports that a finger or the mouse has moved, pressed or not.</summary>
    public static void Move(int finger, Vector2 position) => s_WaitingTouches.Add(new Touch(finger, position, TouchPhase.Moved));

    public static void TurnWheel(float notches) => s_WaitingWheel += notches * 0.1f;

    public static void TypeKey(KeyPress key)
    {
        if (key.Key == Key.Tab)
        {
            MarkCaretMove();
        }

        s_WaitingKeys.Add(key);
    }

    /// <summary>
    /// Takes over what was reported since the last frame. A press, the first movement and the release always come in different frames, however quick they were,
    /// or a quick drag would count as a tap. Typed text comes in an earlier frame than a press that moves the caret, or it would land in the
    /// wrong place.
    /// </summary>
    public static void NextFrame()
    {
        WasPressedThisFrame = false;
        WasReleasedThisFrame = false;
        s_Touches.RemoveAll(static touch => touch.Phase is TouchPhase.Ended or TouchPhase.Canceled);
        for (int i = 0; i < s_Touches.Count; i++)
        {
            var touch = s_Touches[i];
            s_Touches[i] = touch with { Phase = TouchPhase.Stationary, WasMoving = touch.WasMoving || touch.Phase == TouchPhase.Moved };
        }

        for (int i = 0; i < s_WaitingTouches.Count && s_TypedBefore == 0; )
        {
            var change = s_WaitingTouches[i];
            // The changes of one finger stay in their order.
            if (s_WaitingTouches.FindIndex(waiting => waiting.FingerId == change.FingerId) == i && TryApply(change))
            {
                s_WaitingTouches.RemoveAt(i);
            }
            else
            {
                i++;
            }
        }

        MouseWheel = s_WaitingWheel;
        s_WaitingWheel = 0;
        s_Keys.Clear();
        int typed = s_TypedBefore > 0 ? s_TypedBefore : s_WaitingKeys.Count;
        s_Keys.AddRange(CollectionsMarshal.AsSpan(s_WaitingKeys)[..typed]);
        s_WaitingKeys.RemoveRange(0, typed);
        s_TypedBefore = 0;
    }

    /// <summary>Forgets all fingers, because the window lost the focus or a test begins. What was typed before still counts.</summary>
    public static void Reset()
    {
        s_WaitingTouches.Clear();
        for (int i = 0; i < s_Touches.Count; i++)
        {
            Cancel(s_Touches[i].FingerId, s_Touches[i].Position);
        }

        s_TypedBefore = 0;
        s_WaitingWheel = 0;
    }

    private static void MarkCaretMove() => s_TypedBefore = s_TypedBefore > 0 ? s_TypedBefore : s_WaitingKeys.Count;

    // Returns false if the change has to wait for the next frame.
    private static bool TryApply(Touch change)
    {
        int at = s_Touches.FindIndex(touch => touch.FingerId == change.FingerId);
        if (
            at >= 0
            && (
                s_Touches[at].Phase is TouchPhase.Began or TouchPhase.Ended or TouchPhase.Canceled
                || change.Phase == TouchPhase.Ended && s_Touches[at] is { Phase: TouchPhase.Moved, WasMoving: false }
            )
        )
        {
            return false;
        }

        if (change.FingerId == 0)
        {
            MousePosition = change.Position;
        }

        if (at < 0 && change.Phase == TouchPhase.Began)
        {
            s_Touches.Add(change);
            IsDown |= change.FingerId == 0;
            WasPressedThisFrame |= change.FingerId == 0;
        }
        else if (at >= 0 && change.Phase != TouchPhase.Began)
        {
            s_Touches[at] = change with { WasMoving = s_Touches[at].WasMoving };
            if (change.FingerId == 0 && change.Phase != TouchPhase.Moved)
            {
                IsDown = false;
                WasReleasedThisFrame = true;
            }
        }

        return true;
    }
}
