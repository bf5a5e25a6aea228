using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Game;

/// <summary>
/// The plan for the magnet: which items of a kind would move next to one of them, and to which places. The nearest places come first.
/// </summary>
internal sealed class MagnetPlan
{
    private readonly ItemCtrl m_Middle;
    private readonly HashSet<BoardItem> m_NotNeedArrange;
    private readonly List<(int X, int Y)> m_NewArrange = [];

    private MagnetPlan(ItemCtrl middle)
    {
        m_Middle = middle;
        ItemCtrl[] all = [.. (ItemMgr.Instance.GetItems(middle.Info.ItemDef) ?? []).Where(IsHere)];
        Count = all.Length;
        m_NotNeedArrange = [.. all.Where(static item => item.Info.IsLock), middle];
    }

    /// <summary>The number of items that would lie together, including those that don't move.</summary>
    public int Count { get; }
    public List<ItemEntity> Items { get; } = [];
    public List<MetaTile> Places { get; } = [];

    /// <summary>The moves, as the server needs them.</summary>
    public List<MOVE_ITEM> Moves =>
        [
            .. Items.Select(
                (item, i) =>
                    new MOVE_ITEM
                    {
                        ItemId = item.ItemId,
                        Type = ItemPlacement.Placed,
                        AfterCoord = new COORD { X = Places[i].CoordXLowerLeft, Y = Places[i].CoordYLowerLeft },
                    }
            ),
        ];

    private int W => m_Middle.Info.W;
    private int H => m_Middle.Info.H;

    /// <summary>Makes a plan; null if there is nothing to move, or not enough land.</summary>
    public static MagnetPlan? Make(ItemCtrl middle)
    {
        var plan = new MagnetPlan(middle);
        return plan.FindPlaces(plan.Count - plan.m_NotNeedArrange.Count) && plan.ChooseItems() ? plan : null;
    }

    public void ShowHighlights()
    {
        Items.ForEach(static item => item.ShowHighlight(isShowToQuality: false, isForcedSetColor: true, SKColors.White));
        Places.ForEach(place => ((TileCtrl)place.Tiles[0]).Entity?.ShowHighlight(W, H));
    }

    public void HideHighlights(bool isShutdown)
    {
        Items.ForEach(item => item.HideHighlight(isShutdown));
        Places.ForEach(place => ((TileCtrl)place.Tiles[0]).Entity?.HideHighlight(isShutdown));
    }

    private static bool IsHere(ItemCtrl item) => !item.Info.Dead && item.Info.MapId == MapMgr.Instance.MapId;

    // Searches in growing diamonds around the middle until all places are found, or the map ends on all sides.
    private bool FindPlaces(int missing)
    {
        bool isOnMap = true;
        for (int distance = 1; missing > 0 && isOnMap; distance++)
        {
            isOnMap = false;
            foreach (var (x, y) in GetRing(distance).Where(static place => MapMgr.Instance.CheckInMapByCoord(place.X, place.Y)))
            {
                isOnMap = true;
                if (missing > 0 && IsUsable(x, y) && TryTakePlace(x, y))
                {
                    missing--;
                }
            }
        }

        return missing == 0 && m_NewArrange.Count > 0;
    }

    private IEnumerable<(int X, int Y)> GetRing(int distance)
    {
        int x = m_Middle.Info.CoordX;
        int y = m_Middle.Info.CoordY;
        return Enumerable
            .Range(0, distance + 1)
            .SelectMany(a =>
                ((int, int)[])[(x + a, y + distance - a), (x + a, y - distance + a), (x - a, y - distance + a), (x - a, y + distance - a)]
            )
            .Distinct();
    }

    private bool IsUsable(int x, int y) =>
        TileMgr.Instance.CheckIsLivingAndUnlockTile(x, y, W, H, checkOnlyOneHouse: true)
        && m_NewArrange
            .Append((X: m_Middle.Info.CoordX, Y: m_Middle.Info.CoordY))
            .All(taken => Math.Abs(taken.X - x) >= W || Math.Abs(taken.Y - y) >= H);

    // Adds the place to the plan if an item can be put there. If one of the same kind stands there already, it counts and stays. Returns
    // false if the place can't be used, for instance because its item can't be pushed aside.
    private bool TryTakePlace(int x, int y)
    {
        if (TileMgr.Instance.GetMetaTile(x, y, W, H) is not { } place)
        {
            return false;
        }

        if (place.GetOccupants().Find(item => item.ItemDef == m_Middle.ItemDef) is { } standing)
        {
            return m_NotNeedArrange.Add(standing);
        }

        m_NewArrange.Add((x, y));
        return true;
    }

    private bool ChooseItems()
    {
        Items.AddRange(
            ItemMgr
                .Instance.GetItemEntities(m_Middle.Info.ItemDef)
                .Where(item => item.Info.CanActiveInteractive && IsHere(item.Ctrl) && !m_NotNeedArrange.Contains(item.Ctrl))
        );
        Places.AddRange(m_NewArrange.Select(place => TileMgr.Instance.GetMetaTile(place.X, place.Y, W, H)!));
        return Items.Count == Places.Count;
    }
}
