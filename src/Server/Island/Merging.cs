using Merge;

namespace Vantry.Server;

/// <summary>Merging: the client plans where everything goes, and the server checks the plan against the rules.</summary>
internal sealed class Merging : Feature
{
    private const int c_MaxKeptDraws = 100;
    private const int c_MaxConditions = 400;
    private const int c_MaxProductsPerCondition = 100;
    private const int c_MaxSteps = 49;

    /// <summary>How many seconds a copy stays.</summary>
    public const int CopyLifeSeconds = World.Hour;

    public Merging()
    {
        OnCommand<C_GET_PRE_PARAMS, S_GET_PRE_PARAMS>(
            static (player, request) =>
                new S_GET_PRE_PARAMS
                {
                    OperationCode = request.OperationCode,
                    ClientId = 1,
                    PreParams = { Draw(player, request.ConditionList) },
                }
        );
        OnCommand<C_MAP_MERGE_ITEM, S_MAP_MERGE_ITEM>(Merge);
    }

    /// <summary>Draws at random what a planned merge brings besides its product. The plan then refers to the draws by their ids.</summary>
    public static List<S_GET_PRE_PARAM_RESULT> Draw(Player player, IReadOnlyCollection<C_GET_PRE_PARAM_CONDITION> conditions)
    {
        Refused.Unless(
            conditions.Count <= c_MaxConditions,
            Refusal.Mismatch,
            $"A merge may ask for {c_MaxConditions} draws, not {conditions.Count}."
        );
        // Draws of plans that were given up are removed when there are too many. The latest are kept, for their merges may be on their way.
        foreach (
            string old in player
                .Data.Drawn.Keys.OrderByDescending(static id => id.Length)
                .ThenByDescending(static id => id, StringComparer.Ordinal)
                .Skip(c_MaxKeptDraws)
                .ToArray()
        )
        {
            player.Data.Drawn.Remove(old);
        }

        List<S_GET_PRE_PARAM_RESULT> results = [];
        Dictionary<int, KindDraws> drawsByKind = [];
        foreach (var condition in conditions)
        {
            var row = World.ItemRowOf(condition.ConfigId);
            int count = (int)Math.Min(condition.Count, c_MaxProductsPerCondition);
            // Each kind of item has its own seed, so asking again or for other items doesn't change the result.
            if (!player.Data.Luck.TryGetValue(row.ID, out int seed))
            {
                seed = Random.Shared.Next();
                player.Data.Luck[row.ID] = seed;
            }

            if (!drawsByKind.TryGetValue(row.ID, out var draws))
            {
                draws = new KindDraws(seed);
                drawsByKind.Add(row.ID, draws);
            }

            // What is drawn for the tenth product only counts in a merge with ten.
            var drawn = new DrawnData { MergedId = row.ID };
            var result = new S_GET_PRE_PARAM_RESULT
            {
                Type = condition.Type,
                ConfigId = condition.ConfigId,
                PreParamId = player.NewId(),
            };
            if (condition.Type == MergeDrawKind.Copies)
            {
                int copies = Enumerable.Range(0, count).Count(_ => draws.CopyRandom.NextSingle() < row.CopyChance);
                result.Quantity = copies;
                drawn.Left[World.Tables.DTGlobalConstant.Data.CopyJarID] = copies;
                draws.CopyCount += count;
                drawn.Products = draws.CopyCount;
            }
            else if (condition.Type == MergeDrawKind.Extras && ExtrasOf(player, row) is { Length: > 0 } open)
            {
                int product = open[draws.ExtraRandom.Next(open.Length)];
                draws.ExtraCount++;
                drawn.Products = draws.ExtraCount;
                drawn.Left[product] = 1;
                result.MergeExtraReward.Add(new S_GET_PRE_MERGE_EXTRA_REWARD { ConfigId = (uint)product, Quantity = 1 });
            }

            player.Data.Drawn.Add(result.PreParamId, drawn);
            results.Add(result);
        }

        return results;
    }

