/*
 * Handles the way through a stage: handing in keys, entering with elves, acting on the board and
 * winning. StagesData holds the lasting progress, such as the keys, the stages won, the stage
 * entered and the ticket clock. Unlock opens the stages once the keys are complete, and Enter then
 * takes tickets, moves the elves and records the stage. The board requests reach their stage
 * through StageLevel.Of, and Fill closes it when the last outline is filled. A schedule set up in
 * the constructor gives tickets back over time.
 */
using Stage;
using COORD = CommonMap.COORD;

namespace Vantry.Server;

/// <summary>Entering stages, and the requests that are made in one.</summary>
internal sealed class Stages : Feature
{
    /// <summary>
    /// For moves of this type the board gets the requested coordinate. For others it gets null.
    /// </summary>
    private const int c_AtPlace = 1;

    public Stages()
    {
        OnQuery<C_STAGE_INFO, S_STAGE_INFO>(Info);
        OnCommand<C_STAGE_UNLOCK, S_STAGE_UNLOCK>(Unlock);
        OnCommand<C_STAGE_MAP, S_STAGE_MAP>(Enter);
        // Only the elves change here. The stage stays entered, with its state kept.
        OnCommand<C_STAGE_ELF_RETURN, S_STAGE_ELF_RETURN>(
            static (player, _) => new S_STAGE_ELF_RETURN { Resource = new RESOURCE { ChangeElfs = { SendElvesHome(player) } } }
        );
        OnCommand<C_STAGE_ITEM_MOVE, S_STAGE_ITEM_MOVE>(Move);
        OnCommand<C_GET_STAGE_PRE_PARAMS, S_GET_STAGE_PRE_PARAMS>(DrawExtras);
        OnCommand<C_STAGE_MERGE_ITEM, S_STAGE_MERGE_ITEM>(MergeThings);
        OnCommand<C_STAGE_OPEN_BUBBLE, S_STAGE_OPEN_BUBBLE>(OpenBubble);
        OnCommand<C_STAGE_UNLOCK_FOG, S_STAGE_UNLOCK_FOG>(static (player, request) => StageLevel.Of(player).LiftFog(request.FogId));
        OnCommand<C_STAGE_UNLOCK_CLOUD, S_STAGE_UNLOCK_CLOUD>(
            static (player, request) => StageLevel.Of(player).RemoveClouds(request.CloudId, request.ItemIds)
        );
        OnCommand<C_STAGE_UNLOCK_COPY_ITEM, S_STAGE_UNLOCK_COPY_ITEM>(BuyCopy);
        // The client may still report the work of an elf after the stage was won, or the elves were called home. Then there is nothing to harvest.
        OnCommand<C_STAGE_HARVEST_FINISH, S_STAGE_HARVEST_FINISH>(
            static (player, request) =>
                new S_STAGE_HARVEST_FINISH
                {
                    Resource = ElvesInStage(player).Any() ? StageLevel.Of(player).Harvest(request.X, request.Y) : new RESOURCE(),
                }
        );
        OnCommand<C_STAGE_FILL_ITEM, S_STAGE_FILL_ITEM>(Fill);
        // Lets Player.Give hand out stage items. Each is created on the board of the current stage
        // without a place, so it is reported as waiting for one. The query is lazy, and AddRange
        // runs it once, so exactly count items are created.
        OnGive(
            ConfigIdType.StageItemId,
            static (player, id, count, resource) =>
            {
                var board = StageLevel.Of(player).Board;
                resource.WaitPlaceStageItems.AddRange(Enumerable.Range(0, count).Select(_ => StageLevel.Describe(board.Create(id))));
            }
        );
        // The first function tells when the next ticket is due, or 0 while the stages are closed
        // or the tickets are full. The second grants one ticket and pushes it to the client.
        Schedule(
            static player =>
                player.Get<StagesData>().IsOpen && player[CurrencyType.StageTicket] < StageRules.MaxTickets ? NextTicket(player) : 0,
            static player =>
            {
                // The clock moves on to the time the ticket was due, not to now, so a late run
                // loses nothing. With a delay of 600 and a clock at 1000, a run at 2300 sets 1600,
                // and the next ticket is due at 2200, which has already passed.
                player.Get<StagesData>().TicketAt = NextTicket(player);
                var push = new GameExpand.S_RESOURCE_PUSH { Resource = new RESOURCE() };
                player.Give((int)CurrencyType.StageTicket, 1, push.Resource);
                player.Pushes.Add(push);
            }
        );
    }

