namespace Vantry.Game;

/// <summary>
/// Recommends merging five to players who keep merging three, on a card above the map, on which they can play on. After a few seconds any touch closes it.
/// </summary>
public sealed class MergeTipsForm : UGuiForm
{
    private const int countDown = 5;
    private const float c_Picture = 270;

    private Text countDownTipsText = null!;
    private int overTime;

    protected override UINode Build()
    {
        var words = Ui.Column(Ui.Text(Texts.Get("UI/MergeHelp/Title2"), Role.Heading), Ui.Paragraph(Texts.Get("UI/MergeHelp/Content2"), Role.Note),
            Ui.Text("", Role.Tiny).As(out countDownTipsText));
        words.Main = Align.Center;
        var card = new Button("clickMask") { Sound = 0 }.OnClicked(UIMaskClose).Sized(700, 236).At(0.5f, 1, 0, -130)
            .With(Ui.Card(true).Over(), Ui.Picture("Course/Five", c_Picture).At(0, 0.5f, 16), words.Over(c_Picture + 30, 14, 26, 14));
        var form = new UINode("Tip").With(PopUp(card));
        form.Stretch();
        return form;
    }

    public override void UIMaskClose()
    {
        if (overTime >= countDown)
        {
            Close();
        }
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        overTime = -1;
        ShowTime();
        WhileOpen.Repeat(1, ShowTime, countDown);
        WhileOpen.Subscribe<ScreenInputEventArgs>(_ => UIMaskClose());
        // The card is about the map, so it doesn't cover other forms, nor stand beside a guide.
        WhileOpen.EachFrame(() => targetObject!.ActiveSelf = GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog) && !GuideManager.Instance.IsGuideRunning);
        SettingManager.NormalMergeTipsPopTimes++;
        GuideManager.Instance.mergeTipTimes++;
    }

    private void ShowTime()
    {
        overTime++;
        countDownTipsText.Value = overTime < countDown ? Texts.Get("UIGuideTips/5Merge/CloseTips", countDown - overTime) : Texts.Get("UIGuideTips/5Merge/CloseTips2");
    }
}
