using Club;

namespace Vantry.Game;

/// <summary>Shows what the player does for the club, while it competes.</summary>
public sealed class ClubCompeteTaskEnter : HudPart
{
    private const float c_Height = 184, c_Lifted = 300, c_LiftTime = 0.3f;

    private readonly UINode m_Enter = new("ClubCompeteEnter") { ActiveSelf = false };

    protected override void OnBuild() => Hud.Bottom.Add(m_Enter.At(0.5f, 0, 0, c_Height));

    protected internal override void OnOpen()
    {
        WhileOpen.OnEnd(HideEnter);
        WhileOpen.Subscribe<ClubCompeteSelfTaskRefreshEventArgs>(e => RefreshTaskInfo(e.message));
        RefreshTaskInfo(SocialClubMgr.Instance.curSelfTask);
    }

    /// <summary>What stands above the bar makes room for it.</summary>
    protected internal override void OnFold(bool isFolded)
    {
        Motions.EndAll(m_Enter);
        void Place(float y) => m_Enter.AnchoredPosition = m_Enter.AnchoredPosition with { Y = y };
        WhileOpen.Tween(() => m_Enter.AnchoredPosition.Y, Place, isFolded ? c_Lifted : c_Height, c_LiftTime).SetTarget(m_Enter).SetEase(Eases.OutCubic);
    }

    private void RefreshTaskInfo(S_CLUB_COMPETE_TASK_MESSAGE? task) => HideEnter();

    private void HideEnter() => m_Enter.ActiveSelf = false;
}
