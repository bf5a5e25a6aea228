namespace Vantry.Config;

/// <summary>The rules of stages, for client and server.</summary>
public static class StageRules
{
    /// <summary>Tickets are refilled up to this number.</summary>
    public const int MaxTickets = 4;

    /// <summary>The items that open the way to the stages.</summary>
    public static readonly int[] Keys = [ThingId.RedKey, ThingId.YellowKey, ThingId.GreenKey, ThingId.BlueKey];

    /// <summary>Whether a stage can be played: it wasn't won yet, and is the first or follows one that was won.</summary>
    public static bool IsOpen(Tables tables, ICollection<int> won, int stage) =>
        !won.Contains(stage)
        && (
            stage == tables.DTStageList.DataList.Min(static row => row.ID)
            || won.Any(id => tables.DTStageList.GetOrDefault(id)?.PostStage.Contains(stage) == true)
        );

    public static List<DRStageFogArea> FogAreasOf(Tables tables, int stage) =>
        tables.DRStageFogAreaMergeDataListsByName.GetValueOrDefault($"DTStageFogArea{stage}") ?? [];

    /// <summary>The areas of fog that can be lifted next. Stars go to the first of them. Areas behind which there are others come first.</summary>
    public static IEnumerable<DRStageFogArea> NextAreas(List<DRStageFogArea> areas, Predicate<int> isLifted) =>
        areas
            .Where(area => !isLifted(area.Id) && (area.PreviousId == 0 || isLifted(area.PreviousId)))
            .OrderByDescending(area => areas.Exists(next => next.PreviousId == area.Id))
            .ThenBy(static area => area.Id);

    /// <summary>How many stars lift the fog from an area.</summary>
    public static int StarsToLift(DRStageFogArea area) => area.UnlockCondition.Condition == Condition.Prism ? area.UnlockCondition.C : 0;

    /// <summary>How many stars the first item of a kind brings.</summary>
    public static int StarsOf(DRStageList stage, DRStageItemDef item) => stage.ChainConfig.Contains(item.KeyChain) ? item.Star : 0;

    /// <summary>All stars that can be won in a stage.</summary>
    public static int AllStarsOf(Tables tables, DRStageList stage) => tables.DTStageItemDef.DataList.Sum(item => StarsOf(stage, item));

    public static List<DRStageCloudArea> CloudAreasOf(Tables tables, int stage) =>
        tables.DRStageCloudAreaMergeDataListsByName.GetValueOrDefault($"DTStageCloudArea{stage}") ?? [];

    /// <summary>The item that opens an area of clouds, and its number; null if the clouds can't be opened.</summary>
    public static (int Id, int Count)? KeyOf(DRStageCloudArea area) =>
        area.UnlockCondition is { Condition: Condition.Key, HaveConditionParamA: true } key
            ? (key.GetConditionParamA, Math.Max(1, key.C))
            : null;

    /// <summary>When the copy in a jar disappears.</summary>
    public static int EndOfJar(Tables tables, int createdAt) => createdAt + tables.DTGlobalConstant.Data.StageCopyJarTime;

    /// <summary>The price of the next piece in a stage's shop. The first ones are cheap, others cost diamonds. Null if the item isn't sold.</summary>
    /// <param name="sold">How many were sold since the shop was last refilled.</param>
    public static (CurrencyType Type, int Price)? PriceOf(DRStageItemDef item, int sold)
    {
        if (item.BuyValueA is { } cheap && sold < item.ValueACount)
        {
            return ((CurrencyType)cheap.ID, cheap.Num);
        }

        return item.BuyValueB > 0 ? (CurrencyType.Diamond, item.BuyValueB) : null;
    }

