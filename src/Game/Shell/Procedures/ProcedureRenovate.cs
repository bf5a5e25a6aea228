namespace Vantry.Game;

/// <summary>The player renovates a room.</summary>
public sealed class ProcedureRenovate : ProcedureMap
{
    private const float c_Nearest = 10;
    private const float c_Farthest = 40;
    private const float c_Size = 18;

    private static readonly Vector2 s_Start = new(0, 5);

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        Log.Info("装修场景切换 RenovateInit");
        EnterLevel(c_Nearest, c_Farthest);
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

        TakeDownTransition(() => OpenMainForm(MapDef.MainForm, c_Size));
        RenovateTileMgr.Instance.CreateMainPlanarGrid();
        PlaceCamera(s_Start, MapDef.DefaultPortraitScale.X);
    }
}
