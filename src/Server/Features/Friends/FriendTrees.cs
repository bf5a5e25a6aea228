/*
 * Keeps one tree per player: it answers requests to see, water and grow it, and offers its level
 * and waterings as measures for conditions. Water runs for a player's command and for a
 * neighbour's habit, checks its limits first, then changes the owner's data and, on somebody
 * else's tree, also raises closeness, records the visit and may pay coins. Grow checks the
 * conditions of the current level, raises it and takes the price. The counts of the day sit in
 * TreeData and must be fetched through DataForToday, which empties them when a new day begins.
 */
using GameExpand;

namespace Vantry.Server;

/// <summary>The friendship trees, which players and their friends water.</summary>
internal sealed partial class FriendTrees : Feature
{
    private const int c_Coin = (int)CurrencyType.FriendsCoin;

    public FriendTrees()
    {
        Conditions.AddMeasure(Condition.FriendLevel, static (player, _) => LevelOf(player));
        Conditions.AddMeasure(Condition.WateredCount, static (player, _) => WateringsOf(player));
        // Reads the stored level directly, without the minimum of 1 that LevelOf applies.
        Mail.AddTrigger("TreeLevel", static player => player.Get<TreeData>().Level);
        OnQuery<C_FRIEND_FESTIVE_INFO, S_FRIEND_FESTIVE_INFO>(
            static (player, _) => new S_FRIEND_FESTIVE_INFO { FriendFestiveInfo = Describe(player, player) },
            GameFunctionType.FriendTree
        );
        // An id of 0 means the player's own tree, which takes one watering a day.
        OnCommand<C_FRIEND_FESTIVE_WATERING, S_FRIEND_FESTIVE_WATERING>(
            static (player, request) =>
                Water(player, request.FriendUserId == 0 ? player : PublicProfile.GetPlayer(player, request.FriendUserId)),
            GameFunctionType.FriendTree
        );
        OnCommand<C_FRIEND_FESTIVE_UP_LEVEL, S_FRIEND_FESTIVE_UP_LEVEL>(Grow, GameFunctionType.FriendTree);
        AddNoteHandlers();
        Neighbours.AddHabit(
            static temper => temper.Water,
            static (neighbour, player) =>
            {
                // The habit names the neighbour first, and here the neighbour is the one who
                // waters. Friendship is looked up in the player's data.
                Refused.Unless(Friends.AreFriends(player, neighbour.UserId), Refusal.NotNow, $"{neighbour.UserId} isn't a friend.");
                Water(neighbour, player);
            },
            "Water"
        );
    }

    /// <summary>The state of a tree, as another player sees it.</summary>
    public static FRIEND_FESTIVE_INFO Describe(Player owner, Player to)
    {
        // Must come before the counts are read, or yesterday's waterings would show as today's. So
        // even a query can reset the day's data.
        var data = DataForToday(owner);
        RememberNotes(owner, to);
        // WateringQuantity is the running total, which a new day leaves alone. WateringTodayStatus
        // is what the viewer gave today, and WateredQuantity is what all visitors gave today. The
        // tags of the notes are listed with the most used first.
        return new FRIEND_FESTIVE_INFO
        {
            Level = LevelOf(owner),
            WateringQuantity = WateringsOf(owner),
            WateringTodayStatus = data.By.GetValueOrDefault(to.UserId),
            WateredQuantity = data.By.Values.Sum(),
            FlowerOwnerUserId = owner.UserId,
            MessageData = Page(owner, to, 1),
            MessageCount = NotesOn(owner).Count(),
            ExpressionInfo =
            {
                NotesOn(owner)
                    .GroupBy(static note => note.Tag)
                    .OrderByDescending(static tag => tag.Count())
                    .Select(static tag => new EXPRESSION_INFO { ExpressionId = tag.Key, Count = tag.Count() }),
            },
        };
    }

    /// <summary>Waters a tree. Players can water their own once a day, and those of others more often the closer they are.</summary>
    public static S_FRIEND_FESTIVE_WATERING Water(Player player, Player owner)
    {
        var data = DataForToday(owner);
        var constants = World.Tables.DTGlobalConstant.Data;
        bool isOwn = player == owner;
        int given = data.By.GetValueOrDefault(player.UserId);
        // The owner's own limit is fixed, while that of a visitor follows from friendship and its
        // level.
        int most = isOwn
            ? 1
            : TreeRules.DailyWaterings(World.Tables, Friends.AreFriends(player, owner.UserId), Friends.LevelOf(player, owner.UserId));
        Refused.Unless(Conditions.IsOpen(owner, GameFunctionType.FriendTree), Refusal.Condition, $"{owner.UserId} has no tree yet.");
        // Two limits apply: one for each visitor, and one for the tree over all visitors. With a
        // limit of 3, a visitor who gave 2 passes and is stored with 3, and the next try fails
        // because 3 < 3 is false.
        Refused.Unless(
            given < most && data.By.Values.Sum() < constants.WateredCount,
            Refusal.Tomorrow,
            $"{player.UserId} has watered the tree {given} of {most} times today, or it needs no more water."
        );
        data.By[player.UserId] = given + 1;
        data.Waterings++;
        // The owner gets this deed whoever waters, even the owner. The deed for watering somebody
        // else's tree follows further down, for the visitor.
        RecordDeed(owner, Condition.WateredCount);
        var reply = new S_FRIEND_FESTIVE_WATERING
        {
            FriendUserId = owner.UserId,
            WateringQuantity = WateringsOf(owner),
            WateringTodayStatus = given + 1,
            Resource = new RESOURCE(),
        };
        // Watering one's own tree ends here, so it brings no closeness, visit, card, push or
        // coins.
        if (isOwn)
        {
            return reply;
        }

        RecordDeed(player, Condition.WaterCount);
        if (Friends.AreFriends(player, owner.UserId))
        {
            Friends.BringCloser(player, owner, constants.FriendsWaterLike);
        }

        Visits.RecordVisit(owner, player, Visits.Watered);
        Chat.UpdateWateringCard(owner, player);
        PushTree(owner);
        if (!Neighbours.Contains(player.UserId))
        {
            // Paid is counted in the visitor's own data, not the owner's, so the limit covers all
            // trees the visitor waters in a day. If it is 5, the sixth watering still helps the
            // tree but brings no coins.
            var own = DataForToday(player);
            if (own.Paid < constants.WaterFriendsCount)
            {
                own.Paid++;
                player.Give(c_Coin, constants.WaterGetCoin, reply.Resource);
            }
        }

        return reply;
    }

