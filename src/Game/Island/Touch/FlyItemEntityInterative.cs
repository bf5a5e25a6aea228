namespace Vantry.Game;

/// <summary>The touch input of an item that flies over the map. It can only be put down over open land.</summary>
public sealed class FlyItemEntityInterative : EntityInteractive
{
    private FlyItemEntity? m_Owner;

    // From the item's shadow to the finger, so that the item doesn't jump when the drag begins.
    private Vector2 m_SelectedOffset;
    private Vector2 m_LastFlyItemPos;

    public override bool IsInADraggableState => !MapMgr.Instance.isFriendMap && m_Owner?.IsInADraggableState == true;
    public override bool IsCanShowSelectedState => false;

    public override void Init(Entity owner) => m_Owner = owner as FlyItemEntity;

    protected override void OnSelectOver(float selectTime)
    {
        if (MapMgr.Instance.isFriendMap || m_Owner?.IsInASelectableState != true)
        {
            return;
        }

        if (m_SelectedNum % 2 != 0)
        {
            m_Owner.OnClick();
        }
        else
        {
            m_Owner.OnDoubleClick();
        }
    }

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        m_LastFlyItemPos = m_Owner!.GetShadowPos();
        m_SelectedOffset = worldPos - m_LastFlyItemPos;
    }

    protected override void OnDrag(Vector2 worldPos, Vector3 screenPos)
    {
        var pos = worldPos - m_SelectedOffset;
        m_Owner!.Node.LocalPosition = pos.ToVector3();
        var (x, y) = GameUtility.GetCoordByTilePos(pos);
        if (TileMgr.Instance.GetTile(x, y) is { Clouded: false, Fogged: false })
        {
            m_LastFlyItemPos = pos;
        }
    }

    protected override void OnDragOver(Vector2 worldPos)
    {
        if (Vector2.DistanceSquared(m_Owner!.GetShadowPos(), m_LastFlyItemPos) >= 1e-10f)
        {
            m_Owner.ToSwooping(m_LastFlyItemPos);
        }
        else
        {
            m_Owner.NotifyServerFlyItemMove();
        }
    }
}