    /// <summary>
    /// Draws the random results before the merge is made. MergeThings uses them up later through
    /// Merging. The messages are converted by writing and parsing their bytes, so the stage and
    /// island types must agree in field numbers and wire types, while names don't matter.
    /// </summary>
    private static S_GET_STAGE_PRE_PARAMS DrawExtras(Player player, C_GET_STAGE_PRE_PARAMS request) =>
        new()
        {
            // The messages have the same fields as those for merges on the island.
            OperationCode = request.OperationCode,
            ClientId = request.ClientId,
            PreParams =
            {
                Merging
                    .Draw(
                        player,
                        [
                            .. request.ConditionList.Select(static each =>
                                Merge.C_GET_PRE_PARAM_CONDITION.Parser.ParseFrom(each.ToByteArray())
                            ),
                        ]
                    )
                    .Select(static each => S_GET_STAGE_PRE_PARAM_RESULT.Parser.ParseFrom(each.ToByteArray())),
            },
        };

    private static S_STAGE_UNLOCK_COPY_ITEM BuyCopy(Player player, C_STAGE_UNLOCK_COPY_ITEM request)
    {
        var stage = StageLevel.Of(player);
        var reply = stage.ReleaseCopy(stage.Board.Get(request.ItemId), request.AfterCoord);
        reply.OperationCode = request.OperationCode;
        return reply;
    }

    /// <summary>
    /// The query is lazy and looks at the positions anew on each use. Code that changes positions
    /// while going through it must copy it first.
    /// </summary>
    public static IEnumerable<ELF> ElvesInStage(Player player) => player.Data.Elfs.Where(static elf => elf.Position == Map.Stage);

    /// <summary>
    /// Works out the due time from TicketAt, and also writes the capped value back, so the call
    /// changes saved data.
    /// </summary>
    private static int NextTicket(Player player)
    {
        var data = player.Get<StagesData>();
        data.TicketAt = World.CapAtNow(data.TicketAt);
        return data.TicketAt + World.Tables.DTGlobalConstant.Data.StageTicketReplyCD;
    }

    private static S_STAGE_INFO Info(Player player, C_STAGE_INFO request)
    {
        var data = player.Get<StagesData>();
        return new S_STAGE_INFO
        {
            StageId = World
                .Tables.DTStageList.DataList.Select(static row => row.ID)
                .Order()
                .FirstOrDefault(id => StageRules.IsOpen(World.Tables, data.Won, id)),
            WinStageIds = { data.Won },
            Unlock = data.IsOpen ? 1 : 0,
            ItemConfigIds = { data.Keys },
        };
    }

