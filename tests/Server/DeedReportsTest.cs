/*
 * Checks that requests of players are reported to features that count deeds, with the right kinds,
 * ids, amounts and order. Each entry of s_Deeds pairs the expected reports with a function that
 * sets up the island and sends the requests. Ear is a feature that turns each report into a short
 * text in the static list Told, and the theory compares that list, joined by commas, with the
 * expected line. The constructor empties the list before each case. As the list is shared, the
 * cases depend on xUnit running the tests of one class one after another.
 */
using CommonMap;
using GameExpand;
using Merge;
using MergeElf;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>All actions of players are reported to tasks, achievements and events.</summary>
public sealed class DeedReportsTest : PlayerTest
{
    private const int c_Flowerpot = 300101;
    private const int c_Clock = 241001;
    private const int c_Stone = 350201;
    private const int c_Snowflake = 211201;
    private const int c_Horn = 222001;
    private const int c_Card = 230601;
    /// <summary>
    /// The house stands in a row of its own, because the deeds put their things in rows 12 to 15.
    /// </summary>
    private const int c_HomeRow = 11;

    public DeedReportsTest()
        : base(12)
    {
        ClearIsland();
        Create(ThingId.ElfHouse, c_HomeRow);
        // Events that are due run now. Otherwise they could start during a deed and add their
        // reports to it.
        Feature.RunDueEvents(m_Player);
        // This needs at least three elves to begin with, or it throws. The first one stays, and
        // First relies on that.
        m_Player.Data.Elfs.RemoveAt(2);
        // This has to be the last step, as it drops what the set-up has reported. Touching Ear
        // also makes sure that its static constructor has run and that it listens before the deed
        // begins.
        Ear.Told.Clear();
    }

    /// <summary>
    /// The elf that does the work in the deeds which need one. It is looked up anew at each use.
    /// </summary>
    private ELF First => m_Player.Data.Elfs[0];

