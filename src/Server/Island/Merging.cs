using Merge;

namespace Vantry.Server;

/// <summary>Merging: the client plans where everything goes, and the server checks the plan against the rules.</summary>
internal sealed class Merging : Feature
{
    private const int c_MaxKeptDraws = 100;
    private const int c_MaxConditions = 400;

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
        Refused.Unless(conditions.Count <= c_MaxConditions, Refusal.Mismatch, "No merge is as large.");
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
        Dictionary<int, (Random Copies, Random Extras, int Copied, int Added)> chances = [];
        foreach (var condition in conditions)
        {
            var row = World.ItemRowOf(condition.ConfigId);
            int count = (int)Math.Min(condition.Count, 100);
            int luck = player.Data.Luck.TryGetValue(row.ID, out int known) ? known : player.Data.Luck[row.ID] = Random.Shared.Next();
            // Each kind of item has its own seed, so asking again or for other items doesn't change the result.
            (Random Copies, Random Extras, int Copied, int Added) chance = chances.TryGetValue(row.ID, out var begun)
                ? begun
                : (new Random(luck), new Random(~luck), 0, 0);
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
                int copies = Enumerable.Range(0, count).Count(_ => chance.Copies.NextSingle() < row.CopyChance);
                result.Quantity = copies;
                drawn.Left[World.Tables.DTGlobalConstant.Data.CopyJarID] = copies;
                drawn.Products = chance.Copied += count;
            }
            else if (condition.Type == MergeDrawKind.Extras && ExtrasOf(player, row) is { Length: > 0 } open)
            {
                int product = open[chance.Extras.Next(open.Length)];
                drawn.Products = ++chance.Added;
                drawn.Left[product] = 1;
                result.MergeExtraReward.Add(new S_GET_PRE_MERGE_EXTRA_REWARD { ConfigId = (uint)product, Quantity = 1 });
            }

