/*
 * Tests workshops and the sale of goods by sending requests for one player and then reading the
 * replies and the player's own data. The constructor looks up the patch; the tests queue a batch
 * with Make, let it age with Pass and fetch it with Reap. Pass moves the starts of batches that
 * are already queued, so it has to come after Make. A request that breaks a rule is expected to
 * throw Refused.
 */
using CommonMap;
using Google.Protobuf;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Workshops of Cloudrow, which make goods in batches, also while the player is away.</summary>
public sealed class ProductionTest : PlayerTest
{
    private const int c_Bakery = 600012;
    private const int c_Loaf = 703001;
    private readonly House m_Patch;

    public ProductionTest()
        : base(99)
    {
        Feature.RunDueEvents(m_Player);
        m_Patch = House.Find(m_Player, HouseId.Patch)!.Value;
    }

    [Fact]
    public void Batches_follow_one_another_while_nobody_plays_and_are_taken_into_the_cupboard()
    {
        var first = Make(m_Patch, HomeItemId.Carrot).AddProductQueue;
        var second = Make(m_Patch, HomeItemId.Carrot).AddProductQueue;
        // The patch works on one batch at a time: if the first starts at 100 and takes 60 seconds,
        // the second starts at 160.
        Assert.Equal(first.RequestTime + first.WaitTime, second.RequestTime);
        Assert.Throws<Refused>(() => Reap(m_Patch, first.Key));
        // The first batch is now done and the second has run for five seconds, so a request
        // without a key finds just the first.
        Pass(first.WaitTime + 5);
        Assert.Equal([(uint)first.Key], Reap(m_Patch).KeyIds);
        Pass(second.WaitTime);
        // A batch asked for by its key isn't listed in KeyIds, so the count of carrots has to show
        // that it arrived.
        Assert.Empty(Reap(m_Patch, second.Key).KeyIds);
        Assert.Equal(first.ProductQuantity * 2, m_Player.CountOf(HomeItemId.Carrot));
        Assert.Throws<Refused>(() => Reap(m_Patch, second.Key));
    }

    [Fact]
    public void Only_what_is_known_paid_and_has_a_place_is_made()
    {
        // The bakery must stand on land, or the refusal of the loaf would come from the ruin and
        // not from what a loaf needs.
        m_Player.Street.Items.First(static item => item.ConfigId == c_Bakery).Location = ItemLocation.OnLand;
        var bakery = House.Find(m_Player, c_Bakery)!.Value;
        Assert.Throws<Refused>(() => Make(m_Patch, c_Loaf));
        Assert.Throws<Refused>(() => Make(bakery, c_Loaf));
        for (int i = 0; i < m_Patch.Row.InitQueue; i++)
        {
            Make(m_Patch, HomeItemId.Carrot);
        }

        Assert.Throws<Refused>(() => Make(m_Patch, HomeItemId.Carrot));
        var more = new C_HOME_UNLOCK_PRODUCT_QUEUE { BuildItemId = m_Patch.Item.ItemId };
        // 59 diamonds pay for one more place, but what is left doesn't pay for the next. With 1000
        // the same request goes through.
        m_Player[CurrencyType.Diamond] = 59;
        Assert.Equal(4, Ask<S_HOME_UNLOCK_PRODUCT_QUEUE>(more).ProductQueueMax);
        Assert.Throws<Refused>(() => Ask<S_HOME_UNLOCK_PRODUCT_QUEUE>(more));
        m_Player[CurrencyType.Diamond] = 1000;
        Ask<S_HOME_UNLOCK_PRODUCT_QUEUE>(more);
        Assert.Throws<Refused>(() => Ask<S_HOME_UNLOCK_PRODUCT_QUEUE>(more));
        Make(m_Patch, HomeItemId.Carrot);
    }

    [Fact]
    public void A_full_cupboard_takes_nothing()
    {
        var batch = Make(m_Patch, HomeItemId.Carrot).AddProductQueue;
        Pass(batch.WaitTime);
        // Leaves room for one piece less than the batch has: with 100 places free and a batch of
        // 4, 97 loaves go in and 3 places stay.
        m_Player.Give(c_Loaf, Warehouse.FreeSpaceOf(m_Player) - batch.ProductQuantity + 1, new RESOURCE());
        Assert.Throws<Refused>(() => Reap(m_Patch));
        // One loaf less makes room for exactly the whole batch. The next call also shows that the
        // refused one left the batch in its queue.
        m_Player.Pay(c_Loaf, 1, new RESOURCE());
        Reap(m_Patch);
        Assert.Equal(0, Warehouse.FreeSpaceOf(m_Player));
    }

