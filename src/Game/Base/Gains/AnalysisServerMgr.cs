using CommonMap;

namespace Vantry.Game;

/// <summary>Applies what the server says has changed, always in the same order, each part by the manager that owns it.</summary>
public static class AnalysisServerMgr
{
    private const int c_ChargingPower = 34, c_RareElf = 6;

    private static readonly OperationResourceParams s_NoHints = new();

    /// <summary>With what the request left under its code.</summary>
    public static void SyncAnalysisServerResourceData(
        RESOURCE? resource, int? operationCode, GameActionType action = GameActionType.None) =>
        SyncAnalysisServerResourceData(resource, GameEntry.Operation.Take<OperationResourceParams>(operationCode), action);

    public static void SyncAnalysisServerResourceData(
        RESOURCE? resource, OperationResourceParams? hints = null, GameActionType action = GameActionType.None)
    {
        hints?.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
        if (resource == null)
        {
            return;
        }
        var all = new ChangeSet(resource, hints ?? s_NoHints, action);
        // What fails in one part is no reason to lose the others.
        Guard.Run(all, SyncElves, nameof(SyncElves));
        Guard.Run(all, RemoveItems, nameof(RemoveItems));
        Guard.Run(all, AddItems, nameof(AddItems));
        Guard.Run(all, SyncCurrencies, nameof(SyncCurrencies));
        Guard.Run(all, SyncHome, nameof(SyncHome));
        Guard.Run(resource, AddCollected, nameof(AddCollected));
    }

    private static void SyncElves(ChangeSet all)
    {
        var elves = ElfMgr.Instance;
        all.Resource.ChangeElfs.ForEach(elves.UpdateELF);
        all.Resource.DelElfIds.ForEach(elves.RemoveELF);
        foreach (var server in all.Resource.AddElf)
        {
            if (elves.AnalysisServerElfData(server) is not { } elf)
            {
                continue;
            }
            elf.Pos = GetStart(all.Hints);
            elves.CreateNewElf(elf);
            if (elf.DRElf.Level >= c_RareElf)
            {
                UserDataManager.Instance.RefreshElfReadTip(elf.DRElf.KeyChain);
            }
        }
    }

    // An elf that nobody asked for comes from wherever elves walk.
    private static Vector3 GetStart(OperationResourceParams hints)
    {
        if (hints == s_NoHints)
        {
            return TileMgr.Instance.GetRandomWalkablePos();
        }
        var start = hints.ElfStartPos != Vector3.Zero
            ? hints.ElfStartPos
            : TileMgr.Instance.GetRandomLivingTile()?.Pos ?? TileMgr.Instance.GetRandomWalkablePos();
        return start with { Z = 0 };
    }

    private static void RemoveItems(ChangeSet all)
    {
        var (resource, _, action) = all;
        ItemMgr.Instance.UpdateItem(resource.ChangeItems);
        StageItemMgr.Instance.UpdateItem(resource.ChangeStageItems);
        ItemMgr.Instance.UpdateItem(resource.ChangeHomeItems);
        resource.DeleteItemIds.ForEach(id => Remove(id, ItemMgr.Instance.RemoveItem));
        resource.DeleteStageItemIds.ForEach(id => Remove(id, StageItemMgr.Instance.RemoveItem));
        resource.DeleteHomeItemIds.ForEach(id => Remove(id, ItemMgr.Instance.RemoveItem));

        void Remove(string id, Action<string, GameActionType> removeFromMap)
        {
            removeFromMap(id, action);
            BackpackMgr.Instance.RemoveTravellingBagItem(id);
        }
    }