    private static S_STAGE_UNLOCK Unlock(Player player, C_STAGE_UNLOCK request)
    {
        var data = player.Get<StagesData>();
        // The rewards go by the number of keys handed in, not by which key it was. With three
        // keys, entries 0 to 2 belong to the keys and entry 3 to the opening, so the list needs
        // one entry more than there are keys.
        var rewards = World.Tables.DTGlobalConstant.Data.UnlockStageReward;
        var reply = new S_STAGE_UNLOCK { Type = request.Type, Resource = new RESOURCE() };
        if (request.Type == StageDoorAction.HandInKey)
        {
            var key = player.Island.Get(request.ItemId);
            // The key must be one that is asked for, not handed in yet, on land and not locked.
            // The second test keeps a kind from being rewarded twice and from counting twice
            // towards the opening.
            Refused.Unless(
                StageRules.Keys.Contains((int)key.ConfigId)
                    && !data.Keys.Contains((int)key.ConfigId)
                    && key is { Location: ItemLocation.OnLand, Lock: not true },
                Refusal.Mismatch,
                $"Item '{key.ItemId}' isn't one of the missing keys, or can't be used now."
            );
            player.Island.Remove(key);
            reply.Resource.DeleteItemIds.Add(key.ItemId);
            // Has to come before the reward, whose index is the new count minus one: the first key
            // gives entry 0.
            data.Keys.Add((int)key.ConfigId);
            player.Give(rewards[data.Keys.Count - 1], 1, reply.Resource);
        }
        else
        {
            Refused.Unless(
                request.Type == StageDoorAction.Open && data.Keys.Count == StageRules.Keys.Length,
                Refusal.Condition,
                $"The stages open with {StageRules.Keys.Length} keys, and the player has handed in {data.Keys.Count}."
            );
            // Opening again passes the check above, but neither repeats the reward nor restarts
            // the ticket clock.
            if (!data.IsOpen)
            {
                data.IsOpen = true;
                data.TicketAt = World.Now;
                player.Give(rewards[StageRules.Keys.Length], 1, reply.Resource);
            }
        }

        reply.Unlock = data.IsOpen ? 1 : 0;
        reply.ItemConfigIds.AddRange(data.Keys);
        return reply;
    }

    // If the request names no elves, those who are still in the stage go on, or the player goes alone.
    private static S_STAGE_MAP Enter(Player player, C_STAGE_MAP request)
    {
        var data = player.Get<StagesData>();
        var row = World.Tables.DTStageList.GetOrDefault(request.StageId);
        // This also refuses unknown stage IDs, so row isn't null further down.
        Refused.Unless(
            data.IsOpen && row != null && StageRules.IsOpen(World.Tables, data.Won, row.ID),
            Refusal.Condition,
            $"Stage {request.StageId} isn't open to the player."
        );
        var resource = new RESOURCE();
        if (request.ElfIds.Count > 0)
        {
            // An elf named twice counts once, both for the limit and for the tickets.
            ELF[] elves = [.. request.ElfIds.Distinct().Select(id => Elves.Get(player, id))];
            Refused.Unless(
                elves.Length <= row!.ElfCount && !ElvesInStage(player).Any(),
                Refusal.NotEnough,
                $"Up to {row.ElfCount} elves can go to the stage together, and only if none are in a stage already."
            );
            Refused.Unless(
                Array.TrueForAll(
                    elves,
                    static elf => elf is { Position: 0 or Map.Island, Capacity: > 0, Action: Elves.Idle or Elves.Interacting }
                ),
                Refusal.NotNow,
                "The elves must be on the island, have no work, and have strength left."
            );
            // Nothing is regained while the tickets are full, so the clock may be far behind. It
            // has to restart before the payment brings the number below the maximum. With a delay
            // of 600, a clock left at 1000 and a start at 5000, the next ticket would otherwise be
            // due at 1600, long past.
            if (player[CurrencyType.StageTicket] >= StageRules.MaxTickets)
            {
                data.TicketAt = World.Now;
            }

            // Each elf costs one ticket. Going on with elves already there, or going alone, skips
            // this block and costs nothing.
            player.Pay(CurrencyType.StageTicket, elves.Length, resource);
            foreach (var elf in elves)
            {
                elf.Position = Map.Stage;
                // Elves that were interacting are accepted too, so their action is reset here.
                elf.Action = Elves.Idle;
                ItemGenerators.ReleaseItemsOf(player, elf);
            }
        }

        ElfHomes.CatchUp(player);
        // StageLevel.Of takes only the player, so the stage has to be recorded before the call.
        data.Entered = row!.ID;
        var reply = StageLevel.Of(player).Describe();
        reply.Resource = resource;
        // Lists the elves who came now as well as those who had stayed in the stage.
        reply.Elfs.AddRange(ElvesInStage(player));
        return reply;
    }

