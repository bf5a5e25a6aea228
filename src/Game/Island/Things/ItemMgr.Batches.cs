using MergeItem;

namespace Vantry.Game;

// Requests of items that produce others around them, and of items whose time is over. Those of one moment are sent together.
public partial class ItemMgr
{
    private ItemNearbyCreateInfo? m_ItemNearbyCreateInfo;
    private C_ITEM_DIE_TIME? m_C_ITEM_DIE_TIME;

    /// <param name="metaTiles">Places that are kept free until the server has replied.</param>
    public void AddItemNearbyCreateInfo(string itemId, List<MetaTile> metaTiles)
    {
        m_ItemNearbyCreateInfo ??= new ItemNearbyCreateInfo();
        m_ItemNearbyCreateInfo.ItemNearbyCreateBatchs.Add(
            new C_ITEM_NEARBY_CREATE_BATCH
            {
                ItemId = itemId,
                NewItemCoords = { metaTiles.Select(static place => new COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft }) },
            }
        );

        m_ItemNearbyCreateInfo.SubscribeMetaTiles.AddRange(metaTiles);
    }

    public void AddItemDieTimeInfo(string itemId)
    {
        m_C_ITEM_DIE_TIME ??= new C_ITEM_DIE_TIME();
        m_C_ITEM_DIE_TIME.Batch.Add(new C_ITEM_DIE_TIME_BATCH { ItemId = itemId });
    }

    private static void NotificationServerItemNearbyCreate(ItemNearbyCreateInfo pending)
    {
        var request = new C_ITEM_NEARBY_CREATE
        {
            Batch = { pending.ItemNearbyCreateBatchs },
            OperationCode = GameEntry.Operation.Store(
                new OperationResourceParams { SubscribeMetaTiles = pending.SubscribeMetaTiles, ItemStartScale = Vector3.Zero }
            ),
        };

        SendOptimistic(
            request,
            () =>
            {
                Log.Error("周围生成失败");
                GameEntry.Operation.Take<OperationResourceParams>(request.OperationCode);
                pending.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
                MapMgr.Instance.ReloadMap();
            }
        );
    }

    private void NotificationServerItemDieTime()
    {
        if (m_C_ITEM_DIE_TIME is not { } request)
        {
            return;
        }

        m_C_ITEM_DIE_TIME = null;
        SendOptimistic(
            request,
            () =>
            {
                Log.Error("物品死亡时生成失败");
                MapMgr.Instance.ReloadMap();
            }
        );
    }

    private static void OnITEM_NEARBY_CREATE(S_ITEM_NEARBY_CREATE reply) =>
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, reply.OperationCode, GameActionType.ItemNearbyCreate);

    // New items are put where the old one stood.
    private void OnITEM_DIE_TIME(S_ITEM_DIE_TIME reply)
    {
        var place = reply.Resource?.DeleteItemIds.Select(GetItem).FirstOrDefault()?.MetaTile;
        AnalysisServerMgr.SyncAnalysisServerResourceData(
            reply.Resource,
            new OperationResourceParams { UnoccupiedItemSearchAnchor = place, ItemStartPos = place?.Center ?? Vector3.Zero },
            GameActionType.ItemDie
        );
    }

    private sealed class ItemNearbyCreateInfo
    {
        public List<C_ITEM_NEARBY_CREATE_BATCH> ItemNearbyCreateBatchs { get; } = [];
        public List<MetaTile> SubscribeMetaTiles { get; } = [];
    }
}
