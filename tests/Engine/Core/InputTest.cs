/*
 * Checks how presses, moves and releases that arrive between two frames are spread over the frames
 * that follow. The tests queue events with Press, Move and Release, turn frames with NextFrame and
 * read the state this leaves. Input is static, so the constructor first clears what an earlier
 * test left.
 */
using System.Numerics;

namespace Vantry.Tests.Engine;

public sealed class InputTest : EngineTest
{
    public InputTest()
    {
        Input.Reset();
        // A touch still held at Reset shows as canceled for one frame, and the second frame
        // removes it.
        Input.NextFrame();
        Input.NextFrame();
    }

    [Fact]
    public void A_tap_within_one_frame_is_seen_as_press_and_release()
    {
        Input.Press(0, Vector2.One);
        Input.Release(0, Vector2.One);
        Input.NextFrame();
        Assert.Equal((true, true, false), (Input.WasPressedThisFrame, Input.IsDown, Input.WasReleasedThisFrame));
        Input.NextFrame();
        Assert.Equal((false, false, true), (Input.WasPressedThisFrame, Input.IsDown, Input.WasReleasedThisFrame));
        Input.NextFrame();
        Assert.Empty(Input.Touches);
    }

    [Fact]
    public void A_drag_within_one_frame_is_seen_as_press_movement_and_release()
    {
        Vector2 from = Vector2.One;
        Vector2 to = new(100, 1);
        Input.Press(0, from);
        Input.Move(0, to);
        Input.Release(0, to);
        Input.Press(0, from);
        Input.Release(0, from);
        List<TouchPhase> seen = [];
        // One phase shows per frame, so the five queued events need five frames before a frame
        // without touches ends the loop.
        for (Input.NextFrame(); Input.Touches.Count > 0; Input.NextFrame())
        {
            seen.Add(Input.Touches.Single().Phase);
        }

        Assert.Equal([TouchPhase.Began, TouchPhase.Moved, TouchPhase.Ended, TouchPhase.Began, TouchPhase.Ended], seen);
    }

    [Fact]
    public void Losing_the_window_cancels_what_is_held_and_what_was_about_to_be()
    {
        Input.Press(0, Vector2.One);
        Input.NextFrame();
        Input.Press(1, Vector2.One);
        Input.Reset();
        Input.NextFrame();
        // Touch 0 had been through a frame and ends as canceled; touch 1 had not, so it leaves no
        // trace.
        Assert.Equal([new Touch(0, Vector2.One, TouchPhase.Canceled)], Input.Touches);
        Assert.False(Input.IsDown);
    }
}
