/*
 * Drives machines on a test island through the requests that a client sends, and checks both the
 * replies and the machine's own fields. The constructor puts down an empty machine and an oyster
 * beside it, Fill puts the oyster in, and TakeOne builds the request for one product. No test
 * waits for a product: moving AutoStartTime back by a number of BreedCd makes that many products
 * due at once. Every change to AutoStartTime must therefore come after the machine has been filled
 * or created, and before the request that should notice it.
 */
using CommonMap;
using MergeItem;
using Vantry.Config;
using Vantry.Server;
using COORD = CommonMap.COORD;

namespace Vantry.Tests.Server;

/// <summary>Machines give what they have made, and only once.</summary>
public sealed class MachinesTest : PlayerTest
{
    private const int c_Sky = 221301;
    private const int c_Pool = 210401;
    /// <summary>
    /// Without this right a request of Type 3 is refused even when a product is ready; with it,
    /// everything comes out at once and merged.
    /// </summary>
    private const int c_MergedRight = 360003;
    private readonly ITEM m_Machine;
    private readonly ITEM m_Oyster;

    /// <summary>
    /// xUnit builds a new instance for each test, so this runs before every one. The island is
    /// cleared first so that the cells used below are free.
    /// </summary>
    public MachinesTest()
    {
        ClearIsland();
        m_Machine = Create(ThingId.Picker, -14);
        m_Oyster = Create(ThingId.Shell, -13);
    }

    [Fact]
    public void Only_what_fits_goes_in_and_only_what_is_ready_comes_out()
    {
        var pool = Create(c_Pool, -12);
        AssertRefused(new C_AUTO_ITEM_SET_MASTER { AutoItemId = m_Machine.ItemId, MasterItemId = pool.ItemId });
        // The same kind of request with the roles swapped: the oyster is no machine for the
        // machine to go into.
        AssertRefused(new C_AUTO_ITEM_SET_MASTER { AutoItemId = m_Oyster.ItemId, MasterItemId = m_Machine.ItemId });
        AssertRefused(TakeOne(ThingId.Coin));
        Fill();
        // The pool was refused by the empty machine already, and a filled one doesn't take it
        // either.
        AssertRefused(new C_AUTO_ITEM_SET_MASTER { AutoItemId = m_Machine.ItemId, MasterItemId = pool.ItemId });
        AssertRefused(TakeOne(ThingId.Coin));
        // One whole BreedCd has now passed for the machine, so exactly one coin is due. The
        // refusals that follow are about what is asked for, not about the time.
        m_Machine.AutoStartTime -= m_Machine.BreedCd;
        AssertRefused(TakeOne(ThingId.Shell));
        // The oyster can't be taken back while a finished coin is still inside.
        AssertRefused(
            new C_AUTO_ITEM_GET_MASTER
            {
                AutoItemId = m_Machine.ItemId,
                X = -13,
                Y = 13,
            }
        );
        AssertRefused(new C_AUTO_ITEM_GET_BREED { AutoItemId = m_Machine.ItemId, Type = 3 });
        Assert.Equal(ThingId.Coin, (int)Ask<S_AUTO_ITEM_GET_BREED>(TakeOne(ThingId.Coin)).Resource.AddItems.Single().ConfigId);
        // The only coin is gone, and the next one needs another full BreedCd.
        AssertRefused(TakeOne(ThingId.Coin));
        // The next product will be ready in a second.
        m_Machine.AutoStartTime = World.Now + 1 - m_Machine.BreedCd;
        // A product that is still growing doesn't hold the oyster back. Assert.Same wants the very
        // object that went in, not a new one with the same id.
        Assert.Same(
            m_Oyster,
            Ask<S_AUTO_ITEM_GET_MASTER>(
                new C_AUTO_ITEM_GET_MASTER
                {
                    AutoItemId = m_Machine.ItemId,
                    X = -13,
                    Y = 13,
                }
            ).MasterItem
        );
    }

    [Fact]
    public void Nothing_can_be_picked_from_a_fallen_star()
    {
        const int star = 211101;
        var fallen = Create(star, -12);
        // The machine is empty here, so it is the star itself that is refused.
        AssertRefused(new C_AUTO_ITEM_SET_MASTER { AutoItemId = m_Machine.ItemId, MasterItemId = fallen.ItemId });
    }