    /// <summary>Checks one step of a merge: enough items of a kind, lying together, for the number of products.</summary>
    public static void Check(C_MAP_MERGE_ITEM_PROCESS step, ITEM[] inputs, IItemRow row, bool isMerge5, bool hasPrevious)
    {
        Refused.Unless(
            inputs.Distinct().Count() == inputs.Length && inputs.Length > 0,
            Refusal.Mismatch,
            "A step of a merge names an item twice, or none."
        );
        Refused.Unless(
            step.MergeItems.All(static each => each.Type is MergeInput.Used or MergeInput.InBubble or MergeInput.Moved),
            Refusal.Mismatch,
            "Each item of a merge is used, moved or packed into a bubble."
        );
        CheckPlaces(inputs, row, hasPrevious);
        CheckAmounts(step, inputs.Length + (hasPrevious ? 1 : 0), row, isMerge5, hasPrevious);
    }

    /// <summary>Uses up everything that was drawn for items of this kind, however often it was asked for. The next merge draws anew.</summary>
    public static void EndDraws(Player player, IItemRow merged)
    {
        player.Data.Luck.Remove(merged.ID);
        foreach (var drawn in player.Data.Drawn.Values.Where(drawn => drawn.MergedId == merged.ID))
        {
            drawn.Left.Clear();
        }
    }

    /// <summary>
    /// Checks a product: it is the next item in the chain, or was drawn for this merge and not taken yet. Returns its id, or 0 if the draw was used up by a
    /// merge that came in between.
    /// </summary>
    /// <param name="products">The number of products of the merge.</param>
    public static int TakeProduct(Player player, C_MAP_MERGE_PROCESS_RESULT result, IItemRow merged, int products)
    {
        int id = (int)result.ConfigId;
        string drawnId = result.ExtraPreParamId + result.CopyPreParamId;
        if (drawnId == "")
        {
            Refused.Unless(id == merged.CombosObj1, Refusal.Mismatch, $"{merged.ID} merges into {merged.CombosObj1}, not {id}.");
            return id;
        }

        bool isDrawn = player.Data.Drawn.TryGetValue(drawnId, out var drawn) && drawn.MergedId == merged.ID;
        if (isDrawn && drawn!.Left.Count == 0)
        {
            return 0;
        }

        Refused.Unless(
            isDrawn && drawn!.Left.GetValueOrDefault(id) > 0 && drawn.Products <= products,
            Refusal.Mismatch,
            $"Draw '{drawnId}' didn't bring {id} for a merge with {products} products."
        );
        // A client that asked several times got several answers with the same draws, so they are used up together.
        foreach (
            var same in player.Data.Drawn.Values.Where(each =>
                each.MergedId == merged.ID
                && each.Left.ContainsKey(id)
                && (id == World.Tables.DTGlobalConstant.Data.CopyJarID || each.Products == drawn.Products)
            )
        )
        {
            same.Left[id]--;
        }

        return id;
    }

    /// <summary>Uses up, packs or moves the items of a merge, as the plan says.</summary>
    public static void ApplyInputs(Board board, C_MAP_MERGE_ITEM_PROCESS step, ITEM[] inputs, List<ITEM> packed)
    {
        foreach (var (input, plan) in inputs.Zip(step.MergeItems))
        {
            switch (plan.Type)
            {
                case MergeInput.Used:
                    board.Remove(input);
                    break;
                case MergeInput.InBubble:
                    packed.Add(input);
                    break;
                case MergeInput.Moved:
                    board.Place(input, plan.NewX ?? 0, plan.NewY ?? 0);
                    break;
            }
        }
    }

    private static int[] ExtrasOf(Player player, IItemRow row)
    {
        bool? isDay = Sky.WeatherOf(player)?.DayNight;
        return row is DRStageItemDef stage
            ?
            [
                .. stage
                    .CombosObj2.Where(each => StageRules.CanBring(each, Vip.LevelOf(player), isDay))
                    .Select(static each => each.Para ?? 0),
            ]
            :
            [
                .. ((DRItemDef)row)
                    .CombosObj2.Where(each => MergeRules.CanBring(each, Vip.LevelOf(player), isDay))
                    .Select(static each => each.ID),
            ];
    }

