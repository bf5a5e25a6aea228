/*
 * Keeps the state of the street in HomeData and answers the requests to enter it and to clear its
 * fog. A player without tiles gets area 0 through CreateStreet once the map function is open.
 * Further areas go through UnlockFog, which holds a running clearing in Clearings until its time
 * is over and then has OpenArea bring out the land; SpeedUpClearing shortens such an entry.
 * Comfort has two parts: the currency amount is the sum of the items, which RefreshComfort
 * recounts, and ComfortOf adds the share of the houses whenever it is read.
 */
using Home;

namespace Vantry.Server;

/// <summary>Cloudrow: the land of the street, the items on it, and its fog.</summary>
internal sealed class Street : Feature
{
    public Street()
    {
        OnQuery<C_HOME_MAP_INFO, S_HOME_MAP_INFO>(Enter);
        OnCommand<C_HOME_UNLOCK_FOG, S_HOME_UNLOCK_FOG>(UnlockFog);
        // Area 0 is opened by CreateStreet without any clearing, so only areas above 0 count as
        // unlocked.
        Conditions.AddMeasure(
            Condition.MockLandUnlock,
            static (player, _) => player.Get<HomeData>().OpenFogAreas.Count(static area => area > 0)
        );
        // An empty tile list is the sign that the street isn't set up yet, so CreateStreet has to
        // leave tiles behind, or it would be due again.
        Schedule(
            static player => player.Get<HomeData>().Tiles.Count == 0 && Conditions.IsOpen(player, GameFunctionType.OperateMap) ? 1 : 0,
            CreateStreet
        );
    }

    public static Board CreateBoard(Player player)
    {
        var data = player.Get<HomeData>();
        return new Board(
            player,
            Map.Cloudrow,
            World.Cloudrow.DataList,
            data.Tiles,
            data.Items,
            data.Bubbles,
            data.OpenFogAreas,
            Handbook.MarkAsMet
        );
    }

    /// <summary>The comfort of the street: the sum of its items, and what houses add to it.</summary>
    public static int ComfortOf(Player player)
    {
        // The currency amount holds the items alone. Storing the total there would apply the
        // houses' increase twice: 200 from items and an increase of 20 give 220, while 200 stays
        // stored.
        int things = player[CurrencyType.Comfort];
        return things + (int)player.Bonuses.Of(AttrType.ComfortAttr).IncreaseOf(things);
    }

    /// <summary>Updates the comfort after items were added or removed, or houses raised.</summary>
    public static void RefreshComfort(Player player, RESOURCE resource)
    {
        // Counts from scratch instead of adding up changes. Items elsewhere than on the land, such
        // as ruins still to be repaired, bring no comfort.
        int things = player
            .Street.Items.Where(static item => item.Location == ItemLocation.OnLand)
            .Sum(static item => World.ItemDefOf(item.ConfigId).Comfort);
        // Gives the difference, which is negative when items went away: 120 stored and 100 counted
        // gives -20.
        if (things != player[CurrencyType.Comfort])
        {
            player.Give((int)CurrencyType.Comfort, things - player[CurrencyType.Comfort], resource);
        }

        int comfort = ComfortOf(player);
        // The maximum is compared with the total including the houses' share, so it can rise even
        // when the sum of the items stayed the same.
        if (comfort > player.HighestAmountOf(CurrencyType.Comfort))
        {
            player.Data.Maxima[(int)CurrencyType.Comfort] = comfort;
            player.Pushes.Add(new User.S_UPDATE_MAX { Power = player.HighestAmountOf(CurrencyType.Power), Comfort = comfort });
        }
    }

    /// <returns>The whole time that the area takes now.</returns>
    public static int SpeedUpClearing(Player player, int area, int seconds)
    {
        // Refuses both when the area has no clearing and when its time has run out, as there is
        // nothing left to shorten then.
        Refused.Unless(
            player.Get<HomeData>().Clearings.TryGetValue(area, out var clearing) && clearing!.StartedAt + clearing.Seconds > World.Now,
            Refusal.NotNow,
            $"The fog over area {area} isn't being cleared."
        );
        // Only the length changes and the start stays, so the end is still StartedAt plus Seconds.
        // The time already passed goes into the rule as well.
        clearing!.Seconds = HomeRules.SecondsAfterSpeedUp(clearing.Seconds, seconds, World.Now - clearing.StartedAt);
        return clearing.Seconds;
    }

    /// <summary>Whether this speed-up is free: the first one is, because a guide shows it.</summary>
    public static bool TryUseFreeSpeedUp(Player player)
    {
        // Asking uses the free speed-up up: the first call returns true and later ones false. Call
        // it only when a speed-up is really being made.
        var data = player.Get<HomeData>();
        bool isFree = !data.HasSpedUp;
        data.HasSpedUp = true;
        return isFree;
    }

    /// <summary>The areas of clouds that are open, because the fog below them is cleared.</summary>
    public static IEnumerable<uint> UnlockedCloudAreas(Player player) =>
        World
            .Tables.DTCloudArea.DataList.Where(row =>
                player.Get<HomeData>().OpenFogAreas.Contains(int.Parse(row.ConditionParam, CultureInfo.InvariantCulture))
            )
            .Select(static row => (uint)row.Id);