    /// <summary>
    /// Reports are compared in order and with their amounts. Merging three still reports Match5,
    /// with x0, while merging ten reports two groups of five and each of the four new things by
    /// itself.
    /// </summary>
    private static readonly Dictionary<string, (string Told, Action<DeedReportsTest> Do)> s_Deeds = new()
    {
        ["three merge"] = ("Match 210101, Match5 210101 x0, Create 210102", static test => test.Merge(ThingId.Shell, 3)),
        ["ten merge"] = (
            "Match 210101 x2, Match5 210101 x2, Create 210102, Create 210102, Create 210102, Create 210102",
            static test => test.Merge(ThingId.Shell, 10)
        ),
        ["three merge, and what comes of them merges on"] = (
            "Match 210101, Match5 210101 x0, Create 210102, Match 210102, Match5 210102 x0, Create 210103",
            static test =>
            {
                // These two lie in row 14, clear of the shells that Merge puts in rows 12 and 13.
                // The third oyster is the one that the shells turn into.
                ITEM[] oysters = [test.Create(ThingId.Oyster, 14, -15), test.Create(ThingId.Oyster, 14)];
                test.Merge(
                    ThingId.Shell,
                    3,
                    new C_MAP_MERGE_ITEM_PROCESS
                    {
                        MergeItems =
                        {
                            oysters.Select(static item => new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
                            {
                                ItemId = item.ItemId,
                                ConfigId = item.ConfigId,
                                Type = 1,
                            }),
                        },
                        MergeResult =
                        {
                            new C_MAP_MERGE_PROCESS_RESULT
                            {
                                // The second process lists only two oysters, since the third comes
                                // straight from the first process and has no ItemId yet. Together
                                // they make this next thing of the chain.
                                ConfigId = 210103,
                                Type = 2,
                                X = -15,
                                Y = 12,
                            },
                        },
                    }
                );
            }
        ),
        ["a pond is tapped"] = ("TapCreate 210801, Create 210101", static test => test.Tap(ThingId.SandBucket)),
        ["a coin is picked up"] = ("Get 1 x5, Use 200101", static test => test.Tap(ThingId.Coin)),
        ["a stone sweats"] = (
            "NearbyCreate 350201, Create 200401",
            static test =>
            {
                var stone = test.Create(c_Stone);
                // With the last time at zero, the wait between two creations is long over.
                stone.NearbyCreateLastTime = 0;
                test.Ask(
                    new C_ITEM_NEARBY_CREATE
                    {
                        Batch =
                        {
                            new C_ITEM_NEARBY_CREATE_BATCH
                            {
                                // The client chooses where the new thing goes, here the free tile
                                // next to the stone at -14.
                                ItemId = stone.ItemId,
                                NewItemCoords =
                                {
                                    new MergeItem.COORD { X = -13, Y = 12 },
                                },
                            },
                        },
                    }
                );
            }
        ),
        ["a snowflake melts"] = (
            "WaitForDie 211201, Create 200402",
            static test =>
            {
                var snowflake = test.Create(c_Snowflake);
                // The snowflake is due at this very moment, which is enough for it to melt.
                snowflake.DieTime = World.Now;
                test.Ask(new C_ITEM_DIE_TIME { Batch = { new C_ITEM_DIE_TIME_BATCH { ItemId = snowflake.ItemId } } });
            }
        ),
        ["a shell is picked"] = (
            "HarvestFrom 210101, Create 200101",
            static test => test.Ask(new C_ELF_HARVEST { ItemId = test.Create(ThingId.Shell).ItemId, ElfId = test.First.ElfId })
        ),
        ["a house is built"] = (
            "Build 220101, Create 220101",
            static test =>
            {
                var site = test.Create(ThingId.BuildingPlot);
                // The plot has to know what it will become. The reports then name the house,
                // 220101, and not the plot.
                site.ItemConfigId = ThingId.ElfHouse;
                // The work done so far is just short of the end, so that a single request finishes
                // the house.
                site.BuildValue = 4;
                test.Ask(new C_ELF_CONSTRUCT { ItemId = site.ItemId, ElfId = test.First.ElfId });
            }
        ),
        ["a flowerpot is tended"] = (
            "HarvestFrom 300101, Create 330301",
            static test =>
            {
                var pot = test.Create(c_Flowerpot);
                // As with the house, one more request completes the work and brings the yield.
                pot.CultivateValue = 9;
                test.Ask(new C_ITEM_CULTIVATE { ItemId = pot.ItemId, ElfId = test.First.ElfId });
            }
        ),
        ["a rope brings something"] = (
            "HarvestFrom 250201, Create 330201",
            static test =>
            {
                var rope = test.Create(ThingId.Rope);
                test.Ask(new C_ELF_INTERACT { ItemId = rope.ItemId, ElfId = test.First.ElfId });
                // The first request starts the work and thereby sets the start time, so it can be
                // moved back only after that. Then the yield is ready without waiting. Cancelling
                // at the end adds no report.
                rope.InteractStartTime -= 600;
                test.Ask(new C_ELF_INTERACT_GET_ITEM { ItemId = rope.ItemId });
                test.Ask(new C_ELF_INTERACT_CANCEL { ItemId = rope.ItemId });
            }
        ),
        ["a clock pays"] = (
            "Get 53 x300, Use 241001",
            static test =>
            {
                var clock = test.Create(c_Clock);
                // The clock is charged by hand. A charge of 10 pays 300 of currency 53, and the
                // clock counts as used.
                clock.Charge = 10;
                test.Ask(new C_GET_CHARGE_REWARD { ItemId = clock.ItemId });
            }
        ),
        ["elves merge"] = (
            "UseCurrency 6 x10, UseCurrency 6 x10, UseCurrency 6 x10, GetPower 0 x10, Get 6 x40, ElfLevel 2, Match 100501, Match5 100501 x0, Create 100502",
            static test =>
            {
                test.m_Player.Give(Elf.Petalpip, 1, new RESOURCE());
                // Giving the elf belongs to the set-up. What it reports is dropped, so that the
                // list holds only the merge.
                Ear.Told.Clear();
                test.Ask(new C_ELF_MERGE { Quantity = 3, ConfigId = Elf.Petalpip });
            }
        ),
        ["a present is given"] = (
            "ElfFavor 1005, Gift 330301",
            static test =>
            {
                // The request names only the kind of present, not this thing's ItemId, so one has
                // to lie on the island.
                test.Create(ThingId.Bow);
                test.Ask(new C_ELF_SPECIES_GIVE_GIFT { KeyChain = 1005, ItemConfigId = ThingId.Bow });
            }
        ),
        ["fog is cleared"] = (
            "LandUnlock 1",
            static test =>
            {
                // Just enough power, as DeedPricesTest is refused with 44. Setting an amount this
                // way isn't reported, while giving or spending is.
                test.m_Player[CurrencyType.Power] = 45;
                test.Ask(new C_MERGE_UNLOCK_FOG { FogAreaId = 1 });
            }
        ),
        ["a carp is fed"] = (
            "Create 500102",
            static test =>
            {
                // Four ponds one below the other: the first is raised and the other three are its
                // materials. Only the new thing is reported, not the ones used up.
                ITEM[] carps =
                [
                    test.Create(ThingId.Pond, 12),
                    test.Create(ThingId.Pond, 13),
                    test.Create(ThingId.Pond, 14),
                    test.Create(ThingId.Pond, 15),
                ];
                test.Ask(
                    new C_ITEM_STAR_UP
                    {
                        ItemId = carps[0].ItemId,
                        Materials = { carps[1..].Select(static each => new MATERIAL_ITEM_DATA { MapId = 1, ItemId = each.ItemId }) },
                        NewCoord = new MergeItem.COORD { X = -14, Y = 12 },
                    }
                );
            }
        ),
        ["a machine is emptied"] = (
            "Create 200101, Create 200101, CollectMachine 221001 x2",
            static test =>
            {
                var machine = test.Create(ThingId.Picker);
                machine.MasterConfigId = ThingId.Shell;
                machine.BreedCd = 240;
                // 500 seconds hold two whole rounds of 240, which take 480, so exactly two things
                // are ready. The request below names two and the report says x2.
                machine.AutoStartTime = World.Now - 500;
                test.Ask(
                    new C_AUTO_ITEM_GET_BREED
                    {
                        AutoItemId = machine.ItemId,
                        Type = 2,
                        BreedItemsList =
                        {
                            new C_AUTO_ITEM_GET_BREED_ITEMS
                            {
                                ItemConfigId = ThingId.Coin,
                                X = -13,
                                Y = 12,
                            },
                            new C_AUTO_ITEM_GET_BREED_ITEMS
                            {
                                ItemConfigId = ThingId.Coin,
                                X = -13,
                                Y = 13,
                            },
                        },
                    }
                );
            }
        ),
        ["rain is called"] = (
            "UseCurrency 203, Use 222001",
            static test =>
            {
                // The amount is written directly into the saved data, so that only its use by the
                // call is reported.
                test.m_Player.Data.Amounts[203] = 1;
                test.Ask(new C_WEATHER_CALL { ItemId = test.Create(c_Horn).ItemId, CallId = "3" });
            }
        ),
        ["a card is used"] = (
            "Use 230601",
            static test => test.Ask(new C_USE_TRIAL_SUBSCRIBE_ITEM { ItemId = test.Create(c_Card).ItemId })
        ),
        ["something drifts by"] = (
            "TapWeatherFlotage 1",
            static test =>
            {
                Flotages.Add(test.m_Player, 1, 100);
                // The last entry is the one just added, so the click meets it even if others are
                // already drifting.
                test.Ask(new C_CLICK_FLOTAGE { FlotageID = test.m_Player.Get<FlotagesData>().Flotages[^1].FlotageID });
                // The thing that comes is random, so only the last deed is compared.
                Ear.Told.RemoveRange(0, Ear.Told.Count - 1);
            }
        ),
        ["a game is won on a journey"] = (
            "FinishMiniGame 103",
            static test =>
            {
                var game = World.Tables.DTTravelGameEvent.DataList[0];
                // The journey has to be waiting for this very game, or there would be nothing to
                // finish.
                test.m_Player.Get<TravelData>().Journey = new JourneyData { WaitingId = game.ID };
                test.Ask(new C_USER_TRAVEL_EVENT_GAME_FINISH { Rank = 1 });
            }
        ),
        ["the handbook grows"] = (
            "Get 3 x5, Illustrate 0",
            static test =>
            {
                // These points are enough for the next level, whose reward is reported before the
                // growth of the handbook.
                test.m_Player[CurrencyType.HandbookPoint] = 10;
                test.Ask(new C_GET_HANDBOOK_LEVEL_REWARD());
            }
        ),
        ["something is bought"] = (
            "UseCurrency 3, Get 2 x12",
            static test => test.Ask(new C_FAST_BUY_ITEM { ConfigId = (int)CurrencyType.Wood, Num = 10 })
        ),
        ["a shell is sold"] = ("Get 1", static test => test.Ask(new C_ITEM_SELL { ItemId = test.Create(ThingId.Shell).ItemId })),
    };

