/*
 * Follows rankings through their run: entering by deeds, scoring, a second list, the winners, the
 * shop's last day and the end. EnterAtTheStartOf begins each test an hour into the wanted ranking,
 * and the later skips are reckoned from that hour. Deeds are reported on the server with
 * ActOnServer, and the tests then wait until the client shows the result. Booths, lists and red
 * dots are read from the activity, the pages through Hand.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Rankings from the first merge to the prize-giving, while the forms are open.</summary>
public sealed class RankingsTest : PlayTest
{
    /// <summary>
    /// These numbers are compared with a list's RankId and a booth's ChildActivityId, and they also
    /// form text keys, red dot names and keys of DTRankConfig. Changing one changes all of these
    /// lookups.
    /// </summary>
    private const int c_Night = 4;
    private const int c_Lunch = 5;
    private const int c_Five = 6;
    private const int c_Dishes = 7;
    private const int c_Stars = 8;

    private static RankListActivity Activity => ActivityMgr.Instance.Get<RankListActivity>();

    [Fact]
    public void Whoever_does_what_counts_is_in_and_sees_the_end()
    {
        EnterAtTheStartOf(c_Five);
        // Kept for the whole test: its countdown is compared again later, after the lists have
        // been refreshed.
        var booth = Assert.Single(Activity.GetActivityContainerFormItemModel());
        Assert.False(booth.HasPage);
        Assert.Equal(c_Five, Assert.Single(Activity.ActivityInfo!.ListsOf(c_Five)).RankId);

        var diary = new DaySnapshot("Rankings", () => Hand);
        // Three of the five merges that entering takes, so the start form has to show that two are
        // missing.
        ActOnServer(static player => player.ReportDeed(Condition.Match5, 210101, 3));
        Hand.Wait(1);
        Activity.ActivityContainerFormItemClickAction(c_Five);
        diary.RecordForm("Two are missing", UIFormId.GeneralActivityStartForm);
        GameEntry.UI.CloseUIForm(UIFormId.GeneralActivityStartForm);

        // The fifth merge of five, and the player is told of it.
        ActOnServer(static player => player.ReportDeed(Condition.Match5, 210101, 2));
        Hand.WaitFor("the invitation", static () => GameEntry.UI.HasUIForm(UIFormId.GeneralActivityStartForm));
        Hand.Wait(1);
        Hand.Tap("ClickBtn");
        Hand.WaitFor("the page", static () => Hand.Find("Top1") != null);
        ActOnServer(static player => player.ReportDeed(Condition.Match5, 210101, 1000));
        Hand.Wait(2);
        // The score is 1000 and not 1005: the five merges that led into the ranking don't count
        // towards it.
        Assert.Equal(1000, Activity.ActivityInfo.RankInfoDicts.Values.Single(static list => list.RankId == c_Five).Score);
        Assert.NotNull(Hand.Find("1000"));
        diary.RecordForm("First of all", UIFormId.ActivityRegularContainerForm);
        // Its booth counts down to the same end.
        Assert.Equal(TimeUtility.FormatNowLeftTime_DayCh(Activity.ActivityInfo.ListsOf(c_Five).First().EndAt), booth.TimeTxt);
        // Pairs places with the first place of their prize band. Places 2 and 3 share the band
        // that begins at 2, 4 and 10 the one at 4, and 21 and 99 the one at 21, so both sides of
        // the borders are tried.
        Assert.Equal(
            [1, 2, 2, 4, 4, 11, 21, 21],
            ((int[])[1, 2, 3, 4, 10, 11, 21, 99]).Select(static place => RankRewardInfo.Of(c_Five).Find(band => band.Has(place))!.First)
        );
        foreach (
            var (button, form) in ((string, UIFormId)[])[("BtnReward", UIFormId.RankRewardForm), ("BtnShop", UIFormId.ExchangeShopForm)]
        )
        {
            Hand.Tap(button);
            diary.RecordForm(button, form);
            GameEntry.UI.CloseUIForm(form);
            Hand.Wait(0.5f);
        }

        // Everybody on the page has a prize beside the name.
        List<Slot> prizes = [];
        Hand.WaitForNode("ActivityRegularContainerForm").GetAllInChildren(prizes);
        Assert.True(prizes.Count > 6);

        // On Thursday a second list begins beside it. Whoever is in can choose it.
        WallClock.Skip(TimeSpan.FromSeconds(3 * World.Day - World.Hour));
        // The test began an hour after the start, so three days less an hour lead to the beginning
        // of the fourth day.
        string dishes = Texts.Get($"Event/Rank/{c_Dishes}");
        Hand.WaitForNode(dishes);
        Hand.Tap(dishes);
        Hand.WaitForNode(Texts.Get($"Event/Rank/{c_Five}/By"));
        ActOnServer(static player => player.ReportDeed(Condition.TapCreate, 210101, 20));
        // Both lists belong to the same booth, so all of its lists have to report that the player
        // is in, not just the first.
        Hand.WaitFor("the second list", static () => Activity.ActivityInfo!.ListsOf(c_Five).All(static list => list.EnterStatus == 1));
        // The finger is on the tab when news arrive.
        Hand.Wait(1);
        var tab = Hand.ScreenPointOf(Hand.WaitForNode(dishes));
        // Start and end are the same point, so the finger presses the tab and stays. The refresh
        // arrives in between, and letting go must still choose the list.
        Hand.DragAndHold(tab, tab);
        Activity.Refresh();
        Hand.Wait(1);
        Input.Release(0, tab);
        Hand.WaitForNode(Texts.Get($"Event/Rank/{c_Dishes}/By"));
        ActOnServer(static player => player.ReportDeed(Condition.TapCreate, 210101, 777));
        Hand.WaitForNode("777");
        diary.RecordForm("The second list", UIFormId.ActivityRegularContainerForm);
        // The booth has the same name.
        Hand.TapAt(Hand.ScreenPointOf(Hand.WaitForNode("m_Toggles").GetInChildren<Vantry.Engine.Toggle>()!));
        Hand.WaitForNode("1000");

        // The last day has begun, and coins can be spent.
        var tables = GameEntry.ConfigTable.Tables;
        // Takes the first product of this ranking's shop and gives the player its exact price, so
        // that there is something to afford when the last day comes.
        var goods = tables.DTStoreProduct.DataList.First(row => row.ShopID == tables.DTRankConfig[c_Five].Store);
        ActOnServer(player => player[(CurrencyType)goods.CostCurrency] = goods.CostCount);
        // The client's own count is set too, because the server's was changed directly.
        UserDataManager.Instance.SetCurrencyOrProps(goods.CostCurrency, goods.CostCount);
        // Its ActivityId is needed later to find the shop's red dot.
        var list = Activity.ActivityInfo.RankInfoDicts.Values.Single(static list => list.RankId == c_Five);
        WallClock.Skip(TimeSpan.FromSeconds(3 * World.Day - 20));
        // The skips add up to six days less 20 seconds after the start, plus the time played, so
        // the winners come up around the beginning of the seventh day while the page is open.
        Hand.WaitFor("the winners", static () => GameEntry.UI.HasUIForm(UIFormId.GeneralTopAwardingForm));
        diary.RecordForm("The winners", UIFormId.GeneralTopAwardingForm);
        diary.AssertSame();
        Hand.Tap("Bravo");
        Hand.WaitForNode(Texts.Get("UI/RankActivity/ListStays"));
        // The booth says so, too, and doesn't call anybody as something new.
        Assert.Equal(Texts.Get("UI/Fair/Over"), booth.TimeTxt);
        // With the remembered start set back to 0 the ranking could pass for one not seen yet. The
        // mark must stay at 0 all the same, because it is over.
        SettingManager.SetActivityStartTime(GameFunctionType.RankActivity, 0, $"{c_Five}");
        // Two seconds after midnight everything is requested again, and the winners don't come back.
        Activity.Refresh();
        Hand.Wait(1);
        WaitForAnswers();
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.GeneralTopAwardingForm));
        Assert.Equal(0, Activity.RedDot!.GetChild($"{c_Five}")!.GetChild("NewUnlock")!.Value);
        // Those of the other list are celebrated when it is chosen, and none of them a second time.
        Hand.Tap(dishes);
        Hand.WaitFor("its winners", static () => GameEntry.UI.HasUIForm(UIFormId.GeneralTopAwardingForm));
        Hand.Wait(1);
        Hand.Tap("Bravo");
        // Goes back and forth between the two lists, whose winners have both been shown by now.
        foreach (string chosen in (string[])[Texts.Get($"Event/Rank/{c_Five}"), dishes])
        {
            Hand.Wait(1);
            Hand.Tap(chosen);
            Hand.Wait(1);
            WaitForAnswers();
            Assert.False(GameEntry.UI.HasUIForm(UIFormId.GeneralTopAwardingForm));
        }

        // The conditional steps let the wait go on while a part of the path doesn't exist yet.
        Hand.WaitFor(
            "the shop's mark",
            () => Activity.RedDot!.GetChild($"{list.ActivityId}")?.GetChild($"{c_Five}")?.GetChild("Exchange")?.Value == 1
        );
        WallClock.Skip(TimeSpan.FromSeconds(World.Day - 10));
        // Once the ranking is over, the manager no longer hands out the activity.
        Hand.WaitFor("the end", static () => ActivityMgr.Instance.GetActivity(GameFunctionType.RankActivity) == null);
        // Its page stays until the next one is there.
        Hand.WaitFor("the next page", static () => Hand.Find("Top1") == null);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_board_of_the_week_doesnt_lead_to_a_ranking_on_its_last_day()
    {
        EnterAtTheStartOf(c_Five, level: 40);
        Assert.True(IsOnBoard());
        Hand.Open(UIFormId.PopUpEventForm);
        string name = Texts.Get($"Event/Rank/{c_Five}");
        Hand.WaitForNode(name);
        // The clock breaks the connection, but midnight doesn't.
        WallClock.Skip(TimeSpan.FromSeconds(6 * World.Day - World.Hour - 20));
        // The skip ends 20 seconds before the last day, less the time already played. Ten seconds
        // give the connection time to come back and still leave the ranking on the board.
        Hand.Wait(10);
        Assert.True(IsOnBoard());
        Hand.WaitFor("the last day", static () => !IsOnBoard());
        // The form was open all the while, so the entry has to vanish from the screen and not just
        // from the list.
        Assert.Null(Hand.Find(name));

        static bool IsOnBoard() =>
            PopUpEventMgr.Instance.PopItemGrideModelList.Exists(static banner =>
                PopUpEventMgr.FunctionOf(banner.Channel) == GameFunctionType.RankActivity
            );
    }

    [Fact]
    public void Two_rankings_go_on_side_by_side_and_one_of_them_ends_first()
    {
        EnterAtTheStartOf(c_Night);
        Hand.Open(UIFormId.ActivityRegularContainerForm);
        Assert.Equal([c_Night], Booths());
        WallClock.Skip(TimeSpan.FromSeconds(2 * World.Day - World.Hour));
        // The order matters here: the ranking that began later stands first.
        Hand.WaitFor("the second booth", static () => Booths().SequenceEqual([c_Stars, c_Night]));
        Hand.WaitForNode(Texts.Get($"Event/Rank/{c_Stars}"));
        ActOnServer(static player =>
        {
            player.ReportDeed(Condition.Match5, 210101, 3);
            player.ReportDeed(Condition.HarvestFrom, 210101, 50);
        });
        Hand.WaitFor("both", static () => Activity.GetActivityContainerFormItemModel().All(static booth => booth.HasPage));
        // A thing in the shop beside the first marks it alone.
        var tables = GameEntry.ConfigTable.Tables;
        // Exactly the price of one product from the shop of the second ranking, so a mark on the
        // first would come from mixing up the two.
        var goods = tables.DTStoreProduct.DataList.First(row => row.ShopID == tables.DTRankConfig[c_Stars].Store);
        ActOnServer(player => player[(CurrencyType)goods.CostCurrency] = goods.CostCount);
        UserDataManager.Instance.SetCurrencyOrProps(goods.CostCurrency, goods.CostCount);
        WallClock.Skip(TimeSpan.FromSeconds(2 * World.Day));
        Hand.WaitFor("the shop's mark", static () => MarkOf(c_Stars) == 1);
        Assert.Equal(0, MarkOf(c_Night));
        // It doesn't call those who aren't in.
        Hand.Wait(2);
        // Changes the client's copy and recalculates the dots from it. A refresh would ask the
        // server, where the player is still in.
        Activity.ActivityInfo!.ListsOf(c_Stars).Single().EnterStatus = 0;
        Activity.UpdateDot(null);
        Hand.Wait(1);
        Assert.Equal(0, MarkOf(c_Stars));
        WallClock.Skip(TimeSpan.FromSeconds(World.Day));
        // Five days after the start one ranking has ended, and the other must keep its booth.
        Hand.WaitFor("the end of one", static () => Booths().SequenceEqual([c_Night]));
        Hand.Wait(2);
        Assert.Null(Hand.Find(Texts.Get($"Event/Rank/{c_Stars}")));
        Assert.Empty(Errors);

        static int[] Booths() => [.. Activity.GetActivityContainerFormItemModel().Select(static booth => booth.ChildActivityId)];
        // Adds up the shop marks of all lists below the ranking's dot. Sum passes over lists
        // without such a mark, and a ranking without a dot counts as 0.
        static int MarkOf(int ranking) =>
            Activity.RedDot!.GetChild($"{ranking}")?.GetAllChild().Sum(static list => list.GetChild("Exchange")?.Value) ?? 0;
    }

    [Theory]
    [InlineData(Map.Island)]
    [InlineData(Map.Cloudrow)]
    public void Whoever_is_asked_to_serve_lunch_is_led_to_the_ruin_of_the_restaurant(int from)
    {
        EnterAtTheStartOf(c_Lunch);
        // The way to the restaurant has to work from its own map as well as from another one,
        // which has to be left first.
        Hand.GoTo(from);
        Activity.ActivityContainerFormItemClickAction(c_Lunch);
        Hand.WaitForNode(Texts.Get("Common/Btn/HaveALook"));
        Hand.Wait(1);
        Hand.Tap("ClickBtn");
        Hand.WaitFor("what the repair takes", static () => GameEntry.UI.HasUIForm(UIFormId.BuildingRestorationForm));
        Assert.Empty(Errors);
    }

    private void EnterAtTheStartOf(int ranking, int level = 24)
    {
        // The calendar is asked before any player enters, so the world's tables have to be loaded
        // here.
        World.Load(ContentFolder.Path);
        // Goes on day by day until the calendar names the wanted ranking. It has to be one that
        // the calendar holds, since finding it is what ends the loop.
        while (Calendar.RunOf(GameFunctionType.RankActivity)!.RowId != ranking)
        {
            WallClock.Skip(TimeSpan.FromSeconds(World.Day));
        }

        // The run may still lie ahead, so the way to its start is added, and one hour more. The
        // tests take this hour off again when they skip to the beginning of a day.
        WallClock.Skip(TimeSpan.FromSeconds(Calendar.RunOf(GameFunctionType.RankActivity)!.Start + World.Hour - World.Now));
        EnterIslandAfter(player => player.Data.Level = level);
        Hand.Wait(2);
        // Another event of the same week may begin with a present.
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
    }
}
