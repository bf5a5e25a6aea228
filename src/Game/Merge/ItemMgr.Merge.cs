/*
 * Turns a thing and its claimed partners into a plan of one or more steps and sends that to the
 * server. Merge builds the plan, starts the opening animation and, if a step may bring copies or
 * extras, first asks what the draw gives; OnGET_PRE_PARAMS adds those products. Send then finds
 * places for what is made and what stays, and describes the whole plan in one request. m_Plans
 * holds the plan from the start until it is answered, fails or the board is reset, so a late
 * answer can be told from a valid one.
 */
using Merge;

namespace Vantry.Game;

public partial class ItemMgr
{
    /// <summary>
    /// The first four are the Type of a product in the merge request, the last two the Type of a
    /// condition in the request for draws.
    /// </summary>
    private const int c_Bubble = 1, c_Placed = 2, c_UsedByNextStep = 3, c_Elf = 4, c_Copies = 1, c_Extras = 2;

    // Plans that wait for their answer. One that isn't here any more was taken back, or belongs to a map that was left.
    private readonly HashSet<ItemMergeInfo> m_Plans = [];

    /// <summary>Merges a thing with the partners that it has claimed.</summary>
    public void Merge(ItemCtrl item)
    {
        var plan = PlanMerge(item);
        m_Plans.Add(plan);
        foreach (var input in plan.Inputs)
        {
            // Set before anything is sent, so that Tick, taps and CanRemoveItem leave the inputs
            // alone. Settle clears it for what stays, OnItemMergeFailure for all inputs.
            input.Item.IsMerging = true;
        }
        PlayItemMergeStartAnim(plan);
        var conditions = ConditionsOf(plan);
        // Without a draw the plan is complete and goes out now. Otherwise OnGET_PRE_PARAMS sends
        // it once the drawn products are in.
        if (conditions.Count == 0)
        {
            Send(plan);
            return;
        }
        var request = new C_GET_PRE_PARAMS { Token = UserDataManager.Instance.GetToken(), ClientId = 1, OperationCode = GameEntry.Operation.Keep(plan) };
        request.ConditionList.AddRange(conditions);
        GameEntry.WebSocket.SendAsync(ProtoDef.GET_PRE_PARAMS, request, ProtoCheckType.CallBackType, () => OnItemMergeFailure(plan));
    }

    /// <summary>
    /// Needs at least one partner, since the first one tells what is being merged. Works on a copy
    /// of the partners, as the claims are cleared at the end.
    /// </summary>
    private static ItemMergeInfo PlanMerge(ItemCtrl item)
    {
        bool isMerge5 = SettingManager.Instance.Five_MergerSetting;
        ItemCtrl[] partners = [.. item.MergePartners];
        var merged = partners[0].Info.ItemDef;
        var (fives, threes) = MergeRules.TallyMergeOutputs(partners.Length + 1, isMerge5);
        // If 7 things give one five and no three, 5 are used: the first 5 of the 6 partners go,
        // the last partner and the dragged thing stay, and 2 products come. The dragged thing goes
        // only when the number used equals the number of things, because the partners are used up
        // first.
        int used = fives * 5 + threes * 3;
        // When something is left over, the dragged thing always stays.
        var plan = new ItemMergeInfo(item.TargetMetaTile ?? item.MetaTile!, new ItemMergePartnerInfo(item, used == partners.Length + 1));
        plan.MergeProcess.Add(new ItemMergeProcessInfo(merged, [.. partners.Select((partner, i) => new ItemMergePartnerInfo(partner, i < used))],
            threes + fives * 2));
        if (SettingManager.Instance.Continuous_MergerSetting)
        {
            FindChainMerge(plan, isMerge5);
        }
        item.ClearMergePartners();
        return plan;
    }

    // The first product merges on with its like around the place, as long as there are enough.
    private static void FindChainMerge(ItemMergeInfo plan, bool isMerge5)
    {
        // Gathers what the search finds, also in the last round that falls short, so that the
        // reservations can be released together at the end.
        List<ItemCtrl> claimed = [];
        // Looks at the first product of the newest step, so each round that adds a step moves the
        // search on to what that step makes. It stops at a product without a row or one that can't
        // merge.
        while (plan.MergeProcess[^1].Products is [var product, ..]
            && GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(product.ConfigId) is { Mergable: true } row)
        {
            List<ItemCtrl> more = [];
            plan.MetaTile.RecursiveFindMergePartners(row.ID, more, plan.Initiator.Item);
            claimed.AddRange(more);
            // The product itself is one of the things: 4 found make five, 2 found make three.
            if (more.Count < (isMerge5 ? 4 : 2))
            {
                break;
            }
            // From here on the product is input for the next step. Describe sends it without
            // coordinates, and Settle only shows it in passing.
            product.IsParticipateChainMerge = true;
            var (fives, threes) = MergeRules.TallyMergeOutputs(more.Count + 1, isMerge5);
            int used = fives * 5 + threes * 3;
            // One of the used things is the product, so one fewer is taken from those found. With
            // 6 found and one five, the first 4 go with the product and 2 stay.
            plan.MergeProcess.Add(new ItemMergeProcessInfo(row, [.. more.Select((item, i) => new ItemMergePartnerInfo(item, i + 1 < used))],
                threes + fives * 2));
        }
        claimed.ForEach(static item => item.ReleaseMergeReservation());
    }

