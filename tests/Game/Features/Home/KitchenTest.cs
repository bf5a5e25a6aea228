/*
 * Plays the kitchen from the guess of a recipe to the finished dish, with its mini games, guides,
 * star and level rises, and a lost connection. Every test enters through EnterStreet, which lets
 * the test change recipes and kitchen data, then replaces the goods with nine of each thing
 * needed, so the expected counts are worked out from nine. Guess and Throw wrap the two inputs
 * that need timing, and Amounts reads the number of portions and the needs from the open form.
 * Results are read mostly from the managers, and sometimes from the form itself.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>A kitchen as the player uses it.</summary>
public sealed class KitchenTest : PlayTest
{
    private const int c_Kitchen = 600004;
    private const int c_Soup = 721001;
    private const int c_SoupDish = 711001;
    private const int c_NextDish = 721003;
    private const int c_Potato = 701002;
    private const int c_Tea = 722001;
    private const int c_Lemon = 701012;

    private static KitchenBuildItemCtrl Kitchen => BuildingMgr.Instance.GetBuild<KitchenBuildItemCtrl>(c_Kitchen)!;
    /// <summary>
    /// A dish is counted under two ids that lie 500 apart, here 711001 and 711501, so the sum is
    /// right whichever of them a round of cooking adds to.
    /// </summary>
    private static int Dishes => GameResourceMgr.GetResourceNum(c_SoupDish) + GameResourceMgr.GetResourceNum(c_SoupDish + 500);

    protected override bool IsLoginRepeated => true;

    [Fact]
    public void A_recipe_is_guessed_and_cooked_in_its_game()
    {
        // The soup's recipe is taken away so that it has to be found by guessing. The points start
        // at 50, and only their rise is checked.
        EnterStreet(static recipes => recipes.Remove(c_Soup), static kitchens => kitchens.HandbookPoints = 50);
        Kitchen.OpenBuildForm();
        Hand.WaitForNode(nameof(KitchenForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnDevelopment");
        Hand.WaitForNode(nameof(CookbookDevelopmentForm));
        Hand.Wait(1);
        // Two potatoes are a wrong guess: the failure form comes and the recipe stays undeveloped.
        // Carrot and potato below are the right one.
        Guess(c_Potato, c_Potato);
        Hand.WaitForNode(nameof(CookbookDevelopmentFailureForm));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Assert.False(CookingMgr.Instance.GetCookbook(c_Soup)!.IsDevelopment);
        Hand.Wait(1);
        Hand.Tap("m_BtnDevelopment");
        Hand.Wait(1);
        int points = CookingMgr.Instance.IllustratedPoint;
        Guess(HomeItemId.Carrot, c_Potato);
        Hand.WaitForNode(nameof(CookbookDevelopmentSuccessForm));
        Assert.True(CookingMgr.Instance.IllustratedPoint > points);
        // Taken again after the rise, as this is the number that must still be there when the
        // island is entered a second time.
        points = CookingMgr.Instance.IllustratedPoint;
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
        int dishes = Dishes;
        Hand.Tap("m_BtnCooking");
        Hand.WaitForNode(nameof(CookingMiniGameForm));
        // Whoever taps where nothing lies has only so many spoons, and begins again with all that went in.
        for (int spoons = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(c_Soup)!.MissChance; spoons > 0; spoons--)
        {
            Assert.Null(Hand.Find(nameof(CookbookDevelopmentFailureForm)));
            // Beyond 335 to either side the pointer is over no ingredient, so a tap there is a
            // sure miss. The board has to be there as well, because it is what gets tapped.
            Hand.WaitFor(
                "the pointer at an end",
                static () => Hand.Find("m_ClickBoardObj") != null && MathF.Abs(Hand.Find("m_Pointer")!.AnchoredPosition.X) > 335
            );
            Hand.TapAt(Hand.ScreenPointOf(Hand.Find("m_ClickBoardObj")!));
        }

        Hand.WaitForNode(Texts.Get("UI/Kitchen/CookFoodFailure"));
        // Neither the guesses nor the lost round cost anything: no dish was added, and all nine
        // carrots from the start are left.
        Assert.Equal((dishes, 9), (Dishes, GameResourceMgr.GetResourceNum(HomeItemId.Carrot)));
        Hand.Tap("BtnConfirm");
        Hand.Wait(1);
        Hand.Tap("m_BtnCooking");
        // Whoever leaves in the middle of a throw finds an empty pot.
        Throw(HomeItemId.Carrot);
        GameEntry.UI.CloseUIForm(UIFormId.CookingMiniGameForm);
        Hand.Wait(0.5f);
        Hand.Tap("m_BtnCooking");
        Hand.Wait(0.5f);
        // The carrot was thrown just before the form was closed, so a leftover of it would show as
        // a child here.
        Assert.Empty(Hand.WaitForNode("m_Thrown").Children);
        Throw(HomeItemId.Carrot);
        Throw(c_Potato);
        Hand.WaitForNode(nameof(CookingCompleteForm));
        // No mistake was made, which gives two for one.
        Assert.Equal(dishes + 2, Dishes);
        Assert.Equal((1, 2), (CookingMgr.Instance.GetCookbook(c_Soup)!.Exp, Kitchen.KitchenInfo.Exp));
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // The island is entered once more, and points, star and experience have to read as they
        // did before.
        EnterIsland();
        Assert.Equal(points, CookingMgr.Instance.IllustratedPoint);
        Assert.Equal(
            (1, 1, 1, 2),
            (
                CookingMgr.Instance.GetCookbook(c_Soup)!.Star,
                CookingMgr.Instance.GetCookbook(c_Soup)!.Exp,
                Kitchen.KitchenInfo.CookingSkillLevel,
                Kitchen.KitchenInfo.Exp
            )
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_is_known_by_heart_is_cooked_in_any_number_there_is_enough_for()
    {
        // Nine is enough experience for the soup to be mastered, so m_BtnCooking leads to the
        // finished dish without a mini game, and the number of portions can be chosen.
        EnterStreet(static recipes => recipes[c_Soup].Experience = 9);
        Kitchen.OpenBuildForm();
        Hand.Wait(1);
        // One portion takes 3 carrots and 1 potato out of nine each. Fewer than one cannot be
        // chosen, so only the button for more is enabled.
        Assert.Equal(("1", "9/3 9/1", false, true), Amounts());
        // Four taps from 1 would reach 5, but nine carrots are enough for 3 portions only, so the
        // number stops there and the button for more is disabled.
        for (int i = 0; i < 4; i++)
        {
            Hand.Tap("m_BtnAdd");
        }

        Assert.Equal(("3", "9/9 9/3", true, false), Amounts());
        Hand.Tap("m_BtnSubtract");
        Assert.Equal(("2", "9/6 9/2", true, true), Amounts());
        Hand.Tap("m_BtnAdd");
        int dishes = Dishes;
        Hand.Tap("m_BtnCooking");
        Hand.WaitForNode(nameof(CookingCompleteForm));
        Assert.Equal(dishes + 3, Dishes);
        Hand.Wait(1);
        Hand.Tap("BtnConfirm");
        // What is left now decides the number offered next: if one of the three portions took
        // nothing, 9 - 6 = 3 carrots remain, and 3 / 3 gives 1.
        Hand.WaitForNode(Texts.Get("UI/Kitchen/Existing", GameResourceMgr.GetResourceNum(c_SoupDish)));
        // Now and then a portion takes nothing.
        Assert.Equal($"{GameResourceMgr.GetResourceNum(HomeItemId.Carrot) / 3}", Amounts().Item1);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Whoever_hears_that_the_cupboard_is_full_can_go_and_enlarge_it()
    {
        EnterStreet(static _ => { });
        GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.WarehouseFull);
        Hand.Tap("BtnClose");
        Hand.Wait(1);
        // Closing the prompt must not lead to the level-up form; only the two ways tried below do.
        Assert.Null(GameEntry.UI.GetUIForm(UIFormId.BuildLevelUpForm));
        // The button with these words and a tap at the place 0.5,0.05 both have to lead to the
        // same form. It is closed after each round, or the second would find the form of the
        // first.
        foreach (string way in new[] { "More shelves", "0.5,0.05" })
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.WarehouseFull);
            Hand.WaitForNode("DialogForm");
            Hand.Wait(1);
            Hand.Tap(way);
            Hand.WaitForNode(nameof(BuildLevelUpForm));
            GameEntry.UI.CloseUIForm(UIFormId.BuildLevelUpForm);
        }

        Assert.Empty(Errors);
    }

    [Fact]
    public void Words_above_the_end_of_the_bar_keep_apart()
    {
        const int latest = 723005;
        EnterStreet(static _ => { });
        GameEntry.UI.OpenUIForm(UIFormId.MakingPastriesMiniGameForm, new CookingMiniGameFormParam(latest, null));
        List<Text> texts = [];
        Hand.WaitForNode(nameof(MakingPastriesMiniGameForm)).GetAllInChildren(texts, true);
        var (right, much) = (Find("Right"), Find("Much"));
        // The right end of the one word must lie left of the left end of the other, measured by
        // the text itself and not by its box.
        Assert.True(EndOf(right, 1) < EndOf(much, -1));

        Text Find(string word) => texts.Single(text => text.Value == Texts.Get("UI/Kitchen/Game/" + word));
        // Takes the text as centred in its box; side is 1 for the right end and -1 for the left.
        // In a box of width 100 at X = 0, a text 40 wide ends at (100 - 40) / 2 = 30 and (100 +
        // 40) / 2 = 70.
        static float EndOf(Text text, int side) => text.AnchoredPosition.X + (text.Width + side * text.PreferredSize.X) / 2;
    }

    [Fact]
    public void Pastries_are_perfect_when_the_button_is_let_go_in_time()
    {
        const int pastry = 723001;
        const int loaf = 703001;
        const int butter = 703006;
        EnterStreet(static _ => { });
        BuildingMgr.Instance.GetBuild(600005)!.OpenBuildForm();
        Hand.Wait(1);
        Hand.Tap($"{pastry}");
        Hand.Tap("m_BtnCooking");
        Hand.WaitForNode(nameof(MakingPastriesMiniGameForm));
        Hand.Wait(1);
        Hand.Tap($"{loaf}");
        Hand.Tap($"{butter}");
        Hand.Wait(0.5f);
        var pad = Hand.ScreenPointOf("HoldPad");
        // The two bounds of the perfect range are parts of the whole bar, and the hold below aims
        // at their middle. With bounds of 0.6 and 0.8 and a speed of 1 it would last 0.5 + 0.7 * 3
        // = 2.6 seconds.
        float low = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(pastry)!.PerfectLength[0];
        float high = GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(pastry)!.PerfectLength[1];
        // Another window comes.
        Hand.DragAndHold(pad, pad, 1.5f);
        // Breaks off the hold while the finger is still down. The round must survive this, since
        // the second hold has to finish the same pastry.
        Input.Reset();
        Hand.Wait(1);
        // Half a second to begin, and three for all at a speed of 1.
        Hand.Drag(pad, pad, 0.5f + (low + high) / 2 * 3 / GameEntry.ConfigTable.Tables.DTCookbook.GetByCookbookID(pastry)!.LineSpeed);
        Hand.WaitForNode(nameof(CookingCompleteForm));
        // The goods held no pastry at the start, so these two are what one perfect round gives.
        // Both ids are counted, as with the soup.
        Assert.Equal(2, GameResourceMgr.GetResourceNum(713001) + GameResourceMgr.GetResourceNum(713501));
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_first_tea_is_made_with_a_word_at_each_step()
    {
        // With no recipes known, the tea has to be developed first, which is what the guides lead
        // through.
        EnterStreet(static recipes => recipes.Clear());
        var guides = GuideManager.Instance;
        // Has to come before the form is opened, because the first guide is awaited right after
        // that.
        guides.closeGuide = false;
        BuildingMgr.Instance.GetBuild(600005)!.OpenBuildForm();
        Hear(GuideID.BuildGuide_ChaGaoFang1);
        Hand.Tap($"{c_Tea}");
        Hand.Tap("m_BtnDevelopment");
        Hear(GuideID.BuildGuide_ChaGaoFang2);
        Guess(c_Lemon, HomeItemId.Carrot);
        Hand.Tap("BtnConfirm");
        Hear(GuideID.BuildGuide_ChaGaoFang3);
        Hand.Tap("m_BtnCooking");
        Hear(GuideID.BuildGuide_ChaGaoFang4);
        Assert.Empty(Errors);

        // Waits until the given guide is running and has a step, taps the middle of the screen,
        // and returns only when the guide counts as played and none is running. The taps that
        // follow then meet the form and not a guide.
        void Hear(GuideID guide)
        {
            Hand.WaitFor(
                $"{guide}",
                () => guides is { IsGuideRunning: true, CurrentGuideStep: not null } && guides.currentGuideId == guide
            );
            Hand.Wait(1.5f);
            Hand.Tap("0.5,0.5");
            Hand.WaitFor($"the end of {guide}", () => guides.IsGuidePlayed(guide) && !guides.IsGuideRunning);
        }
    }

    [Fact]
    public void Copies_make_a_star_and_the_book_and_the_cook_rise()
    {
        // Sets the handbook to 5 points and the kitchen's skill to 20 experience. The points are
        // too few for a level of the book, so only the star is marked at first.
        EnterStreet(static _ => { }, static kitchens => (kitchens.HandbookPoints, kitchens.Skills[c_Kitchen].Experience) = (5, 20));
        Assert.True(CookingMgr.Instance.GetCookbook(c_Soup)!.CanStarUp);
        Assert.Equal((1, 0), Marks());
        Assert.True(EntranceMgr.Instance.OpenUIForm(GameFunctionType.CookBook));
        Hand.Wait(1);
        Hand.Tap(Texts.Get("UI/FoodType/Dishes"));
        Hand.Wait(0.3f);
        string news = $"{CookingMgr.Instance.GetCookbook(c_Soup)!.RedDot.RelativePath}.NewUnlock";
        Assert.Equal(1, GameEntry.RedDot.GetValue(news));
        Hand.Tap($"{c_Soup}");
        Hand.Wait(1);
        // Looking at the recipe is enough to clear its mark as new, which was 1 before the tap.
        Assert.Equal(0, GameEntry.RedDot.GetValue(news));
        Hand.Tap("BtnStarUp");
        Hand.WaitForNode(nameof(CookbookCongratulationsStarUpForm));
        Hand.Wait(2);
        Hand.Tap("BtnConfirm");
        Hand.Wait(0.5f);
        GameEntry.UI.CloseUIForm(UIFormId.CookbookStarUpForm);
        Hand.Wait(0.5f);
        // The star took two of the nine copies and brought ten points, from 5 to 15.
        Assert.Equal(
            (2, 7, 15),
            (CookingMgr.Instance.GetCookbook(c_Soup)!.Star, GameResourceMgr.GetResourceNum(c_Soup), CookingMgr.Instance.IllustratedPoint)
        );
        // There are copies for the next one.
        Assert.Equal((1, 1), Marks());
        Hand.Tap("m_BtnReward");
        Hand.WaitForNode(nameof(CookbookIllustratedCongratulationsLevelUpForm));
        Assert.Equal(1, CookingMgr.Instance.IllustratedLevel);
        // Taking the reward clears the book's mark, while the soup's stays, as its seven copies
        // are enough for another star.
        Assert.Equal((1, 0), Marks());
        GameEntry.UI.CloseUIForm(UIFormId.CookbookIllustratedCongratulationsLevelUpForm);
        GameEntry.UI.CloseUIForm(UIFormId.CookbookIllustratedForm);
        // Nobody can cook yet what is looked at.
        Kitchen.LastSelectedCookbookId = c_NextDish;
        // Opens with 721003 selected, a recipe that the cook's present skill does not give yet.
        Kitchen.OpenBuildForm();
        Hand.WaitForNode(nameof(KitchenForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnCookingLevelUp");
        Hand.Wait(1);
        Hand.Tap("BtnLevelUp");
        Hand.WaitForNode(nameof(KitchenCookingCongratulationLevelUpForm));
        Assert.Equal((2, true), (Kitchen.KitchenInfo.CookingSkillLevel, CookingMgr.Instance.GetCookbook(c_NextDish) != null));
        GameEntry.UI.CloseUIForm(UIFormId.KitchenCookingCongratulationLevelUpForm);
        GameEntry.UI.CloseUIForm(UIFormId.KitchenCookingLevelUpForm);
        // The kitchen form is still open below the two that were closed, and has to offer
        // development of the selected recipe now that the skill reached level 2.
        Hand.WaitForNode("m_BtnDevelopment");
        Assert.Empty(Errors);

        // Whether the soup could have a star, and the book a level.
        static (int, int) Marks() =>
            (
                GameEntry.RedDot.GetValue($"{CookingMgr.Instance.GetCookbook(c_Soup)!.RedDot.RelativePath}.CanStarUp"),
                GameEntry.RedDot.GetValue("CookBook.IllustratedLevelUp")
            );
    }

    [Fact]
    public void The_cook_knows_what_came_out_when_the_connection_is_back()
    {
        // The soup is one cooking short of mastery, so the single one that succeeds below is
        // enough to master it.
        EnterStreet(static recipes => recipes[c_Soup].Experience = 4);
        var soup = CookingMgr.Instance.GetCookbook(c_Soup)!;
        Game.StopServer();
        Hand.WaitForNode("LoadingForm");
        Game.StartServer();
        // An answer that got lost, and a question that nobody heard.
        soup.SetExp(1);
        Kitchen.Cooking(c_Soup, 1, isPerfect: false);
        // The client was set to 1 while the server holds 4, so the first request is refused and
        // the true value comes back. Only after that can the next request succeed.
        Hand.WaitFor("the recipe as the server has it", () => soup.Exp == 4);
        Kitchen.Cooking(c_Soup, 1, isPerfect: false);
        Hand.WaitFor("the soup", () => soup.IsMastery);
        // And a refusal is heard by whom it is for.
        Kitchen.KitchenInfo.SetExp(99);
        Kitchen.Cooking(c_Soup, 1, isPerfect: true);
        // 2 is what the one successful cooking gave; the false 99 has to be gone, and the refused
        // requests add nothing.
        Hand.WaitFor("the kitchen as the server has it", static () => Kitchen.KitchenInfo.Exp == 2);
    }

    // How many portions are chosen, what they take, and whether fewer and more can be.
    private (string, string, bool, bool) Amounts()
    {
        List<Text> needs = [];
        Hand.WaitForNode("m_MaterialParent").GetAllInChildren(needs);
        // The number stands behind its label in the same text, so the label's length is cut off
        // the front.
        return (
            ((Text)Hand.WaitForNode("m_TxtSelectNum")).Value[Texts.Get("UI/Kitchen/ProductionQuantity").Length..],
            string.Join(' ', needs.Select(static need => need.Value)),
            ((Button)Hand.WaitForNode("m_BtnSubtract")).IsEnabled,
            ((Button)Hand.WaitForNode("m_BtnAdd")).IsEnabled
        );
    }

    /// <summary>
    /// Runs the changes on the player's data before the street is entered. The recipes are passed
    /// to the first action, and the optional second gets the whole kitchen data. Goods are replaced
    /// after both, so a change made to them there would be lost.
    /// </summary>
    private void EnterStreet(Action<IDictionary<int, RecipeData>> change, Action<KitchensData>? more = null)
    {
        EnterIslandAfter(player =>
        {
            LateGame.PrepareStreet(player, 1);
            change(player.Get<KitchensData>().Recipes);
            more?.Invoke(player.Get<KitchensData>());
            // All that there is would leave no room for dinner.
            player.Get<HomeData>().Goods.Clear();
            foreach (int thing in (int[])[c_Soup, c_Tea, HomeItemId.Carrot, c_Potato, c_Lemon, 703001, 703006, 702001])
            {
                player.Give(thing, 9, new CommonMap.RESOURCE());
            }

            // Comes after the gifts, so that no push left from the preparation is waiting when the
            // street is entered.
            player.Pushes.Clear();
        });
        Hand.GoTo(Map.Cloudrow);
    }

    /// <summary>
    /// Needs the development form to be open. Puts the things in one by one, submits, and waits
    /// four seconds, so callers can look for the success or failure form directly.
    /// </summary>
    private void Guess(params int[] things)
    {
        foreach (int thing in things)
        {
            Hand.Tap($"{thing}");
            Hand.Wait(0.5f);
        }

        Hand.Tap("BtnSubmit");
        Hand.Wait(4);
    }

    // When the pointer is over it, and the last throw has been played out.
    private void Throw(int thing)
    {
        // The cube and the pointer are compared on the screen, and less than 30 apart counts as a
        // hit. Both are looked up anew at each poll, because they move or may be missing for a
        // while.
        Hand.WaitFor(
            "the moment",
            () =>
                Hand.Find("m_ClickBoardObj") != null
                && Hand.Find($"{thing}") is { } cube
                && MathF.Abs(Hand.ScreenPointOf(cube).X - Hand.ScreenPointOf(Hand.WaitForNode("m_Pointer")).X) < 30
        );
        Hand.Tap("m_ClickBoardObj");
    }
}
