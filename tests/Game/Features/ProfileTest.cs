/*
 * Changes settings, name, head frame, displayed elves and title in the game's own forms, then
 * checks that they survive a new login or a restart. Forms are worked through Hand, while the
 * starting state is prepared on the server by the action given to EnterIslandAfter. Results are
 * read from SettingManager and UserDataManager, which the tests fetch again after a restart. The
 * helpers at the end open, scroll and type, and Chosen reads eight settings in the order of
 * s_Switches.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Settings and profile, as a player changes them.</summary>
public sealed class ProfileTest : PlayTest
{
    /// <summary>
    /// Has to keep the order of Chosen, since the test uses one index for the switch here and its
    /// setting there.
    /// </summary>
    private static readonly string[] s_Switches =
    [
        "Tog_5MergerPic",
        "Tog_Continuous_Merger",
        "Tog_Cover_Merger",
        "Tog_Merger_Num",
        "Tog_Elf_FiveMerger",
        "Tog_AutoCollect",
        "Tog_Magnet_BtnShow",
        "Tog_Backpack_BtnShow",
    ];

    protected override bool IsLoginRepeated => true;

    [Fact]
    public void Settings_stay_and_what_the_player_thought_better_of_does_not()
    {
        EnterIsland();
        Hand.Wait(2);
        OpenSettings();
        // Brings the merge switches into view, as a tap needs its target on the screen.
        ScrollTo(0.5f);
        Hand.Tap("Tog_5MergerPic");
        Hand.WaitFor("the server", static () => SettingManager.Instance.Five_MergerSetting);
        // The expected state. The loop turns over one entry at a time, starting at 1 because the
        // first was tapped above, and compares all eight, so a switch that also changes a
        // neighbour's setting is caught.
        bool[] chosen = Chosen();
        for (int i = 1; i < s_Switches.Length; i++)
        {
            chosen[i] = !chosen[i];
            ((Switch)Hand.WaitForNode(s_Switches[i])).IsOn = chosen[i];
            WaitForAnswers();
            Assert.Equal(chosen, Chosen());
        }

        SettingManager.Instance.SetUniversalMerge(true);
        Hand.WaitFor("the server", static () => SettingManager.Instance.Universal_MergeSetting);
        ((Switch)Hand.WaitForNode("Tog_MeshPic")).IsOn = false;
        ((Switch)Hand.WaitForNode("Tog_FrameRate")).IsOn = false;

        ScrollTo(0);
        // Two ways of declining times two changes make four dialogs. After each pair the
        // resolution must still be off and English still selected.
        foreach (string no in (string[])["BtnCancel", "BtnClose"])
        {
            foreach (string change in (string[])["Tog_Resolution", "LanguageKorean"])
            {
                Hand.Tap(change);
                Hand.WaitForNode("DialogForm");
                Hand.Wait(0.7f);
                Hand.Tap(no);
                Hand.Wait(0.7f);
            }

            Assert.Equal(
                (false, true),
                (((Switch)Hand.WaitForNode("Tog_Resolution")).IsOn, ((Tab)Hand.WaitForNode("LanguageEnglish")).IsOn)
            );
        }

        Assert.False(SettingManager.ResolutionSetting);

        // Changed just before the language, whose confirmation starts the game anew. Whether the
        // sound stays off is checked after the restart.
        Hand.Tap("Tog_AudioPic");
        Hand.Tap("LanguageKorean");
        Hand.Wait(0.7f);
        Hand.Tap("BtnConfirm");
        Hand.RunFrame();
        Hand.WaitForIsland();
        Assert.Equal(Language.Korean, GameEntry.Localization.Language);
        // The server writes in it, too.
        ActOnServer(static player => Vantry.Server.Mail.Send(player, 2));
        Hand.Wait(0.1f);
        // The letter was sent after the change, so its title has to come from the Korean texts.
        Assert.Contains(World.TextsIn("ko")("Letters/2"), MailManager.Instance.mailList.Select(static letter => letter.Title));

        // From here on the values can't come from the running game's memory. They must have been
        // stored.
        StopGame();
        EnterIsland();
        Hand.Wait(2);
        Assert.Equal("확인", Texts.Get("Common/Btn/Confirm"));
        Assert.Equal(chosen, Chosen());
        Assert.Equal(
            (true, false, 30),
            (SettingManager.Instance.Universal_MergeSetting, SettingManager.MeshSetting, SettingManager.FrameRateSetting)
        );
        // With merging by fives switched on, whole groups count: 4 make none, and 19 make three
        // groups, which is 15.
        Assert.Equal((0, 15), (ElfListManager.GetElfMergeCount(4), ElfListManager.GetElfMergeCount(19)));
        OpenSettings();
        Assert.True(((Switch)Hand.WaitForNode("Tog_5MergerPic")).IsOn);
        ((Switch)Hand.WaitForNode("Tog_FrameRate")).IsOn = true;
        ScrollTo(0.5f);
        Hand.Tap("Tog_5MergerPic");
        Hand.WaitFor("the server", static () => !SettingManager.Instance.Five_MergerSetting);
        Assert.False(((Switch)Hand.WaitForNode("Tog_AudioPic")).IsOn);
        // A damaged note doesn't stop the window.
        DataFolder.Settings.Set("FrameRate", "00");
        Assert.Equal(GameWindow.FrameRate, SettingManager.FrameRateSetting);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_name_costs_diamonds_from_the_second_on_and_stays_with_the_chosen_frame()
    {
        const int shells = 802002;
        EnterIslandAfter(static player =>
        {
            // Exactly the price of one change. The first is free and leaves 100, the second takes
            // it to 0.
            player[CurrencyType.Diamond] = 100;
            Vantry.Server.PlayerMarks.Add(player.Data, shells);
        });
        var player = UserDataManager.Instance;
        Hand.Wait(2);
        Hand.Open(UIFormId.UserInfoForm);
        Hand.Wait(0.7f);
        string price = Texts.Get("UI/ModifyName/Consume", 100);
        // What names can't have goes at once.
        Rename("Puddle pip!", () => Assert.Null(Hand.Find(price)));
        Hand.WaitForNode("Puddlepip");
        Assert.Equal(100, player.GetDiamond());
        Hand.Wait(0.7f);

        // This name is refused, so the form must still be open a second later, and the next name
        // is typed into that same form.
        Rename("Idiot", () => Hand.WaitForNode(price));
        Hand.Wait(1);
        Assert.NotNull(Hand.Find("ModifyNickNameForm"));
        // 16 characters, of which the first 12 are kept: "Captain12345".
        Type("Captain123456789");
        // A second Enter doesn't ask again, however soon it comes.
        while (!GameEntry.UI.IsOpenOrLoading(UIFormId.DialogForm))
        {
            Hand.Press(Key.Enter);
        }

        for (int i = 0; i < 2; i++)
        {
            Hand.Press(Key.Enter);
            Hand.WaitForNode("DialogForm");
            Hand.Wait(0.7f);
        }

        Assert.Single(GameEntry.UI.GetUIGroup(UIGroupId.Dialog).Forms);
        Hand.Tap("BtnConfirm");
        Hand.WaitForNode("Captain12345");
        Assert.Equal(0, player.GetDiamond());
        Hand.Wait(0.7f);
        // The same name again closes the form without counting as a change. No diamonds are left
        // to pay for one, and the count stays at 2.
        Rename("Captain12345");
        Hand.WaitFor("the card", static () => !GameEntry.UI.HasUIForm(UIFormId.ModifyNickNameForm));

        Hand.Tap("BtnHead");
        Hand.Wait(0.7f);
        Hand.Tap("SubTabHeadFrame");
        Display.Capture().Dispose();
        Hand.Wait(0.2f);
        ((ListView)Hand.WaitForNode("ListHeadFrame")).Cells[1].Named("Shells");
        // The list cell was given this name a moment ago so that it can be tapped by it.
        Hand.Tap("Shells");
        Hand.Tap("BtnSave");
        Hand.WaitFor("the frame", () => player.GetHeadFrameId() == shells);

        StopGame();
        EnterIsland();
        // The variable still refers to the manager from before the restart.
        player = UserDataManager.Instance;
        Assert.Equal(("Captain12345", shells, 2), (player.GetNickName(), player.GetHeadFrameId(), player.GetNickNameModifyCount()));
        Assert.Empty(Errors);
    }

    [Fact]
    public void An_elf_that_has_merged_since_can_be_shown_and_the_hint_at_that_comes_once()
    {
        const int head = 801003;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 5;
            // Six elves are received and then removed, as if merged away. The player has had them
            // without owning them now, and they must still be on offer.
            for (int elf = 100101; elf <= 100106; elf++)
            {
                player.Give(elf, 1, new CommonMap.RESOURCE());
            }

            player.Data.Elfs.Clear();
        });
        var player = UserDataManager.Instance;
        Hand.Wait(2);
        Assert.True(player.IsShowRedTip);
        // The hint goes out once the heads are marked as seen and the form is open. A head
        // unlocked later and marked as seen on its own must not bring it back.
        player.SetUnlockedUserPersonalityOld(UserPersonalityType.Head);
        Hand.Open(UIFormId.UserInfoForm);
        Hand.Wait(0.7f);
        Assert.False(player.IsShowRedTip);
        player.UnlockedUserPersonality(UserPersonalityType.Head, head, 0);
        player.SetUnlockedUserPersonalityOld(head);
        player.RefreshRedTip(true);
        Assert.False(player.IsShowRedTip);

        Hand.Tap("BtnSelectElf0");
        Hand.Wait(0.7f);
        // Five fit, and one thinks better of it.
        for (int i = 0; i < 6; i++)
        {
            ((ListView)Hand.WaitForNode("ListElfs")).Cells[i].Named("OfferedElf" + i);
            Hand.Tap("OfferedElf" + i);
        }

        Hand.Tap("BtnUnselect0");
        GameEntry.UI.GetUIForm(UIFormId.ElfDisplaySelectForm)!.UIMaskClose();
        // Of six tapped, five were accepted, and one was taken off again, which leaves four.
        // Closing by the mask is enough to save them.
        Hand.WaitFor("the elves", () => player.GetDisplayElfs().Count == 4);
        int[] elfs = [.. player.GetDisplayElfs()];
        StopGame();
        EnterIsland();
        Assert.Equal(elfs, UserDataManager.Instance.GetDisplayElfs());
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_is_worn_for_a_while_gives_way_to_what_stays()
    {
        const int title = 803005;
        const int shells = 802002;
        EnterIslandAfter(static player =>
        {
            Vantry.Server.PlayerMarks.Of(player.Data);
            Vantry.Server.PlayerMarks.Add(player.Data, shells);
            // 600 seconds, the same ten minutes by which the clock is moved on below.
            Vantry.Server.PlayerMarks.Add(player.Data, title).ExpirationTime = World.Now + 600;
            Vantry.Server.PlayerMarks.PutOn(player.Data, title);
        });
        Assert.Equal(title, UserDataManager.Instance.GetEpithetId());
        // Marked as seen before the title expires, so that the later check shows this mark also
        // survives the new login.
        UserDataManager.Instance.SetUnlockedUserPersonalityOld(shells);
        WallClock.Skip(TimeSpan.FromMinutes(10));
        Hand.WaitFor("the first title", static () => UserDataManager.Instance.GetEpithetId() == 803001);
        // The title has already changed back in the running game. The new login shows that the
        // server holds the same and has dropped the expired entry.
        EnterIsland();
        var player = UserDataManager.Instance;
        Assert.Equal(
            (803001, null, false),
            (player.GetEpithetId(), player.GetUnlockedUserPersonalityInfo(title), player.GetUnlockedUserPersonalityInfo(shells)!.IsNew)
        );
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Builds a new array at each call, so the test can alter its copy without touching the
    /// settings.
    /// </summary>
    private static bool[] Chosen()
    {
        var settings = SettingManager.Instance;
        return
        [
            settings.Five_MergerSetting,
            settings.Continuous_MergerSetting,
            settings.Cover_MergerSetting,
            settings.Merger_NumSetting,
            settings.Elf_FiveMergerSetting,
            settings.Elf_AutoCollect,
            settings.Magnet_BtnShowSetting,
            settings.Backpack_BtnShowSetting,
        ];
    }

    /// <summary>
    /// Runs the optional look when the form is open and before anything is typed, which is the
    /// moment to check the price. It doesn't wait for the outcome, so callers do that themselves.
    /// </summary>
    private void Rename(string name, Action? look = null)
    {
        Hand.Tap("BtnModifyNickName");
        Hand.Wait(0.7f);
        look?.Invoke();
        Type(name);
        Hand.Tap("BtnConfirm");
    }

    /// <summary>
    /// Empties the field first, because typed characters would otherwise join the name already
    /// there.
    /// </summary>
    private void Type(string name)
    {
        Hand.Tap("m_InputField");
        ((InputField)Hand.WaitForNode("m_InputField")).Value = "";
        Hand.Type(name);
    }

    private void OpenSettings()
    {
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(0.7f);
    }

    /// <summary>
    /// Takes a share of the scroll range, 0 for one end and 0.5 for the middle. The frame
    /// afterwards lets the content move before something in it is tapped.
    /// </summary>
    private void ScrollTo(float position)
    {
        ((ScrollView)Hand.WaitForNode("m_Scroll")).NormalizedPosition = position;
        Hand.RunFrame();
    }
}