            chances[row.ID] = chance;
            player.Data.Drawn.Add(result.PreParamId, drawn);
            results.Add(result);
        }

        return results;
    }

    /// <summary>Checks one step of a merge: enough items of a kind, lying together, for the number of products.</summary>
    public static void Check(C_MAP_MERGE_ITEM_PROCESS step, ITEM[] inputs, IItemRow row, bool isMerge5, bool hasPrevious)
    {
        Refused.Unless(inputs.Distinct().Count() == inputs.Length && inputs.Length > 0, Refusal.Mismatch, "A thing merges once.");
        Refused.Unless(
            step.MergeItems.All(static each => each.Type is MergeInput.Used or MergeInput.InBubble or MergeInput.Moved),
            Refusal.Mismatch,
            "Nobody knows what becomes of it."
        );
        CheckPlaces(inputs, row, hasPrevious);
        CheckAmounts(step, inputs.Length + (hasPrevious ? 1 : 0), row, isMerge5, hasPrevious);
    }

    /// <summary>After a merge everything that was drawn for things of this kind is used up, however often it was asked for, and the next merge draws anew.</summary>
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
            Refused.Unless(id == merged.CombosObj1, Refusal.Mismatch, $"{merged.ID} doesn't become {id}.");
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
            "Nobody drew that."
        );
        // Whoever asked several times was told of the same draws, so all answers are used up together.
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
            ? [.. stage.CombosObj2.Where(each => StageRules.IsOpen(each, Vip.LevelOf(player), isDay)).Select(static each => each.Para ?? 0)]
            :
            [
                .. ((DRItemDef)row)
                    .CombosObj2.Where(each => MergeRules.IsOpen(each, Vip.LevelOf(player), isDay))
                    .Select(static each => each.ID),
            ];
    }

    private static S_MAP_MERGE_ITEM Merge(Player player, C_MAP_MERGE_ITEM request)
    {
        Refused.Unless(request.Process.Count is > 0 and < 50, Refusal.Mismatch, "There is nothing to merge.");
        var reply = new S_MAP_MERGE_ITEM { OperationCode = request.OperationCode, Resource = new RESOURCE() };
        List<ITEM> packed = [];
        int exp = 0;
        int passing = 0;
        ITEM[] used =
        [
            .. request
                .Process.SelectMany(static step => step.MergeItems)
                .Where(static each => each.Type == MergeInput.Used)
                .Select(each => player.Island.Get(each.ItemId)),
        ];
        int room = used.Sum(Machines.BoughtRoomOf);
        foreach (var step in request.Process)
        {
            exp += Perform(player, step, request.IsMerge5 ?? false, ref passing, reply, packed);
        }

        // Room that was bought for merged machines goes to the best one that came of them.
        ITEM[] left =
        [
            .. reply
                .AddItems.Select(static added => added.Item)
                .Concat(packed)
                .OrderByDescending(static item => World.ItemDefOf(item.ConfigId).Level),
        ];
        left.FirstOrDefault(static item => item.BreedMaxQuantity > 0)?.BreedMaxQuantity += room;
        ElfWork.TransferBuildValue(used.Sum(static site => (int)site.BuildValue), left);
        Refused.Unless(passing == 0, Refusal.Mismatch, "The last product has nowhere to go.");
        var named = request.Process.SelectMany(static step => step.MergeItems).Select(static each => each.ItemId).ToArray();
        Refused.Unless(named.Distinct().Count() == named.Length, Refusal.Mismatch, "A thing merges once.");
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
    /// <param name="passing">The kind of the product that goes on to the next step, or 0.</param>
    private static int Perform(
        Player player,
        C_MAP_MERGE_ITEM_PROCESS step,
        bool isMerge5,
        ref int passing,
        S_MAP_MERGE_ITEM reply,
        List<ITEM> packed
    )
    {
        ITEM[] inputs = [.. step.MergeItems.Select(each => player.Island.Get(each.ItemId))];
        Refused.Unless(inputs.Length > 0, Refusal.Mismatch, "Nothing merges.");
        var row = World.ItemDefOf(inputs[^1].ConfigId);
        int kind = KindOf(inputs[^1]);
        Refused.Unless(passing == 0 || passing == kind, Refusal.Mismatch, $"{passing} doesn't merge with {row.ID}.");
        foreach (var input in inputs)
        {
            Refused.Unless(
                input.Location is ItemLocation.OnLand or ItemLocation.OnDeadLand
                    && input.Lock != true
                    && (KindOf(input) == kind || StandsIn(input, inputs[0], row)),
                Refusal.Mismatch,
                $"{input} doesn't merge here."
            );
        }

        Refused.Unless(
            MergeRules.IsMergable(row, Vip.LevelOf(player), Sky.WeatherOf(player)?.DayNight),
            Refusal.Mismatch,
            $"{row.ID} doesn't merge."
        );
        Check(step, inputs, row, isMerge5, passing != 0);
        if (inputs.Count(static input => input.Location == ItemLocation.OnDeadLand) is > 0 and var dead)
        {
            player.ReportDeed(Condition.MatchOnDeadLand, row.ID);
            player.ReportDeed(Condition.HealDeadLandWithMatch, row.ID, dead);
        }

        foreach (var input in inputs)
        {
            player.Island.HealUnder(input);
            player.Island.Lift(input);
        }

        ReportMerge(player, row.ID, inputs.Length + (passing != 0 ? 1 : 0), isMerge5, inputs[^1].Coord);
        if (inputs[0].ConfigId != row.ID)
        {
            player.ReportDeed(Condition.UseToMatch, (int)inputs[0].ConfigId);
        }

        int exp = 0;
        int products = MergeRules.ProductCount(inputs.Length + (passing != 0 ? 1 : 0), isMerge5);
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
        Refused.Unless(used is null or { ExtraPreParamId: "", CopyPreParamId: "" }, Refusal.Mismatch, "Only the product itself merges on.");
        passing = used == null ? 0 : MergeRules.KindAfter(kind, World.Tables.GetItemRow);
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
    private static bool StandsIn(ITEM input, ITEM first, DRItemDef row) =>
        input == first
        && World.ItemDefOf(input.ConfigId) is { CustomFunction: Categories.UniversalMerge } stand
        && !row.CantUniversalSynthesis
        && stand.Quality == row.Quality
        && stand.IsEgg == row.IsEgg;

    // The first input is the dragged item, unless the product of the step before takes its place.
    private static void CheckPlaces(ITEM[] inputs, IItemRow row, bool hasPrevious)
    {
        Refused.Unless(hasPrevious || inputs[0].Location == ItemLocation.OnLand, Refusal.Place, "Nobody can drag what lies on dead land.");
        var dragged = hasPrevious ? row : World.ItemRowOf(inputs[0].ConfigId);
        Refused.Unless(
            PlaceRules.CanTouchAll([.. inputs.Skip(hasPrevious ? 0 : 1).Select(Board.FootprintOf)], dragged.W, dragged.H),
            Refusal.Place,
            "They don't lie together."
        );
    }

    private static void CheckAmounts(C_MAP_MERGE_ITEM_PROCESS step, int count, IItemRow row, bool isMerge5, bool hasPrevious)
    {
        var (fives, threes) = MergeRules.TallyMergeOutputs(count, isMerge5);
        int products = row.HasCombosObj1 ? threes + fives * 2 : 0;
        Refused.Unless(fives + threes > 0, Refusal.Mismatch, $"{count} are too few.");
        Refused.Unless(step.MergeResult.Count > 0, Refusal.Mismatch, $"{row.ID} becomes nothing.");
        Refused.Unless(
            step.MergeItems.Count(static each => each.Type == MergeInput.Used) == fives * 5 + threes * 3 - (hasPrevious ? 1 : 0),
            Refusal.Mismatch,
            "Another number is used up."
        );
        Refused.Unless(
            step.MergeResult.Count(static result => result is { ExtraPreParamId: "", CopyPreParamId: "" }) == products,
            Refusal.Mismatch,
            $"{count} give {products}."
        );
        // Each product may come with one copy and one extra thing.
        int most = threes + fives * 2;
        Refused.Unless(
            step.MergeResult.Count(static result => result.CopyPreParamId != "") <= most
                && step.MergeResult.Count(static result => result.ExtraPreParamId != "") <= most,
            Refusal.Mismatch,
            $"{count} give no more than {most}."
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
            return WorthOf(id);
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
            Refused.Unless(Player.CanBeGiven(id), Refusal.NotNow, $"Nobody gives {id} yet.");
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
            Refused.Unless(result.Type == MergeProduct.InBubble, Refusal.Mismatch, "A thing needs a place.");
            packed.Add(item);
        }

        return WorthOf(id);
    }

    // Each level of an item is worth two and a half times as much experience as the one before.
    private static int WorthOf(int id) =>
        World.Tables.DTItemDef.GetOrDefault(id) is { } row ? (int)Math.Ceiling(Math.Pow(2.5, Math.Max(1, row.Level) - 1)) : 0;
}
