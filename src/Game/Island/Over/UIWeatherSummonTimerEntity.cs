namespace Vantry.Game;

public sealed class UIWeatherSummonTimerEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation)
{
    public Action<UIWeatherSummonTimerEntity>? OnShow { get; set; }
}

/// <summary>Shows when the called weather begins, and then how long it lasts.</summary>
public sealed class UIWeatherSummonTimerEntity : EntityUI
{
    private enum Icon
    {
        None,
        Current,
        Next,
    }

    private Bar m_ImgBar = null!;
    private Text m_TxtTimer = null!;
    private Image m_ImgIcon = null!;
    private Icon m_showIconFlag;
    private bool m_IsOver;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            Ui.Bar(Theme.Calm, 240, 34).Named("Bar").AtAnchor(0.5f, 0.5f),
            Ui.Text("", Role.Label, 0.5f).Named("TxtTimer").Sized(190, 34).AtAnchor(0.5f, 0.5f, 10),
            Ui.Picture("WeatherIcon/1", 56).Named("Icon").AtAnchor(0.5f, 0.5f, -122)
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_ImgBar = Find<Bar>("Bar");
        m_TxtTimer = Find<Text>("TxtTimer");
        m_ImgIcon = Find<Image>("Icon");
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        m_showIconFlag = Icon.None;
        m_IsOver = false;
        UpdataTimer();
        UpdateUISize();
        ((UIWeatherSummonTimerEntityData)userData!).OnShow?.Invoke(this);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        UpdataTimer();
        UpdateUISize();
    }

    protected override void UpdateUISize() => Rescale(1);

    public void UpdataTimer()
    {
        if (m_IsOver)
        {
            return;
        }

        var weather = WeatherMgr.Instance;
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        int start = weather.SummonNextWeatherStartTime;
        int end = weather.SummonNextWeatherEndTime;
        if (end < now)
        {
            m_IsOver = true;
            weather.JudgeAndShowWeatherSummonUITimer();
            return;
        }

        bool isStartSummon = now >= start;
        if (isStartSummon && m_showIconFlag != Icon.Next)
        {
            if (m_showIconFlag == Icon.Current)
            {
                weather.PlayWeatherSummonEntityAnim();
            }

            ShowIcon(Icon.Next, GameEntry.ConfigTable.Tables.DTWeather.GetOrDefault(weather.SummonNextWeatherId));
        }
        else if (!isStartSummon && m_showIconFlag == Icon.None)
        {
            ShowIcon(Icon.Current, weather.CurrDRWeather);
        }

        int left = (isStartSummon ? end : start) - now;
        m_ImgBar.FillAmount = 1 - left / (float)Math.Max(1, end - start);
        m_TxtTimer.Value =
            Texts.Get(isStartSummon ? "UI/WeatherCall/Calling" : "UI/WeatherCall/ReadyCall") + TimeUtility.SecondToHHMMSS(left);
    }

    private void ShowIcon(Icon flag, DRWeather? weather)
    {
        m_showIconFlag = flag;
        if (weather != null)
        {
            m_ImgIcon.Sprite = Sprites.Get("WeatherIcon/" + weather.IconPath);
        }
    }
}
