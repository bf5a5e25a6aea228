namespace Vantry.Game;

/// <summary>The weathers that can be called, with their prices and what grows in them.</summary>
public sealed class WeatherSummonForm : UGuiForm
{
    private const float c_ButtonPauseSeconds = 1.5f;

    private List<WeatherSummonListItemModel> m_Models = [];
    private ListView m_Adapter = null!;
    private UINode m_Hero = null!;
    private Text m_TxtStay = null!;
    private WeatherSummonCtrl? m_WeatherSummonCtrl;
    private bool m_BtnDelayFlag;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Weather/Title"), Scenery.Shore, 800) { Close = Close };
        page.Scene.Add(new UINode("Hero").As(out m_Hero).Stretched());
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Soft, 0.5f).As(out m_TxtStay),
                new ListView(
                    static () => new WeatherSummonListItemViewsHolder(),
                    (cell, index) => ((WeatherSummonListItemViewsHolder)cell).UpdataData(m_Models[index])
                )
                {
                    CellSize = new Vector2(0, 132),
                    ContentPadding = new Padding(4, 4),
                    Recycled = static cell => ((WeatherSummonListItemViewsHolder)cell).Clear(),
                }
                    .As(out m_Adapter)
                    .Flexible()
            )
        );

        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_WeatherSummonCtrl = userData as WeatherSummonCtrl;
        m_BtnDelayFlag = false;
        if (m_WeatherSummonCtrl is { ItemDef: var row })
        {
            m_Hero.Add(Ui.Hero(Ui.Picture(UIExtension.GetUIEntityAssetName(row.ID), 250), (int)row.Quality, 300).StandingAt(375, 470));
        }

        UpdateShowUI();
        Follow<GameTimeUpdateEventArgs>(UpdateShowUI);
        Follow<GainsAppliedEventArgs>(UpdateShowUI);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Adapter.SetCount(0);
        m_Models = [];
        m_Hero.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    // The called weather starts with the next hour. Weathers that aren't possible then are listed last.
    private void UpdateShowUI()
    {
        bool isNight = GameTimeMgr.Instance.NextTimeIsNight();
        m_Models = GameEntry
            .ConfigTable.Tables.DTWeatherCall.DataList.Where(static row => row.IfShow)
            .Select(row => new WeatherSummonListItemModel(row, isNight, ClickAction))
            .OrderBy(static model => model.IsUsable ? 0 : 1)
            .KeepPlaces(m_Models, static model => model.DRWeatherCall.ID);
        m_Adapter.SetCount(m_Models.Count, keepsPlace: true);
        m_TxtStay.Value = WeatherSummonListItemModel.Stay;
    }

    private void ClickAction(int callId)
    {
        if (m_BtnDelayFlag || m_WeatherSummonCtrl == null)
        {
            return;
        }

        m_BtnDelayFlag = true;
        WhileOpen.Delay(c_ButtonPauseSeconds, () => m_BtnDelayFlag = false);
        WeatherMgr.Instance.Notify_WEATHER_CALL(
            callId.ToString(CultureInfo.InvariantCulture),
            m_WeatherSummonCtrl.Info.ItemId,
            () =>
            {
                GameEntry.UI.OpenUIForm(UIFormId.WeatherSummonAnimForm, callId);
                Close();
                ThinkingAnalyticsMgr.WeatherCallResult(callId);
            }
        );
    }
}

/// <summary>A weather that can be called, and whether it is possible in the next hour.</summary>
public sealed record WeatherSummonListItemModel(DRWeatherCall DRWeatherCall, bool IsNight, Action<int> ClickAction)
{
    /// <summary>How long the weather will stay.</summary>
    public static string Stay => Texts.Get("UI/WeatherCall/Calling") + TimeUtility.SecondToHHMMSS(GameTimeMgr.Instance.SecondsOfCall);

    public bool IsUnlocked => ConditionMgr.Instance.IsMeetCondition(DRWeatherCall.UnlockCondition);

    /// <summary>Null if the weather isn't possible in the next hour.</summary>
    public DRWeather? Weather => WeatherRules.CalledWeather(DRWeatherCall, IsNight, TimeUtility.GetClientEpochTimestamp());

