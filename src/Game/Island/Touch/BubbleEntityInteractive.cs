/*
 * Passes touches on to a bubble, which opens when a tap ends and follows the finger during a drag.
 * The offset taken at selection is used by every later drag step.
 */
namespace Vantry.Game;

/// <summary>The touch input of a bubble: a tap opens it, and it can be dragged anywhere.</summary>
public sealed class BubbleEntityInteractive : EntityInteractive
{
    private BubbleEntity? m_Owner;

    // From the bubble's own position, which is below it, to the finger.
    private Vector2 m_SelectedOffset;

    public override bool IsCanShowSelectedState => false;

    /// <summary>
    /// With another kind of owner the field stays null, and the touches have no effect.
    /// </summary>
    public override void Init(Entity owner) => m_Owner = owner as BubbleEntity;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel)
    {
        // Keeps the bubble from jumping to the finger: touched 1 above its position, it stays 1
        // below the finger.
        m_SelectedOffset = worldPos - Node.Position.ToVector2();
        m_Owner?.SelectStart();
    }

    protected override void OnSelectStartFinish() => m_Owner?.SelectStartFinish();

    protected override void OnSelectOver(float selectTime) => m_Owner?.OpenBubble(null, isNeedTipJudge: true);

    protected override void OnDragStart(Vector2 worldPos, Vector3 screenPos)
    {
        m_Owner?.TryUpdateUILayerFollow();
        m_Owner?.OnDragStart();
    }

    protected override void OnDrag(Vector2 worldPos, Vector3 screenPos)
    {
        if (m_Owner != null)
        {
            var (x, y) = GameUtility.FindCoordByTilePos(m_Owner.Node.LocalPosition.ToVector2());
            // The depth comes from the tile at the bubble's position before this step, so that it
            // is sorted among the things there.
            float z = GameUtility.GetTileV3PosByCoord(x, y, needPrecise: true).Z;
            m_Owner.SetLocalPos(new Vector3(m_Owner.Node.Parent!.ToLocal(worldPos - m_SelectedOffset), z));
        }
    }

    protected override void OnDragOver(Vector2 worldPos) => m_Owner?.TryUpdateUILayerFollow();
}