    [Fact]
    public void A_full_machine_gives_what_it_holds_merged_for_whoever_may_and_holds_more_for_a_ticket()
    {
        Fill();
        // Refused because the player has no ticket yet; the same request passes once there is one.
        AssertRefused(new C_AUTO_ITEM_ADD_MAX_COUNT { ItemId = m_Machine.ItemId });
        m_Player[CurrencyType.CaiJiPing] = 1;
        Ask<S_AUTO_ITEM_ADD_MAX_COUNT>(new C_AUTO_ITEM_ADD_MAX_COUNT { ItemId = m_Machine.ItemId });
        Assert.Equal((15, 0), (m_Machine.BreedMaxQuantity, m_Player[CurrencyType.CaiJiPing]));
        // A thousand rounds are far more than the machine holds, so it stops at its 15.
        m_Machine.AutoStartTime -= 1000 * m_Machine.BreedCd;
        Rights.Grant(m_Player, [c_MergedRight], World.Now + 60);
        FillIsland();
        var given = Ask<S_AUTO_ITEM_GET_BREED>(
            new C_AUTO_ITEM_GET_BREED { AutoItemId = m_Machine.ItemId, Type = 3 }
        ).Resource.WaitPlaceItems;
        // Fifteen merge into six, and five of these into two.
        Assert.Equal([ThingId.Coin + 1, ThingId.Coin + 2, ThingId.Coin + 2], given.Select(static item => (int)item.ConfigId).Order());
        Assert.Equal(0, m_Machine.BreedQuantity);
    }

    [Fact]
    public void What_may_be_one_of_several_things_comes_merged_too()
    {
        const int tapper = 221201;
        const int monkey = 280101;
        const int nut = 270101;
        const int spool = 270401;
        var machine = Create(tapper, -12);
        var master = Create(monkey, -11);
        Ask(new C_AUTO_ITEM_SET_MASTER { AutoItemId = machine.ItemId, MasterItemId = master.ItemId });
        machine.AutoStartTime -= 1000 * machine.BreedCd;
        Rights.Grant(m_Player, [c_MergedRight], World.Now + 60);
        var given = Ask<S_AUTO_ITEM_GET_BREED>(new C_AUTO_ITEM_GET_BREED { AutoItemId = machine.ItemId, Type = 3 }).Resource.WaitPlaceItems;
        // Five of a kind would have merged once more, so no kind may be left more than four times.
        Assert.All(given.GroupBy(static item => item.ConfigId), static same => Assert.InRange(same.Count(), 1, 4));
        // Dividing by 100 drops the level within a chain: 270101 and 270102 both give 2701. Merged
        // products thus still count as nuts or spools.
        Assert.All(given, static item => Assert.Contains((int)item.ConfigId / 100, (int[])[nut / 100, spool / 100]));
    }

    [Fact]
    public void Room_that_was_bought_stays_when_machines_merge()
    {
        m_Player[CurrencyType.CaiJiPing] = 2;
        ITEM[] machines = [m_Machine, Create(ThingId.Picker, -12), Create(ThingId.Picker, -11)];
        // The oyster leaves its cell so that the machine can move from -14 to -13. The three
        // machines then lie side by side at -13, -12 and -11.
        m_Player.Island.Remove(m_Oyster);
        m_Player.Island.Move([(m_Machine, new COORD { X = -13, Y = 13 })]);
        // Only the first and the last machine get more room, which uses up both tickets. The one
        // in the middle stays as it was.
        Ask(new C_AUTO_ITEM_ADD_MAX_COUNT { ItemId = machines[0].ItemId });
        Ask(new C_AUTO_ITEM_ADD_MAX_COUNT { ItemId = machines[2].ItemId });
        var merged = Ask<Merge.S_MAP_MERGE_ITEM>(
            new Merge.C_MAP_MERGE_ITEM
            {
                Process =
                {
                    new Merge.C_MAP_MERGE_ITEM_PROCESS
                    {
                        MergeItems =
                        {
                            machines.Select(static each => new Merge.C_MAP_MERGE_ITEM_PROCESS_ORIGINAL
                            {
                                ItemId = each.ItemId,
                                ConfigId = each.ConfigId,
                                Type = 1,
                            }),
                        },
                        MergeResult =
                        {
                            new Merge.C_MAP_MERGE_PROCESS_RESULT
                            {
                                ConfigId = ThingId.Picker + 1,
                                Type = 2,
                                X = -12,
                                Y = 13,
                            },
                        },
                    },
                },
            }
        );
        // The merged machine has 30 places of its own, and the two purchases add 5 each: 40.
        Assert.Equal(30 + 2 * 5, merged.AddItems.Single().Item.BreedMaxQuantity);
    }

