using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>The money tree, which grows copper whether anybody plays or not, until it can't hold more.</summary>
internal sealed class MoneyTree : Facility
{
    public MoneyTree() : base(BuildType.YaoQianShu)
    {
        Answers<C_HOME_MONEY_TREE_REWARD, S_HOME_MONEY_TREE_REWARD>(Shake);
        Hears(static (player, deed) =>
        {
            if (deed is { Kind: Condition.Get, ConfigId: (int)CurrencyType.CopperCoin })
            {
                player.Of<MoneyTreeData>().Copper += deed.Count;
            }
        });
        Tasks.Measures(Condition.GetCopperCoin, static (player, _) => player.Of<MoneyTreeData>().Copper);
    }

    public override void Describe(House house, BUILD_INFO info)
    {
        var data = house.Player.Of<MoneyTreeData>();
        info.MoneyTreeInfo = new MONEY_TREE_INFO
        {
            BuildItemId = house.Item.ItemId, ConfigId = house.Row.BuildID, Location = house.Item.Location, Level = house.Data.Level, StartAt = data.Since,
            MaxCoin = data.Copper
        };
    }

    public override void OnRepaired(House house, RESOURCE resource) => house.Player.Of<MoneyTreeData>().Since = World.Now;

    private static S_HOME_MONEY_TREE_REWARD Shake(Player player, C_HOME_MONEY_TREE_REWARD request)
    {
        var house = House.Open(player, request.BuildItemId, BuildType.YaoQianShu);
        var data = player.Of<MoneyTreeData>();
        int coins = HomeRules.Stored(0, YieldOf(player, AttrType.YaoQianShuProduce), World.Now - data.Since, YieldOf(player, AttrType.YaoQianShuUpperLimit));
        Refused.Unless(coins > 0, Refused.NotNow, "Nothing has grown yet.");
        var reply = new S_HOME_MONEY_TREE_REWARD { BuildItemId = house.Item.ItemId, StartAt = data.Since = World.Now, Resource = new RESOURCE() };
        player.Give((int)CurrencyType.CopperCoin, coins, reply.Resource);
        return reply;
    }

    private static int YieldOf(Player player, AttrType type) => HomeRules.Yield((int)player.SumOf(type, true), (decimal)player.SumOf(type, false));
}