    [Fact]
    public void Hurrying_one_batch_brings_the_others_forward()
    {
        m_Player[CurrencyType.SpeedUpTime] = 1000;
        var first = Make(m_Patch, HomeItemId.Carrot).AddProductQueue;
        var second = Make(m_Patch, HomeItemId.Carrot).AddProductQueue;
        S_HOME_ACCELERATE_TIME Hurry(int key) =>
            Ask<S_HOME_ACCELERATE_TIME>(
                new C_HOME_ACCELERATE_TIME
                {
                    ItemId = m_Patch.Item.ItemId,
                    ConsumeType = 2,
                    ConsumeTime = 10,
                    Key = key,
                }
            );
        // The second batch still waits for the first and can't be hurried before it has begun.
        Assert.Throws<Refused>(() => Hurry(second.Key));
        var reply = Hurry(first.Key);
        Assert.Equal((first.WaitTime - 10, 990), (reply.WaitTime, m_Player[CurrencyType.SpeedUpTime]));
        // The first batch keeps its start and only ends ten seconds sooner, so the one behind it
        // moves up by ten and no gap opens.
        Assert.Equal([first.RequestTime, second.RequestTime - 10], reply.ProductQueue.Select(static batch => batch.RequestTime));
    }

    [Fact]
    public void A_guide_gives_one_speed_up_away_at_the_patch_and_no_more_than_it_offers()
    {
        m_Player.Street.Items.First(static item => item.ConfigId == c_Bakery).Location = ItemLocation.OnLand;
        var bakery = House.Find(m_Player, c_Bakery)!.Value;
        // A bakery on land isn't enough for a loaf: the level and the goods below are what lets
        // Make succeed here.
        bakery.Data.Level = bakery.Row.MaxLevel;
        m_Player.Give(HomeItemId.Carrot, 50, new RESOURCE());
        m_Player.Give(701002, 50, new RESOURCE());
        m_Player.Give(701003, 50, new RESOURCE());
        m_Player[CurrencyType.SpeedUpTime] = 20;
        var carrot = Make(m_Patch, HomeItemId.Carrot).AddProductQueue;
        var loaf = Make(bakery, c_Loaf).AddProductQueue;
        void Hurry(House house, int key, int seconds) =>
            Ask<S_HOME_ACCELERATE_TIME>(
                new C_HOME_ACCELERATE_TIME
                {
                    ItemId = house.Item.ItemId,
                    ConsumeType = 2,
                    ConsumeTime = seconds,
                    Key = key,
                    GuideFreeStatus = 1,
                }
            );
        // The guide's flag doesn't lift the limit: 21 seconds are refused with 20 in the purse,
        // and the free turn isn't used up by it.
        Assert.Throws<Refused>(() => Hurry(m_Patch, carrot.Key, 21));
        // The flag is set here too, but at the bakery it changes nothing: 20 - 5 = 15.
        Hurry(bakery, loaf.Key, 5);
        Assert.Equal(15, m_Player[CurrencyType.SpeedUpTime]);
        // The first hurry at the patch is free and leaves 15. The same request again costs 5, so
        // the gift is given once.
        Hurry(m_Patch, carrot.Key, 5);
        Assert.Equal(15, m_Player[CurrencyType.SpeedUpTime]);
        Hurry(m_Patch, carrot.Key, 5);
        Assert.Equal(10, m_Player[CurrencyType.SpeedUpTime]);
    }

    [Fact]
    public void What_is_sold_is_gone_and_paid_for()
    {
        m_Player.Give(HomeItemId.Carrot, 3, new RESOURCE());
        int copper = m_Player[CurrencyType.CopperCoin];
        Ask(new C_HOME_PROP_SELL { PropId = HomeItemId.Carrot, Quantity = 2 });
        Assert.Equal(
            (1, copper + 2 * World.Tables.DTHomeItemDef[HomeItemId.Carrot].WareHousePrice),
            (m_Player.CountOf(HomeItemId.Carrot), m_Player[CurrencyType.CopperCoin])
        );
    }

    [Fact]
    public void Copies_of_a_recipe_are_sold_when_it_has_all_its_stars()
    {
        const int recipe = 721001;
        var rows = World.Tables.DTCookbookStarUp;
        var recipes = m_Player.Get<KitchensData>().Recipes;
        var sale = new C_HOME_PROP_SELL { PropId = recipe, Quantity = 2 };
        m_Player.Give(recipe, 3, new RESOURCE());
        Assert.Throws<Refused>(() => Ask(sale));
        // The highest star that the table lists for this recipe. One star below it the sale is
        // still refused, and so it is without an entry in Recipes.
        int most = rows.DataList.Where(static row => row.HomeItemID == recipe).Max(static row => row.Star);
        int copper = m_Player[CurrencyType.CopperCoin];
        recipes[recipe] = new RecipeData { Stars = most - 1 };
        Assert.Throws<Refused>(() => Ask(sale));
        recipes[recipe].Stars = most;
        Ask(sale);
        Assert.Equal(
            (1, copper + 2 * World.Tables.DTHomeItemDef[recipe].WareHousePrice),
            (m_Player.CountOf(recipe), m_Player[CurrencyType.CopperCoin])
        );
    }

