/*
 * Sends limited requests again and again until the server refuses them, and compares how often
 * they went through with the limit in the game's tables. A deed is a pair of functions: one reads
 * the limit, the other gives the player what is needed and returns the request. Refuses runs the
 * second on the server and turns a refusal into its text. The first test takes the daily deeds
 * through days and time zones, the second takes wares through weeks, months and seasons. Both move
 * World.ClockOffset and collect faults, so that one run reports them together. Deeds share one
 * player, so their order counts.
 */
using System.Collections;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Activity;
using Club;
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Home;
using HomeBuild;
using MergeElf;
using Pack;
using Vantry.Config;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Daily limits: a large number in one request doesn't get around them, nor does setting the clock, and they are reset on the next day.</summary>
public sealed partial class LimitsTest : TownTest
{
    /// <summary>
    /// The friend is brought to the highest closeness, which raises some limits. The other one just
    /// has a tree to water.
    /// </summary>
    private const int c_Friend = 900001;
    private const int c_Other = 900002;
    private const int c_Kettles = 1001;
    /// <summary>
    /// Stops the repetition of a deed that nothing else stops. It also serves as a number of
    /// finished games or served guests that is high enough for a reward.
    /// </summary>
    private const int c_MaxTimes = 300;
    private const int c_Card = 10001;

    // Two kinds of elves that live on the island. Draws may bring others on any day.
    private const int c_Elf = 1001;
    /// <summary>
    /// Buying more gifts is tried with this elf, so that the limit of gifts to the first one stays
    /// as it is.
    /// </summary>
    private const int c_OtherElf = 1002;
    private const int c_PlayerLevel = 40;
    /// <summary>
    /// Plenty of a currency, so that a deed is refused for its limit and not for lack of means.
    /// </summary>
    private const int c_LargeAmount = 10000;
    private const int c_Rich = 1_000_000;

    // Where the clock is set, and whether limits are reset then. After eight weeks the same events are on.
    private static readonly (int Day, string When, bool IsNew)[] s_Days =
    [
        (-1, "the clock is set back", false),
        (0, "it is right again", false),
        (1, "a new day has begun", true),
        (0, "the clock is set back again", false),
        (1, "the day comes back", false),
        (57, "weeks have gone by", true),
        (1, "the clock is set right after weeks", false),
        (2, "the day after that has begun", true),
        (57, "the weeks come back", false),
        (2, "the clock is set right once more", false),
        (58, "the day after them has begun", true),
        (57, "the weeks come back once more", false),
    ];

    // On a journey a new day begins in Auckland, and stays the player's day in Honolulu until the next one begins there.
    private static readonly (int Day, string Zone, bool IsNew)[] s_Journey =
    [
        (58, "Pacific/Auckland", true),
        (58, "Pacific/Honolulu", false),
        (59, "Pacific/Honolulu", false),
        (60, "Pacific/Honolulu", true),
        (60, "UTC", false),
    ];

