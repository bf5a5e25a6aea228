using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Along the road of a pass, by hand.</summary>
public sealed class PassTest : PlayTest
{
    private static BattlePassMgr Passes => BattlePassMgr.Instance;

    [Fact]
    public void Whoever_buys_the_pass_gets_all_that_he_walked_past_and_a_season_ends_while_its_forms_are_open()
    {
        EnterAfter(static player => player.Data.Level = 20);
        Server.People.Act(UserDataManager.Instance.GetUserId(), static player =>
        {
            var gains = new CommonMap.RESOURCE();
            player.Give((int)CurrencyType.BPExp, 250, gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
            return 0;
        });
        Hand.WaitFor("the steps", static () => Passes.BP1_Level == 2);
        EntranceMgr.Instance.OpenUIForm(GameFunctionType.BattlePass);
        Hand.Get("BattlePassForm");
        Hand.Wait(1);
        // What belongs to the pass leads to where it is sold.
        Hand.Tap("ClickArea_Pay");
        Hand.Get("BattlePassPayForm");
        Hand.Wait(1);
        Hand.Tap("¥30 simulated");
        Hand.Wait(1);
        Hand.Tap("Pretend to pay");
        Hand.Get("Yours");
        Hand.Get("RewardInfoForm");
        Assert.Equal((2, 2), (Passes.BPData!.Bp1FreeRewardLevel, Passes.BPData.Bp1PayRewardLevel));
        Assert.Equal(30, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.BPCoin));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Get("¥38 simulated");

        // It turns, and nothing of the old season can be bought or taken any more.
        string season = Passes.BPData.Bp1ActText;
        WallClock.Skip(TimeSpan.FromSeconds(Passes.BPData.Bp1EndAt - TimeUtility.GetClientEpochTimestamp() - 5));
        Hand.WaitFor("the end of the season", static () => !GameEntry.UI.HasUIForm(UIFormId.BattlePassPayForm) && !GameEntry.UI.HasUIForm(UIFormId.BattlePassForm));
        Hand.WaitFor("the next season", () => Passes.BPData is { Bp1Level: 0, Bp1PayType: 0 } next && next.Bp1ActText != season);
        Assert.True(FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.BattlePass) && EntranceMgr.Instance.IsUnlockEntrance(GameFunctionType.BattlePass));
        Assert.Empty(Errors);
    }
}