    public bool IsUsable => IsUnlocked && Weather != null;

    /// <summary>Why the weather can't be called; "" if it can.</summary>
    public string Obstacle
    {
        get
        {
            if (!IsUnlocked)
            {
                return ConditionMgr.Instance.GetConditionUnmetTip(DRWeatherCall.UnlockCondition, Texts.Get("UI/Weather/ThisWeather"));
            }

            if (Weather != null)
            {
                return "";
            }

            int weatherId = IsNight ? DRWeatherCall.NightWeather : DRWeatherCall.DayWeather;
            if (weatherId != 0)
            {
                return Texts.Get("UI/Weather/LimitWeather");
            }

            return Texts.Get(IsNight ? "UI/Weather/OnlyDay" : "UI/Weather/OnlyNight");
        }
    }
}

internal sealed class WeatherSummonListItemViewsHolder : UINode
{
    private readonly Image m_Icon;
    private readonly Text m_Name;
    private readonly Text m_Desc;
    private readonly Text m_LeftCount;
    private readonly UINode m_Mask;
    private readonly TextButton m_Btn;
    private readonly UIEntityAnchoring m_SpawnIcon = new();
    private WeatherSummonListItemModel m_CellModel = null!;

    public WeatherSummonListItemViewsHolder()
        : base("Call") =>
        this.With(
            Ui.Card().Stretched(),
            new Image().As(out m_Icon).FromTopLeft(12, 12, 106, 106),
            Ui.Padlock(44).As(out m_Mask).FromTopLeft(80, 76, 44, 44),
            Ui.Text("", Role.Heading).As(out m_Name).FromTopLeft(134, 12, 290, 38),
            Ui.Paragraph("", Role.Note).As(out m_Desc).FromTopLeft(134, 50, 264, 70),
            m_SpawnIcon.FromTopLeft(404, 24, 84, 84),
            Ui.Button("", Theme.Go, OnBtnDown).As(out m_Btn).FromTopLeft(508, 18, 150, 62),
            Ui.Text("", Role.Tiny, 0.5f).As(out m_LeftCount).FromTopLeft(508, 86, 150, 32)
        );

    private bool HasEnough =>
        GameResourceMgr.GetResourceNum(m_CellModel.DRWeatherCall.ConsumeItem.ID) >= m_CellModel.DRWeatherCall.ConsumeItem.Num;

    public void UpdataData(WeatherSummonListItemModel model)
    {
        m_CellModel = model;
        var row = model.DRWeatherCall;
        m_Name.Value = Texts.Get(row.KeyName);
        m_Icon.Sprite = Sprites.Get("WeatherIcon/" + row.IconPath);
        bool isBlocked = model.Obstacle != "";
        m_Mask.ActiveSelf = isBlocked;
        m_Desc.Value = isBlocked ? model.Obstacle : Texts.Get(row.KeyDesc);
        m_Icon.Alpha = isBlocked ? 0.5f : 1;

        // Weathers that aren't possible now also show what grows in them.
        if ((model.Weather ?? row.NightWeather_Ref ?? row.DayWeather_Ref) is { TianQiJiCreation: > 0 } weather)
        {
            m_SpawnIcon.Show(weather.TianQiJiCreation);
        }

        m_Btn.ShowPrice(row.ConsumeItem.ID, row.ConsumeItem.Num);
        m_Btn.Color = model.IsUsable && HasEnough ? Theme.Go : Theme.Off;
        m_LeftCount.Value = Texts.Get("Common/Remain", GameResourceMgr.GetResourceNum(row.ConsumeItem.ID));
    }

    public void Clear() => m_SpawnIcon.Clear();

    private void OnBtnDown()
    {
        var cost = m_CellModel.DRWeatherCall.ConsumeItem;
        if (m_CellModel.Obstacle != "")
        {
            TipsForm.ShowMessage(m_CellModel.Obstacle);
        }
        else if (HasEnough)
        {
            m_CellModel.ClickAction(m_CellModel.DRWeatherCall.ID);
        }
        else if (GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault(cost.ID) is { } currency)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TooFew, false, "", currency.Name);
        }
    }
}