    // What the server draws by chance: copies of products, and products beyond the usual ones.
    private static List<C_GET_PRE_PARAM_CONDITION> ConditionsOf(ItemMergeInfo plan)
    {
        List<C_GET_PRE_PARAM_CONDITION> conditions = [];
        foreach (var step in plan.MergeProcess)
        {
            // Copies are asked for once per step with the number of products, extras once per
            // product: a step with 3 products gives one condition with Count 3 and three without a
            // count.
            if (step.Merged is { HasCombosObj1: true, CopyChance: > 0 })
            {
                conditions.Add(new C_GET_PRE_PARAM_CONDITION { Type = c_Copies, ConfigId = (uint)step.Merged.ID, Count = (uint)step.ProductNum });
            }
            if (step.Merged.CheckExtraCombos)
            {
                conditions.AddRange(Enumerable.Range(0, step.ProductNum)
                    .Select(_ => new C_GET_PRE_PARAM_CONDITION { Type = c_Extras, ConfigId = (uint)step.Merged.ID }));
            }
        }
        return conditions;
    }

    private void OnGET_PRE_PARAMS(S_GET_PRE_PARAMS reply)
    {
        // A plan that has left m_Plans is dropped without reloading the board: up to here the
        // server was asked only for draws, not for a merge.
        if (reply.ClientId != 1 || GameEntry.Operation.Take<ItemMergeInfo>(reply.OperationCode) is not { } plan || !m_Plans.Contains(plan))
        {
            return;
        }
        foreach (var result in reply.PreParams)
        {
            // The result is matched to a step by the id of what that step merges, not by its order
            // in the reply.
            if (plan.MergeProcess.Find(step => step.Merged.ID == (int)result.ConfigId) is not { } step)
            {
                continue;
            }
            if (result.Type == c_Copies)
            {
                int jar = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyJarID;
                // A missing quantity adds no jar. The copy id marks these products, so that
                // FindPlaces can drop the ones that find no room.
                step.Products.AddRange(Enumerable.Range(0, result.Quantity ?? 0).Select(_ => new ItemMergeProductInfo(jar, copyPreParamId: result.PreParamId)));
            }
            // Read for results of both types. The draw's id goes along with each product, so that
            // the merge request can name the draw it came from.
            foreach (var reward in result.MergeExtraReward)
            {
                step.Products.AddRange(Enumerable.Range(0, (int)reward.Quantity)
                    .Select(_ => new ItemMergeProductInfo((int)reward.ConfigId, result.PreParamId)));
            }
        }
        Send(plan);
    }

    private void Send(ItemMergeInfo plan)
    {
        // Must come before the descriptions below, which read the coordinates and bubble marks
        // that it sets. The product lists have to be complete by now, or a late one would go out
        // without a place.
        FindPlaces(plan);
        var request = new C_MAP_MERGE_ITEM
        {
            Token = UserDataManager.Instance.GetToken(), IsMerge5 = SettingManager.Instance.Five_MergerSetting, OperationCode = GameEntry.Operation.Keep(plan)
        };
        foreach (var step in plan.MergeProcess)
        {
            var process = new C_MAP_MERGE_ITEM_PROCESS();
            // The dragged thing is an input of the first step only; in later steps the product
            // passed on takes its part.
            if (request.Process.Count == 0)
            {
                process.MergeItems.Add(Describe(plan.Initiator));
            }
            process.MergeItems.AddRange(step.Partners.Select(Describe));
            process.MergeResult.AddRange(step.Products.Select(Describe));
            request.Process.Add(process);
        }
        GameEntry.WebSocket.SendAsync(ProtoDef.MAP_MERGE_ITEM, request, ProtoCheckType.CallBackType, () => OnItemMergeFailure(plan));
    }

    /// <summary>
    /// Type 2 is what stays but found no room, 1 what is used up, 3 what stays on the board. Only
    /// the last has new coordinates to send.
    /// </summary>
    private static C_MAP_MERGE_ITEM_PROCESS_ORIGINAL Describe(ItemMergePartnerInfo input)
    {
        var original = new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
        {
            ItemId = input.Item.Info.ItemId, ConfigId = (uint)input.Item.Info.DefId, Type = input.IsBubble ? 2u : input.IsDestroy ? 1u : 3u
        };
        if (original.Type == 3)
        {
            (original.NewX, original.NewY) = (input.NewCoordX, input.NewCoordY);
        }
        return original;
    }

