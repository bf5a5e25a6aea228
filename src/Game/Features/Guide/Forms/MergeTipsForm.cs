/*
 * Shows a window over which a stretched button closes the form, but only once a countdown has run
 * out. OnOpen resets the counter and schedules ShowTime, which advances it and rewrites the text.
 * UIMaskClose reads the same counter to decide whether a tap counts.
 */
namespace Vantry.Game;

/// <summary>
/// Recommends to merge five things at a time, if the player always merges three. The form can be closed after some seconds.
/// </summary>
public sealed class MergeTipsForm : UGuiForm
{
    private const int countDown = 5;

    private Text countDownTipsText = null!;
    private int overTime;

    protected override UINode Build() =>
        Ui.Stack(
                AnimatePanel(
                    Ui.Window(
                            Texts.Get("UI/MergeHelp/Title2"),
                            620,
                            640,
                            Ui.Column(
                                Ui.Box(0, 250, Ui.Picture("Course/Five", 400).AtAnchor(0.5f, 0.5f)),
                                Ui.Paragraph(Texts.Get("UI/MergeHelp/Content2"), Role.Body, 0.5f),
                                Ui.Text("", Role.Soft, 0.5f).As(out countDownTipsText)
                            )
                        )
                        .FitHeight(400)
                        .AddBehind(new ElfView(Species.OldStarlace, ElfBody.Idle, 270), -190, 176)
                        .AtAnchor(0.5f, 0.5f)
                ),
                new Button("clickMask") { Sound = 0 }
                    .OnClicked(UIMaskClose)
                    .Stretched()
            )
            .Stretched();

    public override void UIMaskClose()
    {
        // Taps during the countdown are dropped, not remembered, so the player has to tap again
        // afterwards.
        if (overTime >= countDown)
        {
            Close();
        }
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The direct ShowTime call below raises this to 0, so the text begins at 5; five more
        // calls bring it to 5, which unlocks closing.
        overTime = -1;
        ShowTime();
        WhileOpen.Repeat(1, ShowTime, countDown);
        SettingManager.NormalMergeTipsPopTimes++;
        GuideManager.Instance.mergeTipTimes++;
        Effects.PlayInForm("Common/CongratEff", this, new Vector2(0, 100));
    }

    private void ShowTime()
    {
        overTime++;
        // At overTime 2 the text gets 5 - 2 = 3.
        countDownTipsText.Value =
            overTime < countDown ? Texts.Get("UIGuideTips/5Merge/CloseTips", countDown - overTime) : Texts.Get("Common/TapToGoOn");
    }
}
