/*
 * Runs visits to other players and to neighbours, whose homes are created on demand. Go builds the
 * host's map and calls Arrive, which stores the host in the visitor's VisitsData. RefreshFlotage
 * and Take depend on that stored host: the first fills the list of drifting things, the second
 * hands out an item for one of them, and FindsLeft limits both. End clears the host again.
 * RecordVisit keeps the other side, the host's list of visitors, and serves both players and
 * neighbours.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>Visits to the islands and streets of others: what visitors see, what they take home, and the list of visitors.</summary>
internal sealed class Visits : Feature
{
    /// <summary>
    /// These numbers are stored in Deeds and sent to the client as VisitorsData, so changing one
    /// alters the meaning of existing entries. 0 must stay free, because RecordVisit takes it as a
    /// visit without a deed.
    /// </summary>
    public const int Took = 1;
    public const int Watered = 2;
    public const int Wrote = 3;
    public const int Traded = 4;
    private const int c_MaxVisitors = 50;
    /// <summary>
    /// Serves both as the lifetime of a drifting thing and as the time until the list is filled
    /// again, so a whole set has expired when the next one is due.
    /// </summary>
    private const int c_DriftSeconds = 60;
    private const int c_SecondsBetweenVisits = 2;
    /// <summary>
    /// How long a neighbour's visit is taken to last. One made up for 600 seconds ago is still
    /// going on, one for 1000 seconds ago is over.
    /// </summary>
    private const int c_VisitSeconds = 900;

    public Visits()
    {
        OnCommand<C_FRIEND_MAP, S_FRIEND_MAP>(Go, GameFunctionType.Friends);
        OnQuery<C_FRIEND_WEATHER_INFO, S_FRIEND_WEATHER_INFO>(
            static (player, request) =>
            {
                var host = PublicProfile.GetPlayer(player, request.FriendUserId);
                // A neighbour's weather changes when the visitor's does, matching SkyOver.
                var sky = Sky.WeatherInfo(Neighbours.Contains(host.UserId) ? player : host);
                return new S_FRIEND_WEATHER_INFO
                {
                    WeatherID = SkyOver(player, host)?.ID ?? 0,
                    WeatherNextRefreshTime = sky.WeatherNextRefreshTime,
                };
            }
        );
        OnQuery<C_FRIEND_VISITORS_INFO, S_FRIEND_VISITORS_INFO>(
            static (player, _) =>
                new S_FRIEND_VISITORS_INFO
                {
                    FriendVisitorsList = { player.Get<VisitsData>().Visitors.Select(each => Describe(player, each)) },
                }
        );
        // A command rather than a query, because RefreshFlotage removes expired things and creates
        // new ones.
        OnCommand<C_GET_FRIEND_FLOTAGE, S_GET_FRIEND_FLOTAGE>(
            static (player, request) => RefreshFlotage(player, PublicProfile.GetPlayer(player, request.FriendUserId))
        );
        OnCommand<C_CLICK_FRIEND_FLOTAGE, S_CLICK_FRIEND_FLOTAGE>(Take);
        Neighbours.AddHabit(static temper => temper.Visit, static (they, player) => LetNeighbourVisit(player, they, 0), "Visit");
        // Took is only noted on the player's list here; LetNeighbourVisit itself takes nothing
        // away.
        Neighbours.AddHabit(static temper => temper.Loots, static (they, player) => LetNeighbourVisit(player, they, Took));
    }

    /// <summary>Adds a visitor and what they did to the host's list.</summary>
    /// <param name="deed">What the visitor did; 0 for the visit itself.</param>
    public static void RecordVisit(Player host, Player visitor, int deed = 0)
    {
        var visitors = host.Get<VisitsData>().Visitors;
        // Each visitor has a single entry, which is reused on later visits.
        var entry = visitors.FirstOrDefault(each => each.UserId == visitor.UserId) ?? new VisitorData { UserId = visitor.UserId };
        // Deeds cover one day only. A visitor who took something yesterday and just looks in today
        // is shown without deeds. The comparison needs the old time, so it has to come before At
        // is set.
        if (World.DayOf(entry.At) != World.DayOf(Neighbours.ActionTime))
        {
            entry.Deeds.Clear();
        }

        entry.At = Neighbours.ActionTime;
        if (deed > 0 && !entry.Deeds.Contains(deed))
        {
            entry.Deeds.Add(deed);
        }

        // Moving the entry to the front keeps the latest recorded visit first, so the loop below
        // drops those recorded longest ago. For a new entry there is nothing to remove.
        visitors.Remove(entry);
        visitors.Insert(0, entry);
        while (visitors.Count > c_MaxVisitors)
        {
            visitors.RemoveAt(c_MaxVisitors);
        }
    }

    /// <summary>A neighbour visits the player. If the player is there to see it, the neighbour's figure comes too.</summary>
    public static void LetNeighbourVisit(Player player, Player neighbour, int deed)
    {
        Refused.Unless(Friends.AreFriends(player, neighbour.UserId), Refusal.NotNow, $"{neighbour.UserId} isn't a friend.");
        RecordVisit(player, neighbour, deed);
        // If the visit is made up for an earlier time, it is already over.
        if (Neighbours.ActionTime + c_VisitSeconds > World.Now)
        {
            Avatars.Invite(player, neighbour);
        }
    }

    /// <summary>How many things the player has taken today on all visits.</summary>
    public static int FindsToday(Player player) => DataForToday(player).Finds.Values.Sum();

    /// <summary>
    /// Starts the day's counts afresh on first use, so Finds must be read through this method.
    /// Host, Next and Drifting are kept, and a visit that runs past the end of the day simply goes
    /// on.
    /// </summary>
    private static VisitsData DataForToday(Player player)
    {
        var data = player.Get<VisitsData>();
        if (player.IsDayOver(data.Day))
        {
            data.Day = player.Today;
            data.Finds.Clear();
        }

        return data;
    }

    private static S_FRIEND_MAP Go(Player player, C_FRIEND_MAP request)
    {
        var host = PublicProfile.GetPlayer(player, request.FriendUserId);
        Refused.Unless(host != player, Refusal.Mismatch, "Players can't visit themselves.");
        // What the map shows is read from home, while the name, friendship and ids belong to host.
        // They differ only for neighbours.
        var home = Neighbours.Contains(host.UserId) ? Neighbours.CreateHome(host) : host;
        var street = home.Get<HomeData>();
        // Without an open street that has tiles, a request for the street shows the island
        // instead.
        bool hasStreet = street.Tiles.Count > 0 && Conditions.IsOpen(home, GameFunctionType.OperateMap);
        bool isStreet = hasStreet && request.MapId == Map.Cloudrow;
        var map = new S_FRIEND_MAP
        {
            MapId = isStreet ? Map.Cloudrow : Map.Island,
            HomeMapUnlockStatus = hasStreet ? 1 : 0,
            Elfs = { Wardrobe.DressedElves(home) },
        };
        if (isStreet)
        {
            map.Map.AddRange(street.Tiles);
            map.HomeItems.AddRange(home.Street.Items);
            map.UnlockFogAreaIds.AddRange(street.OpenFogAreas);
            map.UnlockCloudAreaIds.AddRange(Street.UnlockedCloudAreas(home));
            map.BuildInfo = Houses.Describe(House.All(home));
        }
        else
        {
            map.Map.AddRange(home.Data.Tiles);
            map.Items.AddRange(home.Island.Items);
            map.FlyItems.AddRange(home.Get<FlyItemsData>().Items);
            map.UnlockFogAreaIds.AddRange(home.Data.OpenFogAreas);
        }

        // At this point the map holds only things of the host. The visitor's own warehouse is
        // added afterwards, so its ids get no prefix.
        map = ForeignIds.AddPrefix(map, host.UserId);
        if (isStreet)
        {
            // The host's stock is hidden, and the visitor's own warehouse goes along instead, or
            // an empty one if there is none.
            map.BuildInfo.WarehouseInfo?.HomeProps.Clear();
            map.MyselfWarehouseInfo = House.Find(player, BuildType.Warehouse) is { } cupboard
                ? Houses.Describe([cupboard]).WarehouseInfo
                : new Home.WAREHOUSE_INFO();
            // Strangers can't help, so they aren't shown which carriage needs help.
            foreach (var order in Chat.CanAsk(host, player) ? [] : map.BuildInfo.TrainInfo?.TradeOrderInfo ?? [])
            {
                order.AllFriendCanLadingStatusProdId = 0;
            }
        }

        map.UserProfileInfo = PublicProfile.Fill(new USER_LIST_PROFILE_INFO(), host, player);
        map.FriendFestiveInfo = FriendTrees.Describe(host, player);
        map.FriendFlotageCount = DataForToday(player).Finds.GetValueOrDefault(host.UserId);
        // The visit begins only once the map is filled, so a request refused further up leaves the
        // stored host and the list of visitors unchanged.
        Arrive(player, host);
        ElfHomes.CatchUp(player);
        return map;
    }

    /// <summary>Ends a visit when the player is at home again.</summary>
    public static void End(Player player)
    {
        // A host of 0 means that the player isn't visiting, so a second call does nothing.
        if (player.Get<VisitsData>() is { Host: not 0 } data)
        {
            if (Friends.AreFriends(player, data.Host) && player.People[data.Host].IsOnline)
            {
                Chat.LetNeighbourSay(player, data.Host, "Visit");
            }

            // From now on RefreshFlotage refuses and Take finds nothing for the former host,
            // though Drifting is only emptied by the next Arrive.
            data.Host = 0;
        }
    }

    // Begins a visit. Going up to the host's street belongs to the same one. Tasks don't count visits that follow each other within seconds.
    private static void Arrive(Player player, Player host)
    {
        var data = DataForToday(player);
        if (data.Host == host.UserId)
        {
            // Leaving here keeps Drifting and Next, so switching between island and street brings
            // no fresh set of things.
            return;
        }

        // Each arrival is compared with the one before, counted or not: after one at 100, those at
        // 101 and 102 don't count. The absolute value lets a visit count even if At lies well
        // ahead of a clock that was set back.
        if (Math.Abs(World.Now - data.At) >= c_SecondsBetweenVisits)
        {
            player.ReportDeed(Condition.VisitFriend);
        }

        data.Host = host.UserId;
        data.At = World.Now;
        // Lets the first RefreshFlotage of this visit fill the list at once.
        data.Next = 0;
        data.Drifting.Clear();
        RecordVisit(host, player);
    }

    private static FRIEND_VISITORS_LIST Describe(Player player, VisitorData entry)
    {
        var visitor = player.People[entry.UserId];
        return new FRIEND_VISITORS_LIST
        {
            FriendUserId = entry.UserId,
            NickName = PublicProfile.NameOf(visitor, player),
            DressIds = { PublicProfile.DressOf(visitor) },
            VisitorsData = { entry.Deeds },
            CreateAt = World.CapAtNow(entry.At),
        };
    }

    // The weather at the host's home. Neighbours live in the visitor's time. Some have weather of their own, if it fits the time of day.
    private static DRWeather? SkyOver(Player player, Player host)
    {
        // The result can be null. Callers then report weather 0 and bring no new drifting things.
        if (!Neighbours.Contains(host.UserId))
        {
            return Sky.WeatherOf(host);
        }

        var sky = Sky.WeatherOf(player);
        return World.Tables.DTWeather.GetOrDefault(Neighbours.RowOf(host.UserId).Weather) is { } own && own.DayNight == sky?.DayNight
            ? own
            : sky;
    }

    private static int FindsLeft(Player player, Player host)
    {
        // The limit for one host depends on friendship and its level, and the limit for all visits
        // can be raised by a right.
        int here =
            FriendRules.DailyFlotageLimit(World.Tables, Friends.AreFriends(player, host.UserId), Friends.LevelOf(player, host.UserId))
            - DataForToday(player).Finds.GetValueOrDefault(host.UserId);
        int all =
            World.Tables.DTGlobalConstant.Data.TotalFlotageCount
            + Rights.ValueOf(player, RightsType.AddCollectFlotageCount)
            - FindsToday(player);
        // The smaller limit decides: with 6 left here and 2 left in all, the result is 2. A limit
        // can drop during the day, for example when a right ends, so a negative rest becomes 0.
        return Math.Max(0, Math.Min(here, all));
    }

    // Shows as many drifting things as the player may still take.
    private static S_GET_FRIEND_FLOTAGE RefreshFlotage(Player player, Player host)
    {
        var data = DataForToday(player);
        Refused.Unless(data.Host == host.UserId, Refusal.NotNow, $"The player isn't visiting {host.UserId}.");
        // Expired things go first, or they would take up room when the list is filled. The copy is
        // needed because the loop removes from the list it searches.
        foreach (var gone in data.Drifting.Where(static each => each.DestroyTime <= World.Now).ToArray())
        {
            data.Drifting.Remove(gone);
        }

        var brought = SkyOver(player, host)?.Flotage ?? [];
        if (brought.Count > 0 && data.Next <= World.Now)
        {
            // What is taken isn't replaced before Next. With 5 finds left at 1000, 5 things
            // appear. After 2 are taken, a call at 1030 shows 3. At 1060 those have expired, and 3
            // new ones appear, as many as may still be taken.
            data.Next = World.Now + c_DriftSeconds;
            while (data.Drifting.Count < FindsLeft(player, host))
            {
                data.Drifting.Add(
                    new FLOTAGE
                    {
                        FlotageID = player.NewId(),
                        FlotageConfigID = Flotages.HoveringIdOf(brought[Random.Shared.Next(brought.Count)].ID),
                        DestroyTime = World.Now + c_DriftSeconds,
                    }
                );
            }
        }

        // A NextCreateTime of 0 tells the client that nothing more will come, because the weather
        // brings nothing or no finds are left.
        return new S_GET_FRIEND_FLOTAGE
        {
            Flotages = { data.Drifting },
            NextCreateTime = brought.Count > 0 && FindsLeft(player, host) > 0 ? data.Next : 0,
        };
    }

    private static S_CLICK_FRIEND_FLOTAGE Take(Player player, C_CLICK_FRIEND_FLOTAGE request)
    {
        var data = DataForToday(player);
        var host = PublicProfile.GetPlayer(player, request.FriendUserId);
        // Only things that RefreshFlotage listed for the current host can be taken.
        var caught = data.Host == host.UserId ? data.Drifting.FirstOrDefault(each => each.FlotageID == request.FlotageID) : null;
        // The tolerance accepts a click that arrives slightly late, as long as RefreshFlotage
        // hasn't removed the thing yet. The code below relies on caught being present.
        Refused.Unless(
            caught != null && World.Now <= caught.DestroyTime + World.ClockTolerance && FindsLeft(player, host) > 0,
            Refusal.NotNow,
            $"There is no flotage '{request.FlotageID}', or the player may take no more here today."
        );
        // Only items are given on visits, because other gains are shown only at home.
        int[] things =
        [
            .. World
                .Tables.DTRewardGroup.Get(World.Tables.DTFlotage.Get(caught!.FlotageConfigID).ClickOutput)
                .RewardList.SelectMany(static draw => draw)
                .Select(static reward => reward.ID)
                .Where(static id => World.Tables.GetConfigIdType(id) == ConfigIdType.ItemId),
        ];
        // Removing the thing keeps it from being taken twice. The find is counted before the reply
        // is built, so the reply shows the new totals, and it counts even if there is no item to
        // give.
        data.Drifting.Remove(caught);
        data.Finds[host.UserId] = data.Finds.GetValueOrDefault(host.UserId) + 1;
        var reply = new S_CLICK_FRIEND_FLOTAGE
        {
            OperationCode = request.OperationCode,
            Resource = new RESOURCE(),
            FriendFlotageCount = data.Finds[host.UserId],
            FriendFlotageTotalCount = FindsToday(player),
        };
        if (things.Length > 0)
        {
            // Gives one piece of one item, each entry being equally likely. The chances and
            // amounts in the reward group play no part, unlike in Purses.DrawRewards.
            player.Give(things[Random.Shared.Next(things.Length)], 1, reply.Resource);
        }

        RecordVisit(host, player, Took);
        // The config id lets tasks that name a particular flotage count this one.
        player.ReportDeed(Condition.TapWeatherFlotage, caught.FlotageConfigID);
        return reply;
    }
}
