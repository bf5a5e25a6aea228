/*
 * Sends requests as a player on a cleared island and compares a short text about the result with
 * the expected one. The theory hands the name of a deed to Do, which fills the purse, picks a case
 * by that name and asks the server. A refusal leaves Do as the exception Refused, which Succeeds
 * catches. Change puts a gain or loss into words, while Create and Merge lay out the pieces and
 * join them. The names are keys as well as titles: one that Do doesn't list lands in its default
 * case, which buys wood.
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
public sealed class DeedsTest : PlayerTest
{
    private const int c_Row = 13;
    private const int c_Dead = 2;

    /// <summary>
    /// xUnit makes a new instance for each row of the theory, so each deed starts on an island of
    /// its own that was just cleared. The fixed places and the count of items in Do rely on that.
    /// </summary>
    public DeedsTest() => ClearIsland();

    [Theory]
    [InlineData("taps until a pond is empty", "6 taps")]
    [InlineData("taps a pond that has rested for days", "5 left")]
    [InlineData("sells a shell", "1 Gold")]
    [InlineData("sells a shell with a full purse", "0 Gold")]
    [InlineData("sells the last home of the elves", "refused")]
    [InlineData("sells one of two homes", "1 left")]
    [InlineData("opens fog with too little power", "refused")]
    [InlineData("opens fog", "open")]
    [InlineData("opens fog behind other fog", "refused")]
    [InlineData("merges three shells", "3 Exp")]
    [InlineData("merges what lies on dead land", "alive")]
    [InlineData("wakes what slept on dead land", "in the handbook")]
    [InlineData("packs a shell", "packed")]
    [InlineData("packs a shell before there is a bag", "refused")]
    [InlineData("gathers shells with a magnet", "-1 Magnet")]
    [InlineData("buys wood", "-1 Diamond")]
    [InlineData("buys wood without diamonds", "refused")]
    public void Every_deed_has_its_price(string deed, string outcome)
    {
        // This stays as it is when Do throws Refused, because the assignment in the next line is
        // then not reached.
        string seen = "refused";
        Succeeds(() => seen = Do(deed));
        Assert.Equal(outcome, seen);
    }

    /// <summary>
    /// Turns a refusal into false. Other exceptions pass through and fail the test, so an error in
    /// the server isn't mistaken for a refusal.
    /// </summary>
    private static bool Succeeds(Action action)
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

    private string Do(string deed)
    {
        var data = m_Player.Data;
        // The price of the first fog lies above 44 and within 200, as the two outcomes for it
        // show. Amounts are set before the switch, so that Change later sees just what the deed
        // itself moves.
        data.Amounts[(int)CurrencyType.Power] = deed == "opens fog with too little power" ? 44 : 200;
        data.Amounts[(int)CurrencyType.Gold] = deed.EndsWith("full purse", StringComparison.Ordinal) ? 1_000_000 : 0;
        data.Amounts[(int)CurrencyType.Diamond] = deed.EndsWith("without diamonds", StringComparison.Ordinal) ? 0 : 100;
        switch (deed)
        {
            case "taps until a pond is empty":
                Create(ThingId.SandBucket, -14);
                int taps = 0;
                // The limit of 99 ends the loop if a pond never runs dry. The test then fails with
                // "99 taps" instead of hanging.
                while (taps < 99 && Succeeds(() => Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = -14, Y = c_Row })))
                {
                    taps++;
                }

                return $"{taps} taps";
            case "taps a pond that has rested for days":
                // Moves the last tap back instead of the clock forward. The answer is 5 because a
                // full pond gives 6 taps and this request takes one: a long rest fills the pond
                // but doesn't save up more.
                Create(ThingId.SandBucket, -14).LastClickTime -= 1_000_000;
                return $"{Ask<S_ITEM_CLICK_GENERATE>(new C_ITEM_CLICK_GENERATE { X = -14, Y = c_Row }).Resource.ChangeItems[0].CanClickCount} left";
            case "sells a shell" or "sells a shell with a full purse":
                string shell = Create(ThingId.Shell, -14).ItemId;
                return Change(CurrencyType.Gold, () => Ask<S_ITEM_SELL>(new C_ITEM_SELL { ItemId = shell }));
            case "sells the last home of the elves" or "sells one of two homes":
                string home = Create(ThingId.ElfHouse, -14).ItemId;
                if (deed == "sells one of two homes")
                {
                    // With a second home on the island the sale goes through, and one item is
                    // left. Without it the request is refused before the count is reached.
                    Create(ThingId.ElfHouse, -13);
                }

                Ask<S_ITEM_SELL>(new C_ITEM_SELL { ItemId = home });
                return $"{m_Player.Island.Items.Count} left";
            case "opens fog" or "opens fog with too little power" or "opens fog behind other fog":
                // Area 2 lies behind area 1, which is still closed here, so it is refused although
                // there is power enough.
                uint area = deed == "opens fog behind other fog" ? 2u : 1;
                Ask<S_MERGE_UNLOCK_FOG>(new C_MERGE_UNLOCK_FOG { FogAreaId = area });
                return data.OpenFogAreas.Contains((int)area) ? "open" : "closed";
            case "merges three shells":
                // The shells are created inside the action, after Change has read the old amount.
                // Whatever Exp creating them brought would count towards the 3 as well.
                return Change(
                    CurrencyType.Exp,
                    () => Merge(Create(ThingId.Shell, -14), Create(ThingId.Shell, -13), Create(ThingId.Shell, -12))
                );
            case "merges what lies on dead land":
                // The tile under the middle one of the three shells. It is marked dead after the
                // shell was created on it, and the shell's own location must be changed too, so
                // that both agree.
                var land = data.Tiles.First(static tile => (tile.X, tile.Y) == (-13, c_Row));
                var lying = Create(ThingId.Shell, -13);
                land.Status = c_Dead;
                lying.Location = ItemLocation.OnDeadLand;
                Merge(Create(ThingId.Shell, -14), lying, Create(ThingId.Shell, -12));
                return land.Status == c_Dead ? "dead" : "alive";
            case "wakes what slept on dead land":
                var sleeping = Create(ThingId.Shell, -13);
                sleeping.Location = ItemLocation.OnDeadLand;
                data.Tiles.First(static tile => (tile.X, tile.Y) == (-13, c_Row)).Status = c_Dead;
                // Comes after Create, so that an entry made by creating the shell can't satisfy
                // the claim below. It has to come from HealUnder.
                m_Player.Get<HandbookData>().Met.Remove(ThingId.Shell);
                m_Player.Island.HealUnder(sleeping);
                data.Level = 4;
                // The claim is the check: it is refused if the handbook doesn't know the shell,
                // and then the text below isn't returned.
                Ask<S_GET_HANDBOOK_UNLOCK_REWARD>(new C_GET_HANDBOOK_UNLOCK_REWARD { HandbookType = 1, ConfigId = ThingId.Shell });
                return "in the handbook";
            case "packs a shell" or "packs a shell before there is a bag":
                // The bag comes with level 4, so level 3 is the last one at which packing is
                // refused.
                data.Level = deed == "packs a shell" ? 4 : 3;
                Ask<S_MAP_ITEM_ADD_PACK>(new C_MAP_ITEM_ADD_PACK { ItemId = Create(ThingId.Shell, -13).ItemId });
                return "packed";
            case "gathers shells with a magnet":
                data.Level = 40;
                // One more than the deed costs, so the outcome of -1 comes from the price and not
                // from an emptied purse.
                m_Player[CurrencyType.Magnet] = 2;
                return Change(
                    CurrencyType.Magnet,
                    () =>
                        Ask<S_MAGNETIC_ADSORPTION>(
                            new C_MAGNETIC_ADSORPTION
                            {
                                MoveItem =
                                {
                                    new MOVE_ITEM
                                    {
                                        ItemId = Create(ThingId.Shell, -14).ItemId,
                                        AfterCoord = new COORD { X = -13, Y = c_Row },
                                        Type = 1,
                                    },
                                },
                            }
                        )
                );
            default:
                // Serves both purchases of wood. Ten pieces cost 1 of the 100 diamonds; with 0
                // diamonds the request is refused and the exception passes through Change.
                return Change(
                    CurrencyType.Diamond,
                    () => Ask<S_FAST_BUY_ITEM>(new C_FAST_BUY_ITEM { ConfigId = (int)CurrencyType.Wood, Num = 10 })
                );
        }
    }

    /// <summary>
    /// Gives the difference with its sign and the name of the currency: 100 diamonds before and 99
    /// after make "-1 Diamond". Nothing is returned if the action is refused.
    /// </summary>
    private string Change(CurrencyType type, Action action)
    {
        int before = m_Player[type];
        action();
        return $"{m_Player[type] - before} {type}";
    }

    /// <summary>
    /// Asks for one merge of all given items into an oyster, which is to lie where the first item
    /// lies. The order of the arguments therefore decides the place of the result.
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
    /// Puts the item straight onto the island without a request, in the one row that all deeds use.
    /// Neighbouring values of x make neighbouring items.
    /// </summary>
    private ITEM Create(int configId, int x) => m_Player.Island.Create(configId, new COORD { X = x, Y = c_Row });
}
