namespace Vantry.Game;

/// <param name="RefreshFormat">The text before the time; "" for the usual one.</param>
/// <param name="OnOpen">Called when the view is open, to place it.</param>
public readonly record struct CommonTimeViewParam(
    int CountdownEndTimeStamp,
    Action<CommonTimeView>? OnOpen,
    string RefreshFormat = "",
    Action? OnClickRefreshFunc = null,
    Action? OnCountDownEndFunc = null
);

/// <summary>A countdown that calls back at its end. It has a button to refresh something, if there is an action for that.</summary>
public sealed class CommonTimeView : UISubViewLogic
{
    private readonly Text m_TxtCountdown;
    private readonly TextButton m_ObjRefreshBtn;
    private int m_CountdownEndTimeStamp;
    private string m_RefreshFormat = "";
    private Action? m_OnClickRefreshFunc;
    private Action? m_OnCountDownEndFunc;
    private bool isEndCall;

    public CommonTimeView()
    {
        SizeDelta = Preferred = new Vector2(330, 44);
        Add(new Surface("Pill", PageSurfaces.Pill).Stretched());
        m_TxtCountdown = Add(Ui.Text("", Role.Note, 0.5f).Stretched(0, 0, 60));
        m_ObjRefreshBtn = Add(Ui.Button("↻", Theme.Calm, ClickRefreshBtn).Sized(50, 42).AtAnchor(1, 0.5f));
    }

    public void UpdateTimeStamp(int countdownEndTimeStamp, string refreshFormat)
    {
        m_CountdownEndTimeStamp = countdownEndTimeStamp;
        m_RefreshFormat = refreshFormat;
        Draw();
    }

    public void UpdateRefreshBtn(bool isShown)
    {
        m_ObjRefreshBtn.ActiveSelf = isShown;
        m_TxtCountdown.Stretched(12, 0, isShown ? 60 : 12);
    }

    protected internal override void OnOpen(object? userData)
    {
        var param = (CommonTimeViewParam)userData!;
        m_OnClickRefreshFunc = param.OnClickRefreshFunc;
        m_OnCountDownEndFunc = param.OnCountDownEndFunc;
        isEndCall = false;
        UpdateRefreshBtn(param.OnClickRefreshFunc != null);
        UpdateTimeStamp(param.CountdownEndTimeStamp, param.RefreshFormat);
        param.OnOpen?.Invoke(this);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => Draw());
    }

    private void ClickRefreshBtn() => m_OnClickRefreshFunc?.Invoke();

    private void Draw()
    {
        if (isEndCall || TimeUtility.JudgeTime(m_CountdownEndTimeStamp))
        {
            string label = m_RefreshFormat != "" ? m_RefreshFormat : Texts.Get("Common/RemainTime");
            m_TxtCountdown.Value = $"{label}{TimeUtility.FormatNowLeftTime_DayCh(m_CountdownEndTimeStamp)}";
            return;
        }

        isEndCall = true;
        m_OnCountDownEndFunc?.Invoke();
    }
}
