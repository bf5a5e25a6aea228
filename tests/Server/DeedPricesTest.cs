/*
 * Checks prices, yields and limits of single deeds with a table of cases. Each entry of s_Deeds
 * pairs a name with the expected outcome and a function that acts on the test and returns what
 * came of it as text. The theory gets only the names, looks up the entry and compares the two
 * texts, and a Refused exception counts as the outcome "refused". Each case has its own instance,
 * for which the constructor clears the island and sets the purses, so the cases don't influence
 * each other.
 */
using CommonMap;
using GameExpand;
using Merge;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>What players do costs and brings what the tables say, and has its limits.</summary>
public sealed class DeedPricesTest : PlayerTest
{
    /// <summary>
    /// The row on which all things of these deeds are put. They differ only in X, from -14 to -12.
    /// </summary>
    private const int c_Row = 13;
    private const int c_Dead = 2;
    /// <summary>
    /// The lowest level in these cases at which packing works. One level below, it is refused.
    /// </summary>
    private const int c_BagLevel = 4;

    // Each deed with what comes of it, which is compared with what it returns.
    private static readonly Dictionary<string, (string Outcome, Func<DeedPricesTest, string> Do)> s_Deeds = new()
    {
        ["taps until a pond is empty"] = (
            "6 taps",
            static test =>
            {
                test.Create(ThingId.SandBucket, -14);
                int taps = 0;
                // The refusal that ends the loop is caught here, so the outcome is the number of
                // taps. The limit of 99 turns a pond that doesn't run dry into a failed comparison
                // instead of an endless loop.
                while (taps < 99 && IsAllowed(() => test.Tap()))
                {
                    taps++;
                }

                return $"{taps} taps";
            }
        ),
        ["taps a pond that has rested for days"] = (
            "5 left",
            static test =>
            {
                // However long the pond has rested, it holds no more than when it was new: six
                // taps, of which this one leaves five.
                test.Create(ThingId.SandBucket, -14).LastClickTime -= 1_000_000;
                return $"{test.Tap().Resource.ChangeItems[0].CanClickCount} left";
            }
        ),
        ["sells a shell"] = ("1 Gold", static test => test.SellShell()),
        ["sells a shell with a full purse"] = (
            "0 Gold",
            static test =>
            {
                // The sale itself is allowed with a full purse and only the gold is lost, hence "0
                // Gold" and not "refused".
                test.m_Player[CurrencyType.Gold] = 1_000_000;
                return test.SellShell();
            }
        ),
        ["sells the last home of the elves"] = ("refused", static test => test.SellHome()),
        ["sells one of two homes"] = (
            "1 left",
            static test =>
            {
                // With this second house, the one that SellHome creates and sells isn't the last.
                test.Create(ThingId.ElfHouse, -13);
                return test.SellHome();
            }
        ),
        ["opens fog with too little power"] = (
            "refused",
            static test =>
            {
                // One point short: DeedReportsTest opens the same area with 45. The constructor's
                // 200 would be enough.
                test.m_Player[CurrencyType.Power] = 44;
                return test.OpenFog(1);
            }
        ),
        ["opens fog"] = ("open", static test => test.OpenFog(1)),
        ["opens fog behind other fog"] = ("refused", static test => test.OpenFog(2)),
        ["merges three shells"] = (
            "3 Exp",
            static test =>
                test.Change(
                    CurrencyType.Exp,
                    () => test.Merge(test.Create(ThingId.Shell, -14), test.Create(ThingId.Shell, -13), test.Create(ThingId.Shell, -12))
                )
        ),
        ["merges what lies on dead land"] = (
            "alive",
            static test =>
            {
                // Only the middle shell lies on dead land, between two that lie on living land.
                // Merging it has to revive the tile below it.
                var lying = test.CreateOnDeadLand();
                test.Merge(test.Create(ThingId.Shell, -14), lying, test.Create(ThingId.Shell, -12));
                return test.LandBelow(lying).Status == c_Dead ? "dead" : "alive";
            }
        ),
        ["wakes what slept on dead land"] = (
            "in the handbook",
            static test =>
            {
                var sleeping = test.CreateOnDeadLand();
                // Creating the shell may already have entered it in the handbook. Without the
                // entry, only the waking below can bring it back.
                test.m_Player.Get<HandbookData>().Met.Remove(ThingId.Shell);
                test.m_Player.Island.HealUnder(sleeping);
                test.m_Player.Data.Level = c_BagLevel;
                // The claim is the check: it throws Refused if the shell isn't in the handbook,
                // and then the text below isn't returned.
                test.Ask<S_GET_HANDBOOK_UNLOCK_REWARD>(new C_GET_HANDBOOK_UNLOCK_REWARD { HandbookType = 1, ConfigId = ThingId.Shell });
                return "in the handbook";
            }
        ),
        ["packs a shell"] = ("packed", static test => test.Pack(c_BagLevel)),
        ["packs a shell before there is a bag"] = ("refused", static test => test.Pack(c_BagLevel - 1)),
        ["gathers shells with a magnet"] = (
            "-1 Magnet",
            static test =>
            {
                test.m_Player.Data.Level = 40;
                test.m_Player[CurrencyType.Magnet] = 2;
                // The shell is asked to move by one tile, from -14 to -13. The two magnets show
                // that one request costs one of them and not all.
                var shell = new MOVE_ITEM
                {
                    ItemId = test.Create(ThingId.Shell, -14).ItemId,
                    AfterCoord = new COORD { X = -13, Y = c_Row },
                    Type = 1,
                };
                return test.Change(
                    CurrencyType.Magnet,
                    () => test.Ask<S_MAGNETIC_ADSORPTION>(new C_MAGNETIC_ADSORPTION { MoveItem = { shell } })
                );
            }
        ),
        ["buys wood"] = ("-1 Diamond", static test => test.BuyWood()),
        ["buys wood without diamonds"] = (
            "refused",
            static test =>
            {
                test.m_Player[CurrencyType.Diamond] = 0;
                return test.BuyWood();
            }
        ),
    };

