using Home;
using HomeBuild;

namespace Vantry.Server;

/// <summary>The money tree. It grows copper until it is full, also while the player is away.</summary>
internal sealed class MoneyTree : Facility
{
    public MoneyTree()
        : base(BuildType.YaoQianShu)
    {
        OnCommand<C_HOME_MONEY_TREE_REWARD, S_HOME_MONEY_TREE_REWARD>(CollectCoins);
        OnDeed(
            static (player, deed) =>
            {
                if (deed is { Kind: Condition.Get, ConfigId: (int)CurrencyType.CopperCoin })
                {
                    player.Get<MoneyTreeData>().Copper += deed.Count;
                }
            }
        );
        Conditions.AddMeasure(Condition.GetCopperCoin, static (player, _) => player.Get<MoneyTreeData>().Copper);
    }

    public override void Describe(House house, BUILD_INFO info)
    {
        var data = Of(house.Player);
        info.MoneyTreeInfo = new MONEY_TREE_INFO
        {
            BuildItemId = house.Item.ItemId,
            ConfigId = house.Row.BuildID,
            Location = house.Item.Location,
            Level = house.Data.Level,
            StartAt = data.Since,
            MaxCoin = data.Copper,
        };
    }

    public override void OnRepaired(House house, RESOURCE resource) => house.Player.Get<MoneyTreeData>().Since = World.Now;

    // A coin can be taken as soon as it begins to grow, but then the next one begins later. So collecting often brings no more than waiting.
    private static S_HOME_MONEY_TREE_REWARD CollectCoins(Player player, C_HOME_MONEY_TREE_REWARD request)
    {
        var house = House.RequireRepaired(player, request.BuildItemId, BuildType.YaoQianShu);
        var data = Of(player);
        int output = HomeRules.MoneyTreeValue(AttrType.YaoQianShuProduce, house.Bonuses);
        int limit = HomeRules.MoneyTreeValue(AttrType.YaoQianShuUpperLimit, house.Bonuses);
        Refused.Unless(
            output > 0 && limit > 0 && World.Now + World.ClockTolerance > data.Since,
            Refusal.NotNow,
            "No coin has begun to grow yet."
        );
        int coins = Math.Max(1, HomeRules.MoneyTreeCoins(0, output, World.Now - data.Since, limit));
        data.Since = Math.Max(World.Now, data.Since + (int)Math.Ceiling(coins * (double)World.Hour / output));
        var reply = new S_HOME_MONEY_TREE_REWARD
        {
            BuildItemId = house.Item.ItemId,
            StartAt = data.Since,
            Resource = new RESOURCE(),
        };
        player.Give((int)CurrencyType.CopperCoin, coins, reply.Resource);
        return reply;
    }

    // If the clock was set back, the next coin still comes within an hour.
    private static MoneyTreeData Of(Player player)
    {
        var data = player.Get<MoneyTreeData>();
        data.Since = Math.Min(data.Since, World.Now + World.Hour);
        return data;
    }
}