    private static S_MAP_MERGE_ITEM Merge(Player player, C_MAP_MERGE_ITEM request)
    {
        Refused.Unless(
            request.Process.Count is > 0 and <= c_MaxSteps,
            Refusal.Mismatch,
            $"A merge has 1 to {c_MaxSteps} steps, not {request.Process.Count}."
        );
        var reply = new S_MAP_MERGE_ITEM { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        List<ITEM> packed = [];
        int exp = 0;
        int passedKind = 0;
        ITEM[] used =
        [
            .. request
                .Process.SelectMany(static step => step.MergeItems)
                .Where(static each => each.Type == MergeInput.Used)
                .Select(each => player.Island.Get(each.ItemId)),
        ];
        int boughtRoom = used.Sum(Machines.BoughtRoomOf);
        foreach (var step in request.Process)
        {
            exp += Perform(player, step, request.IsMerge5 ?? false, ref passedKind, reply, packed);
        }

        // Room that was bought for merged machines goes to the best machine that came of them.
        ITEM[] results =
        [
            .. reply
                .AddItems.Select(static added => added.Item)
                .Concat(packed)
                .OrderByDescending(static item => World.ItemDefOf(item.ConfigId).Level),
        ];
        results.FirstOrDefault(static item => item.BreedMaxQuantity > 0)?.BreedMaxQuantity += boughtRoom;
        ElfWork.TransferBuildValue(used.Sum(static site => (int)site.BuildValue), results);
        Refused.Unless(passedKind == 0, Refusal.Mismatch, "The product of the last step has no place.");
        var named = request.Process.SelectMany(static step => step.MergeItems).Select(static each => each.ItemId).ToArray();
        Refused.Unless(named.Distinct().Count() == named.Length, Refusal.Mismatch, "Two steps of a merge name the same item.");
        if (player.Island.PackIntoBubble(packed) is { } bubble)
        {
            reply.AddBubble.Add(bubble);
        }

        player.Give((int)CurrencyType.Exp, exp, reply.Resource);
        return reply;
    }

    /// <summary>
    /// Performs one step and returns its experience. The product of the step before, if it is used here, counts as the first input.
    /// </summary>
    /// <param name="passedKind">The kind of the product that goes on to the next step, or 0.</param>
    private static int Perform(
        Player player,
        C_MAP_MERGE_ITEM_PROCESS step,
        bool isMerge5,
        ref int passedKind,
        S_MAP_MERGE_ITEM reply,
        List<ITEM> packed
    )
    {
        ITEM[] inputs = [.. step.MergeItems.Select(each => player.Island.Get(each.ItemId))];
        Refused.Unless(inputs.Length > 0, Refusal.Mismatch, "A step of a merge names no items.");
        var row = World.ItemDefOf(inputs[^1].ConfigId);
        int kind = KindOf(inputs[^1]);
        Refused.Unless(passedKind == 0 || passedKind == kind, Refusal.Mismatch, $"{passedKind} doesn't merge with {row.ID}.");
        foreach (var input in inputs)
        {
            Refused.Unless(
                input.Location is ItemLocation.OnLand or ItemLocation.OnDeadLand
                    && input.Lock != true
                    && (KindOf(input) == kind || CanReplace(input, inputs[0], row)),
                Refusal.Mismatch,
                $"{input} is locked, has no place, or doesn't merge with {row.ID}."
            );
        }

        Refused.Unless(
            MergeRules.IsMergable(row, Vip.LevelOf(player), Sky.WeatherOf(player)?.DayNight),
            Refusal.Mismatch,
            $"The player can't merge {row.ID} now."
        );
        Check(step, inputs, row, isMerge5, passedKind != 0);
        int deadLandCount = inputs.Count(static input => input.Location == ItemLocation.OnDeadLand);
        if (deadLandCount > 0)
        {
            player.ReportDeed(Condition.MatchOnDeadLand, row.ID);
            player.ReportDeed(Condition.HealDeadLandWithMatch, row.ID, deadLandCount);
        }

        foreach (var input in inputs)
        {
            player.Island.HealUnder(input);
            player.Island.Lift(input);
        }

        ReportMerge(player, row.ID, inputs.Length + (passedKind != 0 ? 1 : 0), isMerge5, inputs[^1].Coord);
        if (inputs[0].ConfigId != row.ID)
        {
            player.ReportDeed(Condition.UseToMatch, (int)inputs[0].ConfigId);
        }

        int exp = 0;
        int products = MergeRules.ProductCount(inputs.Length + (passedKind != 0 ? 1 : 0), isMerge5);
        foreach (var result in step.MergeResult)
        {
            exp += Produce(player, result, row, inputs[^1].ItemConfigId, products, reply, packed);
        }

        foreach (var (input, _) in inputs.Zip(step.MergeItems).Where(static each => each.Second.Type == MergeInput.Used))
        {
            SingleThings.GiveContents(player, input, reply.Resource);
        }

        ApplyInputs(player.Island, step, inputs, packed);
        EndDraws(player, row);
        var used = step.MergeResult.SingleOrDefault(static result => result.Type == MergeProduct.UsedByNextStep);
        Refused.Unless(
            used is null or { ExtraPreParamId: "", CopyPreParamId: "" },
            Refusal.Mismatch,
            "Only the product goes on to the next step, not copies or extra things."
        );
        passedKind = used == null ? 0 : MergeRules.KindAfter(kind, World.Tables.GetItemRow);
        return exp;
    }

    /// <summary>Reports a merge to tasks. Ten items at once count as two merges of five. Extra products don't count.</summary>
    public static void ReportMerge(Player player, int kind, int inputs, bool isMerge5, COORD? place = null)
    {
        var (fives, threes) = MergeRules.TallyMergeOutputs(inputs, isMerge5);
        player.ReportDeed(Condition.Match, kind, fives + threes, place);
        player.ReportDeed(Condition.Match5, kind, inputs / 5);
    }

    private static int KindOf(ITEM item) => MergeRules.KindOf(World.ItemDefOf(item.ConfigId), (int)item.ItemConfigId);

    // A universal item can replace the dragged one, if it has the same quality as the others.
    private static bool CanReplace(ITEM input, ITEM first, DRItemDef row) =>
        input == first
        && World.ItemDefOf(input.ConfigId) is { CustomFunction: Categories.UniversalMerge } universal
        && !row.CantUniversalSynthesis
        && universal.Quality == row.Quality
        && universal.IsEgg == row.IsEgg;

    // The first input is the dragged item, unless the product of the step before takes its place.
    private static void CheckPlaces(ITEM[] inputs, IItemRow row, bool hasPrevious)
    {
        Refused.Unless(hasPrevious || inputs[0].Location == ItemLocation.OnLand, Refusal.Place, "The dragged item lies on dead land.");
        var dragged = hasPrevious ? row : World.ItemRowOf(inputs[0].ConfigId);
        Refused.Unless(
            PlaceRules.CanTouchAll([.. inputs.Skip(hasPrevious ? 0 : 1).Select(Board.FootprintOf)], dragged.W, dragged.H),
            Refusal.Place,
            "The items of a merge don't lie together."
        );
    }

    private static void CheckAmounts(C_MAP_MERGE_ITEM_PROCESS step, int count, IItemRow row, bool isMerge5, bool hasPrevious)
    {
        var (fives, threes) = MergeRules.TallyMergeOutputs(count, isMerge5);
        Refused.Unless(fives + threes > 0, Refusal.Mismatch, $"{count} items are too few for a merge.");
        Refused.Unless(step.MergeResult.Count > 0, Refusal.Mismatch, $"The merge of {row.ID} has no result.");

        int usedCount = step.MergeItems.Count(static each => each.Type == MergeInput.Used);
        int neededCount = fives * 5 + threes * 3 - (hasPrevious ? 1 : 0);
        Refused.Unless(usedCount == neededCount, Refusal.Mismatch, $"A merge of {count} uses up {neededCount} items, not {usedCount}.");

        int productCount = step.MergeResult.Count(static result => result is { ExtraPreParamId: "", CopyPreParamId: "" });
        int expectedCount = row.HasCombosObj1 ? threes + fives * 2 : 0;
        Refused.Unless(
            productCount == expectedCount,
            Refusal.Mismatch,
            $"A merge of {count} has {expectedCount} products, not {productCount}."
        );

        // Each product may come with one copy and one extra thing.
        int most = threes + fives * 2;
        Refused.Unless(
            step.MergeResult.Count(static result => result.CopyPreParamId != "") <= most
                && step.MergeResult.Count(static result => result.ExtraPreParamId != "") <= most,
            Refusal.Mismatch,
            $"A merge of {count} brings at most {most} copies and {most} extra things."
        );
    }

    private static int Produce(
        Player player,
        C_MAP_MERGE_PROCESS_RESULT result,
        DRItemDef merged,
        uint planned,
        int products,
        S_MAP_MERGE_ITEM reply,
        List<ITEM> packed
    )
    {
        int id = TakeProduct(player, result, merged, products);
        if (id == 0)
        {
            return 0;
        }

        player.ReportDeed(Condition.Create, id);
        if (result.Type == MergeProduct.UsedByNextStep)
        {
            return ExperienceFor(id);
        }

        if (World.Tables.GetConfigIdType(id) == ConfigIdType.ElfId)
        {
            // The client shows the elf at the place of the merge.
            reply.AddElf.Add(Elves.Add(player, id, reply.Resource));
            return 0;
        }

        if (World.Tables.GetConfigIdType(id) != ConfigIdType.ItemId)
        {
            // A product that no feature gives yet is refused, because the items would be lost.
            Refused.Unless(Player.CanBeGiven(id), Refusal.NotNow, $"No feature gives {id} yet.");
            player.Give(id, 1, reply.Resource);
            return 0;
        }

        var item = player.Island.Create(id, result.Type == MergeProduct.Placed ? new COORD { X = result.X, Y = result.Y } : null);
        if (merged.CanBuild)
        {
            // A merged building site is for the next better house.
            item.ItemConfigId = (uint)World.ItemDefOf(planned).CombosObj1;
        }

        if (result.CopyPreParamId != "")
        {
            item.ItemConfigId = (uint)merged.CombosObj1;
            item.ExpireTime = (uint)(World.Now + CopyLifeSeconds);
        }

        if (result.Type == MergeProduct.Placed)
        {
            reply.AddItems.Add(
                new S_MAP_MERGE_ITEM_ADD
                {
                    X = result.X,
                    Y = result.Y,
                    Item = item,
                }
            );
        }
        else
        {
            Refused.Unless(
                result.Type == MergeProduct.InBubble,
                Refusal.Mismatch,
                $"The product {id} is neither placed nor packed into a bubble."
            );
            packed.Add(item);
        }

        return ExperienceFor(id);
    }

    // Each level of an item is worth two and a half times as much experience as the one before.
    private static int ExperienceFor(int id) =>
        World.Tables.DTItemDef.GetOrDefault(id) is { } row ? (int)Math.Ceiling(Math.Pow(2.5, Math.Max(1, row.Level) - 1)) : 0;

    // What a merge draws for one kind of item. The same seed always brings the same draws.
    private sealed class KindDraws(int seed)
    {
        public Random CopyRandom { get; } = new(seed);

        public Random ExtraRandom { get; } = new(~seed);

        public int CopyCount { get; set; }

        public int ExtraCount { get; set; }
    }
}