    private static ELF[] SendElvesHome(Player player)
    {
        // The copy is needed because the query filters by position. After the change it would find
        // nobody, and the caller needs the elves for its reply.
        ELF[] elves = [.. ElvesInStage(player)];
        Array.ForEach(elves, static elf => elf.Position = Map.Island);
        return elves;
    }

    private static S_STAGE_ITEM_MOVE Move(Player player, C_STAGE_ITEM_MOVE request)
    {
        var board = StageLevel.Of(player).Board;
        var reply = new S_STAGE_ITEM_MOVE { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        // The board gets the whole batch in one call, as pairs of item and target. It may return a
        // bubble, which the client must then be told about.
        var bubble = board.Move([
            .. request.MoveItem.Select(move => (board.Get(move.BeforeItemId), move.Type == c_AtPlace ? move.AfterCoord : null)),
        ]);
        if (bubble != null)
        {
            reply.Resource.AddBubble.Add(bubble);
        }

        return reply;
    }

    /// <summary>
    /// Merges one group of equal items. The request is checked in full before the inputs are
    /// lifted. Then each result is produced, the inputs are settled and loose products go into a
    /// bubble.
    /// </summary>
    private static S_STAGE_MERGE_ITEM MergeThings(Player player, C_STAGE_MERGE_ITEM request)
    {
        Refused.Unless(
            request.Process.Count == 1 && request.IsMerge5 != true,
            Refusal.Mismatch,
            "In stages there are only single merges of three."
        );
        var board = StageLevel.Of(player).Board;
        var step = Merge.C_MAP_MERGE_ITEM_PROCESS.Parser.ParseFrom(request.Process[0].ToByteArray());
        ITEM[] inputs = [.. step.MergeItems.Select(each => board.Get(each.ItemId))];
        // The first input decides the kind, and the check below holds the others to it. An empty
        // merge looks up ID 0, and is refused like an unknown kind if the table has no such row.
        var row =
            World.Tables.DTStageItemDef.GetOrDefault((int)(inputs.FirstOrDefault()?.ConfigId ?? 0))
            ?? throw new Refused(Refusal.Mismatch, "The merge names no items, or unknown ones.");
        Refused.Unless(
            StageRules.IsMergable(row, Vip.LevelOf(player), Sky.WeatherOf(player)?.DayNight)
                && Array.TrueForAll(inputs, input => input.Location == ItemLocation.OnLand && input.ConfigId == row.ID),
            Refusal.Mismatch,
            "The items are of different kinds, aren't on land, or can't be merged."
        );
        Merging.Check(step, inputs, row, isMerge5: false, hasPrevious: false);
        // Must come before the loop, since Produce puts new items on the board while the inputs
        // are settled only in ApplyInputs.
        Array.ForEach(inputs, board.Lift);
        Merging.ReportMerge(player, row.ID, inputs.Length, isMerge5: false);
        // Only inputs of type 1 are reported as deleted, not all that took part.
        var resource = new RESOURCE
        {
            DeleteStageItemIds = { step.MergeItems.Where(static each => each.Type == 1).Select(static each => each.ItemId) },
        };
        // Shared by the next steps: Produce adds the products without a place, ApplyInputs
        // receives the list, and PackIntoBubble gets it last.
        List<ITEM> packed = [];
        foreach (var result in step.MergeResult)
        {
            Produce(player, board, result, row, MergeRules.ProductCount(inputs.Length, isMerge5: false), resource, packed);
        }

        Merging.ApplyInputs(board, step, inputs, packed);
        // Belongs after the loop, in which Produce takes the products through Merging.
        Merging.EndDraws(player, row);
        if (board.PackIntoBubble(packed) is { } bubble)
        {
            resource.AddStageBubble.Add(StageLevel.Describe(bubble));
        }

        return new S_STAGE_MERGE_ITEM { OperationCode = request.OperationCode, Resource = resource };
    }

    /// <summary>
    /// Carries out one result of a merge. It can end in nothing, in a gift outside the stage, in an
    /// item on the board, or in an item added to packed.
    /// </summary>
    private static void Produce(
        Player player,
        Board board,
        Merge.C_MAP_MERGE_PROCESS_RESULT result,
        DRStageItemDef merged,
        int products,
        RESOURCE resource,
        List<ITEM> packed
    )
    {
        int id = Merging.TakeProduct(player, result, merged, products);
        if (id == 0)
        {
            return;
        }

        // Things that aren't from the stage are given on the island.
        if (World.Tables.DTStageItemDef.GetOrDefault(id) == null)
        {
            player.Give(id, 1, resource);
            return;
        }

        // Stands below the gift above, which needs no place on the board, and before the creation,
        // so no item is made for a wrong type.
        Refused.Unless(
            result.Type is MergeProduct.InBubble or MergeProduct.Placed,
            Refusal.Mismatch,
            "The product of a merge must have a place, or go into a bubble."
        );
        var item = board.Create(id, result.Type == MergeProduct.Placed ? new COORD { X = result.X, Y = result.Y } : null);
        // Message strings are empty, not null, if unset. The ID set here comes from the kind that
        // was merged, not from the product.
        if (result.CopyPreParamId != "")
        {
            item.ItemConfigId = (uint)merged.CombosObj1;
        }

        // A placed item is reported at once. One for the bubble is reported by MergeThings,
        // together with its bubble.
        if (result.Type == MergeProduct.Placed)
        {
            resource.AddStageItems.Add(StageLevel.Describe(item));
        }
        else
        {
            packed.Add(item);
        }
    }

    private static S_STAGE_OPEN_BUBBLE OpenBubble(Player player, C_STAGE_OPEN_BUBBLE request)
    {
        var (left, items) = StageLevel
            .Of(player)
            .Board.OpenBubble(
                request.BubbleId,
                request.Coord.Select(static coord => (coord.BubbleItemIndex, new COORD { X = coord.X, Y = coord.Y }))
            );
        // The reply tells both sides of the change: what is left of the bubble, and the items that
        // now stand on the board.
        return new S_STAGE_OPEN_BUBBLE
        {
            OperationCode = request.OperationCode,
            ChangeBubble = StageLevel.Describe(left),
            Resource = new RESOURCE { AddStageItems = { items.Select(StageLevel.Describe) } },
        };
    }

    // Filling the last outline wins the stage. The player gets the reward, and the elves go home.
    private static S_STAGE_FILL_ITEM Fill(Player player, C_STAGE_FILL_ITEM request)
    {
        // Kept in a variable because the code below still needs its row after the stage has been
        // removed from the player's data.
        var stage = StageLevel.Of(player);
        var reply = stage.FillOutline(request.X, request.Y, stage.Board.Get(request.ItemId));
        if (reply.IsVictory)
        {
            var data = player.Get<StagesData>();
            // Has to come before the chapter check, which counts this stage as won.
            data.Won.Add(stage.Row.ID);
            data.Stages.Remove(stage.Row.ID);
            data.Entered = 0;
            SendElvesHome(player);
            player.Give(stage.Row.StageReward, 1, reply.Resource);
            player.ReportDeed(Condition.Stage, stage.Row.ID);
            // The chapter is complete if no stage of it is missing from Won. In a chapter of
            // stages 4, 5 and 6 with 4 and 5 won, winning 6 reports it.
            if (World.Tables.DTStageList.DataList.TrueForAll(row => row.ChapterID != stage.Row.ChapterID || data.Won.Contains(row.ID)))
            {
                player.ReportDeed(Condition.StageChapter, stage.Row.ChapterID);
            }
        }

        return reply;
    }
}
