namespace Vantry.Game;

/// <summary>The settings for merging elves and eggs.</summary>
public sealed class ElfMergeSettingForm : UGuiForm
{
    private Switch Tog_Elf5Merge = null!;
    private Switch Tog_UniversalMerge = null!;
    private bool isNeedElfListFormRefresh;

    private static SettingManager Settings => SettingManager.Instance;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/SetOptions/Synthesis"),
                    650,
                    400,
                    Ui.Column(
                        Row(
                            Texts.Get("UI/SetOptions/SynthesisFiveElf"),
                            Texts.Get("UI/SetOptions/SynthesisFiveElfDetails"),
                            new Switch().As(out Tog_Elf5Merge),
                            Settings.SetElfMerge5
                        ),
                        Row(
                            Texts.Get("UI/ElfMerge/SpareEggs"),
                            Texts.Get("UI/ElfMerge/SpareEggsDetails"),
                            new Switch().As(out Tog_UniversalMerge),
                            Settings.SetUniversalMerge
                        )
                    ),
                    Close
                )
                .FitHeight(220)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The toggles are set without firing their events, since the player hasn't changed anything.
        Tog_Elf5Merge.SetSilently(Settings.Elf_FiveMergerSetting);
        Tog_UniversalMerge.SetSilently(Settings.Universal_MergeSetting);
        isNeedElfListFormRefresh = false;
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown && isNeedElfListFormRefresh)
        {
            ElfListManager.Instance.ElfListFormRefresh(isNeedGetElfAllList: false, isNeedChangeQuality: false);
        }

        base.OnClose(isShutdown, userData);
    }

    private Surface Row(string name, string details, Switch toggle, Action<bool> set)
    {
        toggle.Changed += isOn =>
        {
            isNeedElfListFormRefresh = true;
            PlayUISound(0);
            set(isOn);
        };
        var words = Ui.Column(Ui.Text(name, Role.Body), Ui.Paragraph(details, Role.Soft));
        words.Gap = 2;
        return Ui.CardRow(130, words.Flexible(), toggle);
    }
}
