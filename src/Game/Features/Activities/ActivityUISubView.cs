namespace Vantry.Game;

/// <param name="OnOpen">It can be seen now.</param>
public sealed record ActivityUISubViewParam(GameFunctionType ActivityType, int ChildActivityId, ActivityContainerForm ActivityContainerForm, UINode Parent,
    Action<ActivityUISubView> OnOpen);

/// <summary>
/// The page of an activity: a <see cref="Place"/> that fills the screen. The fair's tabs lie before its foot, <see cref="Foot"/> high.
/// </summary>
public abstract class ActivityUISubView : UISubViewLogic
{
    public const float Foot = 168;

    private Text? m_TimeLeft;
    private Func<int, string> m_TellTime = TimeUtility.FormatNowLeftTime_DayCh;

    protected ActivityUISubView() => Stretch();

    protected ActivityUISubViewParam m_ViewParam { get; private set; } = null!;

    protected internal override void OnOpen(object? userData)
    {
        m_ViewParam = (ActivityUISubViewParam)userData!;
        PlaceIn(m_ViewParam.Parent);
        if (ActivityMgr.Instance.GetActivity(m_ViewParam.ActivityType) is { } activity)
        {
            activity.HideNewUnlockRedDot();
            activity.Changed += RefreshView;
            WhileOpen.OnEnd(() => activity.Changed -= RefreshView);
        }
        if (m_TimeLeft != null)
        {
            CountDown();
            WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => CountDown());
        }
        m_ViewParam.OnOpen(this);
    }

    /// <summary>Shows how the activity stands: whenever that changes, and when the page calls it at its opening.</summary>
    protected virtual void RefreshView()
    {
    }

    /// <summary>How long it still goes on.</summary>
    protected UINode TimeLeft()
    {
        var pill = Ui.Pill("Item/Currency/53", "00d 00h", 40).Named("TimeLeft");
        m_TimeLeft = pill.GetBelow<Text>();
        return pill;
    }

    /// <summary>The same in a line of text, with words before it.</summary>
    protected Text TimeLeft(Text line)
    {
        (m_TimeLeft, m_TellTime) = (line, TimeUtility.TellLeft);
        return line;
    }

    /// <summary>Shows gains after the pictures that lead there. Whoever leaves those sees them all the same.</summary>
    protected void ShowAfter(float seconds, CommonMap.RESOURCE? gains, Action? then = null)
    {
        bool isShown = false;
        void Show()
        {
            if (!isShown)
            {
                isShown = true;
                m_ViewParam.ActivityContainerForm.SetMask(false);
                RewardInfoManager.Show(gains, then);
            }
        }
        if (!Available)
        {
            Show();
            return;
        }
        m_ViewParam.ActivityContainerForm.SetMask(true);
        WhileOpen.OnEnd(Show);
        WhileOpen.Delay(seconds, Show);
    }

    /// <summary>A button in the upper corner that tells how it goes.</summary>
    protected static Button Help(string name) => HelpButton.To(name).At(0, 1, 22, -26);

    protected void CloseForm() => m_ViewParam.ActivityContainerForm.Close();

    private void CountDown()
    {
        if (ActivityMgr.Instance.GetActivity(m_ViewParam.ActivityType)?.Info is { EndTime: > 0 and var end })
        {
            m_TimeLeft!.Value = m_TellTime(end);
        }
    }
}
