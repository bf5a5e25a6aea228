/*
 * Presses Escape, the way back, in many situations and checks that each press takes away just the
 * topmost thing. Small cards and panels go before the form or view they belong to, and forms
 * before the question that comes up when nothing else is open on the island. Press sends the key
 * and waits a second, so the checks after it see the settled state. The last test stands apart and
 * checks the link that ServiceLinkManager builds for the help page.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ChannelTest : PlayTest
{
    [Fact]
    public void Whoever_goes_back_leaves_a_form_and_on_the_island_is_asked()
    {
        EnterIsland();
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(1);
        Hand.Tap("User agreement");
        Hand.Wait(1);
        // The first press takes only the agreement and the second the settings. The third finds
        // nothing open and brings the question, and the fourth takes that away again.
        Press();
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.SettingForm));
        Press();
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SettingForm));
        Assert.Empty(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Press();
        Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Press();
        Assert.Empty(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        // Leaving the question with the same key doesn't count as a yes, so no shutdown is
        // waiting.
        Assert.Equal(ShutdownType.None, Framework.PendingShutdown);
    }

    [Fact]
    public void Whoever_goes_back_closes_what_stands_open_on_the_island_before_he_is_asked()
    {
        // Puts a thing on the map whose tap opens the info bar.
        EnterIslandWith((210101, -16, 13));
        TapMap(ScreenPointOf(-16, 13));
        Hand.WaitForNode("m_InfoBarPanelTrans");
        Press();
        Assert.Null(Hand.Find("m_InfoBarPanelTrans"));
        Hand.Tap("BtnSidebar");
        Hand.Wait(1);
        Press();
        Assert.Null(Hand.Find("m_RightMenu_Sidebar"));
        Hand.Tap("BtnAttribute");
        Press();
        Assert.Null(Hand.Find("ItemAccessContent"));
        Hand.Tap("m_BtnHideUI");
        Hand.Wait(1);
        Press();
        Hand.WaitForNode("m_BtnHideUI");
        // Four things were put away with one press each, and none of those presses brought the
        // question. Only the next one does.
        Assert.Empty(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Press();
        Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
    }

    [Fact]
    public void Whoever_goes_back_puts_a_small_card_away_before_its_form()
    {
        EnterIsland();
        // Each row names a form, the button in it that opens a card, and a node of that card. The
        // first press must leave the form open, the second closes it.
        foreach (
            var (form, button, card) in ((UIFormId, string, string)[])
                [
                    (UIFormId.UserInfoForm, "BtnCenterAttr1", "BtnClosetCenterAttr"),
                    (UIFormId.MainPlotForm, "BtnHelp", "m_HelpPage"),
                    (UIFormId.MiniGameCollectionForm, "BtnDailyTask", "m_DailyTaskReward"),
                ]
        )
        {
            Hand.Open(form);
            Hand.Wait(1);
            Hand.Tap(button);
            Hand.WaitForNode(card);
            Hand.Wait(0.5f);
            Press();
            Assert.Null(Hand.Find(card));
            Assert.True(GameEntry.UI.HasUIForm(form), $"{form}");
            Press();
            Assert.False(GameEntry.UI.HasUIForm(form), $"{form}");
        }
    }

    [Fact]
    public void Whoever_goes_back_also_leaves_what_has_no_cross()
    {
        EnterIsland();
        // The second value is handed to the form on opening; null stands for a form that is opened
        // without data.
        foreach (
            var (form, data) in ((UIFormId, object?)[])
                [
                    (UIFormId.OrderEntranceForm, null),
                    (UIFormId.RewardInfoForm, new ParamReward([new CommonRewardInfo(1, 5000)])),
                    (
                        UIFormId.MiniGameSettlementForm,
                        new MiniGameSettlementFormParam(GameEntry.ConfigTable.Tables.DTMiniGameInfo.DataList[0].ID, MiniGameRating.A, null)
                    ),
                ]
        )
        {
            GameEntry.UI.OpenUIForm(form, data);
            Hand.Wait(1);
            Assert.True(GameEntry.UI.HasUIForm(form), $"{form}");
            Press();
            Assert.False(GameEntry.UI.HasUIForm(form), $"{form}");
        }

        // A card with gains lies over an open form, and goes before it.
        GameEntry.UI.OpenItemAccessForm((int)CurrencyType.Gold);
        Hand.Tap("BtnTip");
        Hand.WaitForNode("MaxTip");
        GameEntry.UI.OpenUIForm(UIFormId.RewardInfoForm, new ParamReward([new CommonRewardInfo(1, 5000)]));
        Hand.Wait(1);
        var card = Hand.WaitForNode("Reward");
        // The place is kept to see that the card neither vanishes nor jumps in the first three
        // frames after the key, though it is gone a second later.
        var place = card.AnchoredPosition;
        // Press isn't used here, because its wait of a second would run past the frames to be
        // looked at.
        Hand.Press(Key.Escape);
        RunFrames(3);
        Assert.Equal((true, place), (card.Active, card.AnchoredPosition));
        Hand.Wait(1);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        // The tip still stands, so that press was spent on the gains alone. The next one takes the
        // tip and leaves its form.
        Hand.WaitForNode("MaxTip");
        Press();
        Assert.Null(Hand.Find("MaxTip"));
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
    }

    /// <summary>
    /// Without an address there is no link, and an empty name leaves userName out. Names are
    /// escaped as UTF-8, so the space in the last one becomes %20.
    /// </summary>
    [Theory]
    [InlineData("", "7", "Mo", null)]
    [InlineData("https://help/#/?entranceId=E001", "7", "", "https://help/#/?entranceId=E001&userId=7")]
    [InlineData("https://help/#/?entranceId=E001", "7", "小 岛", "https://help/#/?entranceId=E001&userId=7&userName=%E5%B0%8F%20%E5%B2%9B")]
    public void People_who_help_learn_who_asks(string address, string uid, string name, string? link) =>
        Assert.Equal(link, ServiceLinkManager.LinkFor(address, uid, name));

    /// <summary>
    /// The wait gives forms time to close; without it HasUIForm could still see one on its way out.
    /// </summary>
    private void Press()
    {
        Hand.Press(Key.Escape);
        Hand.Wait(1);
    }
}