    [Fact]
    public void A_machine_that_is_sold_leaves_what_was_in_it()
    {
        Fill();
        m_Machine.AutoStartTime -= m_Machine.BreedCd;
        var left = Ask<S_ITEM_SELL>(new C_ITEM_SELL { ItemId = m_Machine.ItemId }).Resource.WaitPlaceItems;
        // The finished coin and the oyster both survive the sale. Both sides are in ascending
        // order of id, so the expected ids must be written that way too.
        Assert.Equal([ThingId.Coin, ThingId.Shell], left.Select(static item => (int)item.ConfigId).Order());
    }

    [Fact]
    public void The_sky_fills_its_machine_while_nobody_plays()
    {
        m_Player.Data.Level = 12;
        var machine = Create(c_Sky, -12);
        machine.AutoStartTime -= 3 * machine.BreedCd;
        // The reply doesn't matter here: asking for the map is what brings the machine up to date,
        // with three products for three rounds and nothing put into it.
        Ask<Merge.S_MERGE_MAP_INFO>(new Merge.C_MERGE_MAP_INFO());
        Assert.Equal(3, machine.BreedConfigIds.Count);
        machine.AutoStartTime -= machine.BreedCd;
        Assert.Single(Ask<S_AUTO_ITEM_ADD_WEATHER_BREED>(new C_AUTO_ITEM_ADD_WEATHER_BREED { ItemId = machine.ItemId }).AddBreedConfigIds);
        // Asked again at once, no further round has passed, so nothing is added twice.
        Assert.Empty(Ask<S_AUTO_ITEM_ADD_WEATHER_BREED>(new C_AUTO_ITEM_ADD_WEATHER_BREED { ItemId = machine.ItemId }).AddBreedConfigIds);
    }

    [Fact]
    public void Nobody_says_what_elves_pick_first_without_the_right()
    {
        AssertRefused(new C_FOCUS_ITEM_SET_MASTER { ConfigId = ThingId.Shell, Status = 1 });
        Rights.Grant(m_Player, [170009]);
        // The right alone isn't enough: a coin is still refused, while the shell that was refused
        // before is now accepted.
        AssertRefused(new C_FOCUS_ITEM_SET_MASTER { ConfigId = ThingId.Coin, Status = 1 });
        Assert.Equal(
            ThingId.Shell,
            Ask<S_FOCUS_ITEM_SET_MASTER>(new C_FOCUS_ITEM_SET_MASTER { ConfigId = ThingId.Shell, Status = 1 }).ConfigId
        );
    }

    /// <summary>
    /// The product goes to the cell next to the machine's own, in row 12, which the constructor
    /// leaves free. The id is what the caller claims is ready, so a wrong one tests a refusal.
    /// </summary>
    private C_AUTO_ITEM_GET_BREED TakeOne(int id) =>
        new()
        {
            AutoItemId = m_Machine.ItemId,
            Type = 1,
            BreedItemsList =
            {
                new C_AUTO_ITEM_GET_BREED_ITEMS
                {
                    ItemConfigId = id,
                    X = -14,
                    Y = 12,
                },
            },
        };

    private void Fill() =>
        Ask<S_AUTO_ITEM_SET_MASTER>(new C_AUTO_ITEM_SET_MASTER { AutoItemId = m_Machine.ItemId, MasterItemId = m_Oyster.ItemId });

    /// <summary>
    /// Everything is put in row 13, so callers only choose a column. The constructor already uses
    /// -14 and -13.
    /// </summary>
    private ITEM Create(int id, int x) => m_Player.Island.Create(id, new COORD { X = x, Y = 13 });
}