    private static S_HOME_MAP_INFO Enter(Player player, C_HOME_MAP_INFO request)
    {
        var data = player.Get<HomeData>();
        bool isOpen = Conditions.IsOpen(player, GameFunctionType.OperateMap);
        player.Data.LastMapId = isOpen ? Map.Cloudrow : Map.Island;
        // The flag is set together with the gift, so the greeting comes once, at the first visit
        // with the map function open.
        if (isOpen && !data.IsGreeted)
        {
            data.IsGreeted = true;
            var greeting = new GameExpand.S_RESOURCE_PUSH { Resource = new RESOURCE(), WhetherPopUp = true };
            player.Give(RewardId.WelcomeToCloudrow, 1, greeting.Resource);
            player.Pushes.Add(greeting);
        }

        var info = new S_HOME_MAP_INFO
        {
            MapName = "Cloudrow",
            Map = { data.Tiles },
            Items = { player.Street.Items },
            Elfs = { player.Data.Elfs },
            UnlockFogAreaIds = { data.OpenFogAreas },
            UnlockCloudAreaIds = { UnlockedCloudAreas(player) },
            MergePlotNum = player.Island.FreeTileCount,
            MergeValidPlotNum = player.Island.LivingTileCount,
        };
        Machines.CatchUp(player);
        ElfHomes.CatchUp(player);
        // The island's items are added only after both catch-up calls, so that the list shows what
        // these may have changed.
        info.MailItems.AddRange(player.Island.Items);
        foreach (var (area, clearing) in data.Clearings)
        {
            // A start that lies in the future, for example after the clock was set back, would
            // stretch the wait beyond its full length.
            clearing.StartedAt = World.CapAtNow(clearing.StartedAt);
            info.FogUnlockApplyForList.Add(
                new FOG_UNLOCK_APPLY_FOR_LISE
                {
                    FogAreaId = area,
                    ApplyForTime = clearing.StartedAt,
                    WaitTime = clearing.Seconds,
                }
            );
        }

        return info;
    }

    // Sets up the street when the player comes there for the first time.
    private static void CreateStreet(Player player)
    {
        // The order matters: opening the area marks the ruins, only the other houses then grant
        // bonuses, and the comfort is counted when both are in place.
        OpenArea(player.Street, 0);
        foreach (var house in House.All(player).Where(static house => !house.IsRuin))
        {
            Houses.GrantLevelBonuses(house);
        }

        // The push tells the gain in comfort from items, so the amount before is kept and the
        // resource of the refresh is dropped.
        int before = player[CurrencyType.Comfort];
        RefreshComfort(player, new RESOURCE());
        player.Pushes.Add(new User.S_USER_COMFORT_SAVE { AddComfort = player[CurrencyType.Comfort] - before });
    }

    // The client sends this request twice: to start clearing an area, and to open it when the time is over.
    private static S_HOME_UNLOCK_FOG UnlockFog(Player player, C_HOME_UNLOCK_FOG request)
    {
        var data = player.Get<HomeData>();
        int area = request.FogAreaId;
        var row = World.Tables.DTFogArea.GetOrDefault(area);
        // Areas with another kind of condition than Comfort1 are refused here, as are areas
        // already open.
        Refused.Unless(
            row is { UnlockCondition: Condition.Comfort1 } && !data.OpenFogAreas.Contains(area),
            Refusal.Mismatch,
            $"There is no fog over area {area}."
        );
        // An entry in Clearings tells the second request from the first. With a start at 1000 and
        // 600 seconds, the area opens from 1600 on, less the tolerance for clocks that differ a
        // little.
        if (data.Clearings.TryGetValue(area, out var clearing))
        {
            Refused.Unless(
                World.Now + World.ClockTolerance >= clearing.StartedAt + clearing.Seconds,
                Refusal.NotNow,
                $"Clearing area {area} isn't over yet."
            );
            data.Clearings.Remove(area);
            var found = OpenArea(player.Street, area);
            player.ReportDeed(Condition.MockLandUnlock, area);
            return new S_HOME_UNLOCK_FOG
            {
                UnlockFogAreaIds = { (uint)area },
                AddMap = { player.Street.TilesOf(area) },
                AddItems = { found },
            };
        }

        // A previous id of 0 means that no area comes before. It is enough that the previous area
        // is being cleared, so several clearings can run at once.
        Refused.Unless(
            row!.PreviousId == 0 || data.OpenFogAreas.Contains(row.PreviousId) || data.Clearings.ContainsKey(row.PreviousId),
            Refusal.Condition,
            $"Area {row.PreviousId} comes before area {area}."
        );
        // Comfort is only a threshold, compared with the houses' share included; it isn't spent.
        // The price is what Pay takes below.
        Refused.Unless(
            ComfortOf(player) >= int.Parse(row.ConditionParam, CultureInfo.InvariantCulture),
            Refusal.Condition,
            $"Area {area} needs {row.ConditionParam} comfort, and the street has {ComfortOf(player)}."
        );
        var reply = new S_HOME_UNLOCK_FOG
        {
            FogAreaId = area,
            ApplyForTime = World.Now,
            WaitTime = row.UnlockTime,
            Resource = new RESOURCE(),
        };
        // Payment comes before the entry is added, so a payment that is refused starts no
        // clearing.
        player.Pay([row.ConsumedCoin, .. row.ConsumedItem], reply.Resource);
        data.Clearings.Add(area, new ClearingData { StartedAt = reply.ApplyForTime, Seconds = reply.WaitTime });
        return reply;
    }

    // Houses with conditions are ruins at first.
    internal static List<ITEM> OpenArea(Board street, int area)
    {
        List<ITEM> found = [];
        street.OpenArea(area, found);
        // Items without a building row, or whose row has no conditions, keep the location the
        // board gave them.
        foreach (
            var item in found.Where(static item =>
                World.Tables.DTBuildDef.GetOrDefault((int)item.ConfigId) is { UnlockCondition.Count: > 0 }
            )
        )
        {
            item.Location = ItemLocation.ToBeRepaired;
        }

        return found;
    }
}