    private static void AddItems(ChangeSet all)
    {
        var (resource, hints, action) = all;
        ItemMgr.Instance.DealwithOccupiedAddItems(resource.AddItems, hints.ItemStartPos, hints.ItemStartScale, action: action);
        StageItemMgr.Instance.DealwithOccupiedAddItems(resource.AddStageItems, hints, action);
        if (!MapMgr.Instance.IsInStageMap && resource.WaitPlaceItems.Count + resource.AddHomeItems.Count > 0)
        {
            var anchor = hints.UnoccupiedItemSearchAnchor ?? UIExtension.GetScenePoint_Item();
            ItemMgr.Instance.DealWithUnoccupiedAddItems(resource.WaitPlaceItems, anchor, hints.ItemStartPos, hints.ItemStartScale, action);
            ItemMgr.Instance.DealWithUnoccupiedAddItems(resource.AddHomeItems, anchor, hints.ItemStartPos, hints.ItemStartScale, action);
        }
        StageItemMgr.Instance.DealWithUnoccupiedAddItems(resource.WaitPlaceStageItems, hints, action);
        resource.AddFlyItems.ForEach(static item => FlyItemMgr.Instance.CreateFlyItem(item, false, static () => { }));
        resource.ChangeFlyItems.ForEach(FlyItemMgr.Instance.UpdateFlyItem);
        resource.DeleteFlyItemIds.ForEach(FlyItemMgr.Instance.RemoveFlyItem);
        BubbleMgr.Instance.CreateBubble(resource.AddBubble);
        BubbleMgr.Instance.CreateBubble(resource.AddStageBubble);
    }

    private static void SyncCurrencies(ChangeSet all)
    {
        var (resource, hints, _) = all;
        var player = UserDataManager.Instance;
        if (resource.AllCurrency?.Exp is { } exp)
        {
            player.SetExp(exp);
        }
        if (resource.ChangeCurrency is { } change)
        {
            player.AddGold(change.Gold ?? 0);
            player.AddDiamond(change.Diamond ?? 0);
            player.AddWood(change.Wood ?? 0);
            player.AddHandbookPoint(change.HandbookPoint ?? 0);
            player.AddElfPower(change.Power ?? 0);
            player.AddComfort(change.Comfort ?? 0);
            player.AddDressHandbookPoint(change.DressHandbookPoint ?? 0);
        }
        foreach (var prop in resource.ChangeProps)
        {
            if (prop.PropId == c_ChargingPower)
            {
                HealingMgr.Instance.ChargingItem(hints.ItemStartPos.ToVector2(), prop.Quantity, resource.ChargeId);
            }
            else
            {
                player.AddCurrencyOrProps(prop.PropId, prop.Quantity);
            }
        }
        if (resource.GoldLimit > 0)
        {
            player.SetMaxGold(resource.GoldLimit);
        }
        if (resource.WoodLimit > 0)
        {
            player.SetMaxWood(resource.WoodLimit);
        }
    }

    private static void SyncHome(ChangeSet all)
    {
        var (resource, hints, _) = all;
        if (resource.ChangeHomeProps.Count > 0)
        {
            BuildingMgr.Instance.WarehouseInfo?.UpdateWarehouseProp(resource.ChangeHomeProps);
        }
        if (resource.HealPowerId != "")
        {
            HealingMgr.Instance.HealingTile(hints.ItemStartPos.ToVector2(), resource.HealPower, resource.HealPowerId);
        }
    }

    private static void AddCollected(RESOURCE resource)
    {
        var player = UserDataManager.Instance;
        resource.AddUserPersonality.ForEach(each =>
            player.UnlockedUserPersonality((UserPersonalityType)each.Type, each.PersonalityId, each.ExpirationTime));
        resource.AddUserEmoji.ForEach(player.UnlockedEmoji);
        resource.AddUserDress.ForEach(player.AddUserDress);
        resource.AddElfDress.ForEach(player.AddServer_ElfDress);
        FashionCatalogManager.Instance.SetCollectDic(
            [.. resource.AddUserDress.Select(static dress => dress.ItemId), .. resource.AddElfDress.Select(static dress => dress.ItemId)]);
        resource.AddLanternId.ForEach(static id => LanternManager.Instance.OnLanternUnlock((int)id));
    }

    private static void ForEach<T>(this IEnumerable<T> all, Action<T> action)
    {
        foreach (var each in all)
        {
            action(each);
        }
    }

    private sealed record ChangeSet(RESOURCE Resource, OperationResourceParams Hints, GameActionType Action);
}
