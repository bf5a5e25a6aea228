using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>The money tree grows copper while the player is away.</summary>
public sealed class MoneyTreeTest : PlayerTest
{
    private const int c_Tree = 600011;
    private readonly House m_Tree;
    private readonly string m_Elf;

    public MoneyTreeTest()
    {
        LateGame.PrepareStreet(m_Player, 1);
        m_Tree = House.Find(m_Player, c_Tree)!.Value;
        m_Elf = m_Tree.Data.ElfId;
        Employ("");
    }

    [Fact]
    public void The_tree_fills_by_the_hour_up_to_what_it_holds_and_begins_anew()
    {
        // A little less than half an hour, because the test itself may take some seconds.
        Pass(1780);
        Assert.Equal(10, Shake());
        Pass(864000);
        Assert.Equal(160, Shake());
        Ask(new C_HOME_BUILD_UP_LEVEL { ItemId = m_Tree.Item.ItemId });
        Pass(864000);
        Assert.Equal(210, Shake());
        var info = Ask<S_HOME_BUILD_INFO>(new C_HOME_BUILD_INFO { BuildItemIds = { m_Tree.Item.ItemId } }).BuildInfo.MoneyTreeInfo;
        Assert.Equal((0, 2), (info.OldMoneyCount, info.Level));
        Assert.InRange(info.StartAt, World.Now - 60, World.Now);
    }

    [Fact]
    public void An_elf_that_looks_after_the_tree_makes_it_grow_more()
    {
        Pass(3500);
        Assert.Equal(20, Shake());
        Employ(m_Elf);
        Pass(3700);
        Assert.Equal(22, Shake());
    }

    [Fact]
    public void Shaking_all_the_time_brings_no_more_than_waiting()
    {
        int copper = m_Player[CurrencyType.CopperCoin];
        for (int second = 0; second < World.Hour; second += 10)
        {
            Pass(10);
            try
            {
                Shake();
            }
            catch (Refused)
            {
                // No coin has grown yet.
            }
        }

        Assert.InRange(m_Player[CurrencyType.CopperCoin] - copper, 20, 21);
    }

    // They return the house that is shaken.
    private static readonly Dictionary<string, Func<MoneyTreeTest, string>> s_Forgeries = new()
    {
        ["shakes it twice"] = static test =>
        {
            test.Shake();
            return test.m_Tree.Item.ItemId;
        },
        ["shakes a ruin"] = static test =>
        {
            test.m_Tree.Item.Location = ItemLocation.ToBeRepaired;
            return test.m_Tree.Item.ItemId;
        },
        ["shakes the hut"] = static test => House.Find(test.m_Player, HouseId.Hut)!.Value.Item.ItemId,
        ["shakes what isn't there"] = static _ => "nothing",
    };

    public static TheoryData<string> Forgeries => [.. s_Forgeries.Keys];

    [Theory]
    [MemberData(nameof(Forgeries))]
    public void Who_shakes_in_vain_gets_nothing(string forgery)
    {
        Pass(3500);
        string id = s_Forgeries[forgery](this);
        int copper = m_Player[CurrencyType.CopperCoin];
        Assert.Throws<Refused>(() => Ask(new C_HOME_MONEY_TREE_REWARD { BuildItemId = id }));
        Assert.Equal(copper, m_Player[CurrencyType.CopperCoin]);
    }

    private void Employ(string elf) => Ask(new C_HOME_BUILD_SET_ELF { BuildItemId = m_Tree.Item.ItemId, ElfId = elf });

    private void Pass(int seconds) => m_Player.Get<MoneyTreeData>().Since -= seconds;

    private int Shake()
    {
        int copper = m_Player[CurrencyType.CopperCoin];
        Ask(new C_HOME_MONEY_TREE_REWARD { BuildItemId = m_Tree.Item.ItemId });
        return m_Player[CurrencyType.CopperCoin] - copper;
    }
}
