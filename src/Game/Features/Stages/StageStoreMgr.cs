using Stage;

namespace Vantry.Game;

/// <summary>The shop of the current stage. Prices rise with each purchase of the same item.</summary>
public sealed class StageStoreMgr : MonoSingLeton<StageStoreMgr>
{
    private readonly Dictionary<(int Type, int ConfigId), int> m_Sold = [];
    private readonly HashSet<int> m_Unlocked = [];

    /// <summary>Whether the server has sent the number of purchases.</summary>
    public bool IsGetDataComplete { get; private set; }

    /// <summary>When the shop is filled again.</summary>
    public int RefreshTime { get; private set; }

    /// <summary>The items that are sold for the board.</summary>
    public static IEnumerable<DRStageItemDef> Things =>
        GameEntry.ConfigTable.Tables.DTStageItemDef.DataList.Where(static item =>
            StageMapMgr.Instance.Stage?.StoreItemChain.Contains(item.KeyChain) == true && StageRules.PriceOf(item, 0) != null
        );

    /// <summary>The items that are sold for the bag, in any stage.</summary>
    public static IEnumerable<DRStageItemDef> Props => GameEntry.ConfigTable.Tables.DTStageItemDef.DataList.Where(StageRules.IsSoldPacked);

    public void InitData() =>
        StageMapMgr.Instance.WhilePlayed.Ask<S_STAGE_SHOP_INFO>(
            new C_STAGE_SHOP_INFO(),
            reply =>
            {
                m_Sold.Clear();
                SetSold(StageWareKind.Thing, reply.BuyItemData);
                SetSold(StageWareKind.Packed, reply.BuyPropData);

                m_Unlocked.UnionWith(reply.ProductList.Where(static goods => goods.Status == 1).Select(static goods => goods.ItemConfigId));
                RefreshTime = reply.RefreshAt;
                IsGetDataComplete = true;
                GameEntry.Event.Fire(this, StageStoreUpdateEventArgs.Create());
            }
        );

    /// <summary>Whether the player can buy an item. Packed items are only sold in the stages where they belong.</summary>
    public bool IsUnlocked(DRStageItemDef item) => m_Unlocked.Contains(item.ID);

    public int SoldOf(int type, DRStageItemDef item) => m_Sold.GetValueOrDefault((type, item.ID));

    public void Buy(int type, DRStageItemDef item)
    {
        int sold = SoldOf(type, item);
        if (StageRules.PriceOf(item, sold) is not { } price)
        {
            return;
        }

        bool hasRoom = type == StageWareKind.Packed ? StageBackpackMgr.Instance.HasRoom() : StageMapMgr.HasSpaceOnMap(item);
        if (!hasRoom || !GameResourceMgr.SatisfyResourceNum((int)price.Type, price.Price, isShowTip: true))
        {
            return;
        }

        bool isCheap = item.BuyValueA != null && sold < item.ValueACount;
        Scope.Claim<S_STAGE_SHOP_BUY>(
            new C_STAGE_SHOP_BUY
            {
                Type = type,
                ConfigId = item.ID,
                Quantity = 1,
                PriceType = isCheap ? StagePrice.Cheap : StagePrice.Diamonds,
            },
            reply =>
            {
                m_Sold[(type, item.ID)] = reply.AllBuyQuantity;
                if (type == StageWareKind.Packed)
                {
                    StageBackpackMgr.Instance.InitData();
                }

                TipsForm.ShowMessage(Texts.Get(type == StageWareKind.Packed ? "Stage/Store/Packed" : "Stage/Store/Placed"));
                GameEntry.Event.Fire(this, StageStoreUpdateEventArgs.Create());
            },
            isShown: false
        );
    }

    private void SetSold(int type, IEnumerable<STAGE_SHOP_BUY_DATA> purchases)
    {
        foreach (var purchase in purchases)
        {
            m_Sold[(type, purchase.ConfigId)] = purchase.Quantity;
        }
    }
}