    /// <summary>
    /// Each case sends one request that must be refused, and afterwards carrots, SpeedUpTime and
    /// copper must be as they were before it.
    /// </summary>
    [Theory]
    [InlineData("makes things in a ruin")]
    [InlineData("makes things in the cupboard")]
    [InlineData("makes what doesn't exist")]
    [InlineData("takes a batch that was never begun")]
    [InlineData("takes what isn't done")]
    [InlineData("changes the elf in between")]
    [InlineData("hurries nothing")]
    [InlineData("hurries backwards")]
    [InlineData("hurries for more than there is")]
    [InlineData("sells more than there is")]
    [InlineData("sells less than nothing")]
    [InlineData("sells what nobody buys")]
    [InlineData("sells money")]
    public void Who_lies_about_houses_and_goods_gets_nothing(string forgery)
    {
        m_Player.Give(HomeItemId.Carrot, 3, new RESOURCE());
        m_Player[CurrencyType.SpeedUpTime] = 5;
        // The only batch in the queue gives the cases a real key, and key + 1 one that belongs to
        // no batch.
        int key = Make(m_Patch, HomeItemId.Carrot).AddProductQueue.Key;
        // Read after Make, so that the comparison at the end covers the forged request alone.
        int copper = m_Player[CurrencyType.CopperCoin];
        string IdOf(int house) => House.Find(m_Player, house)!.Value.Item.ItemId;
        string patch = IdOf(HouseId.Patch);
        string bakery = IdOf(c_Bakery);
        string cupboard = IdOf(600006);
        // The last arm takes each text without an arm of its own, which is how the sale of money
        // is reached. A new case needs its own arm, or it would only repeat that sale.
        IMessage request = forgery switch
        {
            "makes things in a ruin" => new C_HOME_BUILD_PRODUCT { BuildItemId = bakery, MakeConfigId = c_Loaf },
            "makes things in the cupboard" => new C_HOME_BUILD_PRODUCT { BuildItemId = cupboard, MakeConfigId = HomeItemId.Carrot },
            "makes what doesn't exist" => new C_HOME_BUILD_PRODUCT { BuildItemId = patch, MakeConfigId = -1 },
            "takes a batch that was never begun" => new C_HOME_GET_PRODUCT { BuildItemId = patch, Key = key + 1 },
            "takes what isn't done" => new C_HOME_GET_PRODUCT { BuildItemId = patch },
            "changes the elf in between" => new C_HOME_BUILD_SET_ELF { BuildItemId = patch },
            "hurries nothing" => new C_HOME_ACCELERATE_TIME
            {
                ItemId = patch,
                ConsumeType = 2,
                ConsumeTime = 1,
                Key = key + 1,
            },
            "hurries backwards" => new C_HOME_ACCELERATE_TIME
            {
                ItemId = patch,
                ConsumeType = 2,
                ConsumeTime = -5,
                Key = key,
            },
            "hurries for more than there is" => new C_HOME_ACCELERATE_TIME
            {
                ItemId = patch,
                ConsumeType = 2,
                ConsumeTime = 6,
                Key = key,
            },
            "sells more than there is" => new C_HOME_PROP_SELL { PropId = HomeItemId.Carrot, Quantity = 4 },
            "sells less than nothing" => new C_HOME_PROP_SELL { PropId = HomeItemId.Carrot, Quantity = -1 },
            "sells what nobody buys" => new C_HOME_PROP_SELL { PropId = 0, Quantity = 1 },
            _ => new C_HOME_PROP_SELL { PropId = (int)CurrencyType.CopperCoin, Quantity = 1 },
        };
        Assert.Throws<Refused>(() => Ask(request));
        Assert.Equal(
            (3, 5, copper),
            (m_Player.CountOf(HomeItemId.Carrot), m_Player[CurrencyType.SpeedUpTime], m_Player[CurrencyType.CopperCoin])
        );
    }

    /// <summary>
    /// Makes batches older instead of turning the clock: a start at 100 becomes 70 when 30 seconds
    /// pass, while World.Now stays put. Waiting batches in all workshops move by the same amount,
    /// which keeps their order.
    /// </summary>
    private void Pass(int seconds)
    {
        foreach (var batch in m_Player.Get<ProductionData>().Workshops.Values.SelectMany(static house => house.Batches))
        {
            batch.StartAt -= seconds;
        }
    }

    private S_HOME_BUILD_PRODUCT Make(House house, int product) =>
        Ask<S_HOME_BUILD_PRODUCT>(new C_HOME_BUILD_PRODUCT { BuildItemId = house.Item.ItemId, MakeConfigId = product });

    /// <summary>
    /// With key 0 the request takes what is finished, lists it in KeyIds and is refused if nothing
    /// is done. Another key names one batch, which must be done.
    /// </summary>
    private S_HOME_GET_PRODUCT Reap(House house, int key = 0) =>
        Ask<S_HOME_GET_PRODUCT>(new C_HOME_GET_PRODUCT { BuildItemId = house.Item.ItemId, Key = key });
}
