using CommonMap;
using Merge;

namespace Vantry.Game;

/// <summary>The merges of the merge map, with their requests and replies.</summary>
public sealed class ItemMerging() : Merging(TileMgr.Instance)
{
    private const int c_ClientId = 1;

    protected override Node Root => MapMgr.Instance.Root;

    internal void AddListeners(Scope listeners)
    {
        listeners.Handle<S_MAP_MERGE_ITEM>(OnMAP_MERGE_ITEM);
        listeners.Handle<S_GET_PRE_PARAMS>(OnGET_PRE_PARAMS);
    }

    protected override DRItemDef? RowOf(int configId) => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId);

    protected override void AskForDraws(ItemMergeInfo plan, IReadOnlyList<MergeDraw> draws) =>
        ItemMgr.SendOptimistic(
            new C_GET_PRE_PARAMS
            {
                ClientId = c_ClientId,
                OperationCode = GameEntry.Operation.Store(plan),
                ConditionList = { Describe(draws) },
            },
            () => OnItemMergeFailure(plan)
        );

    protected override void AskForMerge(ItemMergeInfo plan) =>
        ItemMgr.SendOptimistic(
            new C_MAP_MERGE_ITEM
            {
                IsMerge5 = IsMerge5,
                OperationCode = GameEntry.Operation.Store(plan),
                Process = { Describe(plan) },
            },
            () => OnItemMergeFailure(plan)
        );

    /// <summary>Describes draws for the server.</summary>
    public static IEnumerable<C_GET_PRE_PARAM_CONDITION> Describe(IReadOnlyList<MergeDraw> draws) =>
        draws.Select(static draw => new C_GET_PRE_PARAM_CONDITION
        {
            Type = draw.IsCopy ? MergeDrawKind.Copies : MergeDrawKind.Extras,
            ConfigId = (uint)draw.ConfigId,
            Count = draw.IsCopy ? (uint)draw.Count : 0,
        });

    /// <summary>Describes a merge for the server, step by step.</summary>
    public static IEnumerable<C_MAP_MERGE_ITEM_PROCESS> Describe(ItemMergeInfo plan) =>
        plan.MergeProcess.Select(
            (step, i) =>
                new C_MAP_MERGE_ITEM_PROCESS
                {
                    MergeItems = { plan.InputsOf(i).Select(Describe) },
                    MergeResult = { step.Results.Select(Describe) },
                }
        );

    private void OnGET_PRE_PARAMS(S_GET_PRE_PARAMS reply)
    {
        if (reply.ClientId == c_ClientId && GameEntry.Operation.Take<ItemMergeInfo>(reply.OperationCode) is { } plan)
        {
            AddDrawn(plan, reply.PreParams, RowOf);
            NotificationServerItemMergeCheck(plan);
        }
    }

    /// <summary>Adds drawn products to the steps of a merge.</summary>
    /// <param name="rowOf">Finds the row of an item that can stand on the board; null for others.</param>
    public static void AddDrawn(ItemMergeInfo itemMergeInfo, IReadOnlyCollection<S_GET_PRE_PARAM_RESULT> drawn, Func<int, IItemRow?> rowOf)
    {
        foreach (var step in itemMergeInfo.MergeProcess)
        {
            var results = drawn
                .Where(result => result.ConfigId == step.Merged.ID)
                .ToLookup(static result => result.Type == MergeDrawKind.Copies);
            if (results[true].FirstOrDefault() is { } copies)
            {
                step.GlassPots.AddRange(
                    Enumerable.Range(0, copies.Quantity ?? 0).Select(_ => new GlassPotInfo(step.Merged.CombosObj1, copies.PreParamId))
                );
            }

            foreach (var result in results[false])
            {
                foreach (var reward in result.MergeExtraReward)
                {
                    // Each item needs a place of its own. Other gains are added as a whole.
                    int id = (int)reward.ConfigId;
                    int count = rowOf(id) != null ? (int)reward.Quantity : 1;
                    step.ExtraProducts.AddRange(
                        Enumerable.Range(0, count).Select(_ => new ItemMergeExtraProductInfo(id, result.PreParamId))
                    );
                }
            }
        }
    }

    private void OnMAP_MERGE_ITEM(S_MAP_MERGE_ITEM reply)
    {
        var plan = GameEntry.Operation.Take<ItemMergeInfo>(reply.OperationCode);

        // Gains are added at once, so that they aren't lost if the map is left. Elves and items that were inside the merged items appear in
        // their place.
        var place = plan?.MetaTile.Center ?? default;

        // Only moondew is used after the animation, because the merge may bring an item that needs it. If the map is left before that, it
        // is used when the map is entered again.
        var moondew = reply.Resource.ChangeProps.FirstOrDefault(static prop => prop.PropId == (int)CurrencyType.ChargingPower);
        if (moondew != null)
        {
            reply.Resource.ChangeProps.Remove(moondew);
        }

        AnalysisServerMgr.SyncAnalysisServerResourceData(
            reply.Resource,
            new OperationResourceParams
            {
                ElfStartPos = place,
                ItemStartPos = place,
                UnoccupiedItemSearchAnchor = plan?.MetaTile,
            },
            GameActionType.Merge
        );

        if (!Confirm(plan))
        {
            // The client has taken the merge back, but the server has carried it out.
            MapMgr.Instance.ReloadMap();
            return;
        }

        Match(plan, reply.AddItems.ToDictionary(static add => (add.X ?? 0, add.Y ?? 0), static add => add.Item), [.. reply.AddElf]);
        BubbleInfo[] bubbles =
        [
            .. reply.AddBubble.Select(bubble =>
                BubbleMgr.Instance.AnalysisServerBubbleData(bubble, BubbleStart.CreateNear(plan.MetaTile.Center).Position)
            ),
        ];

        ItemMerge(
            plan,
            () =>
            {
                Array.ForEach(bubbles, static bubble => BubbleMgr.Instance.CreateBubble(bubble));
                ItemMgr.Instance.UpdateItem(reply.ChangeItems);
                if (moondew != null)
                {
                    HealingMgr.Instance.ChargingItem(place.ToVector2(), moondew.Quantity, reply.Resource.ChargeId);
                }

                if (reply.AddElf.Count > 0)
                {
                    ElfListManager.Instance.ElfListFormRefresh(isNeedGetElfAllList: true, isNeedChangeQuality: false);
                    ElfListManager.Instance.WelcomeFirst(reply.AddElf[0].ConfigId ?? 0);
                }
            }
        );
    }

    /// <summary>Finds the results of a merge in the server's reply.</summary>
    /// <param name="plan">The plan of the merge.</param>
    /// <param name="added">The new items by their places.</param>
    /// <param name="elves">The new elves. Each one is removed when it is assigned.</param>
    public static void Match(ItemMergeInfo plan, IReadOnlyDictionary<(int X, int Y), ITEM> added, List<ELF> elves)
    {
        var placed = plan
            .MergeProcess.SelectMany(static step => step.Results)
            .Where(static result => result is { IsBubble: false } and not ItemMergeProductInfo { IsParticipateChainMerge: true });
        foreach (var result in placed)
        {
            if (IsElf(result))
            {
                MatchElf(result, elves, plan.MetaTile.Center);
            }
            else if (result.IsBoardItem)
            {
                MatchItem(result, added.GetValueOrDefault((result.CoordX, result.CoordY)), plan.MetaTile.Center);
            }
        }
    }

    private static void MatchElf(ItemMergeResultInfo result, List<ELF> elves, Vector3 start)
    {
        int i = elves.FindLastIndex(elf => elf.ConfigId == result.ConfigId);
        if (i < 0)
        {
            Log.Error($"从服务器传过来的数据中，缺少精灵配置id为 {result.ConfigId} 的精灵信息");
            return;
        }

        if (ElfMgr.Instance.AnalysisServerElfData(elves[i]) is { } elf)
        {
            elf.Pos = start;
            result.Appear = () => ElfMgr.Instance.CreateNewElf(elf);
        }

        elves.RemoveAt(i);
    }

    private static void MatchItem(ItemMergeResultInfo result, ITEM? server, Vector3 start)
    {
        if (server == null)
        {
            if (result is not GlassPotInfo)
            {
                Log.Error(
                    result is ItemMergeProductInfo
                        ? "有一个合成必得物品的位置没有被后端传回来"
                        : "有一个合成额外获得物品的位置没有被后端传回来"
                );
            }

            return;
        }

        if (server.ConfigId != result.ConfigId)
        {
            Log.Error(
                $"从服务器传过来的数据中，地块[{result.CoordX},{result.CoordY}]上的物品的配置id为 {server.ConfigId} ，但是前端存的是 {result.ConfigId}"
            );
            return;
        }

        if (ItemMgr.AnalysisServerItemData(server) is { } item)
        {
            item.Pos = start;
            result.Appear = () =>
            {
                if (ItemMgr.Instance.CreateItem(item, isShowEntity: true) == null)
                {
                    MapMgr.Instance.ReloadMap();
                }
            };
        }
    }

    private static C_MAP_MERGE_ITEM_PROCESS_ORIGINAL Describe(ItemMergePartnerInfo input)
    {
        var original = new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
        {
            ItemId = input.Item.ItemId,
            ConfigId = (uint)input.Item.ItemDef.ID,
            Type =
                input.IsBubble ? MergeInput.InBubble
                : input.IsDestroy ? MergeInput.Used
                : MergeInput.Moved,
        };
        if (original.Type == MergeInput.Moved)
        {
            original.NewX = input.NewCoordX;
            original.NewY = input.NewCoordY;
        }

        return original;
    }

    private static C_MAP_MERGE_PROCESS_RESULT Describe(ItemMergeResultInfo result)
    {
        var described = new C_MAP_MERGE_PROCESS_RESULT
        {
            ConfigId = (uint)result.ConfigId,
            ExtraPreParamId = (result as ItemMergeExtraProductInfo)?.PreParamId ?? "",
            CopyPreParamId = (result as GlassPotInfo)?.PreParamId ?? "",
            Type = result switch
            {
                { IsBoardItem: false } => IsElf(result) ? MergeProduct.AsElf : 0,
                ItemMergeProductInfo { IsParticipateChainMerge: true } => MergeProduct.UsedByNextStep,
                _ => result.IsBubble ? MergeProduct.InBubble : MergeProduct.Placed,
            },
        };
        if (described.Type == MergeProduct.Placed)
        {
            described.X = result.CoordX;
            described.Y = result.CoordY;
        }

        return described;
    }

    private static bool IsElf(ItemMergeResultInfo result) =>
        GameEntry.ConfigTable.Tables.GetConfigIdType(result.ConfigId) == ConfigIdType.ElfId;
}
