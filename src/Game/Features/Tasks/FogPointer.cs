namespace Vantry.Game;

/// <summary>Leads to fog that the player can clear while its sign is out of view, or behind something.</summary>
public sealed class FogPointer : HudPart
{
    private const float c_Aside = -10, c_Height = 350, c_Gap = 24;

    private readonly RoundButton m_Pointer = new("TaskAndAchieve/LandUnlock", Texts.Say("可解锁"), Theme.Go) { Name = "FogPointer", ActiveSelf = false };

    protected override void OnBuild() => Hud.Bottom.Add(m_Pointer.OnClicked(GameTaskMgr.ShowFog).At(1, 0, c_Aside, c_Height));

    protected internal override void OnOpen()
    {
        WhileOpen.OnEnd(() => m_Pointer.ActiveSelf = false);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ =>
        {
            // What covers the sign now may be a form that closes soon.
            if (GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog))
            {
                m_Pointer.ActiveSelf = !Hud.IsSidebarOut && IsNeeded();
                m_Pointer.AnchoredPosition = new Vector2(c_Aside, FindHeight());
            }
        });
    }

    private bool IsNeeded() => MapMgr.Instance is { IsInGardenMap: true, isFriendMap: false } && !GuideManager.Instance.IsGuideRunning
        && FogMgr.Instance.OpenSign is { } sign && !IsInReach(sign.BoardOnScreen);

    // Above the sign if it would cover it, because a part of the sign may be in sight at the edge.
    private float FindHeight()
    {
        var board = FogMgr.Instance.OpenSign?.BoardOnScreen ?? default;
        float top = board.Bottom / Screen.UIScale, foot = board.Top / Screen.UIScale, left = Screen.Width / Screen.UIScale + c_Aside - m_Pointer.Width;
        return board.Right / Screen.UIScale > left && foot < c_Height + m_Pointer.Height + c_Gap && top > c_Height - c_Gap ? top + c_Gap : c_Height;
    }

    // Most of the sign is in sight. It may stand behind the task or a button, but this pointer steps aside for it.
    private bool IsInReach(SKRect board) => board is { MidX: var x, MidY: var y } && x > board.Width / 4 && x < Screen.Width - board.Width / 4 && y > 0 && y < Screen.Height
        && (Framework.Get<Pointers>().Pick(new Vector2(x, y)) is not { } top || Pointers.ClickHandlerOf(top) == m_Pointer);
}
