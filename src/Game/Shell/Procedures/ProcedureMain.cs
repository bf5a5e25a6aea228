namespace Vantry.Game;

/// <summary>The player is on a map.</summary>
public sealed class ProcedureMain : ProcedureBase
{
    private const int c_MainFormPriority = 120;

    public override bool UseNativeDialog => false;

    protected override void OnEnter(Fsm<ProcedureComponent> procedureOwner)
    {
        base.OnEnter(procedureOwner);
        var map = MapMgr.Instance.MapDef!;
        var camera = GameEntry.CameraManager;
        GameEntry.InputManager.EnterInput();
        camera.EnterCamera(map.PortraitScale.Y, map.PortraitScale.X);
        (camera.IsLocked, camera.ProhibitZooming) = (true, true);
        camera.UpdateMainCameraOrthographicSize(map.DefaultPortraitScale.X);
        camera.SetCamera(map.DefaultCameraPos);
        // The server may have gone on without this client.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(static _ => MapMgr.Instance.ReloadMap());
        MapMgr.Instance.LoadMap(OnVisible);
    }

    protected override void OnLeave(Fsm<ProcedureComponent> procedureOwner, bool isShutdown)
    {
        GameEntry.InputManager.LeaveInput();
        GameEntry.GameEntityMoverManager.Leave();
        GameEntry.CameraManager.LeaveCamera();
        if (!isShutdown)
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Main, UIGroupId.Default, UIGroupId.Dialog);
        }
        base.OnLeave(procedureOwner, isShutdown);
    }

    private static void OnVisible()
    {
        if (GameEntry.UI.GetUIForm(Config.UIFormId.ChangeTransitionForm) is ChangeTransitionForm clouds)
        {
            clouds.Close(EnterMap);
        }
        else
        {
            EnterMap();
        }
    }

    private static void EnterMap()
    {
        var map = MapMgr.Instance.MapDef!;
        var camera = GameEntry.CameraManager;
        GameEntry.UI.OpenUIFormAndSetPriority(map.MainForm, c_MainFormPriority);
        camera.PlayCameraZoomAnim(map.DefaultPortraitScale.Y, 0.5f, () => (camera.IsLocked, camera.ProhibitZooming) = (false, false));
    }
}
