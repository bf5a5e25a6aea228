namespace Vantry.Game;

/// <summary>Recommends merging five to players who keep merging three. It lies beside the play, and leaves by itself.</summary>
public sealed class MergeTipsForm : UGuiForm
{
    private const int countDown = 5;
    private const float c_BelowPurses = -136, c_Longer = 3;

    private Text countDownTipsText = null!;
    private int overTime;

    public override bool IsAside => true;

    protected override UINode Build() => PopUp(Ui.Panel().Sized(500, 222).At(0.5f, 1, 0, c_BelowPurses).With(
        Ui.Picture("Course/Five", 120).Put(22, 52, 120, 90),
        Ui.Column(Ui.Text(Texts.Get("UI/MergeHelp/Title2"), Role.Body), Ui.Paragraph(Texts.Get("UI/MergeHelp/Content2"), Role.Note)).Put(152, 30, 322, 132),
        Ui.Text("", Role.Soft, 0.5f).As(out countDownTipsText).Put(20, 168, 460, 26),
        new Button("clickMask") { Sound = 0 }.OnClicked(UIMaskClose).Over()));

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
        SettingManager.NormalMergeTipsPopTimes++;
        GuideManager.Instance.mergeTipTimes++;
        // It doesn't follow the player to other pages.
        WhileOpen.Subscribe(OpenUIFormSuccessEventArgs.EventId, (_, e) =>
        {
            if (((OpenUIFormSuccessEventArgs)e).UIForm is UGuiForm { IsAside: false, UIGroup.Name: nameof(UIGroupId.Default) })
            {
                GameEntry.UI.CloseUIForm(this);
            }
        });
    }

    private void ShowTime()
    {
        overTime++;
        countDownTipsText.Value = overTime < countDown ? Texts.Get("UIGuideTips/5Merge/CloseTips", countDown - overTime) : Texts.Get("UIGuideTips/5Merge/CloseTips2");
        if (overTime == countDown)
        {
            WhileOpen.EachFrame(CloseIfPressedBeside);
            WhileOpen.Delay(c_Longer, Close);
        }
    }
}
