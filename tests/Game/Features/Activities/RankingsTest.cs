/*
 * Takes one player through a whole ranking week, with the clock moved by hand. The calendar is
 * searched for a week with the wanted list, and login happens one hour after its start. Merges
 * reported on the server then open the page and raise the score, the forms are noted in a diary,
 * and two more skips lead to the winners and to the end. These skips build on each other, so
 * changing the first moves all later ones.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>A week with two lists, from the first merge to the prize-giving, while the forms are open.</summary>
public sealed class RankingsTest : PlayTest
{
    /// <summary>
    /// c_Five is the number of the list: the calendar's row, the RankId and the key in
    /// DTRankConfig.
    /// </summary>
    private const int c_Day = 86400, c_Hour = 3600, c_Five = 6;

    private static RankListActivity Activity => ActivityMgr.Instance.Get<RankListActivity>();

    [Fact]
    public void Whoever_does_what_counts_is_in_and_sees_the_end()
    {
        // The calendar is asked before anybody logs in, so the tables have to be loaded here.
        World.Load(ContentFolder.Path);
        while (Calendar.Of(GameFunctionType.RankActivity) is not { Row: c_Five })
        {
            WallClock.Skip(TimeSpan.FromSeconds(c_Day));
        }
        WallClock.Skip(TimeSpan.FromSeconds(Calendar.Of(GameFunctionType.RankActivity)!.Start + c_Hour - World.Now));
        EnterAfter(static player => player.Data.Level = 24);
        Hand.Wait(2);
        // The ball game of the same week begins with a present.
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        var booth = Assert.Single(Activity.GetActivityContainerFormItemModel());
        // Before anything has counted, the booth is there but has no page to open.
        Assert.False(booth.HasPage);
        Assert.Equal(2, Activity.ActivityInfo!.RankInfoDicts.Count);

        // The fifth merge of five, and the player is told of it.
        Meanwhile(static player => player.Did(Condition.Match5, 210101, 5));
        Hand.WaitFor("the invitation", static () => GameEntry.UI.HasUIForm(UIFormId.GeneralActivityStartForm));
        Hand.Wait(1);
        Hand.Tap("ClickBtn");
        Hand.WaitFor("the page", static () => Vantry.Workbench.Hand.Find("Top1") != null);
        Meanwhile(static player => player.Did(Condition.Match5, 210101, 1000));
        Hand.Wait(2);
        // The score is 1000 and not 1005: the five merges that brought the invitation aren't added
        // on top.
        Assert.Equal(1000, Activity.ActivityInfo.RankInfoDicts.Values.Single(static list => list.RankId == c_Five).Score);
        Assert.NotNull(Vantry.Workbench.Hand.Find("1000"));
        var diary = new Diary("Rankings", () => Hand);
        diary.Look("First of all", UIFormId.ActivityRegularContainerForm);
        // Finds the first place of each prize band: place 3 belongs to the band from 2, place 10
        // to the one from 4, and 99 to the one from 21.
        Assert.Equal([1, 2, 2, 4, 4, 11, 21, 21], ((int[])[1, 2, 3, 4, 10, 11, 21, 99]).Select(static place => RankRewardInfo.Of(c_Five).Find(band => band.Has(place))!.First));
        foreach (var (button, form) in ((string, UIFormId)[])[("BtnReward", UIFormId.RankRewardForm), ("BtnShop", UIFormId.ExchangeShopForm)])
        {
            Hand.Tap(button);
            diary.Look(button, form);
            GameEntry.UI.CloseUIForm(form);
            Hand.Wait(0.5f);
        }
        // Everybody on the page has a prize beside the name.
        List<Slot> prizes = [];
        Hand.Get("ActivityRegularContainerForm").GetAllBelow(prizes);
        Assert.True(prizes.Count > 6);

        // The last day has begun, and coins can be spent.
        var tables = GameEntry.ConfigTable.Tables;
        var goods = tables.DTStoreProduct.DataList.First(row => row.ShopID == tables.DTRankConfig[c_Five].Store);
        // Server and client each hold a balance, and both are set to exactly the price of one
        // product.
        Meanwhile(player => player[(CurrencyType)goods.CostCurrency] = goods.CostCount);
        UserDataManager.Instance.SetCurrencyOrProps(goods.CostCurrency, goods.CostCount);
        var list = Activity.ActivityInfo.RankInfoDicts.Values.Single(static list => list.RankId == c_Five);
        // Login was one hour after the start, so this lands some 20 seconds before six full days,
        // less the time played since.
        WallClock.Skip(TimeSpan.FromSeconds(6 * c_Day - c_Hour - 20));
        Hand.WaitFor("the winners", static () => GameEntry.UI.HasUIForm(UIFormId.GeneralTopAwardingForm));
        diary.Look("The winners", UIFormId.GeneralTopAwardingForm);
        diary.AssertSame();
        Hand.Tap("Bravo");
        // The mark hangs under activity, list and Exchange. A missing branch gives null, which
        // simply means waiting on.
        Hand.WaitFor("the shop's mark", () => Activity.RedDot!.GetChild($"{list.ActivityId}")?.GetChild($"{c_Five}")?.GetChild("Exchange")?.Value == 1);
        WallClock.Skip(TimeSpan.FromSeconds(c_Day - 10));
        Hand.WaitFor("the end", static () => ActivityMgr.Instance.GetActivity(GameFunctionType.RankActivity) == null);
        Hand.Wait(1);
        Assert.Null(Vantry.Workbench.Hand.Find("Top1"));
        Assert.Empty(Errors);
    }
}