    // For each limited action, how often it is allowed on a day, and the request for it. That also gives the player what it needs.
    private static readonly Dictionary<string, (Func<Player, int> Limit, Func<Player, IMessage> Next)> s_Deeds = new()
    {
        ["a tree is watered"] = (static _ => 1 + Closest.WaterAdd, static _ => new C_FRIEND_FESTIVE_WATERING { FriendUserId = c_Friend }),
        ["a slip is hung into a tree"] = (
            static _ => 5,
            static _ => new C_FRIEND_FESTIVE_MESSAGE
            {
                FriendUserId = c_Friend,
                ExpressionId = 1,
                Content = "Hello",
            }
        ),
        ["a friend is given something"] = (
            static _ => Constants.GiftTimesLimit + Closest.GiveGiftAdd,
            static player =>
            {
                // One more for each try, since giving uses it up.
                Pack(player, ThingId.SmallThanks);
                return new C_FRIEND_GIFT
                {
                    FriendUserId = c_Friend,
                    Type = GiftRules.Own,
                    ItemList =
                    {
                        new FRIEND_GIFT_ITEM { ItemConfigId = ThingId.SmallThanks, Quantity = 1 },
                    },
                };
            }
        ),
        ["an elf is given something"] = (
            static player => Constants.GiftTimesLimit + Rights.ValueOf(player, RightsType.AddGiftCount),
            static player =>
            {
                // The first kind of thing whose first number of favour is above 0, which means
                // that an elf gains from it.
                int gift = World.Tables.DTItemDef.DataList.Find(static row => row.FavorPoint is [> 0, ..])!.ID;
                Pack(player, gift);
                // Who can't be closer takes no more.
                player.Get<ElvesData>().Species[c_Elf].Favor = 0;
                return new C_ELF_SPECIES_GIVE_GIFT { KeyChain = c_Elf, ItemConfigId = gift };
            }
        ),
        ["more gifts to an elf are bought"] = (
            static _ => Constants.ExtraGiftTimes,
            static player =>
            {
                // Not the elf above, whose own limit this would raise.
                player[CurrencyType.Diamond] = c_LargeAmount;
                return new C_ELF_SPECIES_ADD_GIVE_GIFT_COUNT { KeyChain = c_OtherElf };
            }
        ),
        ["a friend is asked for carrots"] = (
            static _ => Constants.DailyApplyTimes,
            static _ => new C_CHAT_HELP
            {
                ApplyType = ChatRules.Things,
                Type = ChatRules.Friend,
                FriendUserId = c_Friend,
                ItemId = HomeItemId.Carrot,
            }
        ),
        ["a lantern is let go"] = (
            One,
            static player =>
            {
                // Given anew before each try, as letting a lantern go uses it up. What Give
                // reports isn't needed, so it goes into a message that is dropped.
                int kind = World.Tables.DTGlobalConstant.Data.DefaultLantern;
                Lanterns.Give(player, kind, new RESOURCE());
                return new C_FESTIVE_LANTERN_EXILE { ConfigId = kind, Content = "Rain for the moss" };
            }
        ),
        ["an advert pays for a journey"] = (One, static _ => new C_GET_ADV_REWARD { Type = 1 }),
        ["adverts are watched for a present"] = (
            static _ => Constants.AdsActivityCount,
            static player =>
            {
                // A reward that isn't claimed would stop the next day's adverts.
                player.Get<WatchAndWinData>().IsTaken =
                    player.Get<WatchAndWinData>().Seen >= World.Tables.DTGlobalConstant.Data.AdsActivityCount;
                return new C_ACTIVITY_WATCH_AD();
            }
        ),
        ["an advert brings a pin"] = (
            One,
            static _ => new C_ACTIVITY_MERGE_WATERMELON_ADS { Type = BallRules.AdvertOf(CurrencyType.MatchSuperElevenEliminateItem) }
        ),
        ["an advert wakes elves"] = (
            static _ => ElfHomes.AdvertWakes,
            static player =>
            {
                // An elf with a home is needed, and an empty id means that it has none.
                var elf = player.Data.Elfs.First(static elf => elf.HouseItemId != "");
                var home = player.Island.Get(elf.HouseItemId);
                // Puts the elf to sleep again, because the last success woke it. Without a sleeper
                // the request would be refused for another reason than the limit.
                home.SleepElfCount = 1;
                home.FirstRecoverElfId = elf.ElfId;
                return new MergeItem.C_ELF_HOUSE_SPEED { ItemId = home.ItemId, Type = 2 };
            }
        ),
        ["a chest of the tide is opened"] = (
            static _ => Constants.AFKChestAdsCount,
            static player =>
            {
                // Chests are filled up again each time, so that running out of them can't end the
                // tries before the adverts do.
                player.Get<TideChestsData>().Count = World.Tables.DTGlobalConstant.Data.AFKChestMax;
                return new C_ACTIVITY_AFK_CHEST_GET_REWARD { Type = 1 };
            }
        ),
        ["a carriage is loaded for a ticket"] = (
            static _ => Constants.DailyTrainTicketTimes,
            static player =>
            {
                // Exactly the one ticket that this try uses.
                player[CurrencyType.TrainTicket] = 1;
                // A new train for each try, because a carriage that is loaded can't be loaded
                // again.
                var (house, carriage) = TrainOf(player);
                return new C_HOME_TRAIN_ORDER_LADING
                {
                    BuildItemId = house,
                    OrderId = 1,
                    ProdId = carriage.ProdId,
                    IsUseCoupon = 1,
                };
            }
        ),
        ["help is called for a carriage"] = (
            static _ => Constants.DailyOrderApplyTimes,
            static player =>
            {
                var (house, carriage) = TrainOf(player);
                // The store must lack what the carriage needs, or there would be nothing to call
                // for help for.
                player.Get<HomeData>().Goods[carriage.ItemId] = 0;
                return new C_CHAT_HELP_ORDER_STATUS
                {
                    BuildItemId = house,
                    OrderId = 1,
                    ProdId = carriage.ProdId,
                };
            }
        ),
        ["a stall is filled for nothing"] = (
            static player => Rights.ValueOf(player, RightsType.FreeRefreshStore),
            static _ => new C_USER_SHOP_REFRESH { MapId = (int)MapType.Merge, Type = StallRules.ForRight }
        ),
        ["somebody has something for the player"] = (
            static _ => Constants.UserEventRewardLimit,
            static player =>
            {
                // Puts an event in place that has been there since time 0, so no wait stands in
                // the way.
                player.Get<RoleEventData>().Event = World.Tables.DTUserEventReward.DataList[0].EventRewardID;
                player.Get<RoleEventData>().Since = 0;
                return new C_GET_USER_PROTAGONIST_EVENT_REWARD();
            }
        ),
        ["a month card has a gift"] = (
            One,
            static player =>
            {
                // Makes the card valid for another day, but keeps the day on which its gift was
                // taken. A new card without it would forget today's gift, and the limit would seem
                // to be broken.
                var cards = player.Get<MonthCardsData>().Cards;
                cards[c_Card] = new MonthCardData
                {
                    TakenOn = cards.GetValueOrDefault(c_Card)?.TakenOn ?? 0,
                    EndAt = World.Now + World.Day,
                };
                return new C_GET_MONTH_CARD_DAILY_REWARD { Type = c_Card };
            }
        ),
        ["the house of small games rewards a day"] = (
            One,
            static player =>
            {
                // Looking into the house begins its day.
                Feature.Answer(player, MessageTypes.IdOf(typeof(C_MINI_GAME_INFO)), []);
                // More finished games than the reward can ask for.
                player.Get<GameHouseData>().Finished = c_MaxTimes;
                return new C_MINI_GAME_COLLECTION_DAILY_REWARD();
            }
        ),
        ["a club is given wood"] = (
            static _ => World.Tables.DTGuildDonate[1].DonateLimit,
            static player =>
            {
                // The id of the donation below is the row from which the limit is read.
                player[CurrencyType.Wood] = c_LargeAmount;
                return new C_CLUB_DONATE { DonateId = 1 };
            }
        ),
        ["a day of the month has a present"] = (One, static _ => new C_GET_USER_SIGN_MONTH_REWARD()),
        ["a lot is drawn"] = (One, static _ => new C_ACTIVITY_ROUTINE_SIGN_DRAW_LOTS { Type = 1 }),
        ["a single prize is free"] = (
            static _ => World.Tables.DTPrizePool.DataList.Find(static pool => pool.FreeDrawCount > 0)!.FreeDrawCount,
            static player =>
            {
                // Found in the same way as for the limit, so that both mean the same pool.
                var pool = World.Tables.DTPrizePool.DataList.Find(static pool => pool.FreeDrawCount > 0)!;
                // Takes away the wait between two free draws, which leaves the number per day as
                // the limit.
                player.Get<DrawsData>().Pools[pool.ID].LastFreeAt = 0;
                return new C_PRIZE_POOL_DRAW
                {
                    PrizePoolId = pool.ID,
                    Count = 1,
                    IsFree = DrawRules.Free,
                };
            }
        ),
        ["the daily tasks have a last reward"] = (
            One,
            static player =>
            {
                // Asked first, so that the tasks marked below are those of the current day and not
                // a list from an earlier one.
                Ask(player, new C_DAY_TASK_INFO());
                foreach (var task in player.Get<DailyTasksData>().Tasks)
                {
                    task.IsClaimed = true;
                }

                return new C_GET_DAY_TASK_PROGRESS_REWARD();
            }
        ),
        ["the restaurant rewards a day"] = (
            One,
            static player =>
            {
                Restaurant.Of(player).ServedToday = c_MaxTimes;
                return new C_HOME_RESTAURANT_DAILY_REWARD();
            }
        ),
        ["guests come like the tide"] = (
            static _ => 2 * Constants.GuestTideCondition.Count,
            static player =>
            {
                // Many guests served, no rush under way and enough diamonds: what remains to
                // refuse the request is the number of rushes.
                Restaurant.Of(player).ServedToday = c_MaxTimes;
                player.Get<GuestTideData>().EndAt = 0;
                player[CurrencyType.Diamond] = c_LargeAmount;
                // The next rush of guests only comes after the last was played twice.
                if (player.Get<GuestTideData>().Gears.LastOrDefault() is not { GuestTideCount: < 2 })
                {
                    // Reached when there is no rush yet or when the last was played twice. A rush
                    // that was played once is started again without asking, which is why the limit
                    // is twice the number of rushes.
                    Ask(player, new C_HOME_GUEST_TIDE_INFO());
                }

                // Without any rush the number is 0, and the server has to refuse it.
                return new C_HOME_GUEST_TIDE_START { GearOrderId = player.Get<GuestTideData>().Gears.LastOrDefault()?.GearOrderId ?? 0 };
            }
        ),
        ["something drifts by a friend's island"] = (
            static _ => Constants.FriendsFlotageCount + Closest.FlyItemAdd,
            static player =>
            {
                // The visit comes first, because things drift by an island that the player is
                // looking at.
                Ask(player, new C_FRIEND_MAP { FriendUserId = c_Friend });
                // Lets the next thing come at once instead of after a wait.
                player.Get<VisitsData>().Next = 0;
                var drifting = ((S_GET_FRIEND_FLOTAGE)Ask(player, new C_GET_FRIEND_FLOTAGE { FriendUserId = c_Friend })).Flotages;
                // If nothing drifts by, the id is empty, and the refusal of that request ends the
                // tries.
                return new C_CLICK_FRIEND_FLOTAGE { FriendUserId = c_Friend, FlotageID = drifting.FirstOrDefault()?.FlotageID ?? "" };
            }
        ),
        // The friend's tree was watered before.
        ["watering others brings coins"] = (
            static _ => Constants.WaterFriendsCount - 1 - Closest.WaterAdd,
            static player =>
            {
                // Forgets who watered this tree, so that it can be watered again. The first deed
                // has already used 1 + WaterAdd of the waterings that bring coins, which the limit
                // takes off: of 10 with an addition of 1, there are 8 left.
                player.People[c_Other].Get<TreeData>().By.Clear();
                return Gains(
                    player,
                    CurrencyType.FriendsCoin,
                    Constants.WaterGetCoin,
                    new C_FRIEND_FESTIVE_WATERING { FriendUserId = c_Other }
                );
            }
        ),
        ["a picture is shared"] = (
            One,
            static player =>
            {
                // The first picture that has a reward and pays it daily. Others would follow
                // another limit.
                var row = World.Tables.DTShare.DataList.Find(static row =>
                    row is { ShareRewardLimit: ShareRewardLimit.DailyReward, ShareReward: not null }
                )!;
                return Gains(player, (CurrencyType)row.ShareReward!.ID, row.ShareReward.Num, new C_POINT_SHARE_REWARD { Id = row.ID });
            }
        ),
        ["work brings all coins for stories"] = (
            One,
            static player =>
            {
                // Works until the coins of a day are reached, or for 300 rounds. The first try
                // gains the full amount and counts as one time. The next gains nothing, so the
                // difference is 0 and it is refused.
                int before = player[CurrencyType.MainPlotCoin];
                for (int i = 0; i < c_MaxTimes && player[CurrencyType.MainPlotCoin] - before < Constants.PlotCurrencyMax; i++)
                {
                    player.ReportDeed(Condition.Match);
                    player.ReportDeed(Condition.HarvestFrom);
                }

                // The server doesn't refuse work that brings no more coins, so the refusal is made
                // here.
                Refused.Unless(
                    player[CurrencyType.MainPlotCoin] - before == Constants.PlotCurrencyMax,
                    Refusal.Tomorrow,
                    "There is no more."
                );
                // Refuses needs a request to send. This one has nothing to do with the coins.
                return new User.C_USER_HEARTBEAT();
            }
        ),
        ["blessing lanterns brings thanks"] = (
            static _ => World.Rows<LanternFile>()[0].ThanksPerDay,
            static player =>
            {
                // The first thing that a blessing brings, which is enough to see whether it was
                // rewarded.
                var thanks = World.Rows<LanternFile>()[0].Bless[0];
                // The lantern of last night. The player's look at it is removed, so that it counts as another one each time.
                player.People[c_Friend].Get<LanternsData>().Lanterns.Clear();
                // A lantern's id is its owner and its day, such as 900001-20000 for day 20000.
                // Here the day is yesterday.
                return Gains(
                    player,
                    (CurrencyType)thanks.ID,
                    thanks.Count,
                    new C_FESTIVE_LANTERN_LIKE { LampHolderUserId = c_Friend, ReleaseId = $"{c_Friend}-{World.Today - 1}" }
                );
            }
        ),
        ["a friend writes a letter"] = (
            One,
            static player =>
            {
                // Nothing is asked for: the letter has to come by itself, through the due events
                // that Refuses runs before this. It is recognised by its title, which is kept
                // apart from the letter under the mail's id.
                var letters = player.Get<MailData>().Letters;
                var words = player.Get<MailData>().Words;
                string title = $"Letters/{LetterId.FromFriend}";
                var letter = letters.FirstOrDefault(letter => words[letter.MailId].Title == title);
                Refused.Unless(letter != null, Refusal.Tomorrow, "Nobody has written.");
                // Taken out, so that a letter found in the next try is a second one.
                letters.Remove(letter);
                return new User.C_USER_HEARTBEAT();
            }
        ),
        ["the guest book has a gift"] = (One, static _ => new User.C_GET_VIP_DAILY_REWARD()),
    };

