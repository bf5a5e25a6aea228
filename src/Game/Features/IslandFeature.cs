namespace Vantry.Game;

/// <summary>What the maps offer to other features.</summary>
internal sealed class IslandFeature : Feature
{
    private const int c_RareElfLevel = 6;

    public IslandFeature()
    {
        // Stages have no weather, but day and night.
        ConfigEnv.IsDay = static () =>
            MapMgr.HasInstance && MapMgr.Instance.IsInStageMap ? GameTimeMgr.Instance.IsDay
            : WeatherMgr.HasInstance ? WeatherMgr.Instance.CurrDRWeather?.DayNight
            : null;
        EntranceMgr.IsViewLocked = static () => GameEntry.CameraManager.IsLocked;
        GainHints.CreateForView = UIExtension.GetSceneStart;
        UserDataManager.IsMerging = static () => ItemMgr.Instance.IsReplaying;
        AnalyticsSuperProperties.HealedLand = static () =>
            TileMgr.HasInstance && MapMgr.HasInstance ? TileMgr.Instance.GetMergeLivingTileCount : 0;
        OnLogin(nameof(GameTimeMgr), static done => GameTimeMgr.Instance.Initialization(done));
        OnLogin(nameof(WeatherMgr), static _ => WeatherMgr.Instance.Initialization());
        AddFormOpener(UIFormId.MergeMainForm, static (_, _) => MapMgr.Instance.ChangeMap(Map.Island));
        AddFormOpener(UIFormId.MockMainForm, static (_, _) => MapMgr.Instance.ChangeMap(Map.Cloudrow));
        AddFormOpener(UIFormId.RenovateMainForm, static (_, _) => MapMgr.Instance.ChangeMap(Map.Room));
        AddResourceCounter(
            ConfigIdType.ElfId,
            static id => GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(id) is { } elf ? ElfMgr.Instance.GetElfsCount(elf) : 0
        );
        AddResourceCounter(ConfigIdType.ItemId, static id => ItemMgr.Instance.GetUsableCount(id) + BackpackMgr.Instance.GetItemCount(id));
        OnChangeSetAtHome(GainStep.Elves, SyncElves);
        OnChangeSet(GainStep.Removed, RemoveItems);
        OnChangeSetAtHome(GainStep.Added, AddItems);
        OnChangeSet(GainStep.Currencies, ChargeItems);
        OnChangeSet(GainStep.Home, HealTiles);
    }

    // Ignores changes of the player's island during a visit and between two maps, because the island is read again afterwards.
    private static void OnChangeSetAtHome(GainStep step, Action<ChangeSet> take) =>
        OnChangeSet(
            step,
            all =>
            {
                if (MapMgr.Instance is { IsInStageMap: true } or { isFriendMap: false, MapDataLoadComplete: true })
                {
                    take(all);
                }
            }
        );

    private static void SyncElves(ChangeSet all)
    {
        var elves = ElfMgr.Instance;
        Each(all.Resource.ChangeElfs, elves.UpdateELF);
        Each(all.Resource.DelElfIds, elves.RemoveELF);
        if (all.Resource.ChangeElfs.Count > 0 && !MapMgr.Instance.IsInStageMap)
        {
            // Elves that have slept enough or that no longer work in a house appear again, even on a map without their home.
            elves.TryCreateELf(false);
        }

        foreach (var server in all.Resource.AddElf)
        {
            if (elves.AnalysisServerElfData(server) is not { } elf)
            {
                continue;
            }

            elf.Pos = GetStart(all);
            elves.CreateNewElf(elf);
            if (elf.DRElf.Level >= c_RareElfLevel)
            {
                UserDataManager.Instance.RefreshElfReadTip(elf.DRElf.KeyChain);
            }
        }
    }

    // New elves that the player didn't ask for appear at a random place.
    private static Vector3 GetStart(ChangeSet all)
    {
        if (all.IsUnasked)
        {
            return TileMgr.Instance.GetRandomWalkablePos();
        }

        var hints = all.Hints;
        var start =
            hints.ElfStartPos != Vector3.Zero
                ? hints.ElfStartPos
                : TileMgr.Instance.GetRandomLivingTile()?.Pos ?? TileMgr.Instance.GetRandomWalkablePos();
        return start with { Z = 0 };
    }

    private static void RemoveItems(ChangeSet all)
    {
        var resource = all.Resource;
        ItemMgr.Instance.UpdateItem(resource.ChangeItems);
        ItemMgr.Instance.UpdateItem(resource.ChangeHomeItems);
        foreach (string id in resource.DeleteItemIds.Concat(resource.DeleteHomeItemIds))
        {
            ItemMgr.Instance.RemoveItem(id, all.Action);
            BackpackMgr.Instance.RemoveTravellingBagItem(id);
        }
    }

    private static void AddItems(ChangeSet all)
    {
        var (resource, hints, action) = all;
        ItemMgr.Instance.DealwithOccupiedAddItems(resource.AddItems, hints.ItemStartPos, hints.ItemStartScale, action: action);
        if (!MapMgr.Instance.IsInStageMap && resource.WaitPlaceItems.Count + resource.AddHomeItems.Count > 0)
        {
            var anchor = (hints as OperationResourceParams)?.UnoccupiedItemSearchAnchor ?? UIExtension.GetScenePoint_Item();
            ItemMgr.Instance.DealWithUnoccupiedAddItems(resource.WaitPlaceItems, anchor, hints.ItemStartPos, hints.ItemStartScale, action);
            ItemMgr.Instance.DealWithUnoccupiedAddItems(resource.AddHomeItems, anchor, hints.ItemStartPos, hints.ItemStartScale, action);
        }

        Each(resource.AddFlyItems, static item => FlyItemMgr.Instance.CreateFlyItem(item, isInit: false, static () => { }));
        Each(resource.ChangeFlyItems, FlyItemMgr.Instance.UpdateFlyItem);
        Each(resource.DeleteFlyItemIds, FlyItemMgr.Instance.RemoveFlyItem);
        // Bubbles of another map are created when the player enters that map.
        if (MapMgr.Instance.IsInStageMap)
        {
            BubbleMgr.Instance.CreateBubble(resource.AddStageBubble);
        }
        else
        {
            BubbleMgr.Instance.CreateBubble(resource.AddBubble);
        }
    }

    private static void ChargeItems(ChangeSet all)
    {
        foreach (var prop in all.Resource.ChangeProps.Where(static prop => prop.PropId == (int)CurrencyType.ChargingPower))
        {
            HealingMgr.Instance.ChargingItem(all.Hints.ItemStartPos.ToVector2(), prop.Quantity, all.Resource.ChargeId);
        }
    }

    private static void HealTiles(ChangeSet all)
    {
        if (all.Resource.HealPowerId != "")
        {
            HealingMgr.Instance.HealingTile(all.Hints.ItemStartPos.ToVector2(), all.Resource.HealPower, all.Resource.HealPowerId);
        }
    }

    private static void Each<T>(IEnumerable<T> all, Action<T> action)
    {
        foreach (var each in all)
        {
            action(each);
        }
    }
}
