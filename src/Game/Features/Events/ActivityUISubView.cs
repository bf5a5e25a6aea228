namespace Vantry.Game;

/// <param name="OnOpen">Called when the page is visible.</param>
public sealed record ActivityUISubViewParam(
    GameFunctionType ActivityType,
    int ChildActivityId,
    ActivityContainerForm ActivityContainerForm,
    UINode Parent,
    Action<ActivityUISubView> OnOpen
);

/// <summary>
/// The page of an activity: a <see cref="ScenePage"/> that fills the screen. The fair's tabs cover its lower edge, <see cref="Foot"/> high.
/// </summary>
public abstract class ActivityUISubView : UISubViewLogic
{
    public const float Foot = 168;

    private Text? m_TimeLeft;
    private Func<int, string> m_FormatTime = TimeUtility.FormatNowLeftTime_DayCh;

    protected ActivityUISubView() => Stretch();

    protected ActivityUISubViewParam m_ViewParam { get; private set; } = null!;

    protected override void OnOpen(object? userData)
    {
        m_ViewParam = (ActivityUISubViewParam)userData!;
        AttachToParent(m_ViewParam.Parent);
        if (ActivityMgr.Instance.GetActivity(m_ViewParam.ActivityType) is { } activity)
        {
            activity.HideNewUnlockRedDot();
            WhileOpen.Follow(it => activity.Changed += it, it => activity.Changed -= it, RefreshView);
        }

        if (m_TimeLeft != null)
        {
            CountDown();
            WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => CountDown());
        }

        m_ViewParam.OnOpen(this);
    }

    /// <summary>
    /// Updates the page. Called after each change of the activity, as soon as no finger is down. Derived pages also call it when they open.
    /// </summary>
    protected virtual void RefreshView() { }

    /// <summary>A label with the activity's remaining time.</summary>
    protected UINode TimeLeft()
    {
        var pill = Ui.Pill(CurrencyType.SpeedUpTime.Picture, TimeUtility.SecondToHHMMSS(TimeUtility.LongSeconds), 40).Named("TimeLeft");
        m_TimeLeft = pill.GetInChildren<Text>();
        return pill;
    }

    /// <summary>Shows the remaining time in a text, after some words.</summary>
    protected Text TimeLeft(Text line)
    {
        m_TimeLeft = line;
        m_FormatTime = TimeUtility.FormatTimeLeft;
        return line;
    }

    /// <summary>Shows gains after an animation, or at once if the player leaves the page before it ends.</summary>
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

    /// <summary>The button in the upper corner that shows the rules.</summary>
    protected static Button Help(string name) => HelpButton.To(name).AtAnchor(0, 1, 22, -26);

    protected void CloseForm() => m_ViewParam.ActivityContainerForm.Close();

    private void CountDown()
    {
        if (ActivityMgr.Instance.GetActivity(m_ViewParam.ActivityType)?.Info is { EndTime: > 0 } info)
        {
            m_TimeLeft!.Value = m_FormatTime(info.EndTime);
        }
    }
}
