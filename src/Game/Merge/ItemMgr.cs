using CommonMap;
using MergeItem;

namespace Vantry.Game;

/// <summary>Everything that stands on the board.</summary>
public sealed partial class ItemMgr : MonoSingLeton<ItemMgr>
{
    private readonly Dictionary<string, ItemCtrl> m_Items = [];

    public IReadOnlyCollection<ItemCtrl> Items => m_Items.Values;

    public override void Init()
    {
        Scope.Handle<global::Merge.S_MERGE_ITEM_MOVE>(ProtoDef.MERGE_ITEM_MOVE, reply => BubbleMgr.Instance.CreateBubble(reply.Resource?.AddBubble ?? [], GameEntry.Operation.Take<BubbleStart>(reply.OperationCode)));
        Scope.Handle<global::Merge.S_MAP_MERGE_ITEM>(ProtoDef.MAP_MERGE_ITEM, OnMAP_MERGE_ITEM);
        Scope.Handle<global::Merge.S_GET_PRE_PARAMS>(ProtoDef.GET_PRE_PARAMS, OnGET_PRE_PARAMS);
        Scope.Handle<S_ITEM_CLICK_GENERATE>(ProtoDef.ITEM_CLICK_GENERATE, OnITEM_CLICK_GENERATE);
        Scope.Handle<S_ITEM_WAIT_FOR_PLACE>(ProtoDef.ITEM_WAIT_FOR_PLACE, reply => BubbleMgr.Instance.CreateBubble(reply.Bubble == null ? [] : [reply.Bubble], GameEntry.Operation.Take<BubbleStart>(reply.OperationCode)));
        Scope.Handle<S_UNLOCK_COPY_ITEM>(ProtoDef.UNLOCK_COPY_ITEM, reply => AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, GameEntry.Operation.Take<OperationResourceParams>(reply.OperationCode)));
        Scope.Handle<S_ITEM_NEARBY_CREATE>(ProtoDef.ITEM_NEARBY_CREATE, reply => AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, GameEntry.Operation.Take<OperationResourceParams>(reply.OperationCode)));
        Scope.Handle<S_ITEM_DIE_TIME>(ProtoDef.ITEM_DIE_TIME, reply => AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource));
        Scope.Handle<S_ITEM_SELL>(ProtoDef.ITEM_SELL, reply => AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource));
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => Tick());
    }

    public ItemCtrl? GetItem(string itemId) => m_Items.GetValueOrDefault(itemId);

    public int GetItemCount(int configId) => m_Items.Values.Count(item => item.Info.DefId == configId && !item.Info.Dead);

    /// <summary>Puts a thing onto the tiles that its record names. It flies there from a place, or just stands there.</summary>
    public ItemCtrl? CreateItem(ITEM server, Vector3? from = null, bool isNew = true)
    {
        if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault((int)server.ConfigId) is not { } row)
        {
            Log.Error($"物品配置表不存在配置id为 {server.ConfigId} 的配置信息");
            return null;
        }
        if (GetItem(server.ItemId) is { } known)
        {
            UpdateItem([server]);
            return known;
        }
        var item = new ItemCtrl(new ItemInfo(server, row));
        if (TileMgr.Instance.GetMetaTile(item.Info.CoordX, item.Info.CoordY, item.Info.W, item.Info.H) is not { } metaTile)
        {
            Log.Error($"There is no land for {item}.");
            return null;
        }
        item.OccupyMetaTile(metaTile);
        m_Items.Add(server.ItemId, item);
        if (isNew)
        {
            item.ShowEntity(from);
            GameEntry.Event.Fire(this, CreatItemDefEventArgs.Create(item));
        }
        return item;
    }

    public void UpdateItem(IEnumerable<ITEM> servers)
    {
        foreach (var server in servers)
        {
            if (GetItem(server.ItemId) is { } item)
            {
                item.Info.UpdateInfo(server);
                item.IsBusy = false;
                item.Entity?.Refresh();
                GameEntry.Event.Fire(this, ItemUpdateEventArgs.Create(item));
            }
        }
    }

    public void RemoveItem(string itemId, bool isShown = true)
    {
        if (!m_Items.Remove(itemId, out var item))
        {
            return;
        }
        if (isShown && item.Entity is { } entity)
        {
            Effects.Play("SellEff", MapMgr.Instance.Root, entity.LocalPosition);
        }
        Release(item);
    }

    public void RemoveAllItem()
    {
        m_Plans.Clear();
        foreach (var item in m_Items.Values)
        {
            item.HideEntity();
        }
        m_Items.Clear();
    }

    /// <summary>The last home of the elves, and what is locked, stays.</summary>
    public bool CanRemoveItem(ItemCtrl item)
    {
        bool isLastHouse = item.Info.ItemDef.IsElfHouse && m_Items.Values.Count(static each => each.Info.ItemDef.IsElfHouse) <= 1;
        if (isLastHouse)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1203095"));
        }
        return !isLastHouse && !item.Info.IsLock && !item.IsMerging && !item.IsBusy;
    }

    public void SellItem(ItemCtrl item)
    {
        item.IsBusy = true;
        GameEntry.Sound.PlayUISound(20007);
        GameEntry.WebSocket.SendAsync(
            ProtoDef.ITEM_SELL, new C_ITEM_SELL { Token = UserDataManager.Instance.GetToken(), ItemId = item.Info.ItemId }, ProtoCheckType.CallBackType, () => item.IsBusy = false);
    }

    public static void SetLock(ItemCtrl item, bool isLocked)
    {
        item.Info.IsLock = isLocked;
        item.Entity?.Refresh();
        GameEntry.WebSocket.SendAsync(ProtoDef.ITEM_LOCK, new C_ITEM_LOCK { Token = UserDataManager.Instance.GetToken(), ItemId = item.Info.ItemId, Lock = isLocked });
    }

    private static void Release(ItemCtrl item)
    {
        item.HideEntity();
        item.VacateMetaTile();
    }
}