    // Limits of things that aren't available during the ball game, but on the last days of the week after it.
    private static readonly Dictionary<string, (Func<Player, int> Limit, Func<Player, IMessage> Next)> s_InTheNextWeek = new()
    {
        ["ten prizes are drawn"] = (
            static _ => World.Tables.DTPrizePool.DataList.Find(static pool => pool.DayLimit > 0)!.DayLimit / DrawRules.LargeDrawCount,
            static player =>
            {
                // The limit counts prizes, while a try draws several at once, hence the division:
                // 50 prizes in draws of 10 are 5 times.
                var pool = World.Tables.DTPrizePool.DataList.Find(static pool => pool.DayLimit > 0)!;
                // Tickets for this one draw.
                player[(CurrencyType)pool.Tickets] = DrawRules.LargeDrawCount;
                return new C_PRIZE_POOL_DRAW { PrizePoolId = pool.ID, Count = DrawRules.LargeDrawCount };
            }
        ),
        ["a drum turns"] = (
            static _ => World.Rows<Drum>()[0].Draws,
            static player =>
            {
                // Adds to the sum of orders before each turn, so that turns are earned faster than
                // they are used.
                player.Get<OrdersData>().Sum += c_LargeAmount;
                return new C_ACTIVITY_RECHARGE_LOTTERY_LOTTERY { GearId = World.Rows<Drum>()[0].ID };
            }
        ),
        ["work brings all grass for the market"] = (
            One,
            static player =>
            {
                // One deed with a very large number has to bring the daily limit of grass exactly,
                // neither the whole amount nor nothing. The second try of the day brings 0 and is
                // refused.
                int before = player[CurrencyType.YingCao];
                player.ReportDeed(Condition.MockProduct, 0, c_LargeAmount);
                Refused.Unless(
                    player[CurrencyType.YingCao] - before == World.Rows<WeeklyMarketFile>()[0].DayLimit,
                    Refusal.Tomorrow,
                    "There is no more."
                );
                return new C_ACTIVITY_WEEK_NORMAL_INFO();
            }
        ),
    };

