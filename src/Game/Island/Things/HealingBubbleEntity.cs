/*
 * Shows a bubble with its healing power as a number above it, and opens it without waiting for the
 * server. OpenBubble sends the request, plays the animation and then has BubbleMgr remove the
 * bubble. UpdateInfo keeps the power in a field, from which OnShow fills the number.
 */
using Merge;

namespace Vantry.Game;

/// <summary>A bubble with dew. When it is opened, the dew spreads over dead land.</summary>
public sealed class HealingBubbleEntity : BubbleEntity
{
    private readonly EntityWidget<UINumberEntity> m_UINumber = new();
    private int m_HealingPower;

    public override void OpenBubble(MetaTile? anchorMetaTile, bool isNeedTipJudge)
    {
        if (m_IsOpenBubble)
        {
            return;
        }

        // Set before anything is sent, so that a second tap during the animation doesn't send
        // another request.
        m_IsOpenBubble = true;
        ItemMgr.SendOptimistic(
            new C_OPEN_HEALING_BOBBLE
            {
                BubbleId = BubbleId,
                OperationCode = GameEntry.Operation.Store(new OperationResourceParams { ItemStartPos = Node.LocalPosition with { Z = 0 } }),
            }
        );

        // Read now, so that the callback doesn't depend on what the entity holds when the
        // animation ends.
        string id = BubbleId;
        PlayOpenAnim(() => BubbleMgr.Instance.RemoveBubble(id));
    }

    public override void UpdateInfo(BubbleInfo bubbleInfo)
    {
        base.UpdateInfo(bubbleInfo);
        m_HealingPower = bubbleInfo.HealingPower;
        // If the number isn't there yet, the field alone is set.
        m_UINumber.Entity?.UpdateCount(m_HealingPower);
    }

    public override void SetLocalPos(Vector3 pos)
    {
        base.SetLocalPos(pos);
        m_UINumber.Entity?.UpdatePos(pos);
    }

    public override void TryUpdateUILayerFollow() => m_UINumber.Entity?.UpdateLayer(m_SortingGroup);

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        ShowContent("Item/Other/HealingPower", 1, isHealingBubble: true);
        m_UINumber.Show(
            "EntityUI/UINumber_Merge",
            id => new UINumberEntityData(id, Node.LocalPosition, new Vector2(0, 1.07f * BubbleBounds.Height), m_SortingGroup.Layer, 9)
            {
                Number = m_HealingPower,
            }
        );
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_UINumber.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }
}
