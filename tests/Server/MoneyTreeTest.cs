using Home;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Copper grows on the money tree while nobody plays, and who shakes it gets what is there.</summary>
public sealed class MoneyTreeTest : PlayerTest
{
    private const int c_Tree = 600011, c_Hut = 600001;
    private readonly House m_Tree;

    public MoneyTreeTest()
    {
        Furnished.Street(m_Player, 1);
        m_Tree = House.Find(m_Player, c_Tree)!.Value;
    }

    [Fact]
    public void The_tree_fills_by_the_hour_up_to_what_it_holds_and_begins_anew()
    {
        Pass(1800);
        Assert.Equal(10, Shake());
        Pass(864000);
        Assert.Equal(160, Shake());
        Ask(new C_HOME_BUILD_UP_LEVEL { ItemId = m_Tree.Item.ItemId });
        Pass(864000);
        Assert.Equal(210, Shake());
        var info = Ask<S_HOME_BUILD_INFO>(new C_HOME_BUILD_INFO { BuildItemIds = { m_Tree.Item.ItemId } }).BuildInfo.MoneyTreeInfo;
        Assert.Equal((World.Now, 0, 2), (info.StartAt, info.OldMoneyCount, info.Level));
    }

    [Theory]
    [InlineData("shakes it twice")]
    [InlineData("shakes a ruin")]
    [InlineData("shakes the hut")]
    [InlineData("shakes what isn't there")]
    public void Who_shakes_in_vain_gets_nothing(string forgery)
    {
        string id = m_Tree.Item.ItemId;
        Pass(3600);
        switch (forgery)
        {
            case "shakes it twice":
                Shake();
                break;
            case "shakes a ruin":
                m_Tree.Item.Location = HomeRules.Repairing;
                break;
            case "shakes the hut":
                id = House.Find(m_Player, c_Hut)!.Value.Item.ItemId;
                break;
            default:
                id = "nothing";
                break;
        }
        int copper = m_Player[CurrencyType.CopperCoin];
        Assert.Throws<Refused>(() => Ask(new C_HOME_MONEY_TREE_REWARD { BuildItemId = id }));
        Assert.Equal(copper, m_Player[CurrencyType.CopperCoin]);
    }

    private void Pass(int seconds) => m_Player.Of<MoneyTreeData>().Since -= seconds;

    private int Shake()
    {
        int copper = m_Player[CurrencyType.CopperCoin];
        Ask(new C_HOME_MONEY_TREE_REWARD { BuildItemId = m_Tree.Item.ItemId });
        return m_Player[CurrencyType.CopperCoin] - copper;
    }
}