    /// <summary>
    /// Runs the deeds over the days of the tables, forward and back, and then checks that the tries
    /// met the daily limits that the server's code names.
    /// </summary>
    [Fact]
    public async Task What_is_limited_to_a_day_ends_there_and_goes_on_tomorrow()
    {
        // Skip to the second day of the ball game.
        World.ClockOffset = Calendar.RunOf(GameFunctionType.MatchSuperEleven)!.Start + World.Day + World.Day / 2 - World.Now;
        var ada = await ConnectPlayer("ada");
        var goods = await Act(
            ada,
            static player =>
            {
                // The deeds need a grown island and street, a club, rights and a close friend.
                // These are prepared once and kept for the whole test.
                LateGame.PrepareIsland(player, c_PlayerLevel);
                LateGame.PrepareStreet(player, 10);
                player.Data.NickName = "Ada";
                player.Get<OrdersData>().Sum = c_LargeAmount;
                // The limit of free stalls is the value of the second right, so there would be
                // none to try without it.
                Rights.Grant(player, [RightTo(RightsType.ExemptADs), RightTo(RightsType.FreeRefreshStore)]);
                Ask(player, new C_CLUB_APPLY { ClubId = c_Kettles });
                // Friendship is noted on both sides, and the chained assignment gives them the
                // same start.
                Friends.TieOf(player, c_Friend).Since = Friends.TieOf(player.People[c_Friend], player.UserId).Since = 1;
                // Enough to reach the highest level, from which the limits of the friend are read.
                Friends.BringCloser(player, player.People[c_Friend], Closest.IntimacyCount);
                // Goods with a daily limit that cost a currency of the game. They are picked on
                // the server, as it depends on the player what is offered, and become deeds like
                // those in the table.
                return World.Tables.DTProduct.DataList.FindAll(product =>
                    product.LimitType == PurchaseLimitType.DayPurchase
                    && !Purchases.IsForMoney(product)
                    && Purchases.IsOffered(player, product)
                );
            }
        );
        List<string> faults = [];
        // The texts of the refusals that ended the tries.
        HashSet<string> limits = [];
        await Reach(
            [
                .. s_Deeds,
                .. goods.Select(static product =>
                    KeyValuePair.Create<string, (Func<Player, int>, Func<Player, IMessage>)>(
                        $"{product.ID} is bought",
                        (
                            _ => product.BuyLimit,
                            player =>
                            {
                                // More than the price, as buying lowers it each time.
                                player[(CurrencyType)product.CurrencyType] = c_Rich;
                                return new C_PRODUCT_BUY { ProductId = product.ID, Quantity = 1 };
                            }
                        )
                    )
                ),
            ],
            s_Journey
        );
        // The week after the next ball game, which is later than all days that were seen.
        World.ClockOffset += 62 * World.Day;
        // Goes by the new time as its first day. There is no journey this time.
        await Reach([.. s_InTheNextWeek], []);
        Assert.True(faults.Count == 0, string.Join('\n', faults));
        // Each daily limit in the code must have an entry in the tables above.
        Assert.DoesNotContain(Known(), reason => !limits.Any(each => Regex.IsMatch(each, reason)));

        // Tries the given deeds on the days of the table, then on those of the journey. It adds to
        // the faults and limits of the test, so it can be called twice.
        async Task Reach(
            KeyValuePair<string, (Func<Player, int> Limit, Func<Player, IMessage> Next)>[] deeds,
            (int Day, string Zone, bool IsNew)[] journey
        )
        {
            // Kept because the clock is set anew for each day, and the days are counted from here.
            int today = World.ClockOffset;
            // First with a number that is far too large. This comes before the other tries, while
            // the limits are still unused, so that a refusal is due to the number. Requests
            // without a number are refused by Enlarged and pass.
            foreach (var (name, (_, next)) in deeds)
            {
                if (await Refuses(ada, player => Enlarged(next(player))) == "")
                {
                    faults.Add($"{name} as often as a number says");
                }
            }

            // The first visit counts as a new day. After it the rows follow in their order, which
            // must be kept: whether a day is new depends on those before it.
            foreach (var (day, when, isNew) in s_Days.Prepend((0, "it is the first time", true)).Concat(journey))
            {
                // A text with a slash is the name of a time zone, and others describe the day in
                // words. So a row of the journey sets the zone and is named after it in a fault.
                TestTime.SetTimeZone(when.Contains('/') ? when : "UTC");
                World.ClockOffset = today + day * World.Day;
                await Act(ada, Feature.RunDueEvents);
                foreach (var (name, (limit, next)) in deeds)
                {
                    int times = 0;
                    string reason;
                    // Ends with the first refusal. If there is none, it stops after 300 successes,
                    // and the reason stays empty.
                    while ((reason = await Refuses(ada, next)) == "" && times < c_MaxTimes)
                    {
                        times++;
                    }

                    // The last reason is the text of the limit, if the deed had all it needed.
                    // That is compared with the code at the end.
                    limits.Add(reason);
                    // On a day that was seen before nothing may be left, so 0 is expected, however
                    // high the limit is.
                    int most = isNew ? await Act(ada, limit) : 0;
                    if (times != most)
                    {
                        // Noted and not thrown, so that the other deeds and days are still tried.
                        // The reason tells whether it was the limit or something that was lacking.
                        faults.Add($"{name} {times} times instead of {most} when {when}: {reason}");
                    }
                }
            }
        }
    }

