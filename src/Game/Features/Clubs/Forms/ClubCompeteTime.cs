/*
 * Counts down to the contest's begin while that is ahead and to its end after that, refreshed by
 * Show and by each timer tick.
 */
namespace Vantry.Game;

/// <summary>Shows the time until the contest begins or ends; hidden when it is over.</summary>
internal sealed class ClubCompeteTime : UINode
{
    private readonly Text timeDecs;
    private int _beginTime;
    private int _endTime;

    public ClubCompeteTime()
        : base(nameof(ClubCompeteTime), 236, 40)
    {
        Preferred = SizeDelta;
        var pill = Add(Ui.Pill(CurrencyType.SpeedUpTime.Picture, "", 40).Stretched());
        timeDecs = pill.GetInChildren<Text>()!;
        Scope.Subscribe<GameTimerTickingEventArgs>(_ => SetTimeText());
    }

    public void Show(int beginTime, int endTime)
    {
        _beginTime = beginTime;
        _endTime = endTime;
        SetTimeText();
    }

    private void SetTimeText()
    {
        bool isBefore = TimeUtility.JudgeTime(_beginTime);
        // Set in both directions, so a clock that hid itself when both times had passed comes back
        // when Show gets a later one.
        ActiveSelf = isBefore || TimeUtility.JudgeTime(_endTime);
        timeDecs.Value = isBefore
            ? Texts.Get("UI/GuildCompete/TimeToStart", TimeUtility.FormatNowLeftTime_DayCh(_beginTime))
            : Texts.Get("UI/GuildCompete/TimeToEnd", TimeUtility.FormatNowLeftTime_DayCh(_endTime));
    }
}
