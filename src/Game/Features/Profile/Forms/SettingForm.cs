/*
 * Builds the settings window and ties each switch to a pair of functions: one reads the current
 * state, the other runs when the player changes the switch. Build creates the switches through
 * CreateSwitch, which records each one with its reader, and OnOpen goes through that list to bring
 * the switches in line with the settings. Resolution and language take a longer path: they ask for
 * confirmation first, and a refusal puts the control back. The language tabs follow the order of
 * the language table, so an index found in the table also selects the tab.
 */
namespace Vantry.Game;

/// <summary>The player's settings, and links to the legal texts.</summary>
public sealed class SettingForm : UGuiForm
{
    private const string c_TermPrefix = "UI/SetOptions/";
    private const float c_RowHeight = 98;
    /// <summary>
    /// The frame rate switch shows on for exactly this value and off for any other, and writes one
    /// of these two values when it is changed.
    /// </summary>
    private const int c_HighFrameRate = 60;
    private const int c_LowFrameRate = 30;

    /// <summary>
    /// Languages creates one tab per entry in this order, and ShowLanguage uses the position found
    /// here as an index into the tabs. The language in use must therefore have an entry.
    /// </summary>
    private static readonly (Language Language, string Name)[] s_Languages =
    [
        (Language.English, "English"),
        (Language.ChineseSimplified, "简体中文"),
        (Language.ChineseTraditional, "繁體中文"),
        (Language.Korean, "한국어"),
    ];

    /// <summary>
    /// Filled by CreateSwitch during Build and read at each opening. A switch made in another way
    /// would not be brought up to date by OnOpen.
    /// </summary>
    private readonly List<(Switch Switch, Func<bool> IsOn)> m_Switches = [];
    /// <summary>
    /// Parallel to s_Languages: the tab at index 2 belongs to the entry at index 2.
    /// </summary>
    private readonly List<Tab> m_Languages = [];
    private ScrollView m_Scroll = null!;
    /// <summary>
    /// Kept in a field because OnResolution has to turn the switch back when the player declines.
    /// </summary>
    private Switch Tog_Resolution = null!;
    private Text VersionID = null!;

    private static SettingManager Settings => SettingManager.Instance;

