using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ChannelTest : PlayTest
{
    [Fact]
    public void Whoever_goes_back_from_the_island_is_asked_once_and_nobody_is_asked_in_a_form()
    {
        Enter();
        Hand.Open(UIFormId.SettingForm);
        Press();
        Assert.Empty(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        GameEntry.UI.CloseUIForm(UIFormId.SettingForm);
        Hand.Wait(1);
        Press();
        Press();
        Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Hand.Tap("BtnCancel");
        Hand.Wait(1);
        Assert.Equal(ShutdownType.None, Framework.PendingShutdown);
    }

    [Theory]
    [InlineData("", "7", "Mo", null)]
    [InlineData("https://help/#/?entranceId=E001", "7", "", "https://help/#/?entranceId=E001&userId=7")]
    [InlineData("https://help/#/?entranceId=E001", "7", "小 岛", "https://help/#/?entranceId=E001&userId=7&userName=%E5%B0%8F%20%E5%B2%9B")]
    public void People_who_help_learn_who_asks(string address, string uid, string name, string? link) =>
        Assert.Equal(link, ServiceLinkManager.LinkFor(address, uid, name));

    private void Press()
    {
        Hand.Press(Key.Escape);
        Hand.Wait(1);
    }
}
