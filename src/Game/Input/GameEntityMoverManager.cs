/*
 * Follows one press at a time from frame to frame. Advance starts it in Press and hands it to Hold
 * until it ends as a tap or moves far enough to be a drag, which then goes on until the finger
 * lifts or a second one lands. ActiveObject lasts for the press, PreviousObject can outlast it.
 * CameraManager reads ActiveObject and IsDraggingObject to decide whether a finger may pan the
 * map.
 */
namespace Vantry.Game;

/// <summary>Turns what one finger does into taps, selections and drags of the map's things.</summary>
public sealed class GameEntityMoverManager : FrameworkComponent
{
    private const float c_DragInches = 0.1f;

    private Vector2 m_Pressed;
    private float m_SelectTime;

    /// <summary>What the finger has right now.</summary>
    public EntityInteractive? ActiveObject { get; private set; }

    /// <summary>What is selected.</summary>
    public EntityInteractive? PreviousObject { get; private set; }

    public bool IsDraggingObject { get; private set; }

    public void DeSelect()
    {
        // The property is cleared before the callback, so a callback that calls DeSelect again
        // finds nothing and can't loop.
        var previous = PreviousObject;
        PreviousObject = null;
        previous?.DeSelect();
    }

    /// <summary>
    /// Drops everything without calling DeSelect or DragOver on the things.
    /// </summary>
    public void Leave() => (ActiveObject, PreviousObject, IsDraggingObject) = (null, null, false);

    /// <summary>The thing is no longer there.</summary>
    internal void Forget(EntityInteractive interactive)
    {
        ActiveObject = ActiveObject == interactive ? null : ActiveObject;
        PreviousObject = PreviousObject == interactive ? null : PreviousObject;
    }

    internal void Advance(float seconds)
    {
        var input = GameEntry.InputManager;
        if (input.UGUI_Click && ActiveObject == null || ActiveObject == null && !IsDraggingObject && GameEntry.CameraManager.IsCameraDragging)
        {
            return;
        }
        bool isOver = !input.IsDown || input.InputJustReleased || input.FingerCount > 1;
        if (IsDraggingObject)
        {
            // Null when Forget took the thing away in mid-drag; the drag then runs on empty until
            // the release.
            ActiveObject?.Drag(input.WorldPosition);
            if (isOver)
            {
                IsDraggingObject = false;
                ActiveObject?.DragOver(input.WorldPosition);
                End();
            }
        }
        else if (ActiveObject != null)
        {
            Hold(input, seconds, isOver);
        }
        else if (input.InputJustPressed && !isOver)
        {
            Press(input);
        }
    }

    private void Press(InputManager input)
    {
        if (input.ObjectUnderCursor is not { IsInASelectableState: true } target)
        {
            DeSelect();
            return;
        }
        // A thing that can't show a selection leaves the previous one standing, and pressing the
        // selected thing again keeps it selected.
        if (target.IsCanShowSelectedState && PreviousObject != target)
        {
            DeSelect();
            PreviousObject = target;
        }
        (ActiveObject, m_Pressed, m_SelectTime) = (target, input.Position, 0);
        target.SelectStart(input.WorldPosition);
    }

    private void Hold(InputManager input, float seconds, bool isOver)
    {
        m_SelectTime += seconds;
        if (isOver)
        {
            ActiveObject!.SelectOver(m_SelectTime);
            // SelectOver may disable the thing, and Forget then clears ActiveObject, hence the
            // null check.
            ActiveObject?.SelectStartFinish();
            End();
        }
        else if (InputManager.ScreenToInches(Vector2.Distance(input.Position, m_Pressed)) > c_DragInches)
        {
            ActiveObject!.SelectStartFinish();
            if (!ActiveObject.IsInADraggableState)
            {
                // No tap is reported, and with ActiveObject gone the camera may pan with the same
                // finger.
                End();
                return;
            }
            IsDraggingObject = true;
            ActiveObject.DragStart(input.WorldPosition);
        }
    }

    // The selection stays as long as the thing counts itself selected.
    private void End()
    {
        ActiveObject = null;
        if (PreviousObject is { IsSelectedStatus: false })
        {
            PreviousObject = null;
        }
    }
}
