namespace Vantry.Game;

/// <summary>Leads to fog that the player can clear while its sign is out of view.</summary>
public sealed class FogPointer : HudPart
{
    private const float c_Seen = 0.45f;

    private readonly RoundButton m_Pointer = new("TaskAndAchieve/LandUnlock", Texts.Say("可解锁"), Theme.Go) { Name = "FogPointer", ActiveSelf = false };

    protected override void OnBuild() => Hud.Bottom.Add(m_Pointer.OnClicked(GameTaskMgr.ShowFog).At(1, 0, -10, 350));

    protected internal override void OnOpen()
    {
        WhileOpen.OnEnd(() => m_Pointer.ActiveSelf = false);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => m_Pointer.ActiveSelf = IsNeeded());
    }

    private static bool IsNeeded()
    {
        if (MapMgr.Instance is not { IsInGardenMap: true, isFriendMap: false } || GuideManager.Instance.IsGuideRunning || FogMgr.Instance.NextToClear is not { } area || !area.FitsUnlockCondition())
        {
            return false;
        }
        var away = (area.UIFogUnlockSignEntity!.Node.Position.ToVector2() - GameEntry.CameraManager.Position2D) / GameEntry.CameraManager.ScreenSizeInWorldCoords;
        return MathF.Abs(away.X) > c_Seen || MathF.Abs(away.Y) > c_Seen;
    }
}
