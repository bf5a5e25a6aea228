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
        m_ViewParam.OnOpen(this);
    }

    /// <summary>Shows how the activity stands: whenever that changes, and when the page calls it at its opening.</summary>
    protected virtual void RefreshView()
    {
    }

    /// <summary>A button in the upper corner that tells how it goes.</summary>
    protected static Button Help(string name)
    {
        var button = new RoundButton("UserInfo/help", "", Theme.PaperLine, 56) { Name = "BtnHelp" };
        button.Clicked += () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, name);
        return button.At(0, 1, 22, -26);
    }

    protected void CloseForm() => m_ViewParam.ActivityContainerForm.Close();
}
