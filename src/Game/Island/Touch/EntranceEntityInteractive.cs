namespace Vantry.Game;

/// <summary>A tap on an entrance opens its function. At a friend's only what both share does.</summary>
public sealed class EntranceEntityInteractive : EntityInteractive
{
    private EntranceEntity? m_Owner;

    public override bool IsInADraggableState => false;

    public override void Init(Entity owner) => m_Owner = owner as EntranceEntity;

    protected override void OnSelectOver(float selectTime)
    {
        if (m_Owner != null && (!MapMgr.Instance.isFriendMap
            || m_Owner.GameFunctionType is GameFunctionType.SocialTrade or GameFunctionType.FriendTree))
        {
            EntranceMgr.Instance.OpenUIForm(m_Owner.GameFunctionType);
        }
    }
}
