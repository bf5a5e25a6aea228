/*
 * Checks journeys from the start request to the postcard and rewards at the end, along with travel
 * levels, daily tickets and prizes for finds. Most tests take the request from Start, send it, and
 * then either walk with GoOn, which answers events through Answer, or write values straight into
 * Data.Journey to get an exact case. Data is the server's live state, so such changes apply to the
 * next request. An event that waits for an answer blocks further steps, and WaitingId is 0 again
 * once it is answered.
 */
using CommonMap;
using GameExpand;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Journeys on the server: their events and rewards, and requests that are refused.</summary>
public sealed class TravelTest : PlayerTest
{
    private const int c_Teacups = 101;
    private const int c_Sponges = 102;
    private const int c_Ducks = 106;
    private const int c_Lunch = 711051;
    private const int c_Charm = 705051;
    /// <summary>
    /// The set that the four postcards of c_Teacups belong to.
    /// </summary>
    private const int c_Set = 11;
    /// <summary>
    /// Ids of three elves of level 2. Start sends the first two, and the third is there for the
    /// case with too many travellers.
    /// </summary>
    private readonly string[] m_Elves;

    public TravelTest()
        : base(GameFunctionType.Travel)
    {
        m_Player.Data.Elfs.Clear();
        // The collection is filled at once, so each elf is added a single time and the ids keep
        // their order. The old elves are cleared before, which leaves these three as the only
        // ones.
        m_Elves =
        [
            .. World
                .Tables.DTElfConfig.DataList.Where(static row => row is { TravelUnenable: false, Level: 2 })
                .Take(3)
                .Select(row => Elves.Add(m_Player, row.ID, new RESOURCE()).ElfId),
        ];
        Feature.RunDueEvents(m_Player);
    }

    private TravelData Data => m_Player.Get<TravelData>();

    [Fact]
    public void Every_journey_comes_to_an_end_whatever_is_met()
    {
        for (int i = 0; i < 100; i++)
        {
            // A journey uses up a ticket and the strength of its elves, so both are filled up
            // before each round.
            m_Player[CurrencyType.TravelTicket] = 1;
            foreach (var elf in m_Player.Data.Elfs)
            {
                elf.Capacity = 12;
            }

            Ask<S_USER_TRAVEL_START>(Start());
            // The answers go round: 1 in the first journey, then 2, then 3, then 1 again, so that
            // the different ways through an event are all tried.
            GoOn(i % 3 + 1);
            var end = Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END());
            Assert.Contains(end.AddCardId, Data.Cards);
            // For a postcard that the player already has there are stamps.
            Assert.Equal(end.CardIsRepeat, end.Resource2 != null);
            // Either currency or at least one thing has to come back. FirstOrDefault gives null
            // for an empty list, so a journey without any yield fails here.
            Assert.NotNull(end.Resource.ChangeCurrency ?? (object?)end.Resource.WaitPlaceItems.FirstOrDefault());
        }