    protected override UINode Build()
    {
        // Must come before BuildOptions, which puts this field into a row and would otherwise pass
        // on a null.
        Tog_Resolution = CreateSwitch(nameof(Tog_Resolution), static () => SettingManager.ResolutionSetting, OnResolution);
        return AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/SetOptions/Title"),
                    690,
                    1170,
                    Ui.Column(
                        BuildOptions().As(out m_Scroll).Flexible(),
                        Ui.Row(
                                Ui.Button(Texts.Get("UI/Agreement/Title"), Theme.Calm, OnBtnUserAgreement)
                                    .Named("BtnUserAgreement")
                                    .Flexible(),
                                Ui.Button(Texts.Get("UI/Privacy/Title"), Theme.Calm, OnBtnPrivacyPolicy)
                                    .Named("BtnPrivacyPolicy")
                                    .Flexible()
                            )
                            .Sized(0, 62),
                        Ui.Row(
                                Ui.Button(Texts.Get("UI/HelpDesk/Title"), Theme.Calm, OnBtnAIHelp).Named("BtnAIHelp").Flexible(),
                                Ui.Button(Texts.Get("UI/SetOptions/ClearFiles"), Theme.Stop, OnBtnClearStoage)
                                    .Named("BtnClearStoage")
                                    .Flexible()
                            )
                            .Sized(0, 62),
                        Ui.Text("", Role.Tiny, 0.5f).As(out VersionID)
                    ),
                    OnPanelClose
                )
                .AtAnchor(0.5f, 0.5f)
        );
    }

    /// <summary>
    /// Both audio switches work with inverted values: they show on when the sound group is not
    /// muted, and write !isOn, so turning music on sets BGMusicSetting to false. The other switches
    /// pass their state on unchanged, except the frame rate, which becomes 60 or 30.
    /// </summary>
    private ScrollView BuildOptions() =>
        Ui.Scroll(
            Heading("Audio"),
            Row(
                "AudioSound",
                CreateSwitch("Tog_AudioPic", static () => IsHeard("Sound"), static isOn => SettingManager.AudioSetting = !isOn)
            ),
            Row(
                "AudioBgm",
                CreateSwitch("Tog_BGMusic", static () => IsHeard("Music"), static isOn => SettingManager.BGMusicSetting = !isOn)
            ),
            Heading("Language"),
            Languages(),
            Heading("Quality"),
            Row("QualityResolution", Tog_Resolution),
            Row(
                "QualityFrameRate",
                CreateSwitch(
                    "Tog_FrameRate",
                    static () => SettingManager.FrameRateSetting == c_HighFrameRate,
                    static isOn => SettingManager.FrameRateSetting = isOn ? c_HighFrameRate : c_LowFrameRate
                )
            ),
            Row("QualityGridDisplay", CreateSwitch("Tog_MeshPic", static () => SettingManager.MeshSetting, OnMesh)),
            Heading("Synthesis"),
            Row("SynthesisFiveObject", CreateSwitch("Tog_5MergerPic", static () => Settings.Five_MergerSetting, Settings.SetMerge5)),
            Row(
                "SynthesisContinuous",
                CreateSwitch("Tog_Continuous_Merger", static () => Settings.Continuous_MergerSetting, Settings.SetContinuousMerge)
            ),
            Row("SynthesisCover", CreateSwitch("Tog_Cover_Merger", static () => Settings.Cover_MergerSetting, Settings.SetCoverMerge)),
            Row(
                "SynthesisQuantityDisplay",
                CreateSwitch("Tog_Merger_Num", static () => Settings.Merger_NumSetting, Settings.SetShowMergeCount)
            ),
            Row("SynthesisFiveElf", CreateSwitch("Tog_Elf_FiveMerger", static () => Settings.Elf_FiveMergerSetting, Settings.SetElfMerge5)),
            Row("ActiveCollect", CreateSwitch("Tog_AutoCollect", static () => Settings.Elf_AutoCollect, Settings.SetAutoHarvest)),
            Row("MagnetButton", CreateSwitch("Tog_Magnet_BtnShow", static () => Settings.Magnet_BtnShowSetting, Settings.SetMagnetBtnShow)),
            Row(
                "BackpackButton",
                CreateSwitch("Tog_Backpack_BtnShow", static () => Settings.Backpack_BtnShowSetting, Settings.SetBackpackBtnShow)
            )
        );

    protected override void OnInit(object? userData)
    {
        // The lines below use m_Scroll and VersionID, which Build assigns, so Build has to be done
        // by the time this call returns.
        base.OnInit(userData);
        // Leaves room for the scroll bar.
        ((LinearBox)m_Scroll.Content).Padding = new Padding(2, 2, 16, 8);
        VersionID.Value = Texts.Get("Common/Version", PackageConfigurationManager.Instance.GetVer_Ex());
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The switches are set without firing their events, because some show a temporary state, such as during a guide, which must not be
        // stored.
        m_Switches.ForEach(static each => each.Switch.SetSilently(each.IsOn()));
        // Runs at each opening too, because the selected tab must match the language in use and
        // not an earlier choice.
        ShowLanguage();
        m_Scroll.Offset = 0;
    }

    /// <summary>
    /// Asks the sound group itself and not SettingManager, so the switch shows what the player
    /// really hears.
    /// </summary>
    private static bool IsHeard(string soundGroupName) => !GameEntry.Sound.IsMuted(soundGroupName);

    private void OnPanelClose() => Close();

    private static void OnBtnUserAgreement() => OpenAgreement(UserAgreementAndPrivacyPolicyFormParam.UserAgreement);

    private static void OnBtnPrivacyPolicy() => OpenAgreement(UserAgreementAndPrivacyPolicyFormParam.PrivacyPolicy);

    private static void OnBtnAIHelp() => GameEntry.ServiceLinkManager.OpenCustomerService();

    private static void OpenAgreement(int mode) =>
        GameEntry.UI.OpenUIForm(UIFormId.UserAgreementAndPrivacyPolicyForm, new UserAgreementAndPrivacyPolicyFormParam { Mode = mode });

    /// <summary>
    /// The cache is cleared only from the confirm callback. No cancel callback is given, since
    /// there is no control to put back.
    /// </summary>
    private static void OnBtnClearStoage() =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Title = Texts.Get("Common/Tips"),
                Message = Texts.Get("UI/SetOptions/FilesGoAtStart"),
                OnClickConfirm = static _ => GameEntry.Resource.ClearCache(),
            }
        );

    private static void OnMesh(bool isOn)
    {
        // UpdateCheckerboard gets no argument, so the setting has to be written before the call
        // for the new value to count.
        SettingManager.MeshSetting = isOn;
        TileMgr.Instance.UpdateCheckerboard();
    }

    // The new resolution only applies after a restart.
    private void OnResolution(bool isOn)
    {
        // The switch already shows the new state here, while the setting still holds the old one.
        // If both agree, there is nothing to ask.
        if (isOn != SettingManager.ResolutionSetting)
        {
            // With the setting at false, a tap gives isOn = true. Confirming stores true, which
            // the switch already shows; declining sets the switch to false silently, so this
            // method does not run again and ask a second time.
            OpenConfirmDialog(
                Texts.Get("UI/SetOptions/AtNextStart"),
                () => SettingManager.ResolutionSetting = isOn,
                () => Tog_Resolution.SetSilently(!isOn)
            );
        }
    }

    private void OnLanguage(Language language, string name)
    {
        // Selecting the language in use asks nothing and restarts nothing.
        if (language != GameEntry.Localization.Language)
        {
            // Nothing is changed until the player confirms, so on refusal ShowLanguage still finds
            // the old language and selects its tab again.
            OpenConfirmDialog(
                Texts.Get("UI/SetOptions/LanguageRestart", name),
                () =>
                {
                    // Stored before the shutdown, because the choice has to outlive the restart.
                    SettingManager.LanguageSetting = language;
                    GameEntry.Shutdown(ShutdownType.Restart);
                },
                ShowLanguage
            );
        }
    }

    /// <summary>
    /// Asks a question with two outcomes. The cancel button and the close button both run the
    /// cancelled action, so either way of declining resets the control that the player touched.
    /// </summary>
    private static void OpenConfirmDialog(string message, Action confirmed, Action cancelled) =>
        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("Common/Tips"),
                Message = message,
                OnClickConfirm = _ => confirmed(),
                OnClickCancel = _ => cancelled(),
                OnBtnClickClose = _ => cancelled(),
            }
        );

    /// <summary>
    /// Looks up the position of the current language in s_Languages and selects the tab at that
    /// position. The silent call keeps OnLanguage from running, which matters both at opening and
    /// after a refusal.
    /// </summary>
    private void ShowLanguage() =>
        m_Languages[Array.FindIndex(s_Languages, static each => each.Language == GameEntry.Localization.Language)].SetSilently(true);

    private LinearBox Languages()
    {
        // One group is shared by the tabs of the row, which makes them alternatives to each other.
        var group = new ToggleGroup();
        var row = Ui.Row().Sized(0, 72);
        foreach (var (language, name) in s_Languages)
        {
            var tab = row.Add(
                new Tab(name) { Group = group }
                    .Named($"Language{language}")
                    .Flexible()
            );
            // Added in the order of the loop, which keeps the list parallel to s_Languages.
            m_Languages.Add(tab);
            // The event also reports a tab being switched off. Only the tab switched on may ask
            // for the restart, or one choice could raise two questions.
            tab.Changed += isOn =>
            {
                if (isOn)
                {
                    OnLanguage(language, name);
                }
            };
        }

        return row;
    }

    /// <summary>
    /// Creates a switch, connects its handler and records its reader, so a new setting needs only
    /// one call here to be refreshed by OnOpen. The reader is not called yet: until the form opens,
    /// the switch has its default state.
    /// </summary>
    private Switch CreateSwitch(string name, Func<bool> isOn, Action<bool> changed)
    {
        var toggle = new Switch().Named(name);
        toggle.Changed += changed;
        m_Switches.Add((toggle, isOn));
        return toggle;
    }

    private static Text Heading(string term) => Ui.Text(Texts.Get(c_TermPrefix + term), Role.Heading, 0.5f).Sized(0, 48);

    /// <summary>
    /// Derives both texts from one term: "AudioBgm" reads "UI/SetOptions/AudioBgm" for the name and
    /// "UI/SetOptions/AudioBgmDetails" for the small text below it. A new row needs both entries.
    /// </summary>
    private static Surface Row(string term, Switch toggle)
    {
        var texts = Ui.Column(Ui.Text(Texts.Get(c_TermPrefix + term)), Ui.Paragraph(Texts.Get(c_TermPrefix + term + "Details"), Role.Tiny))
            .Flexible();
        texts.Gap = 2;
        return Ui.CardRow(c_RowHeight, texts, toggle);
    }
}
