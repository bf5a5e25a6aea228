namespace Vantry.Game;

/// <summary>The touch input of an entrance: a tap opens its function. On a friend's map only shared functions open.</summary>
public sealed class EntranceEntityInteractive : EntityInteractive
{
    private EntranceEntity? m_Owner;

    public override bool IsInADraggableState => false;

    public override void Init(Entity owner) => m_Owner = owner as EntranceEntity;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) => GrowPicture(isPressed: true);

    protected override void OnSelectStartFinish() => GrowPicture(isPressed: false);

    protected override void OnSelectOver(float selectTime)
    {
        if (m_Owner == null)
        {
            return;
        }

        if (!MapMgr.Instance.isFriendMap || m_Owner.GameFunctionType is GameFunctionType.SocialTrade or GameFunctionType.FriendTree)
        {
            EntranceMgr.Instance.OpenUIForm(m_Owner.GameFunctionType);
        }
        else
        {
            MapMgr.ShowHostOnlyTip();
        }
    }
}
