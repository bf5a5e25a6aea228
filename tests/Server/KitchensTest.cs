using CommonMap;
using HomeBuild;
using Vantry.Config;
using Vantry.Server;

namespace Vantry.Tests.Server;

/// <summary>Kitchens of Cloudrow: from a recipe on paper to dishes in the cupboard.</summary>
public sealed class KitchensTest : PlayerTest
{
    private const int c_FirstRecipe = 250212;
    private const int c_Kitchen = 600004;
    private const int c_Soup = 721001;
    private const int c_SoupDish = 711001;
    private const int c_PerfectSoup = 711501;
    private const int c_Potato = 701002;
    private const int c_Sandwich = 721003;
    private const int c_ProductionTask = 251408;
    private readonly string m_Kitchen;

    public KitchensTest()
        : base(99)
    {
        Feature.RunDueEvents(m_Player);
        foreach (var area in World.Tables.DTFogArea.DataList.Where(static area => area.UnlockCondition == Condition.Comfort1))
        {
            Street.OpenArea(m_Player.Street, area.Id);
        }

        var kitchen = House.Find(m_Player, c_Kitchen)!.Value;
        kitchen.Item.Location = ItemLocation.OnLand;
        Facility.Of(kitchen)!.OnRepaired(kitchen, new RESOURCE());
        m_Kitchen = kitchen.Item.ItemId;
    }

    [Fact]
    public void A_recipe_is_found_out_then_cooked_one_by_one_and_by_heart_in_the_end()
    {
        Give(HomeItemId.Carrot, 40);
        Give(c_Potato, 20);
        Assert.Throws<Refused>(() => Cook(1));
        Assert.Equal(0, Assert.Single(Ask<S_HOME_BOOK_INFO>(new C_HOME_BOOK_INFO()).BookInfo, static book => book.BookId == c_Soup).Star);
        // The player has no copy of this recipe. With one, no kitchen is good enough for it yet.
        Assert.Throws<Refused>(() => FindOut(c_Sandwich));
        Give(c_Sandwich, 1);
        Assert.Throws<Refused>(() => FindOut(c_Sandwich));
        var task = m_Player.Get<ChapterTasksData>().Home = new TaskData { TaskId = c_FirstRecipe };
        FindOut(c_Soup);
        Assert.True(Tasks.IsDone(m_Player, task));
        Assert.Throws<Refused>(() => FindOut(c_Soup));
        Assert.Throws<Refused>(() => Cook(2));
        var made = m_Player.Get<ChapterTasksData>().Island = new TaskData { TaskId = c_ProductionTask };
        var first = Cook(1);
        var won = Cook(1, 1);
        Assert.Equal((1, 2), (first.Quantity + first.CeaseQuantity, won.Quantity + won.CeaseQuantity));
        Assert.Equal((34, 18, 3), (Has(HomeItemId.Carrot), Has(c_Potato), Has(c_SoupDish) + Has(c_PerfectSoup)));
        Assert.Equal((2, 4), (won.CookbookExp, won.KitchenCookingTotalExp));
        for (int i = 0; i < 3; i++)
        {
            Cook(1);
        }

        Assert.Throws<Refused>(() => Cook(1, 1));
        Assert.Equal(20, Cook(5).KitchenCookingTotalExp);
        Assert.Equal((11, 11), (Has(c_SoupDish) + Has(c_PerfectSoup), made.Count));
    }

    [Fact]
    public void A_lucky_cook_needs_nothing()
    {
        const int luck = 107001;
        Give(HomeItemId.Carrot, 9);
        Give(c_Potato, 9);
        FindOut(c_Soup);
        m_Player.RaiseAttributes([(luck, 100)]);
        int carrots = Has(HomeItemId.Carrot);
        int potatoes = Has(c_Potato);
        Assert.Equal(1, Cook(1).CookRefundQuantity);
        Assert.Equal((carrots, potatoes), (Has(HomeItemId.Carrot), Has(c_Potato)));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(-1)]
    [InlineData(34)]
    [InlineData(1431655766)]
    public void Nobody_cooks_what_isnt_there(int portions)
    {
        Give(HomeItemId.Carrot, 100);
        Give(c_Potato, 100);
        FindOut(c_Soup);
        m_Player.Get<KitchensData>().Recipes[c_Soup].Experience = 99;
        Assert.Throws<Refused>(() => Cook(portions));
        Assert.Equal(100, Has(HomeItemId.Carrot));
    }