    /// <summary>
    /// Here a ware's period is tracked by a number that changes when a new period begins, and the
    /// ware must be sold up to its limit once for each.
    /// </summary>
    [Fact]
    public async Task What_is_limited_for_longer_is_sold_as_often_as_its_row_says_and_again_in_the_next_period()
    {
        // The day from which weeks are counted. Days 4 to 10 give week 0, and day 11 gives week 1.
        const int monday = 4;
        const int week = 7;
        // The length is given because stores may have periods of other lengths than a week.
        static int Weeks(int length) => (World.Today - monday) / length;
        var ada = await ConnectPlayer("ada");
        // Besides limit and request, a deed has a function for its period. A limit of 0 says that
        // the ware isn't offered at the moment.
        List<(string Name, Func<Player, int> Period, Func<Player, int> Limit, Func<Player, IMessage> Next)> deeds =
        [
            (
                "the moths' wares",
                static _ => Weeks(week),
                static player => MothsOf(player)?.Limit ?? 0,
                static player =>
                {
                    player[CurrencyType.YingCao] = c_Rich;
                    // If the moths have nothing to sell, the number is 0. The limit is 0 then too,
                    // so the refusal is what is expected.
                    return new C_ACTIVITY_WEEK_NORMAL_SHOP_BUY { IndexId = MothsOf(player)?.IndexId ?? 0, Quantity = 1 };
                }
            ),
            (
                "wares of the pass",
                static player => player.PeriodOf<SeasonData>()?.Start ?? 0,
                static player => player.PeriodOf<SeasonData>() == null ? 0 : WareOfPass.Limit,
                static player =>
                {
                    // The pass is paid for in whichever currency its row names.
                    player[(CurrencyType)WareOfPass.PriceType] = c_Rich;
                    return new C_ACTIVITY_BP_SHOP_BUY
                    {
                        BpType = PassRules.Season,
                        GoodsId = WareOfPass.ID,
                        Quantity = 1,
                    };
                }
            ),
        ];
        await Act(
            ada,
            player =>
            {
                LateGame.PrepareIsland(player, c_PlayerLevel);
                LateGame.PrepareStreet(player, 10);
                Ask(player, new C_CLUB_APPLY { ClubId = c_Kettles });
                Rights.Grant(player, [RightTo(RightsType.ExemptADs)]);
                // Wares that aren't offered now are taken as well, unlike in the daily test: they
                // may be offered later in the 65 days, and their limit is 0 until then. The
                // month's number serves as the period of monthly ones.
                deeds.AddRange(
                    World
                        .Tables.DTProduct.DataList.Where(product =>
                            product.LimitType is PurchaseLimitType.WeekPurchase or PurchaseLimitType.MonthPurchase
                            && !Purchases.IsForMoney(product)
                        )
                        .Select(static product =>
                            ((string, Func<Player, int>, Func<Player, int>, Func<Player, IMessage>))
                                (
                                    $"product {product.ID}",
                                    _ =>
                                        product.LimitType == PurchaseLimitType.WeekPurchase ? Weeks(week) : World.DateOf(World.Today).Month,
                                    player => Feature.OffersOf(product).Any(shop => shop.IsOffered(player, product)) ? product.BuyLimit : 0,
                                    player =>
                                    {
                                        player[(CurrencyType)product.CurrencyType] = c_Rich;
                                        return new C_PRODUCT_BUY { ProductId = product.ID, Quantity = 1 };
                                    }
                                )
                        )
                );
                return true;
            }
        );
        // One thing of each store will do.
        foreach (var label in World.Tables.DTStoreLabel.DataList.Where(static label => Draws.RunOf(label) == null))
        {
            // The first ware with a limit that is a thing or a currency. A store without such a
            // ware is left out.
            if (
                World.Tables.DTStoreProduct.DataList.Find(row =>
                    row.ShopID == label.ID
                    && row.Max > 0
                    && World.Tables.GetConfigIdType(row.ItemID) is ConfigIdType.ItemId or ConfigIdType.CurrencyId
                ) is
                { } row
            )
            {
                // A store without a length has the period 0 throughout, so its ware is expected to
                // sell out once and not to come back.
                deeds.Add(
                    (
                        $"{row.ID} in store {label.ID}",
                        _ => label.Time > 0 ? Weeks(label.Time) : 0,
                        _ => row.Max,
                        player =>
                        {
                            player[(CurrencyType)row.CostCurrency] = c_Rich;
                            return new C_GET_STORE_SHOP_BUY { GoodsId = row.ID, Quantity = 1 };
                        }
                    )
                );
            }
        }

        List<string> faults = [];
        // For each ware, the period in which it was last expected to sell.
        Dictionary<string, int> periods = [];
        // At the end the clock goes back and forth.
        foreach (
            var (day, isNew) in Enumerable
                .Range(0, 65)
                .Select(static day => (day, true))
                .Concat([(7, false), (64, false), (30, false), (64, false)])
        )
        {
            // Days are counted from an offset of 0, not from the day before.
            World.ClockOffset = day * World.Day;
            await Act(ada, Feature.RunDueEvents);
            foreach (var (name, period, limit, next) in deeds)
            {
                int now = await Act(ada, period);
                // Nothing is left when the clock went to a day that was seen, or when the ware was
                // sold in this period. With a weekly limit of 3 that is 3 on the first day, 0 on
                // the others, and 3 again in the next week.
                int most = !isNew || periods.TryGetValue(name, out int last) && last == now ? 0 : await Act(ada, limit);
                int times = 0;
                string reason = "";
                // Tries once more than expected, which is enough to notice that too much is sold,
                // and makes one try even when nothing is expected.
                while (times <= most && (reason = await Refuses(ada, next)) == "")
                {
                    times++;
                }

                // A day without an offer keeps the old period. So a ware that appears in the
                // middle of a week is still expected to sell then.
                periods[name] = most > 0 ? now : periods.GetValueOrDefault(name);
                if (times != most)
                {
                    faults.Add($"{name}: {times} instead of {most} on day {day}: {reason}");
                }
            }
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
        // More than 12 wares must have been sold in a period other than 0. Otherwise the test
        // could pass because nearly nothing was on offer.
        Assert.True(periods.Values.Count(static period => period > 0) > 12, string.Join(' ', periods));
    }

    // Returns why the request was refused, or an empty text.
    private async Task<string> Refuses(TestPlayer who, Func<Player, IMessage> next)
    {
        // Refusals alone are caught, so other errors end the test. Their text must not be empty,
        // as that would look like a success.
        try
        {
            await Act(
                who,
                player =>
                {
                    // What is due, such as a new day, must happen before the request is made. That
                    // is made on the server too, because making it changes the player.
                    Feature.RunDueEvents(player);
                    return Ask(player, next(player));
                }
            );
            return "";
        }
        catch (Refused refusal)
        {
            return refusal.Message;
        }
    }

    /// <summary>
    /// Finds the same row each time, so price, limit and request belong together.
    /// </summary>
    private static SeasonWare WareOfPass =>
        World
            .Rows<SeasonWare>()
            .First(static ware =>
                ware.Limit > 0 && World.Tables.GetConfigIdType(ware.ConfigID) is ConfigIdType.ItemId or ConfigIdType.CurrencyId
            );

    /// <summary>
    /// Asks the server for its list, as the wares may change with the week. Returns null when none
    /// fits, which the callers turn into 0.
    /// </summary>
    private static ACTIVITY_WEEK_NORMAL_SHOP? MothsOf(Player player) =>
        ((S_ACTIVITY_WEEK_NORMAL_INFO)Ask(player, new C_ACTIVITY_WEEK_NORMAL_INFO())).ShopList.FirstOrDefault(static ware =>
            ware.Limit > 0 && World.Tables.GetConfigIdType(ware.ConfigId) is ConfigIdType.ItemId or ConfigIdType.CurrencyId
        );

    // Returns the request with a number that is much too large. Requests without a number are refused here.
    private static IMessage Enlarged(IMessage request) =>
        Enlarge(request) ? request : throw new Refused(Refusal.Mismatch, "It has no number.");

    /// <summary>
    /// Sets the fields for numbers to the largest value, and tells whether there was one. It
    /// changes the message that it is given.
    /// </summary>
    private static bool Enlarge(IMessage message)
    {
        bool isLarger = false;
        foreach (var field in message.Descriptor.Fields.InFieldNumberOrder())
        {
            if (field.IsRepeated && field.FieldType == FieldType.Message)
            {
                // Count goes through the whole list, so the numbers in all entries become large.
                // Any would stop at the first entry that has one.
                isLarger |= ((IList)field.Accessor.GetValue(message)).Cast<IMessage>().Count(Enlarge) > 0;
            }
            else if (field.Name is "quantity" or "count")
            {
                // The accessor takes the value as an object, so these fields have to be of the
                // type int.
                field.Accessor.SetValue(message, int.MaxValue);
                isLarger = true;
            }
        }

        return isLarger;
    }

    private static DRGlobalConstant Constants => World.Tables.DTGlobalConstant.Data;

    // The highest level of closeness, which the friend has here. Its row says how much is added to each limit.
    private static DRIntimacyLevel Closest => World.Tables.DTIntimacyLevel.DataList[^1];

    /// <summary>
    /// The limit of deeds that are allowed once a day. The player doesn't matter, but is part of
    /// the function's type.
    /// </summary>
    private static int One(Player _) => 1;

    /// <summary>
    /// Turns the request into bytes and has it answered as if a client had sent it, but without a
    /// connection. A refusal is thrown to the caller.
    /// </summary>
    private static IMessage Ask(Player player, IMessage request) =>
        Feature.Answer(player, MessageTypes.IdOf(request.GetType()), request.ToByteArray());

    // Sends a request that is answered even when its limit is reached, and refuses if it didn't bring the expected amount.
    private static User.C_USER_HEARTBEAT Gains(Player player, CurrencyType type, int count, IMessage request)
    {
        // Compares the balance before and after: from 100 to 105 with 5 expected is a success.
        // Past the limit it stays at 100, and the difference of 0 makes it a refusal.
        int before = player[type];
        Ask(player, request);
        Refused.Unless(player[type] - before == count, Refusal.Tomorrow, $"{player[type] - before} {type} came of it.");
        // The real request has been answered above. This one is for Refuses, which sends whatever
        // it is given.
        return new User.C_USER_HEARTBEAT();
    }

    /// <summary>
    /// Puts one thing into the bag under a new id, so things of the same kind stay apart.
    /// </summary>
    private static void Pack(Player player, int thing) =>
        player
            .Get<BagData>()
            .Things.Add(
                new PackedData
                {
                    Item = new ITEM { ItemId = player.NewId(), ConfigId = (uint)thing },
                }
            );

    // The first carriage of a new train.
    private static (string House, ORDER_ITEM_LIST Carriage) TrainOf(Player player)
    {
        // The house comes from the prepared island. Without one this fails instead of being taken
        // for a refusal.
        string house = House.Find(player, BuildType.Train)!.Value.Item.ItemId;
        // Clears away the old trains, so that one with the number 1 can be created again.
        player.Get<TrainsData>().Orders.Clear();
        var create = new C_HOME_TRAIN_ORDER_CREATE { BuildItemId = house, OrderId = 1 };
        Feature.Answer(player, MessageTypes.IdOf(create.GetType()), create.ToByteArray());
        return (house, player.Get<TrainsData>().Orders[1].ItemList[0]);
    }

    // The reasons that the code gives, as patterns: figures stand in some of them.
    private static IEnumerable<string> Known([CallerFilePath] string file = "") =>
        Directory
            .GetFiles(Path.Combine(Path.GetDirectoryName(file)!, "../../src/Server"), "*.cs", SearchOption.AllDirectories)
            .SelectMany(static source => Limit().Matches(File.ReadAllText(source)))
            .Select(static match => $"^{Hole().Replace(Regex.Escape(match.Groups[1].Value), ".*")}$");

    /// <summary>
    /// Finds the text that follows Refusal.Tomorrow in the source, on the same line or the next,
    /// with or without a dollar sign. The group holds what stands between the quotation marks.
    /// </summary>
    [GeneratedRegex("Refusal\\.Tomorrow,\\s*\\$?\"([^\"]*)\"")]
    private static partial Regex Limit();

    /// <summary>
    /// Finds a figure's place in a text that was already escaped, where the opening brace has a
    /// backslash and the closing one has none. From "{n} left." escaping makes "\{n}\ left\.", and
    /// the part up to the brace is replaced by ".*", so any figure matches.
    /// </summary>
    [GeneratedRegex(@"\\\{[^}]*\}")]
    private static partial Regex Hole();

    /// <summary>
    /// Rights are granted by the id of a row, so this looks up the first row that gives the right.
    /// </summary>
    private static int RightTo(RightsType type) => World.Tables.DTRightsTotal.DataList.First(row => row.NewRightsType.Item1 == type).ID;
}
