/*
 * Draws one carriage of a train: its body, the bubble for the wanted good, the badge for a double
 * reward and the present on top. The train calls OnShow with an order and item, Lading when the
 * load arrives, SetAlpha while it moves, and OnHide when the carriage goes away. OnShow and OnHide
 * first clear what the last state left behind, so one object serves many orders. Presents and
 * bubbles are requested through the entity system and may appear later, so ids and the current
 * opacity are remembered until then.
 */
namespace Vantry.Game;

/// <summary>A carriage on the street, which shows the good that it wants, its load, or the present that it brings.</summary>
public sealed class TrainBuildItemEntityCarriage
{
    private const int c_Priority = 110;
    private const int c_Hops = 4;
    private const float c_HopSeconds = 0.12f;
    private const float c_BubbleHeight = 3.2f;

    private readonly EntityWidget<UITrainBuildBubbleTipEntity> m_UIBubbleTip = new();
    private readonly EntityWidget<UIDoubleBubbleEntity> m_UIDoubleBubble = new();
    private readonly TrainBuildItemEntity m_TrainEntity;
    private readonly Node m_Node;
    private readonly Node m_RewardMountPoint;
    private readonly SpriteNode m_Body;
    private readonly Sprite m_Empty;
    private readonly Sprite m_Full;
    private TrainOrder? m_TrainOrder;
    private CommonContentEntity? m_RewardEntity;
    /// <summary>
    /// Identifies the requested present even before its entity is there; 0 when none is requested.
    /// </summary>
    private int m_RewardEntityId;
    /// <summary>
    /// Remembered for a present that appears in the middle of a fade.
    /// </summary>
    private float m_Alpha = 1;

    public TrainBuildItemEntityCarriage(TrainBuildItemEntity station, int fieldId, Node node, int order)
    {
        m_TrainEntity = station;
        m_Node = node;
        m_Empty = Sprites.Get($"House/600002/wagon{fieldId}");
        m_Full = Sprites.Get($"House/600002/full{fieldId}");
        node.Attach(new SortingGroup { Order = order });
        m_Body = node.Add(new SpriteNode(m_Empty, "Body"));
        m_RewardMountPoint = node.Add(new Node("Reward") { LocalPosition = new Vector3(0, 1.5f, 0) });
        // The present is fitted into a square of 1.8 units, 0.9 to each side of the mount point.
        m_RewardMountPoint.Attach(new MountPoint { Bounds = new SKRect(-0.9f, -0.9f, 0.9f, 0.9f) });
        node.ActiveSelf = false;
    }

    /// <summary>What the carriage wants; null if the train has no such carriage.</summary>
    public OrderItemInfo? OrderItemInfo { get; private set; }

    /// <param name="reward">The present that it brings; null while it waits for its load.</param>
    public void OnShow(TrainOrder order, OrderItemInfo item, CommonRewardInfo? reward)
    {
        // The old present must go before ShowReward stores a new id, or it could no longer be
        // found and hidden.
        HideReward(false);
        EndPacking();
        m_TrainOrder = order;
        OrderItemInfo = item;
        m_Node.ActiveSelf = true;
        if (reward != null)
        {
            ShowReward(reward.configId);
        }

        // A filled carriage looks full while it waits for the others. Once the order is complete
        // the body is empty again, since the present stands on it.
        m_Body.Sprite = item.Filled && !order.IsComplete ? m_Full : m_Empty;
        // Comes last because the bubbles depend on the order and item set above.
        RefreshEntityUI();
    }

    public void OnHide(bool isShutdown)
    {
        EndPacking();
        HideEntityUI(isShutdown);
        HideReward(isShutdown);
        m_TrainOrder = null;
        OrderItemInfo = null;
        m_Node.ActiveSelf = false;
    }

    /// <summary>Shows the load being put in.</summary>
    public void Lading(Action onLoaded)
    {
        HideEntityUI(false);
        // Ends a running hop first, so that two scale animations don't compete for the body.
        EndPacking();
        m_Body
            .ScaleTo(new Vector3(1.14f, 0.86f, 1), c_HopSeconds)
            .SetLoops(c_Hops, LoopType.Yoyo)
            .OnComplete(() =>
            {
                m_Body.LocalScale = Vector3.One;
                m_Body.Sprite = m_Full;
                onLoaded();
            });
    }

