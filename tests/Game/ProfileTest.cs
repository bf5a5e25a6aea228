/*
 * Plays a settings round trip through the real form: one switch is turned on, one change is
 * cancelled, and sound and language are changed and confirmed. Leave and a second Enter then make
 * a new session, in which the same controls must show what was kept. OpenSettings has to run
 * before a tap on the form, and ToTheEnd before the controls further down are used.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Settings and profile, as a player changes them.</summary>
public sealed class ProfileTest : PlayTest
{
    [Fact]
    public void Settings_stay_and_what_the_player_thought_better_of_does_not()
    {
        Enter();
        Hand.Wait(2);
        OpenSettings();
        Hand.Tap("Tog_5MergerPic");
        Hand.WaitFor("the server", static () => SettingManager.Instance.Five_MergerSetting);

        ToTheEnd();
        Hand.Tap("Tog_Resolution");
        Hand.Wait(0.7f);
        Hand.Tap("BtnCancel");
        Hand.Wait(0.7f);
        // Checks the switch as well as the stored setting, since either could keep the cancelled
        // change without the other.
        Assert.False(((Switch)Hand.Get("Tog_Resolution")).IsOn);
        Assert.False(SettingManager.ResolutionSetting);

        Hand.Tap("Tog_AudioPic");
        Hand.Tap("LanguageKorean");
        Hand.Wait(0.7f);
        Hand.Tap("BtnConfirm");
        Hand.Frame();
        Hand.WaitForIsland();
        Assert.Equal(Language.Korean, GameEntry.Localization.Language);

        Leave();
        Enter();
        Hand.Wait(2);
        Assert.Equal("확인", Texts.Get("Common/Btn/Confirm"));
        OpenSettings();
        Assert.True(((Switch)Hand.Get("Tog_5MergerPic")).IsOn);
        ToTheEnd();
        Assert.False(((Switch)Hand.Get("Tog_AudioPic")).IsOn);
        Assert.Empty(Errors);
    }

    private void OpenSettings()
    {
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(0.7f);
    }

    private void ToTheEnd()
    {
        ((ScrollView)Hand.Get("m_Scroll")).NormalizedPosition = 1;
        Hand.Frame();
    }
}
