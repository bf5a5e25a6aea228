using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Packs, by hand: nobody is pressed, and what is paid arrives.</summary>
public sealed class PacksTest : PlayTest
{
    private const int c_Card = 30001, c_Corner = 6, c_CornerPack = 50001, c_Grow = 51001;

    [Fact]
    public void One_offer_a_day_opens_by_itself_and_none_that_was_closed()
    {
        EnterAfter(static player => player.Data.Level = 22);
        Hand.WaitFor("offers", static () => TriggerPackMgr.Instance.TriggerPackInfos.Count > 1 && UnlimitPackMgr.Instance.PackIsOpen(1));
        // From now on they may.
        GuideManager.Instance.closeGuide = false;
        for (int day = 0; day < 2; day++)
        {
            TriggerPackMgr.Instance.RequestSyncAll();
            Hand.Get("TriggerPackForm");
            Hand.Wait(1);
            GameEntry.UI.CloseUIForm(UIFormId.TriggerPackForm);
            TriggerPackMgr.Instance.RequestSyncAll();
            UnlimitPackMgr.Instance.RequestSync();
            Hand.Wait(2);
            Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
            WallClock.Skip(TimeSpan.FromDays(1));
            Hand.Wait(4);
            GameEntry.UI.CloseUIForm(UIGroupId.Default);
            Hand.Wait(1);
        }
    }

    [Fact]
    public void An_offer_is_paid_once_and_leaves()
    {
        EnterAfter(static player => player.Data.Level = 10);
        Hand.WaitFor("the offer", static () => TriggerPackMgr.Instance.TriggerPackInfos.Count > 0);
        int diamonds = UserDataManager.Instance.GetDiamond();
        GameEntry.UI.OpenUIForm(UIFormId.TriggerPackForm, 1);
        Hand.Wait(1);
        Hand.Tap("¥6 simulated");
        Hand.Wait(1);
        Hand.Tap("BtnPay");
        Hand.Get("RewardInfoForm");
        Assert.Equal(diamonds + 60, UserDataManager.Instance.GetDiamond());
        Assert.DoesNotContain(TriggerPackMgr.Instance.TriggerPackInfos, static pack => pack.DRTriggerPackInfo.ID == c_Grow);
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData("BtnOpen", 0)]
    [InlineData("m_BtnBuy", 1)]
    public void Land_opens_for_nothing_or_with_somebody_on_it(string button, int elves)
    {
        EnterBeforeCorner();
        LandparcelGiftManager.ToLand();
        Hand.Wait(2);
        Hand.Tap(button);
        if (elves > 0)
        {
            Hand.Wait(1);
            Hand.Tap("BtnPay");
        }
        Hand.WaitFor("the land", static () => FogMgr.Instance.IsUnlockedFogArea(c_Corner));
        Assert.Equal(elves, ElfMgr.Instance.GetTotalElfsCount());
        Assert.Empty(Errors);
    }

    [Fact]
    public void Land_that_nobody_sells_opens_all_the_same()
    {
        EnterBeforeCorner();
        LandparcelGiftManager.Instance.COMMON_PACK_GROUPS.Clear();
        GameEntry.UI.OpenUIForm(UIFormId.LandparcelGiftForm, new LandparcelGiftParam(c_CornerPack, null));
        Hand.WaitFor("the land", static () => FogMgr.Instance.IsUnlockedFogArea(c_Corner));
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.LandparcelGiftForm));
    }

    [Fact]
    public void A_pack_goes_on_for_nothing_and_for_adverts()
    {
        EnterAfter(static player => player.Data.Level = 20);
        Hand.WaitFor("the pack", static () => UnlimitPackMgr.Instance.PackIsOpen(1));
        GameEntry.UI.OpenUIForm(UIFormId.UnlimitPackForm);
        for (int step = 1; step < 4; step++)
        {
            Hand.Wait(1);
            Assert.Equal((step, 1), (UnlimitPackMgr.Instance.CurUnlimitIndex(1), GameEntry.RedDot.GetValue("UnlimitPack.1")));
            Hand.Tap("m_BtnTake");
            if (step == 2)
            {
                Hand.Tap("m_BtnBack");
            }
            Hand.Get("RewardInfoForm");
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        }
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_month_card_brings_its_gift_once_a_day()
    {
        EnterAfter(static player =>
        {
            player.Data.Level = 11;
            Purchases.Deliver(player, Vantry.Server.World.Tables.DTProduct[c_Card], 1, new CommonMap.RESOURCE());
        });
        int diamonds = UserDataManager.Instance.GetDiamond();
        Hand.Get("MonthCardForm");
        Hand.Wait(1);
        Hand.Tap("BtnReceive");
        Hand.Tap("BtnReceive");
        Hand.Get("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("its end", static () => !GameEntry.UI.HasUIForm(UIFormId.MonthCardForm));
        Assert.Equal(diamonds + 30, UserDataManager.Instance.GetDiamond());
        Enter();
        Hand.Wait(3);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.MonthCardForm));
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.Get("MonthCardForm");
        Assert.Empty(Errors);
    }

    // An island whose next area is also sold.
    private void EnterBeforeCorner()
    {
        EnterAfter(static player =>
        {
            (player.Data.Level, player[CurrencyType.Power]) = (14, 450);
            for (int area = 1; area < c_Corner; area++)
            {
                Land.Open(player, area);
            }
            player.Data.Elfs.Clear();
        });
        Hand.WaitFor("the price", static () => LandparcelGiftManager.Instance.COMMON_PACK_GROUPS.Count > 0);
    }
}
