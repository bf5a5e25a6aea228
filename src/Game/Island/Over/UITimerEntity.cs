namespace Vantry.Game;

public sealed class UITimerEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    /// <summary>The colour of the bar, such as "#62C9BE".</summary>
    public string BgColor { get; set; } = "";
    public int StartTime { get; set; }
    public int EndTime { get; set; }
    public bool IsCountdown { get; set; }
    public Action? OnTimedComplete { get; set; }
    public Action<UITimerEntity>? OnShow { get; set; }
}

/// <summary>Shows how much time is left or has passed.</summary>
public sealed class UITimerEntity : EntityUI
{
    private const string c_Color = "#99DE68";

    private Bar m_ImgBar = null!;
    private Text m_TxtTimer = null!;
    private UITimerEntityData m_Data = null!;
    private int m_Seconds;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            new Bar(Theme.Go).Sized(132, 32).Named("Bar").AtAnchor(0.5f, 0.5f),
            Ui.Text("", Role.Label, 0.5f).Named("TxtTimer").AtAnchor(0.5f, 0.5f)
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_ImgBar = Find<Bar>("Bar");
        m_TxtTimer = Find<Text>("TxtTimer");
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_Data = (UITimerEntityData)userData!;
        m_Seconds = -1;
        m_ImgBar.Color = SKColor.Parse(m_Data.BgColor == "" ? c_Color : m_Data.BgColor);
        UpdataTimer();
        UpdateUISize();
        m_Data.OnShow?.Invoke(this);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        UpdataTimer();
        UpdateUISize();
    }

    protected override void UpdateUISize() => Rescale(1);

    public void UpdataTimer()
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        int total = m_Data.EndTime - m_Data.StartTime;
        if (now >= m_Data.EndTime)
        {
            m_Data.OnTimedComplete?.Invoke();
            HideSelf();
            return;
        }

        int seconds = m_Data.IsCountdown ? Math.Min(total, m_Data.EndTime - now) : Math.Max(0, now - m_Data.StartTime);
        if (seconds != m_Seconds)
        {
            m_Seconds = seconds;
            m_ImgBar.FillAmount = seconds / (float)total;
            m_TxtTimer.Value = TimeUtility.SecondToHHMMSS(seconds);
        }
    }
}