    // The level of a neighbour's tree follows from the neighbour's own growth.
    private static int LevelOf(Player owner) =>
        Math.Max(1, Neighbours.Contains(owner.UserId) ? Neighbours.GrowthOf(owner).Tree : owner.Get<TreeData>().Level);

    /// <summary>
    /// A neighbour's level comes from growth and not from counted waterings, so the waterings for
    /// the level below are added to keep the total in step. At level 4 with 7 counted, the result
    /// is WateringsNeeded for 3, plus 7.
    /// </summary>
    private static int WateringsOf(Player owner) =>
        owner.Get<TreeData>().Waterings
        + (Neighbours.Contains(owner.UserId) ? TreeRules.WateringsNeeded(World.Tables, LevelOf(owner) - 1) : 0);

    // What neighbours do may be made up for an earlier day, and then counts for that day.
    private static TreeData DataForToday(Player owner)
    {
        var data = owner.Get<TreeData>();
        // If the stored day is 10, a day of 10 or 9 keeps the counts, so a neighbour's action made
        // up for yesterday adds to them. Day 11 empties them, provided that day 10 is over for the
        // owner.
        int day = Neighbours.ActionTime < World.Now ? World.DayOf(Neighbours.ActionTime) : owner.Today;
        // The clock may go back by a day. An owner who stays away sees no day begin, and yet none begins twice for the tree.
        if (data.Day != day && data.Day != day + 1 && owner.IsDayOver(data.Day))
        {
            // Only what belongs to a day is emptied: coins paid, waterings by visitor, and who
            // wrote. Level and Waterings stay.
            data.Day = day;
            data.Paid = 0;
            data.By.Clear();
            data.Wrote.Clear();
        }

        return data;
    }

    /// <summary>
    /// The row of the current level holds the conditions and the price, and the next row holds the
    /// reward. Growing from 3 to 4 uses conditions and price of row 3 and attributes of row 4. At
    /// the highest level there is no next row, and the request is refused.
    /// </summary>
    private static S_FRIEND_FESTIVE_UP_LEVEL Grow(Player player, C_FRIEND_FESTIVE_UP_LEVEL request)
    {
        int level = LevelOf(player);
        var row = World.Tables.DTFriendFlower[level];
        var next = World.Tables.DTFriendFlower.GetOrDefault(level + 1);
        Refused.Unless(
            next != null && row.LvUpCondition.TrueForAll(asked => Conditions.IsMet(player, asked)),
            Refusal.Condition,
            $"There is no level {level + 1} for the tree, or its conditions aren't met."
        );
        player.Get<TreeData>().Level = level + 1;
        var reply = new S_FRIEND_FESTIVE_UP_LEVEL { NewLevel = level + 1, Resource = new RESOURCE() };
        foreach (var part in TreeRules.PriceOf(World.Tables, row))
        {
            Bag.Pay(player, part.ID, part.Num, reply.Resource);
        }

        player.RaiseAttributes(next!.RewardAttr.Select(static gain => (gain.Attr, (float)gain.Num)));
        // Comes after the new level is stored, so that the FriendLevel measure already gives it.
        player.ReportDeed(Condition.FriendLevel);
        return reply;
    }

    // Only players have tasks.
    private static void RecordDeed(Player player, Condition deed)
    {
        if (!Neighbours.Contains(player.UserId))
        {
            player.ReportDeed(deed);
        }
    }

    // Sends the new state to the owner, who may be looking at the tree.
    private static void PushTree(Player owner)
    {
        if (owner.People.IsConnected(owner.UserId))
        {
            // A state still waiting to be sent is outdated now, so only the newest stays in the
            // queue.
            owner.Pushes.RemoveAll(static push => push is S_FRIEND_FESTIVE_INFO);
            owner.Pushes.Add(new S_FRIEND_FESTIVE_INFO { FriendFestiveInfo = Describe(owner, owner) });
        }
    }
}
