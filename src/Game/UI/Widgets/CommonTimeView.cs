/*
 * Shows the time left until a timestamp and calls OnCountDownEnd when it has run out. OnOpen
 * subscribes to the game's timer tick and starts the countdown through UpdateTimeStamp, which a
 * caller can use later to set a new end; both lead to Refresh.
 */
namespace Vantry.Game;

/// <param name="RefreshFormat">The words around the time, with {0} in its place; none shows the time alone.</param>
public sealed record CommonTimeViewParam(
    UINode Parent, int CountdownEndTimeStamp, string RefreshFormat = "", Action? OnClickRefresh = null, Action? OnCountDownEnd = null);

/// <summary>A countdown, told once when it is over, with a button to refresh where there is something to refresh.</summary>
public sealed class CommonTimeView : UISubViewLogic
{
    private readonly Text m_TxtCountdown;
    private readonly FaceButton m_ObjRefreshBtn;
    private CommonTimeViewParam? m_Param;
    private int m_CountdownEndTimeStamp;
    /// <summary>
    /// Ticks go on after the end, and without this each would call OnCountDownEnd again.
    /// </summary>
    private bool isEndCall;

    public CommonTimeView()
    {
        SizeDelta = Preferred = new Vector2(320, 44);
        m_TxtCountdown = Add(Ui.Text("", Role.Note, 0.5f).Over(0, 0, 60));
        m_ObjRefreshBtn = Add(Ui.Button("↻", Theme.Calm, () => m_Param!.OnClickRefresh?.Invoke()).Sized(50, 42).At(1, 0.5f));
    }

    /// <summary>
    /// Needs an open view, as Refresh reads m_Param. An end that has already passed is told at
    /// once.
    /// </summary>
    public void UpdateTimeStamp(int countdownEndTimeStamp)
    {
        (m_CountdownEndTimeStamp, isEndCall) = (countdownEndTimeStamp, false);
        Refresh();
    }

    protected internal override void OnOpen(object? userData)
    {
        m_Param = (CommonTimeViewParam)userData!;
        PlaceIn(m_Param.Parent);
        m_ObjRefreshBtn.ActiveSelf = m_Param.OnClickRefresh != null;
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => Refresh());
        UpdateTimeStamp(m_Param.CountdownEndTimeStamp);
    }

    private void Refresh()
    {
        string time = TimeUtility.FormatNowLeftTime_DayCh(m_CountdownEndTimeStamp);
        string format = m_Param!.RefreshFormat;
        m_TxtCountdown.Value = format == "" ? time : string.Format(CultureInfo.InvariantCulture, format, time);
        if (!isEndCall && !TimeUtility.JudgeTime(m_CountdownEndTimeStamp))
        {
            // Set before the call, because the callback may start a new countdown through
            // UpdateTimeStamp, which clears it; set afterwards, it would silence that countdown's
            // end.
            isEndCall = true;
            m_Param.OnCountDownEnd?.Invoke();
        }
    }
}