        // The clock stands still for all 100 journeys, and they bring the four postcards of the
        // place but no fifth.
        Assert.Equal((100, 4), (Data.Journeys, Data.Cards.Count));
        var found = Data.Areas.Single();
        Assert.Equal(4, found.CollectRewards.Count(id => Data.Cards.Contains(id)));
        // Only the rare one has a prize to be fetched.
        Assert.Equal([821104], found.CollectRewards.Except(found.ItemUnlockReward).Where(Data.Cards.Contains));
        // The set is complete with these four, so its prize can be fetched, but only once.
        Ask<S_USER_TRAVEL_GET_CARD_PROGRESS_REWARD>(new C_USER_TRAVEL_GET_CARD_PROGRESS_REWARD { PostCardGroupId = c_Set });
        Assert.Throws<Refused>(() =>
            Ask<S_USER_TRAVEL_GET_CARD_PROGRESS_REWARD>(new C_USER_TRAVEL_GET_CARD_PROGRESS_REWARD { PostCardGroupId = c_Set })
        );
        // Postcards that journeys to other areas have brought count here, too.
        Data.Areas.Clear();
        // With the areas cleared and no new finds passed in, the result can only come from the
        // postcards in Data.Cards. Both sides are sorted because the order doesn't matter here.
        Assert.Equal(
            Data.Cards.Order(),
            TravelBooks.RecordFinds(m_Player, World.Tables.DTTravelDestination[TravelPlaceId.TeacupHarbour], []).Order()
        );
    }

    [Fact]
    public void A_duel_waits_until_the_travellers_have_seen_all_they_can()
    {
        const int duel = 8001;
        var request = Start();
        HeadForDucks(request);
        Ask<S_USER_TRAVEL_START>(request);
        // Answer turns 1 into choice 2 for a special challenge (1 % 2 + 1), so the duel is met
        // here without choice 1, which the other tests use to accept it.
        GoOn(1);
        Assert.Equal(duel, Data.Journey.Log[^1].EventId);
        // The log shows that the duel came last, and this shows that it came only once.
        Assert.Single(Data.Journey.Met, duel);
        // When the place is visited again, the event still only happens to travellers who can win it.
        Assert.Equal((false, true), (IsMetWith(19), IsMetWith(20)));

        // Draws 1000 times and tells whether the duel was among the results. For 19 not a single
        // draw may bring it. For 20 one is enough, and the many draws make it very unlikely to
        // miss it by chance. 20 is also the knowledge with which the duel is won in
        // A_journey_counts_what_its_rows_say.
        static bool IsMetWith(int sights) =>
            Enumerable
                .Range(0, 1000)
                .Any(_ =>
                    TravelEvents
                        .DrawEvent(
                            World.Tables.DTTravelDestination[c_Ducks],
                            new JourneyData { Knowledge = sights },
                            isFirstVisit: false,
                            isLast: false,
                            isSimple: false
                        )
                        .ID == duel
                );
    }

    // What is done to a request that would be granted, or before it.
    private static readonly Dictionary<string, Action<TravelTest, C_USER_TRAVEL_START>> s_Forgeries = new()
    {
        ["goes alone"] = static (_, request) => request.ElfIds.RemoveAt(1),
        ["counts an elf twice"] = static (_, request) => request.ElfIds[1] = request.ElfIds[0],
        ["takes more than there is room for"] = static (test, request) => request.ElfIds.Add(test.m_Elves[2]),
        ["wakes somebody"] = static (test, _) => Elves.Get(test.m_Player, test.m_Elves[0]).Capacity = 0,
        ["has no ticket"] = static (test, _) => test.m_Player[CurrencyType.TravelTicket] = 0,
        ["goes where it is still closed"] = static (_, request) => request.DestinationId = c_Sponges,
        ["goes where elves have to be taller"] = static (test, request) =>
        {
            // The postcards come first so that the place itself is open. Then one elf gets the
            // look of level 1, which leaves the height as the reason.
            test.HeadForDucks(request);
            Elves.Get(test.m_Player, test.m_Elves[0]).ConfigId = World.Tables.DTElfConfig.DataList.First(static row => row.Level == 1).ID;
        },
        ["goes by the secret way"] = static (_, request) => request.Type = 2,
        ["packs what isn't there"] = static (_, request) => request.FoodsIds.Add(c_Lunch),
        ["packs more than fits"] = static (test, request) =>
        {
            // Nine are in stock, so the refusal is about the room for food and not about missing
            // goods.
            test.m_Player.Get<HomeData>().Goods[c_Lunch] = 9;
            request.FoodsIds.AddRange([c_Lunch, c_Lunch]);
        },
        ["packs more charms than fit"] = static (test, request) =>
        {
            test.m_Player.Get<HomeData>().Goods[c_Charm] = 9;
            // The number is one above what travel level 1 allows, read from the table so that the
            // case holds when the table changes. Charms are sent as text, unlike food.
            request.LuckyItemIds.AddRange(Enumerable.Repeat($"{c_Charm}", World.Tables.DTTravelLevel[1].LuckyCharmGrid + 1));
        },
        ["packs a charm as food"] = static (test, request) =>
        {
            // The charm is in stock, so it is refused for being in the wrong list.
            test.m_Player.Get<HomeData>().Goods[c_Charm] = 9;
            request.FoodsIds.Add(c_Charm);
        },
        ["is away already"] = static (test, _) => test.Ask<S_USER_TRAVEL_START>(test.Start()),
    };

    public static TheoryData<string> Forgeries => [.. s_Forgeries.Keys];

    [Theory]
    [MemberData(nameof(Forgeries))]
    public void Nobody_sets_out_who(string forgery)
    {
        // The forgery changes this very request or the player's state. It has to run before the
        // request is sent, since Start alone gives one that is granted.
        var request = Start();
        s_Forgeries[forgery](this, request);
        Assert.Throws<Refused>(() => Ask<S_USER_TRAVEL_START>(request));
    }

    [Fact]
    public void Each_day_brings_a_new_postcard_while_there_is_any()
    {
        var place = World.Tables.DTTravelDestination[c_Teacups];
        var tables = World.Tables;
        // Postcards of areas with DestinationType set are left out, as this place doesn't give
        // them. FindAll keeps the order of the table, which the comparison of areas below relies
        // on.
        var all = tables.DTPostcard.DataList.FindAll(card => !tables.DTTravelArea.Get(card.TravelArea).DestinationType);
        for (int day = 1; day <= all.Count; day++)
        {
            // Clearing NewCardOn stands for the next day, so the clock needn't move. On pass 3,
            // for example, the third new postcard has to arrive.
            Data.NewCardOn = 0;
            var end = new S_USER_TRAVEL_END();
            TravelBooks.GivePostcard(m_Player, place, end);
            Assert.Equal((false, day), (end.CardIsRepeat, Data.Cards.Count));
        }

        // Cards of the place come first, then those of its area.
        Assert.All(Data.Cards.Take(4), static id => Assert.Equal(c_Set, World.Tables.DTPostcard[id].PostCardGroup));
        // Only the areas are compared, not the ids, so the order of the postcards within one area
        // stays open.
        Assert.Equal(
            [.. all.Select(static card => card.TravelArea)],
            Data.Cards.Select(static id => World.Tables.DTPostcard[id].TravelArea)
        );
        // When the player has all cards, the next one is a repeated one.
        Data.NewCardOn = 0;
        var last = new S_USER_TRAVEL_END();
        TravelBooks.GivePostcard(m_Player, place, last);
        Assert.True(last.CardIsRepeat);
    }

    [Fact]
    public void Turning_back_at_once_brings_no_postcard()
    {
        Ask<S_USER_TRAVEL_START>(Start());
        m_Player.Give((int)CurrencyType.TravelSpecialTicket, 2, new RESOURCE());
        // These tickets become free steps of the journey.
        Assert.Equal(2, Data.FreeSteps);
        var end = Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END());
        // No step was made, so there is no postcard, and the unused free steps are lost. The elves
        // are idle again but have spent their strength all the same.
        Assert.Equal((0, 0, 0), (end.AddCardId, Data.Cards.Count, Data.FreeSteps));
        Assert.All(
            m_Player.Data.Elfs.Where(elf => m_Elves.Take(2).Contains(elf.ElfId)),
            static elf => Assert.Equal((Elves.Idle, 0), (elf.Action, elf.Capacity))
        );
        // A repeated request gets the same answer, but nothing is given twice.
        int diamonds = m_Player[CurrencyType.Diamond];
        int things = m_Player.Data.Items.Count;
        Assert.Equal(new RESOURCE(), Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END()).Resource);
        Assert.Equal((1, diamonds, things), (Data.Journeys, m_Player[CurrencyType.Diamond], m_Player.Data.Items.Count));
    }

    [Fact]
    public void Whoever_turns_back_early_brings_what_was_found_so_far()
    {
        const int feather = 259001;
        Ask<S_USER_TRAVEL_START>(Start());
        // The values are set by hand because the elves bring some of their own. With 4 of 8
        // reached, half of five is 2.5, which is rounded down to 2.
        Data.Journey.Knowledge = 4;
        Data.Journey.Specialty = 0;
        Data.Journey.Temperament = 0;
        var end = Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END());
        // The next rating needs a value of 8 and gives five, so half the value gives two.
        Assert.Equal(2, end.Resource.WaitPlaceItems.Count(static item => item.ConfigId == feather));
    }

    [Fact]
    public void A_journey_counts_what_its_rows_say()
    {
        const int lunch = 711001;
        const int charm = 705001;
        const int signposts = 2001;
        const int duel = 8001;
        const int fan = 259003;
        var goods = m_Player.Get<HomeData>().Goods;
        goods[lunch] = goods[charm] = 2;
        // The strengths of 10 and 5 give 2 * 15 = 30 energy. With 30 for the travel level and 15
        // from the food that makes 75.
        Elves.Get(m_Player, m_Elves[0]).Capacity = 10;
        Elves.Get(m_Player, m_Elves[1]).Capacity = 5;
        var request = Start();
        request.FoodsIds.Add(lunch);
        request.LuckyItemIds.Add($"{charm}");
        var start = Ask<S_USER_TRAVEL_START>(request);
        // Two for each point of the elves' strength, 30 for the travel level, and the energy of the food.
        Assert.Equal((75, 75, 10, 0, 0), (start.Energy, start.InitEnergy, start.Knowledge, start.Specialty, start.Temperament));
        // Of two each, one lunch, one charm and one ticket are gone as soon as the journey starts.
        Assert.Equal((1, 1, 1), (goods[lunch], goods[charm], m_Player[CurrencyType.TravelTicket]));
        var lunchOfAFifth = World.Tables.DTHomeItemDef[c_Lunch];
        // This food gives a fifth of the energy instead of a fixed amount: 2 on top of 10 for one,
        // 4 for two.
        Assert.Equal((12, 14), (TravelRules.Energy(10, [lunchOfAFifth]), TravelRules.Energy(10, [lunchOfAFifth, lunchOfAFifth])));
        // One step costs 10, so 75 becomes 65.
        Assert.Equal(65, Ask<S_USER_TRAVEL_GO>(new C_USER_TRAVEL_GO()).Energy);

        // The step above may have met an event of its own, which could have changed the values.
        // All of them are therefore set again before the choice is measured: it adds 3 knowledge
        // and 5 temperament.
        Data.Journey.WaitingId = signposts;
        Data.Journey.Knowledge = 10;
        Data.Journey.Specialty = 0;
        Data.Journey.Temperament = 0;
        Ask(new C_USER_TRAVEL_EVENT_CHOICES { Choice = 2 });
        Assert.Equal((13, 0, 5), (Data.Journey.Knowledge, Data.Journey.Specialty, Data.Journey.Temperament));
        // With a knowledge of 13 the duel is lost, which gives no reward and takes 3 away.
        Data.Journey.WaitingId = duel;
        Assert.Null(Ask<S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE>(new C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE { Choice = 1 }).Resource);
        Assert.Equal(10, Data.Journey.Knowledge);
        // An answer clears the waiting event, so it has to be set again. With 20 the duel is won,
        // which gives a reward and adds 12.
        Data.Journey.WaitingId = duel;
        Data.Journey.Knowledge = 20;
        Assert.NotNull(Ask<S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE>(new C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE { Choice = 1 }).Resource);
        Assert.Equal(32, Data.Journey.Knowledge);

        // Clearing what was earned on the way leaves the ratings as the source of the gold and the
        // fans counted below.
        Data.Journey.Knowledge = 17;
        Data.Journey.Specialty = 0;
        Data.Journey.Temperament = 0;
        Data.Journey.Earned.Clear();
        int gold = m_Player[CurrencyType.Gold];
        var end = Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END());
        Assert.Equal(
            (120, 3),
            (m_Player[CurrencyType.Gold] - gold, end.Resource.WaitPlaceItems.Count(static item => item.ConfigId == fan))
        );
        // A lower number is the better rating: 17 points reach 2, while no points leave the other
        // two at 4.
        Assert.Equal((2, 4, 4), (Data.Past[0].KnowledgeLevel, Data.Past[0].SpecialtyLevel, Data.Past[0].TemperamentLevel));
    }

    [Fact]
    public void Each_day_brings_as_many_tickets_as_are_missing()
    {
        int most = m_Player[CurrencyType.TravelTicket];
        Assert.Equal(2, most);
        m_Player.Pushes.Clear();
        // The numbers stand for none left, some left and more than the daily amount. The first run
        // on the same day must change nothing, and the one after a day fills up to 2: from 0 to 2,
        // from 1 to 2, while 5 stays 5.
        foreach (int left in (int[])[0, 1, 5])
        {
            m_Player[CurrencyType.TravelTicket] = left;
            Feature.RunDueEvents(m_Player);
            Assert.Equal(left, m_Player[CurrencyType.TravelTicket]);
            World.ClockOffset += World.Day;
            Feature.RunDueEvents(m_Player);
            Assert.Equal(Math.Max(most, left), m_Player[CurrencyType.TravelTicket]);
        }

        // Only real additions are pushed, 2 and then 1, so the round that started with 5 leaves no
        // push.
        Assert.Equal([2, 1], m_Player.Pushes.OfType<S_RESOURCE_PUSH>().Select(static push => push.Resource.ChangeProps.Single().Quantity));
    }

    [Fact]
    public void What_is_met_can_neither_be_skipped_nor_won_another_way()
    {
        const int duel = 8001;
        Ask<S_USER_TRAVEL_START>(Start());
        Data.Journey.WaitingId = duel;
        // Without energy no further step is possible, yet the duel that waits can still be
        // answered below.
        Data.Journey.Energy = 0;
        // A step, answers meant for other kinds of events, and a choice that the duel doesn't
        // offer all have to be refused and must leave it waiting.
        foreach (
            var forgery in (IMessage[])
                [
                    new C_USER_TRAVEL_GO(),
                    new C_USER_TRAVEL_EVENT_GAME_FINISH { Rank = 1 },
                    new C_USER_TRAVEL_EVENT_TRUNTABLE(),
                    new C_USER_TRAVEL_EVENT_CHOICES { Choice = 1 },
                    new C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE { Choice = 3 },
                ]
        )
        {
            Assert.Throws<Refused>(() => Ask(forgery));
        }

        Assert.Equal(duel, Data.Journey.WaitingId);
        var accept = new C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE { Choice = 1 };
        Assert.Equal(0, Ask<S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE>(accept).TravelLog.ServerResult);
        // The event was cleared by the first answer, so it can't be answered twice.
        Assert.Throws<Refused>(() => Ask(accept));
        // A journey that ends with an unanswered event brings no postcard.
        Data.Journey.WaitingId = duel;
        Assert.Equal(0, Ask<S_USER_TRAVEL_END>(new C_USER_TRAVEL_END()).AddCardId);
    }

    [Fact]
    public void The_travel_level_is_paid_with_what_lies_on_the_land()
    {
        var row = World.Tables.DTTravelLevel[1];
        var request = new C_USER_TRAVEL_UP_LEVEL();
        // The price is a list of draws, each with its own parts, and is flattened here to plain
        // pairs of id and number.
        var price = World.Tables.DTRewardGroup[row.ConsumedItem].RewardList.SelectMany(static draw => draw).ToArray();
        Data.Journeys = row.LvUpCondition[0].C;
        m_Player[CurrencyType.Gold] = row.ConsumedCoin;
        // The journeys and the gold suffice at this point, so the missing things are the reason.
        Assert.Throws<Refused>(() => Ask<S_USER_TRAVEL_UP_LEVEL>(request));
        // Gold is set again so that the next attempt starts with exactly the price and has to end
        // at 0.
        m_Player[CurrencyType.Gold] = row.ConsumedCoin;
        foreach (var part in price)
        {
            for (int i = 0; i < part.Num; i++)
            {
                // A thing counts for the price when it lies on the land, so each one is created
                // and then placed there.
                m_Player.Island.Create(part.ID).Location = ItemLocation.OnLand;
            }
        }

        Assert.Equal(2, Ask<S_USER_TRAVEL_UP_LEVEL>(request).Level);
        Assert.Equal(0, m_Player[CurrencyType.Gold]);
        Assert.DoesNotContain(m_Player.Island.Items, item => price.Any(part => part.ID == item.ConfigId));
        Assert.Throws<Refused>(() => Ask<S_USER_TRAVEL_UP_LEVEL>(request));
    }

    [Fact]
    public void What_was_found_is_rewarded_once()
    {
        // The find is entered as collected but not as rewarded, which is the state in which its
        // prize can be fetched.
        Data.Areas.Add(new USER_TRAVEL_AREA { AreaId = 1, CollectRewards = { 821104 } });
        var request = new C_USER_TRAVEL_ITEM_UNLOCK_REWARD { AreaId = 1, ConfigId = 821104 };
        Assert.Equal(6, Ask<S_USER_TRAVEL_ITEM_UNLOCK_REWARD>(request).Resource.ChangeCurrency.Diamond);
        Assert.Throws<Refused>(() => Ask<S_USER_TRAVEL_ITEM_UNLOCK_REWARD>(request));
        Assert.Throws<Refused>(() => Ask<S_USER_TRAVEL_PROGRESS_REWARD>(new C_USER_TRAVEL_PROGRESS_REWARD { AreaId = 1, IndexId = 1 }));
    }

    /// <summary>
    /// Builds a new request on each call, so that a test can change its own without touching
    /// others. With the elves and tickets from the constructor it is granted.
    /// </summary>
    private C_USER_TRAVEL_START Start() =>
        new()
        {
            ElfIds = { m_Elves.Take(2) },
            DestinationId = c_Teacups,
            Type = 1,
        };

    /// <summary>
    /// Places can be closed, so seven postcards are added along with the new destination. With them
    /// the start to c_Ducks is granted in the duel test. They go into the player's data, so call
    /// this before the request is sent.
    /// </summary>
    private void HeadForDucks(C_USER_TRAVEL_START request)
    {
        Data.Cards.AddRange(World.Tables.DTPostcard.DataList.Take(7).Select(static card => card.CardID));
        request.DestinationId = c_Ducks;
    }

    /// <summary>Goes on until everybody is tired.</summary>
    private void GoOn(int answer)
    {
        // Free steps go on even when the energy no longer suffices for a step, so both have to be
        // used up.
        while (Data.Journey.Energy >= World.Tables.DTGlobalConstant.Data.TravelEnergyConsume || Data.FreeSteps > 0)
        {
            // A free step is used first when there is one, and each fifth step earns a new one.
            // From 1 left, step 10 gives 0 + 1 = 1, while step 9 gives 0. Steps is read after the
            // request and so includes the step just made.
            int free = Math.Max(0, Data.FreeSteps - 1);
            var step = Ask<S_USER_TRAVEL_GO>(new C_USER_TRAVEL_GO { IsActionTicket = Data.FreeSteps > 0 });
            Assert.Equal(free + (Data.Journey.Steps % 5 == 0 ? 1 : 0), step.ActionTicketQuantity);
            if (Data.Journey.WaitingId != 0)
            {
                // While an event waits, another step must be refused. Only then is it answered, by
                // the kind that its row names.
                Assert.Throws<Refused>(() => Ask<S_USER_TRAVEL_GO>(new C_USER_TRAVEL_GO()));
                Answer(World.Tables.DTTravelEvent[step.EventId].EventType, answer);
            }

            // Events that need no answer have to be in the log by now as well, so this holds for
            // both kinds.
            Assert.Equal((0, step.EventId), (Data.Journey.WaitingId, Data.Journey.Log[^1].EventId));
        }
    }

    private void Answer(TravelEventType kind, int answer)
    {
        // The arms return different types, so the declared IMessage gives the switch a common one.
        // Special challenges know only choices 1 and 2, hence 1, 2 and 3 become 2, 1 and 2. Kinds
        // without an arm of their own are answered as games with rank 2 to 4, so a new kind with
        // another message needs its own arm.
        IMessage _ = kind switch
        {
            TravelEventType.Choice => Ask<S_USER_TRAVEL_EVENT_CHOICES>(new C_USER_TRAVEL_EVENT_CHOICES { Choice = answer }),
            TravelEventType.Turntable => Ask<S_USER_TRAVEL_EVENT_TRUNTABLE>(new C_USER_TRAVEL_EVENT_TRUNTABLE()),
            TravelEventType.SpecialChallenge => Ask<S_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE>(
                new C_USER_TRAVEL_EVENT_SPECIAL_CHALLENGE { Choice = answer % 2 + 1 }
            ),
            _ => Ask<S_USER_TRAVEL_EVENT_GAME_FINISH>(new C_USER_TRAVEL_EVENT_GAME_FINISH { Rank = answer + 1 }),
        };
    }
}
