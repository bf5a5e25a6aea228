using CommonMap;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Kitchens of Cloudrow: from a recipe on paper to dishes in the cupboard.</summary>
public sealed class KitchensTest : PlayerTest
{
    private const int c_FirstRecipe = 250212, c_Kitchen = 600004, c_Salad = 721001, c_SaladDish = 711001, c_PerfectSalad = 711501, c_Radish = 701001, c_Carrot = 701002, c_Pie = 721003;
    private readonly string m_Kitchen;

    public KitchensTest() : base(99)
    {
        Feature.HappenDue(m_Player);
        foreach (var area in World.Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Comfort1))
        {
            Street.OpenArea(m_Player.Street, area.Id);
        }
        var kitchen = House.Find(m_Player, c_Kitchen)!.Value;
        kitchen.Item.Location = HomeRules.OnStreet;
        Facility.Of(kitchen)!.OnRepaired(kitchen, new RESOURCE());
        m_Kitchen = kitchen.Item.ItemId;
    }

    [Fact]
    public void A_recipe_is_found_out_then_cooked_one_by_one_and_by_heart_in_the_end()
    {
        Give(c_Radish, 40);
        Give(c_Carrot, 20);
        Assert.Throws<Refused>(() => Cook(1));
        Assert.Equal(0, Assert.Single(Ask<S_HOME_BOOK_INFO>(new C_HOME_BOOK_INFO()).BookInfo, static book => book.BookId == c_Salad).Star);
        // The player has no copy of this recipe. With one, no kitchen is good enough for it yet.
        Assert.Throws<Refused>(() => FindOut(c_Pie));
        Give(c_Pie, 1);
        Assert.Throws<Refused>(() => FindOut(c_Pie));
        var task = m_Player.Of<ChapterTasksData>().Home = new TaskData { TaskId = c_FirstRecipe };
        FindOut(c_Salad);
        Assert.True(Tasks.IsDone(m_Player, task));
        Assert.Throws<Refused>(() => FindOut(c_Salad));
        Assert.Throws<Refused>(() => Cook(2));
        var (first, won) = (Cook(1), Cook(1, 1));
        Assert.Equal((1, 2), (first.Quantity + first.CeaseQuantity, won.Quantity + won.CeaseQuantity));
        Assert.Equal((34, 18, 3), (Has(c_Radish), Has(c_Carrot), Has(c_SaladDish) + Has(c_PerfectSalad)));
        Assert.Equal((2, 4), (won.CookbookExp, won.KitchenCookingTotalExp));
        for (int i = 0; i < 3; i++)
        {
            Cook(1);
        }
        Assert.Throws<Refused>(() => Cook(1, 1));
        Assert.Equal(20, Cook(5).KitchenCookingTotalExp);
        Assert.Equal(11, Has(c_SaladDish) + Has(c_PerfectSalad));
    }

    [Fact]
    public void A_lucky_cook_needs_nothing()
    {
        const int luck = 107001;
        Give(c_Radish, 9);
        Give(c_Carrot, 9);
        FindOut(c_Salad);
        m_Player.Raise([(luck, 100)]);
        var (radishes, carrots) = (Has(c_Radish), Has(c_Carrot));
        Assert.Equal(1, Cook(1).CookRefundQuantity);
        Assert.Equal((radishes, carrots), (Has(c_Radish), Has(c_Carrot)));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(34)]
    [InlineData(1431655766)]
    public void Nobody_cooks_what_isnt_there(int portions)
    {
        Give(c_Radish, 100);
        Give(c_Carrot, 100);
        FindOut(c_Salad);
        m_Player.Of<KitchensData>().Recipes[c_Salad].Experience = 99;
        Assert.Throws<Refused>(() => Cook(portions));
        Assert.Equal(100, Has(c_Radish));
    }

    [Fact]
    public void A_full_cupboard_takes_no_more_dishes()
    {
        Give(c_Radish, 3);
        Give(c_Carrot, 1);
        FindOut(c_Salad);
        Give(c_SaladDish, Warehouse.RoomIn(m_Player) - 1);
        Assert.Throws<Refused>(() => Cook(1));
        Give(c_SaladDish, -1);
        Cook(1);
    }

    [Fact]
    public void A_kitchen_rises_by_cooking_and_brings_new_recipes()
    {
        var request = new C_HOME_CULINARY_LEVEL_UP { BuildItemId = m_Kitchen };
        Give((int)CurrencyType.CopperCoin, 60);
        Give(702001, 2);
        Assert.Throws<Refused>(() => Ask<S_HOME_CULINARY_LEVEL_UP>(request));
        m_Player.Of<KitchensData>().Skills[c_Kitchen].Experience = 20;
        Assert.Equal(2, Ask<S_HOME_CULINARY_LEVEL_UP>(request).Level);
        Assert.Equal((0, 0, 1), (m_Player[CurrencyType.CopperCoin], Has(702001), Has(c_Pie)));
        FindOut(c_Pie);
        Assert.Throws<Refused>(() => Ask<S_HOME_CULINARY_LEVEL_UP>(request));
    }

    [Fact]
    public void Copies_make_stars_and_stars_fill_the_handbook()
    {
        var (star, level) = (new C_HOME_BOOK_STAR_UP { BookId = c_Salad }, new C_HOME_BOOK_HANDBOOK_LEVEL_REWARD());
        Give((int)CurrencyType.CopperCoin, 50);
        Give(c_Salad, 1);
        Assert.Throws<Refused>(() => Ask<S_HOME_BOOK_STAR_UP>(star));
        FindOut(c_Salad);
        Assert.Throws<Refused>(() => Ask<S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(level));
        Assert.Equal(2, Ask<S_HOME_BOOK_STAR_UP>(star).Star);
        // All copies were used for the star, but the recipe is still known.
        Assert.Equal((0, 0, 2), (Has(c_Salad), m_Player[CurrencyType.CopperCoin], Ask<S_HOME_BOOK_INFO>(new C_HOME_BOOK_INFO()).BookInfo.Single(static book => book.BookId == c_Salad).Star));
        int diamonds = m_Player[CurrencyType.Diamond];
        Assert.Equal((1, diamonds + 5), (Ask<S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(level).BookLevel, m_Player[CurrencyType.Diamond]));
        Assert.Throws<Refused>(() => Ask<S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(level));
    }

    private int Has(int id) => m_Player.CountOf(id);
    private void Give(int id, int count) => m_Player.Give(id, count, new RESOURCE());
    private void FindOut(int recipe) => Ask<S_HOME_BOOK_RB>(new C_HOME_BOOK_RB { BookId = recipe });

    private S_HOME_KITCHEN_COOKBOOK Cook(int portions, int won = 0) => Ask<S_HOME_KITCHEN_COOKBOOK>(
        new C_HOME_KITCHEN_COOKBOOK { BuildItemId = m_Kitchen, CookbookId = c_Salad, Quantity = portions, GameStatus = won });
}
