namespace Vantry.Game;

/// <summary>The touch input of an entrance: a tap opens its function. On a friend's map only shared functions open.</summary>
public sealed class EntranceEntityInteractive : EntityInteractive
{
    private const float c_PressedSize = 1.06f;
    private const float c_PressSeconds = 0.08f;

    private EntranceEntity? m_Owner;

    public override bool IsInADraggableState => false;

    public override void Init(Entity owner) => m_Owner = owner as EntranceEntity;

    protected override void OnDisable()
    {
        if (Node.Find("AnimTarget") is { } picture)
        {
            Motions.EndAll(picture);
            picture.LocalScale = Vector3.One;
        }

        base.OnDisable();
    }

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) => Grow(c_PressedSize);

    protected override void OnSelectStartFinish() => Grow(1);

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

    private void Grow(float size)
    {
        if (Node.Find("AnimTarget") is { } picture)
        {
            Motions.EndAll(picture);
            picture.ScaleTo(size, c_PressSeconds).SetEase(Eases.OutQuad);
        }
    }
}
