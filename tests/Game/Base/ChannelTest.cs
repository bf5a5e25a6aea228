using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class ChannelTest : PlayTest
{
    [Fact]
    public void Whoever_goes_back_leaves_a_form_and_on_the_island_is_asked()
    {
        Enter();
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(1);
        Hand.Tap("User agreement");
        Hand.Wait(1);
        Press();
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.SettingForm));
        Press();
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SettingForm));
        Assert.Empty(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Press();
        Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Press();
        Assert.Empty(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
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