    /// <summary>
    /// Known amounts make the outcomes exact: enough power and diamonds for the deeds that should
    /// succeed, and no gold, so that the sale of a shell isn't cut off by a full purse. Deeds that
    /// need something else overwrite these values.
    /// </summary>
    public DeedPricesTest()
    {
        ClearIsland();
        m_Player[CurrencyType.Power] = 200;
        m_Player[CurrencyType.Gold] = 0;
        m_Player[CurrencyType.Diamond] = 100;
    }

    /// <summary>
    /// Only the names are handed to xUnit, which can show them in its results. The functions are
    /// looked up in the test.
    /// </summary>
    public static TheoryData<string> Deeds => [.. s_Deeds.Keys];

    [Theory]
    [MemberData(nameof(Deeds))]
    public void Every_deed_has_its_price(string deed)
    {
        var (outcome, act) = s_Deeds[deed];
        // This value stays if the deed is refused, because the exception comes before the
        // assignment. A deed that returns a text replaces it.
        string seen = "refused";
        IsAllowed(() => seen = act(this));
        Assert.Equal(outcome, seen);
    }

    /// <summary>
    /// Only Refused means that the server said no. Any other exception passes through and fails the
    /// test.
    /// </summary>
    private static bool IsAllowed(Action action)
    {
        try
        {
            action();
            return true;
        }
        catch (Refused)
        {
            return false;
        }
    }

    private S_ITEM_CLICK_GENERATE Tap() => Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = -14, Y = c_Row });

    private string SellShell()
    {
        // The shell is created outside Change, so that only the sale is measured.
        string shell = Create(ThingId.Shell, -14).ItemId;
        return Change(CurrencyType.Gold, () => Ask<S_ITEM_SELL>(new C_ITEM_SELL { ItemId = shell }));
    }

    private string SellHome()
    {
        Ask<S_ITEM_SELL>(new C_ITEM_SELL { ItemId = Create(ThingId.ElfHouse, -14).ItemId });
        // The count takes in all things on the island and tells of homes only because the
        // constructor has cleared it.
        return $"{m_Player.Island.Items.Count} left";
    }

    private string OpenFog(int area)
    {
        Ask<S_MERGE_UNLOCK_FOG>(new C_MERGE_UNLOCK_FOG { FogAreaId = (uint)area });
        // The saved areas are read, not the reply, so a request that is accepted without effect
        // gives "closed" and differs from "refused".
        return m_Player.Data.OpenFogAreas.Contains(area) ? "open" : "closed";
    }

    private string Pack(int level)
    {
        // The level is set before asking, since it decides whether there is a bag.
        m_Player.Data.Level = level;
        Ask<S_MAP_ITEM_ADD_PACK>(new C_MAP_ITEM_ADD_PACK { ItemId = Create(ThingId.Shell, -13).ItemId });
        return "packed";
    }

    private string BuyWood() =>
        Change(CurrencyType.Diamond, () => Ask<S_FAST_BUY_ITEM>(new C_FAST_BUY_ITEM { ConfigId = (int)CurrencyType.Wood, Num = 10 }));

    /// <summary>
    /// A new shell lies on living land, so both sides are changed: where the shell says it lies,
    /// and the status of the tile below. Changing only one would leave the two at odds.
    /// </summary>
    private ITEM CreateOnDeadLand()
    {
        var shell = Create(ThingId.Shell, -13);
        shell.Location = ItemLocation.OnDeadLand;
        LandBelow(shell).Status = c_Dead;
        return shell;
    }

    /// <summary>
    /// A tile that doesn't exist makes First throw. That isn't a Refused, so a wrong coordinate
    /// fails the test and can't pass as a refusal.
    /// </summary>
    private MAP LandBelow(ITEM item) => m_Player.Data.Tiles.First(tile => (tile.X, tile.Y) == (item.Coord.X, item.Coord.Y));

    /// <summary>
    /// Gives the difference with its sign only for a loss: 100 diamonds before and 99 after make
    /// "-1 Diamond", while three points gained make "3 Exp".
    /// </summary>
    private string Change(CurrencyType type, Action action)
    {
        int before = m_Player[type];
        action();
        return $"{m_Player[type] - before} {type}";
    }

    /// <summary>
    /// Sends one merge as a client would, naming both what goes in and what comes out. It fits
    /// three shells, for which one oyster is claimed at the place of the first.
    /// </summary>
    private void Merge(params ITEM[] items) =>
        Ask<S_MAP_MERGE_ITEM>(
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
                            new C_MAP_MERGE_PROCESS_RESULT
                            {
                                ConfigId = ThingId.Oyster,
                                Type = 2,
                                X = items[0].Coord.X,
                                Y = items[0].Coord.Y,
                            },
                        },
                    },
                },
            }
        );

    /// <summary>
    /// Puts a thing on the island directly, without a request, so that setting up a deed has no
    /// price of its own.
    /// </summary>
    private ITEM Create(int configId, int x) => m_Player.Island.Create(configId, new COORD { X = x, Y = c_Row });
}