    /// <summary>The channels that show how to get an item of a stage.</summary>
    public static List<int> ChannelsFor(Tables tables, DRStageItemDef item)
    {
        List<int> ways = [];
        if (tables.DTStageItemDef.DataList.Exists(row => row.CombosObj1 == item.ID))
        {
            ways.Add(Way.MergeInStage);
        }

        if (tables.DTStageCollectDef.DataList.Exists(tree => tree.HarvestCreateAll.Exists(gain => gain.ID == item.ID)))
        {
            ways.Add(Way.ElvesInStage);
        }

        if (PriceOf(item, 0) != null)
        {
            ways.Add(Way.StageShop);
        }

        return ways;
    }

    /// <summary>Whether the item is also sold packed, to be unpacked when it is needed.</summary>
    public static bool IsSoldPacked(DRStageItemDef item) => item.Categories.Contains(Categories.StageItem);

    public static bool IsMergable(DRStageItemDef item, int vipLevel, bool? isDay) =>
        item.HasCombosObj1
        || item.CombosObj2.Exists(product => CanBring(product, vipLevel, isDay))
        || item.CustomFunction == Categories.UniversalMerge;

    /// <summary>
    /// Whether a merge may bring this besides its product. In stages Para is the thing and ID the condition's value, and an entry without a thing is closed.
    /// </summary>
    public static bool CanBring(ItemRewardGroupCondition condition, int vipLevel, bool? isDay) =>
        condition.Para is not (null or 0)
        && condition.Condition switch
        {
            IGPConditionType.Normal => true,
            IGPConditionType.VipLevel => vipLevel >= condition.ID,
            IGPConditionType.DayorNight => isDay != null && condition.ID == (isDay.Value ? 0 : 1),
            _ => false,
        };
}

/// <summary>The things that take up land in a stage: outlines to fill, and what elves harvest.</summary>
public sealed class StageLayout
{
    public StageLayout(DTStageMap map, Tables tables)
    {
        Outlines = [.. Find(map, static cell => cell.IsFill ? cell.ItemId : 0, tables.DTStageItemDef.GetOrDefault)];
        Trees = [.. Find(map, static cell => cell.CollectID, tables.DTStageCollectDef.GetOrDefault)];
        HashSet<(int, int)> taken =
        [
            .. Outlines.SelectMany(static outline => outline.Place.Cells),
            .. Trees.SelectMany(static tree => tree.Place.Cells),
        ];
        Land = map.DataList.FindAll(cell => !cell.IsPierced && !taken.Contains((cell.CoordX, cell.CoordY)));
    }

    public IReadOnlyList<Standing<DRStageItemDef>> Outlines { get; }
    public IReadOnlyList<Standing<DRStageCollectDef>> Trees { get; }

    /// <summary>The other cells, on which items can stand.</summary>
    public IReadOnlyList<DRStageMap> Land { get; }

    private static IEnumerable<Standing<TRow>> Find<TRow>(DTStageMap map, Func<DRStageMap, int> idOf, Func<int, TRow?> rowOf)
        where TRow : class, IItemRow =>
        from cell in map.DataList
        let row = idOf(cell) == 0 ? null : rowOf(idOf(cell))
        where row != null
        let place = new Footprint(cell.CoordX, cell.CoordY, row.W, row.H)
        select new Standing<TRow>(
            row,
            place,
            [.. place.Cells.Select(tile => (map.Get(tile.X, tile.Y) as IMapCell)?.FogAreaId ?? 0).Distinct()]
        );

    /// <param name="Areas">The areas of fog or clouds over it; 0 is open from the start.</param>
    public sealed record Standing<TRow>(TRow Row, Footprint Place, int[] Areas);
}

/// <summary>What is done at the door to the stages.</summary>
public static class StageDoorAction
{
    public const int HandInKey = 1;
    public const int Open = 2;
}

/// <summary>How a stage's shop hands over what was bought.</summary>
public static class StageWareKind
{
    public const int Thing = 1;
    public const int Packed = 2;
}

public static class StagePrice
{
    public const int Cheap = 1;
    public const int Diamonds = 2;
}

/// <summary>How the stars for an area of fog have changed.</summary>
public static class StageFogChange
{
    public const int StarsAdded = 1;
}
