/*
 * Plays the two passes through their forms. The first test earns points, buys the pass, takes the
 * rewards of both rows and then lets the season end under the open forms. The second runs one
 * script on the ordinary pass and on the newcomer's, and compares each stage with a snapshot.
 * Points and deeds are given on the server and reach the client by push or sync, so the tests wait
 * for them before they tap.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Along the road of a pass, by hand.</summary>
public sealed class PassesTest : PlayTest
{
    /// <summary>
    /// The instance is looked up at each use, so the tests don't hold on to one manager.
    /// </summary>
    private static BattlePassMgr Passes => BattlePassMgr.Instance;

    [Fact]
    public void Whoever_buys_the_pass_finds_all_that_he_walked_past_and_a_season_ends_while_its_forms_are_open()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.BattlePass));
        Server.People.RunTransaction(
            UserDataManager.Instance.GetUserId(),
            static player =>
            {
                var gains = new CommonMap.RESOURCE();
                // 250 points have to bring level 2, which the wait below confirms on the client.
                player.Give((int)CurrencyType.BPExp, 250, gains);
                player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
                // The transaction has to return something. The value isn't used.
                return 0;
            }
        );
        Hand.WaitFor("the steps", static () => Passes.BP1_Level == 2);
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.BattlePass);
        Hand.WaitForNode("BattlePassForm");
        Hand.Wait(1);
        // What belongs to the pass leads to where it is sold.
        Hand.Tap("ClickArea_Pay");
        Hand.WaitForNode("BattlePassPayForm");
        Hand.Wait(1);
        Hand.Tap("¥30 simulated");
        Hand.Wait(1);
        Hand.Tap("Pretend to pay");
        Hand.WaitForNode("Yours");
        Hand.WaitForNode("¥38 simulated");
        Hand.Wait(2);
        // Buying alone takes nothing: both reward levels are still 0 until the player taps the
        // button.
        Assert.Equal((0, 0), (Passes.BPData!.Bp1FreeRewardLevel, Passes.BPData.Bp1PayRewardLevel));
        GameEntry.UI.CloseUIForm(UIFormId.BattlePassPayForm);
        // Each new level of the guest book is celebrated.
        while (GameEntry.UI.HasUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm))
        {
            GameEntry.UI.CloseUIForm(UIFormId.UserPrivilegeVipLevelUpgradeForm);
            Hand.Wait(1);
        }

        Hand.Tap("BtnTake");
        Hand.WaitForNode("RewardInfoForm");
        // One tap takes all that is due up to level 2, in the free row and in the paid one.
        Assert.Equal((2, 2), (Passes.BPData.Bp1FreeRewardLevel, Passes.BPData.Bp1PayRewardLevel));
        Assert.Equal(30, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.BPCoin));
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
        // This opens the payment form again on top of the pass, so that both are open when the
        // season ends.
        Hand.Tap("m_Bought");
        Hand.WaitForNode("BattlePassPayForm");

        // It turns, and nothing of the old season can be bought or taken any more.
        string season = Passes.BPData.Bp1ActText;
        // The clock stops five seconds before the end, so the season runs out while the game is
        // being played. With 1000 seconds left, it skips 995.
        WallClock.Skip(TimeSpan.FromSeconds(Passes.BPData.Bp1EndAt - TimeUtility.GetClientEpochTimestamp() - 5));
        Hand.WaitFor(
            "the end of the season",
            static () => !GameEntry.UI.HasUIForm(UIFormId.BattlePassPayForm) && !GameEntry.UI.HasUIForm(UIFormId.BattlePassForm)
        );
        // Level and payment are back at 0 and the season's text has changed. The old text was kept
        // above because BPData tells of the new season by now.
        Hand.WaitFor("the next season", () => Passes.BPData is { Bp1Level: 0, Bp1PayType: 0 } next && next.Bp1ActText != season);
        Assert.True(
            FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.BattlePass)
                && EntranceMgr.Instance.IsUnlockEntrance(GameFunctionType.BattlePass)
        );
        Assert.Empty(Errors);
    }

    [Fact]
    public void Tasks_of_the_day_and_of_a_newcomer_lead_along_their_roads()
    {
        EnterIslandAfter(static player => player.Data.Level = Levels.Of(GameFunctionType.BattlePass));
        ActOnServer(static player =>
        {
            // These deeds finish a task, while the points below move both passes along, each
            // through its own currency.
            player.ReportDeed(Condition.Match, 210101, 300);
            var gains = new CommonMap.RESOURCE();
            player.Give((int)CurrencyType.BPExp, 100, gains);
            player.Give((int)CurrencyType.NewBPExp, 100, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
        });
        Passes.RequestSync_NewBattlePass();
        Hand.WaitFor("a task of the day", static () => GameEntry.RedDot.GetValue("DailyTask", Passes.StartNode_BP) == 1);
        // The same taps serve both forms, so they must keep the same names for tabs and buttons.
        // Renaming one in a single form breaks its round.
        foreach (
            var (form, function) in ((UIFormId, GameFunctionType)[])
                [(UIFormId.BattlePassForm, GameFunctionType.BattlePass), (UIFormId.NewBattlePassForm, GameFunctionType.NewBattlePass)]
        )
        {
            var diary = new DaySnapshot($"{function}", () => Hand);
            GameEntry.UI.OpenUIForm(form);
            diary.RecordForm("The road", form);
            Hand.Tap("Tasks");
            diary.RecordForm("Something is done", form);
            Hand.Tap("BtnTake");
            Hand.Wait(1);
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            diary.RecordForm("Its steps are walked", form);
            // More deeds while the form is open: the page has to show the newly finished tasks
            // without being opened again.
            ActOnServer(static player => player.ReportDeed(Condition.Match, 210101, 3000));
            diary.RecordForm("More is done", form);
            Hand.Tap("Gifts");
            Hand.Tap("BtnTake");
            Hand.WaitForNode("RewardInfoForm");
            Hand.Wait(1);
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            diary.RecordForm("A gift taken", form);
            // Each form has a snapshot of its own, named after its function, so it is compared
            // inside the loop.
            diary.AssertSame();
            // The form must be closed before the next round, or its tabs of the same name could be
            // tapped instead.
            GameEntry.UI.CloseUIForm(form);
            Hand.Wait(0.5f);
        }

        Assert.Empty(Errors);
    }
}