    public void SetAlpha(float alpha)
    {
        m_Alpha = alpha;
        m_Body.Color = SKColors.White.Fade(alpha);
        m_RewardEntity?.SetAlpha(alpha);
    }

    public void RefreshEntityUI()
    {
        // Hides both bubbles when the carriage has no item or the station can't show its bubbles
        // at the moment.
        if (OrderItemInfo is not { } item || !m_TrainEntity.CanShowEntityUI)
        {
            HideEntityUI(false);
            return;
        }

        RefreshBubbleTipEntityUI(item);
        // The badge needs a complete order with a double reward. It is requested only if none is
        // there or loading, so repeated refreshes don't stack requests.
        if (m_TrainOrder is not { IsComplete: true, IsDoubleReward: true })
        {
            m_UIDoubleBubble.Hide();
        }
        else if (m_UIDoubleBubble is { Entity: null, IsLoading: false })
        {
            var (place, offset) = m_TrainEntity.BubbleOver(m_Node, c_BubbleHeight);
            m_UIDoubleBubble.Show(
                "EntityUI/UIDoubleBubble",
                id => new UIEntityData(id, place, offset, m_TrainEntity.SortingGroup.Layer, 9, null, isUpdateSize: true)
            );
        }
    }

    public void HideEntityUI(bool isShutdown)
    {
        m_UIBubbleTip.Hide(isShutdown);
        m_UIDoubleBubble.Hide(isShutdown);
    }

    public void UpdateUILayer() => m_UIBubbleTip.Entity?.UpdateLayer(m_TrainEntity.SortingGroup);

    // On a friend's map only the carriages for which help was asked have a bubble.
    private void RefreshBubbleTipEntityUI(OrderItemInfo item)
    {
        int status = item.IsMeet ? CarriageState.Loadable : CarriageState.Incomplete;
        // A filled carriage has no bubble on either map. The && binds first, so the call for help
        // matters just on a friend's map.
        if (item.Filled || MapMgr.Instance.isFriendMap && !item.IsCallHelp)
        {
            m_UIBubbleTip.Hide();
        }
        else if (m_UIBubbleTip.Entity is { } bubble)
        {
            // An existing bubble is updated in place, for example when the remaining number drops
            // from 5 to 2. Otherwise a new one is requested with the current values.
            bubble.Refresh(status, item.ConfigId, item.RemainingNeedNum, item.IsCallHelp);
        }
        else
        {
            var (place, offset) = m_TrainEntity.BubbleOver(m_Node, c_BubbleHeight);
            m_UIBubbleTip.Show(
                "EntityUI/UITrainBuildBubbleTip",
                id => new UITrainBuildBubbleTipEntityData(id, place, offset, m_TrainEntity.SortingGroup.Layer, 9)
                {
                    Status = status,
                    ConfigId = item.ConfigId,
                    Num = item.RemainingNeedNum,
                    NeedHelp = item.IsCallHelp,
                    OnBubbleClick = m_TrainEntity.TrainBuild.OpenBuildForm,
                }
            );
        }
    }

    private void ShowReward(int configId)
    {
        // The id is generated here and not by the callback, so HideReward can name the present
        // before it has been shown.
        m_RewardEntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<CommonContentEntity>(
            UIExtension.GetUIEntityAssetName(configId),
            m_TrainEntity.EntityGroup.Name,
            c_Priority,
            new CommonContentEntityData(m_RewardEntityId, m_RewardMountPoint.Position)
            {
                SortingOrder = 1,
                ParentEntity = m_TrainEntity,
                Parent = m_RewardMountPoint,
                LimitingBounds = m_RewardMountPoint.Get<MountPoint>()!.Bounds,
                ScaleFactor = GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(configId)?.UIScale ?? 1,
                OnShow = reward =>
                {
                    // The train may have been fading since the request, so the present takes over
                    // the current opacity and doesn't stand out against its carriage.
                    m_RewardEntity = reward;
                    reward.SetAlpha(m_Alpha);
                },
            }
        );
    }

    private void HideReward(bool isShutdown)
    {
        // Works by id and not through m_RewardEntity, which is still null until the present has
        // been shown.
        GameEntry.Entity.TryHideEntity(m_RewardEntityId, null, isShutdown);
        m_RewardEntityId = 0;
        m_RewardEntity = null;
    }

    private void EndPacking()
    {
        // The animation may end while the body is squashed, so the scale is set back by hand.
        Motions.EndAll(m_Body);
        m_Body.LocalScale = Vector3.One;
    }
}