    [Fact]
    public void A_full_cupboard_takes_no_more_dishes()
    {
        Give(HomeItemId.Carrot, 3);
        Give(c_Potato, 1);
        FindOut(c_Soup);
        Give(c_SoupDish, Warehouse.FreeSpaceOf(m_Player) - 1);
        Assert.Throws<Refused>(() => Cook(1));
        Give(c_SoupDish, -1);
        Cook(1);
    }

    [Fact]
    public void A_kitchen_rises_by_cooking_and_brings_new_recipes()
    {
        var request = new C_HOME_CULINARY_LEVEL_UP { BuildItemId = m_Kitchen };
        Give((int)CurrencyType.CopperCoin, 60);
        Give(702001, 2);
        Assert.Throws<Refused>(() => Ask<S_HOME_CULINARY_LEVEL_UP>(request));
        m_Player.Get<KitchensData>().Skills[c_Kitchen].Experience = 20;
        Assert.Equal(2, Ask<S_HOME_CULINARY_LEVEL_UP>(request).Level);
        Assert.Equal((0, 0, 1), (m_Player[CurrencyType.CopperCoin], Has(702001), Has(c_Sandwich)));
        FindOut(c_Sandwich);
        Assert.Throws<Refused>(() => Ask<S_HOME_CULINARY_LEVEL_UP>(request));
    }

    [Fact]
    public void Copies_make_stars_and_stars_fill_the_handbook()
    {
        var star = new C_HOME_BOOK_STAR_UP { BookId = c_Soup };
        var level = new C_HOME_BOOK_HANDBOOK_LEVEL_REWARD();
        Give((int)CurrencyType.CopperCoin, 50);
        Give(c_Soup, 1);
        Assert.Throws<Refused>(() => Ask<S_HOME_BOOK_STAR_UP>(star));
        FindOut(c_Soup);
        Assert.Throws<Refused>(() => Ask<S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(level));
        Assert.Equal(2, Ask<S_HOME_BOOK_STAR_UP>(star).Star);
        // All copies were used for the star, but the recipe is still known.
        Assert.Equal(
            (0, 0, 2),
            (
                Has(c_Soup),
                m_Player[CurrencyType.CopperCoin],
                Ask<S_HOME_BOOK_INFO>(new C_HOME_BOOK_INFO()).BookInfo.Single(static book => book.BookId == c_Soup).Star
            )
        );
        int diamonds = m_Player[CurrencyType.Diamond];
        Assert.Equal((1, diamonds + 5), (Ask<S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(level).BookLevel, m_Player[CurrencyType.Diamond]));
        Assert.Throws<Refused>(() => Ask<S_HOME_BOOK_HANDBOOK_LEVEL_REWARD>(level));
    }

    private int Has(int id) => m_Player.CountOf(id);

    private void Give(int id, int count) => m_Player.Give(id, count, new RESOURCE());

    private void FindOut(int recipe) => Ask<S_HOME_BOOK_RB>(new C_HOME_BOOK_RB { BookId = recipe });

    private S_HOME_KITCHEN_COOKBOOK Cook(int portions, int won = 0) =>
        Ask<S_HOME_KITCHEN_COOKBOOK>(
            new C_HOME_KITCHEN_COOKBOOK
            {
                BuildItemId = m_Kitchen,
                CookbookId = c_Soup,
                Quantity = portions,
                GameStatus = won,
            }
        );
}
