/*
 * Turns the server's answer to a merge into changes on the board, spread over time.
 * OnMAP_MERGE_ITEM finds the waiting plan, Match writes the server's items and elves into its
 * results, and ItemMerge takes the used inputs off the lists and starts Play. Play then runs the
 * steps of the plan through RecursiveItemMerge, where Settle and Create put the results in place,
 * and finishes with bubbles and the callback. Results must be matched before the replay starts,
 * since Create only makes what has server data.
 */
using CommonMap;
using Merge;

namespace Vantry.Game;

// What the server made of a merge is shown step by step.
public partial class ItemMgr
{
    /// <summary>
    /// The first two limits are inclusive: a player of level 9 can still get the tip, one of level
    /// 10 can't.
    /// </summary>
    private const int c_MergeTipsLevel = 9, c_MergeTipsTimes = 9, c_MergesBeforeTip = 5;

    // Merges that are being shown; they end with the board that they belong to.
    private readonly Scope m_Replays = new("Merges");

    /// <summary>A merge is being shown.</summary>
    public bool IsReplaying => m_Replays.Count > 0;

    private void OnMAP_MERGE_ITEM(S_MAP_MERGE_ITEM reply)
    {
        var context = GameEntry.Operation.Take<MergeContext>(reply.OperationCode);
        var plan = context?.ItemMergeInfo;
        // Gains count at once: whatever happens to the board meanwhile, they aren't lost.
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, null as int?, GameActionType.Merge);
        if (plan == null || !m_Merges.Remove(plan))
        {
            // The merge was taken back before the answer came, but the server has merged.
            MapMgr.Instance.ReloadMap();
            return;
        }
        Match(plan, reply);
        plan.BubbleInfos.AddRange(reply.AddBubble.Select(bubble =>
            BubbleMgr.Instance.AnalysisServerBubbleData(bubble, BubbleStart.Near(plan.MetaTile.Center).Position)));
        // Called after the last step, so the places stay subscribed until the products have been
        // created.
        ItemMerge(plan, () =>
        {
            UpdateItem(reply.ChangeItems);
            context!.SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
            if (reply.AddElf.Count > 0)
            {
                ElfListManager.Instance.ElfListFormRefresh(true, false);
            }
        });
    }

    /// <summary>Plays all steps of a merge that is confirmed.</summary>
    public void ItemMerge(ItemMergeInfo itemMergeInfo, Action onComplete)
    {
        // Used inputs leave the lists at once, so lookups no longer find them, but their entities
        // stay visible until their step releases them.
        foreach (var input in itemMergeInfo.Inputs.Where(static input => input.Leaves))
        {
            RemoveItem(input.Item, GameActionType.Merge, false);
        }
        m_Replays.Run(Play(itemMergeInfo, onComplete));
    }

    private IEnumerator<Wait> Play(ItemMergeInfo plan, Action onComplete)
    {
        try
        {
            yield return Wait.For(plan.StarSequence!);
            foreach (var wait in RecursiveItemMerge(plan, 0))
            {
                yield return wait;
            }
            plan.BubbleInfos.ForEach(static bubble => BubbleMgr.Instance.CreateBubble(bubble));
            onComplete();
        }
        finally
        {
            // Cut short, it leaves nothing behind that is used up.
            foreach (var input in plan.Inputs.Where(static input => input.Leaves))
            {
                // Also reached after a full run, when the steps have released these items already,
                // so Release has to bear a second call.
                input.Item.Release();
            }
        }
    }

    /// <summary>
    /// Plays one step and then calls itself for the next, passing each wait outward. The first step
    /// waits 0.05 + 0.2 = 0.25 seconds, a later one 0.12 more, so three steps take about 0.25 +
    /// 0.37 + 0.37 = 0.99 seconds after the star sequence.
    /// </summary>
    private IEnumerable<Wait> RecursiveItemMerge(ItemMergeInfo plan, int processIndex)
    {
        if (processIndex == plan.MergeProcess.Count)
        {
            yield break;
        }
        var step = plan.MergeProcess[processIndex];
        ItemMergePartnerInfo[] inputs = [.. plan.InputsOf(processIndex)];
        foreach (var input in inputs.Where(static input => input.Item.Info.Dead))
        {
            // Merging on dead land brings it back to life.
            input.Item.ImmediateHealingDeath();
        }
        if (processIndex > 0)
        {
            foreach (var input in inputs)
            {
                Gather(input.Item, plan.MetaTile);
            }
            yield return Wait.Seconds(0.12f);
            Effects.Play("ChainMergeEff", MapMgr.Instance.Root, plan.MetaTile.Center);
            PlayMergeSound(20003, processIndex, 6);
        }
        foreach (var input in inputs.Where(static input => input.Leaves))
        {
            input.Item.Release();
        }
        yield return Wait.Seconds(0.05f);
        Settle(plan, step, inputs);
        yield return Wait.Seconds(0.2f);
        // A chain counts as one merge, however many steps follow.
        if (processIndex == 0)
        {
            CountForMergeTips(step);
        }
        foreach (var wait in RecursiveItemMerge(plan, processIndex + 1))
        {
            yield return wait;
        }
    }

    // What stays makes room first, then everything takes the place that was planned for it.
    private void Settle(ItemMergeInfo plan, ItemMergeProcessInfo step, ItemMergePartnerInfo[] inputs)
    {
        ItemMergePartnerInfo[] kept = [.. inputs.Where(static input => !input.Leaves)];
        // CreateItem refuses an occupied place, so without this a product planned for such a tile
        // would fail and cause a reload of the map.
        foreach (var input in kept)
        {
            input.Item.VacateMetaTile();
        }
        Create(step.Products);
        if (step.Products.Find(static product => product.IsParticipateChainMerge) is { } passing)
        {
            ShowPassing(passing, plan.MetaTile.Center);
        }
        foreach (var input in kept)
        {
            // Timed updates of a merge item pause while it is merging; from here they go on.
            input.Item.SetIsMerging(false);
            input.Item.OccupyAndMoveToTargetTile(input.NewCoordX, input.NewCoordY);
        }
        Create(step.ExtraProducts);
        Create(step.GlassPots);
    }

    private void Create(IEnumerable<ItemMergeResultInfo> results)
    {
        foreach (var result in results)
        {
            // A result that Match left without data has neither and is passed over.
            if (result.ElfInfo is { } elf)
            {
                ElfMgr.Instance.CreateNewElf(elf);
            }
            else if (result.ItemInfo is { } item && CreateItem(item, true) == null)
            {
                // The server has this item but the board couldn't take it, so the map is loaded
                // anew.
                MapMgr.Instance.ReloadMap();
            }
        }
    }

    // Finds in the answer what was planned.
    private static void Match(ItemMergeInfo plan, S_MAP_MERGE_ITEM reply)
    {
        // A missing coordinate counts as 0, so X null and Y 3 give (0, 3). Places must not repeat,
        // because ToDictionary throws on a second equal key.
        var added = reply.AddItems.ToDictionary(static add => (add.X ?? 0, add.Y ?? 0), static add => add.Item);
        // A copy, because MatchElf takes elves out, while the count in the reply is still read
        // after the replay.
        List<ELF> elves = [.. reply.AddElf];
        foreach (var result in plan.MergeProcess.SelectMany(static step => step.Results)
            .Where(static result => result is { IsBubble: false } and not ItemMergeProductInfo { IsParticipateChainMerge: true }))
        {
            if (result.ConfigIdType == ConfigIdType.ElfId)
            {
                MatchElf(result, elves, plan.MetaTile.Center);
            }
            else if (result.ConfigIdType == ConfigIdType.ItemId)
            {
                MatchItem(result, added.GetValueOrDefault((result.CoordX, result.CoordY)), plan.MetaTile.Center);
            }
        }
    }

    private static void MatchElf(ItemMergeResultInfo result, List<ELF> elves, Vector3 start)
    {
        // Each elf serves one result. If two results want ConfigId 7 and elves 0 and 2 have it,
        // the first result takes elf 2 and the second elf 0.
        int i = elves.FindLastIndex(elf => elf.ConfigId == result.ConfigId);
        if (i < 0)
        {
            Log.Error($"从服务器传过来的数据中，缺少精灵配置id为 {result.ConfigId} 的精灵信息");
            return;
        }
        result.ElfInfo = ElfMgr.Instance.AnalysisServerElfData(elves[i]);
        result.ElfInfo?.Pos = start;
        elves.RemoveAt(i);
    }

    private static void MatchItem(ItemMergeResultInfo result, ITEM? server, Vector3 start)
    {
        if (server == null)
        {
            // A glass pot may be absent from the answer; that isn't logged, and no pot is created.
            if (result is not GlassPotInfo)
            {
                Log.Error(result is ItemMergeProductInfo ? "有一个合成必得物品的位置没有被后端传回来" : "有一个合成额外获得物品的位置没有被后端传回来");
            }
            return;
        }
        if (server.ConfigId != result.ConfigId)
        {
            Log.Error($"从服务器传过来的数据中，地块[{result.CoordX},{result.CoordY}]上的物品的配置id为 {server.ConfigId} ，但是前端存的是 {result.ConfigId}");
            return;
        }
        result.ItemInfo = AnalysisServerItemData(server);
        result.ItemInfo?.Pos = start;
    }

    // It is used up before it ever stands anywhere.
    private static void ShowPassing(ItemMergeProductInfo product, Vector3 place)
    {
        var shown = MapMgr.Instance.Root.Add(new SpriteNode(Sprites.Get(UIExtension.GetUIEntityAssetName(product.ConfigId)))
        {
            Layer = SortingLayers.Default, LocalPosition = place, LocalScale = new Vector3(0.6f, 0.6f, 1)
        });
        shown.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        // Full size is reached after 0.2 seconds and held for 0.1. The picture thus goes while the
        // next step is still gathering its inputs.
        shown.Scope.Delay(0.3f, shown.Destroy);
    }

    // Whoever merges three again and again may not know of five.
    private static void CountForMergeTips(ItemMergeProcessInfo step)
    {
        var guide = GuideManager.Instance;
        if (UserDataManager.Instance.GetLevel() > c_MergeTipsLevel || SettingManager.NormalMergeTipsPopTimes > c_MergeTipsTimes)
        {
            return;
        }
        // Four or more partners set the count back to 0. Five smaller merges in a row bring it to
        // 5 and open the tip, unless mergeTipTimes is above 0.
        guide.mergeTimes = step.Partners.Count > 3 ? 0 : guide.mergeTimes + 1;
        if (guide.mergeTimes >= c_MergesBeforeTip && guide.mergeTipTimes <= 0)
        {
            GameEntry.UIPopupMgr.AddPopup(new UIPopupParams(UIFormId.MergeTipsForm));
        }
    }
}
