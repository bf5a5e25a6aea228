using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>A test of something that comes and goes: it begins, is looked at, and ends.</summary>
public abstract class EventTest : PlayTest
{
    private DaySnapshot? m_Diary;
    private int m_Looks;

    /// <summary>It begins while the player is there.</summary>
    protected T BeginEvent<T>()
        where T : ActivityBase
    {
        var activity = ActivityMgr.Instance.Get<T>();
        if (!activity.IsUnlock)
        {
            WallClock.Skip(TimeSpan.FromSeconds(activity.Info!.StartTime - TimeUtility.GetClientEpochTimestamp() - 3));
        }

        Hand.WaitFor("its beginning", () => activity.IsUnlock);
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        m_Diary = new DaySnapshot($"{activity.ActivityType}", () => Hand);
        return activity;
    }

    /// <summary>Shows its page, and remembers what is seen there.</summary>
    /// <param name="restless">Words that differ each time.</param>
    protected void OpenEventPage(ActivityBase activity, params string[] restless)
    {
        // Whoever merges that much may have entered a ranking, which says so.
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        GameEntry.UI.OpenUIForm(UIFormId.ActivityRegularContainerForm, new ActivityBaseViewParam(activity.ActivityType));
        Hand.Wait(1);
        RecordPage(restless);
    }

    protected void RecordPage(params string[] restless) =>
        m_Diary!.RecordForm($"{++m_Looks}", UIFormId.ActivityRegularContainerForm, restless);

    /// <summary>Its time runs out while the player is there.</summary>
    protected void EndEvent(ActivityBase activity)
    {
        m_Diary!.AssertSame();
        WallClock.Skip(TimeSpan.FromSeconds(activity.Info!.EndTime - TimeUtility.GetClientEpochTimestamp() - 3));
        Hand.WaitFor("its end", () => !activity.IsUnlock);
        Hand.Wait(2);
        Assert.False(activity.IsUnlock);
        Assert.Empty(Errors);
    }
}