    /// <summary>
    /// Being used by the next step goes before being in a bubble, and only a placed item carries
    /// coordinates. Products that are neither elves nor items get type 0.
    /// </summary>
    private static C_MAP_MERGE_PROCESS_RESULT Describe(ItemMergeProductInfo product)
    {
        var result = new C_MAP_MERGE_PROCESS_RESULT
        {
            ConfigId = (uint)product.ConfigId, ExtraPreParamId = product.ExtraPreParamId, CopyPreParamId = product.CopyPreParamId,
            Type = product.ConfigIdType switch
            {
                ConfigIdType.ElfId => c_Elf,
                ConfigIdType.ItemId => product.IsParticipateChainMerge ? c_UsedByNextStep : product.IsBubble ? c_Bubble : (uint)c_Placed,
                _ => 0
            }
        };
        if (result.Type == c_Placed)
        {
            (result.X, result.Y) = (product.CoordX, product.CoordY);
        }
        return result;
    }

    // The usual products first, then what stays, then what came by chance, each as near to the merge as it gets. While a step looks, what goes
    // into it is off the board.
    private static void FindPlaces(ItemMergeInfo plan)
    {
        // Remembers where the inputs stood. They are lifted only for the search, since the board
        // has to keep them until the answer comes.
        List<(ItemCtrl Item, MetaTile Place)> lifted = [];
        foreach (var step in plan.MergeProcess)
        {
            ItemMergePartnerInfo[] inputs = step == plan.MergeProcess[0] ? [plan.Initiator, .. step.Partners] : [.. step.Partners];
            foreach (var input in inputs)
            {
                lifted.Add((input.Item, input.Item.MetaTile!));
                // Frees the tile for this step's products and for later ones. Inputs of later
                // steps still stand, so this step can't be given their land before they are gone
                // in the replay too.
                input.Item.MetaTile!.Vacate(input.Item);
            }
            Place(step.Products.Take(step.UsualNum));
            foreach (var input in inputs.Where(static input => !input.IsDestroy))
            {
                // What stays looks for a place like a new thing and may end up elsewhere, or in a
                // bubble when there is none.
                input.IsBubble = !Reserve(input.Item.Info.W, input.Item.Info.H, out input.NewCoordX, out input.NewCoordY);
            }
            Place(step.Products.Skip(step.UsualNum));
            // A copy that finds no room isn't made.
            step.Products.RemoveAll(static product => product is { IsBubble: true, CopyPreParamId: not "" });
        }
        // The plan now holds the new places, and the tiles get their old occupants back.
        lifted.ForEach(static each => each.Place.OccupyTile(each.Item));

        void Place(IEnumerable<ItemMergeProductInfo> products)
        {
            foreach (var product in products.Where(static product => product.NeedsPlace))
            {
                var row = GameEntry.ConfigTable.Tables.DTItemDef[product.ConfigId];
                product.IsBubble = !Reserve(row.W, row.H, out product.CoordX, out product.CoordY);
            }
        }

        bool Reserve(int width, int height, out int x, out int y)
        {
            var place = TileMgr.Instance.GetNearbyEmptyMetaTile(plan.MetaTile, -1, width, height);
            (x, y) = (place?.CoordXLowerLeft ?? 0, place?.CoordYLowerLeft ?? 0);
            if (place != null)
            {
                // Keeps the next search from finding the same place. The tile is noted in the plan
                // because Settle or OnItemMergeFailure has to give it up again.
                place.SubscribeMetaTile();
                plan.SubscribeMetaTiles.Add(place);
            }
            return place != null;
        }
    }

    private void PlayItemMergeStartAnim(ItemMergeInfo plan)
    {
        var step = plan.MergeProcess[0];
        // The dragged thing isn't among the partners, so more than 3 partners means five things or
        // more.
        bool isFive = step.Partners.Count > 3;
        foreach (var input in step.Partners.Prepend(plan.Initiator))
        {
            input.Item.Entity?.MoveOver(plan.MetaTile.Center, 0.1f);
        }
        // Starts just after the 0.1 second move has ended. It is kept in the plan because Replay
        // waits for it and a failed merge ends it.
        plan.StarSequence = m_Replays.Delay(0.12f, () =>
        {
            Effects.Play(isFive ? "MergeFiveEff" : "MergeEff", MapMgr.Instance.Root, plan.MetaTile.Center);
            PlayMergeSound(isFive ? 20002 : 20001, step.Merged.Level, 8);
            foreach (var input in step.Partners.Prepend(plan.Initiator).Where(static input => input.Leaves))
            {
                input.Item.HideEntity();
            }
        });
    }

    // The rows name the first of a row of files; the others are a little higher each.
    private static void PlayMergeSound(int soundId, int step, int files)
    {
        // Replaces the last character of the name, so the row's name must end in a single digit.
        // With 8 files, a name ending in 1 ends in 3 for step 3, in 8 for step 12 and in 1 for
        // step 0.
        var row = GameEntry.ConfigTable.Tables.DTSound[soundId];
        string name = row.AssetName[..^1] + Math.Clamp(step, 1, files).ToString(System.Globalization.CultureInfo.InvariantCulture);
        GameEntry.Sound.PlaySound(AssetUtility.GetSoundAssetPath(name), "Sound", new PlaySoundParams { VolumeInSoundGroup = row.Volume });
    }
}
