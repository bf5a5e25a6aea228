/*
 * Enters the level at once with its own camera limits, but shows nothing until the friend list has
 * come. OnFriendList then has the clouds opened, creates the grid and places the camera.
 * LeaveLevel takes down the base's input, mover and camera before the renovation itself.
 */
namespace Vantry.Game;

/// <summary>The player renovates a room.</summary>
public sealed class ProcedureRenovate : ProcedureMap
{
    private const float c_MinCameraSize = 10;
    private const float c_MaxCameraSize = 40;
    /// <summary>
    /// The size at which the zoom ends; it starts from DefaultPortraitScale.X.
    /// </summary>
    private const float c_CameraSize = 18;

    private static readonly Vector2 s_CameraStart = new(0, 5);

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        Log.Info("装修场景切换 RenovateInit");
        EnterLevel(c_MinCameraSize, c_MaxCameraSize);
        FriendManager.Instance.C_FRIEND_LIST(OnFriendList);
    }

    protected override void LeaveLevel()
    {
        Log.Info("装修场景切换 LeaveRenovate");
        base.LeaveLevel();
        RenovateTileMgr.Instance.LeaveRenovate();
    }

    private void OnFriendList()
    {
        // The player may have left in the meantime.
        if (Owner == null)
        {
            return;
        }

        CloseTransition(() => OpenMainForm(MapDef.MainForm, c_CameraSize));
        RenovateTileMgr.Instance.CreateMainPlanarGrid();
        PlaceCamera(s_CameraStart, MapDef.DefaultPortraitScale.X);
    }
}
