using GameExpand;

namespace Vantry.Server;

/// <summary>Rights that improve the game for a player: star buildings give them for good, cards for some days.</summary>
internal sealed class Rights : Feature
{
    public Rights() =>
        OnQuery<C_RIGHTS_INFO, S_RIGHTS_INFO>(
            static (player, request) =>
                new S_RIGHTS_INFO
                {
                    RightsList =
                    {
                        KeysOf(DataOf(player).Held.Keys)
                            .Where(key => request.Types_.Contains((int)key.Type))
                            .Select(key => Describe(player, key)),
                    },
                }
        );

    /// <param name="until">When the rights end; 0 for never. Rights that the player already has for longer keep their end.</param>
    public static void Grant(Player player, IReadOnlyCollection<int> rights, int until = 0)
    {
        var data = DataOf(player);
        var held = data.Held;
        foreach (int id in rights.Where(id => World.Tables.DTRightsTotal.GetOrDefault(id) != null))
        {
            data.Since[id] = World.Now;
            held[id] = until == 0 || held.TryGetValue(id, out int end) && end == 0 ? 0 : Math.Max(until, held.GetValueOrDefault(id));
        }

        if (rights.Count > 0)
        {
            player.Pushes.Add(new S_RIGHTS_UPDATE { RightsList = { KeysOf(rights).Select(key => Describe(player, key)) } });
        }
    }

    /// <summary>When the player loses the first of these rights; now if one is missing, or if the player has all for good.</summary>
    public static int EndOf(Player player, IReadOnlyCollection<int> rights)
    {
        var held = DataOf(player).Held;
        int end = rights.Min(id =>
            !held.TryGetValue(id, out int until) ? 0
            : until == 0 ? int.MaxValue
            : until
        );
        return end == int.MaxValue ? World.Now : Math.Max(World.Now, end);
    }

    public static bool Has(Player player, RightsType type) => Rows(player, (type, 0)).Any();

    /// <summary>The value of a right: a number or a percentage. Values are added up, but of rows with CoverEnble only the largest counts.</summary>
    /// <param name="attribute">The attribute, for rights that raise one.</param>
    public static int ValueOf(Player player, RightsType type, int attribute = 0)
    {
        var amounts = Rows(player, (type, attribute)).ToLookup(static row => row.CoverEnble, AmountOf);
        return amounts[false].Sum() + amounts[true].DefaultIfEmpty().Max();
    }

    /// <summary>How many uses of a right are left today.</summary>
    public static int UsesLeft(Player player, RightsType type) =>
        Math.Max(0, ValueOf(player, type) - DataForToday(player).Used.GetValueOrDefault((int)type));

    /// <summary>Uses a right once. Returns false if no use is left today.</summary>
    public static bool TryUse(Player player, RightsType type)
    {
        if (UsesLeft(player, type) == 0)
        {
            return false;
        }

        var data = DataForToday(player);
        data.Used[(int)type] = data.Used.GetValueOrDefault((int)type) + 1;
        player.Pushes.Add(new S_RIGHTS_UPDATE { RightsList = { Describe(player, (type, 0)) } });
        return true;
    }

    public static IEnumerable<RIGHTS> DescribeAll(Player player) =>
        KeysOf(DataOf(player).Held.Keys).Select(key => Describe(player, key)).Where(static rights => rights.Status != 0);

    private static int AmountOf(DRRightsTotal row) => row.AttrCount?.Num ?? row.RightsCount;

    private static IEnumerable<(RightsType Type, int Attribute)> KeysOf(IEnumerable<int> rights) =>
        rights.Select(World.Tables.DTRightsTotal.GetOrDefault).OfType<DRRightsTotal>().Select(static row => row.NewRightsType).Distinct();

    private static IEnumerable<DRRightsTotal> Rows(Player player, (RightsType, int) key) =>
        DataOf(player)
            .Held.Where(static each => each.Value == 0 || each.Value > World.Now)
            .Select(static each => World.Tables.DTRightsTotal.GetOrDefault(each.Key))
            .OfType<DRRightsTotal>()
            .Where(row => row.NewRightsType == key);

    // Rights that were granted while the clock was ahead are moved to the present time, and last as long as they should.
    private static RightsData DataOf(Player player)
    {
        var data = player.Get<RightsData>();
        foreach (var (id, since) in data.Since.Where(static each => each.Value > World.Now).ToArray())
        {
            data.Held[id] = Math.Max(0, data.Held[id] - (since - World.Now));
            data.Since[id] = World.Now;
        }

        return data;
    }

    private static RightsData DataForToday(Player player)
    {
        var data = DataOf(player);
        if (player.IsDayOver(data.Day))
        {
            data.Used.Clear();
            data.Day = player.Today;
        }

        return data;
    }

    private static RIGHTS Describe(Player player, (RightsType Type, int Attribute) key)
    {
        (int End, int Amount)[] held = [.. Rows(player, key).Select(row => (DataOf(player).Held[row.ID], AmountOf(row)))];
        bool isForGood = Array.Exists(held, static each => each.End == 0);
        bool isDaily = key.Type is RightsType.MagnetFreeTimePerDay or RightsType.FreeRefreshStore or RightsType.FreeRefreshMockStore;
        int most = ValueOf(player, key.Type, key.Attribute);
        // For whoever has the right for good, nothing ends with a card that adds no amount.
        int end = held.Where(each => each.End > 0 && (!isForGood || each.Amount > 0))
            .Select(static each => each.End)
            .DefaultIfEmpty()
            .Min();
        if (isDaily && held.Length > 0)
        {
            // The number of uses changes tomorrow, so the client has to ask again then.
            int tomorrow = player.NextDailyTime(player.Today);
            end = end > 0 ? Math.Min(end, tomorrow) : tomorrow;
        }

        return new RIGHTS
        {
            Type = (int)key.Type,
            Status = held.Length > 0 ? 1 : 0,
            RefreshTime = end,
            OriginalNum = most,
            Count = isDaily ? UsesLeft(player, key.Type) : most,
            Attr = key.Type == RightsType.AddAttr ? new ATTR { AttrId = key.Attribute, AttrValue = most } : null,
        };
    }
}