    public static TheoryData<string> Deeds => [.. s_Deeds.Keys];

    [Theory]
    [MemberData(nameof(Deeds))]
    public void Whoever_counts_hears_of_it_when(string deed)
    {
        var (told, act) = s_Deeds[deed];
        // Nothing is caught here. A refused request throws and fails the case, so each deed has to
        // be set up completely.
        act(this);
        Assert.Equal(told, string.Join(", ", Ear.Told));
    }

    /// <summary>
    /// Puts a thing on the island without a request and without a report, so the expected texts
    /// leave out what was only set up. The default place is the one that Tap clicks on. Deeds with
    /// several things have to give other places.
    /// </summary>
    private ITEM Create(int configId, int y = 12, int x = -14) => m_Player.Island.Create(configId, new COORD { X = x, Y = y });

    private void Tap(int configId)
    {
        Create(configId);
        Ask(new C_ITEM_CLICK_GENERATE { X = -14, Y = 12 });
    }

    /// <summary>
    /// Creates count things and merges them in one request. If next is given, it goes into the same
    /// request as a second process that works on with the results of the first.
    /// </summary>
    private void Merge(int configId, int count, C_MAP_MERGE_ITEM_PROCESS? next = null)
    {
        // The things fill two rows column by column: number 0 lies at (-15, 12), number 1 at (-15,
        // 13), number 2 at (-14, 12), and number 9 at (-11, 13).
        ITEM[] items = [.. Enumerable.Range(0, count).Select(i => Create(configId, 12 + i % 2, -15 + i / 2))];
        // What comes of a merge is read from the tables, so 210101 leads to 210102.
        uint better = (uint)World.ItemDefOf((uint)configId).CombosObj1;
        // Type 2 leaves the results on the island, and type 3 marks them as passed on to the next
        // process.
        uint type = next == null ? 2u : 3;
        // Each five things give two better ones, and three of the remainder give one more: 3 give
        // 0 + 1, 8 give 2 + 1, and 10 give 4 + 0. The results take the places of the first things,
        // counted in the same way.
        Ask(
            new C_MAP_MERGE_ITEM
            {
                Process =
                {
                    new C_MAP_MERGE_ITEM_PROCESS
                    {
                        MergeItems =
                        {
                            items.Select(static item => new C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
                            {
                                ItemId = item.ItemId,
                                ConfigId = item.ConfigId,
                                Type = 1,
                            }),
                        },
                        MergeResult =
                        {
                            Enumerable
                                .Range(0, count / 5 * 2 + count % 5 / 3)
                                .Select(i => new C_MAP_MERGE_PROCESS_RESULT
                                {
                                    ConfigId = better,
                                    Type = type,
                                    X = -15 + i / 2,
                                    Y = 12 + i % 2,
                                }),
                        },
                    },
                    next == null ? (C_MAP_MERGE_ITEM_PROCESS[])[] : [next],
                },
            }
        );
    }

    /// <summary>
    /// Stands in for the features that count deeds, and hears them in the same way. It doesn't look
    /// at the player, so it takes in deeds of all of them.
    /// </summary>
    private sealed class Ear : Feature
    {
        /// <summary>
        /// The initializer of Told runs before this body, so the list exists when the listener is
        /// registered. A static constructor runs once, so each deed is written down once.
        /// </summary>
        static Ear() => _ = new Ear();

        /// <summary>
        /// An amount of 1 is left out and any other is shown, zero included: "Get 1" for one, "Get
        /// 1 x5" for five, "Match5 210101 x0" for none.
        /// </summary>
        public Ear() => OnDeed(static (_, deed) => Told.Add($"{deed.Kind} {deed.ConfigId}{(deed.Count == 1 ? "" : $" x{deed.Count}")}"));

        public static List<string> Told { get; } = [];
    }
}
