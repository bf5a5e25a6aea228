namespace Vantry.Game;

/// <summary>The main form of the island.</summary>
public sealed partial class MergeMainForm : MainForm
{
    private ItemTags m_Tags = null!;
    private Text m_TxtPower = null!;
    private int m_WeatherProductUIEntityId;

    protected override UINode Build()
    {
        var form = base.Build();
        m_TxtPower = AddAttribute(CurrencyType.Power);
        BuildInfoBarButtons();
        m_Tags = new ItemTags(InfoBarTags, InfoBarPanel, MainTaskTrans.Height + 14);
        return form;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        OpenPurses(CurrencyType.Gold, CurrencyType.Wood, CurrencyType.Diamond);
        WhileOpen.Subscribe<ElfPowerUpdateEventArgs>(_ => OnElfPowerUpdate());
        // The buttons depend on the gold and on idle elves, which change while an item is selected.
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => ShowButtons());
        WhileOpen.Subscribe<PutItemInBackpackEventArgs>(OnPutItemInBackpack);
        WhileOpen.Subscribe<ActivityDropEventArgs>(OnPutActivityResInBackpack);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        GameEntry.UIEntity.TryCloseUIEntity(m_WeatherProductUIEntityId);
        m_WeatherProductUIEntityId = 0;
        base.OnClose(isShutdown, userData);
    }

    protected override void RefreshUserInfo()
    {
        base.RefreshUserInfo();
        OnElfPowerUpdate();
    }

    protected override void RefreshWeather()
    {
        if (WeatherMgr.Instance.CurrDRWeather is not { } weather)
        {
            return;
        }

        base.RefreshWeather();
        GameEntry.UIEntity.TryCloseUIEntity(m_WeatherProductUIEntityId);
        // Some kinds of weather produce nothing.
        m_WeatherProductUIEntityId =
            weather.TianQiJiCreation == 0
                ? 0
                : GameEntry.UIEntity.OpenUIEntity(
                    weather.TianQiJiCreation,
                    new UIEntityItemParam { configID = weather.TianQiJiCreation, parent = WeatherProductParent }
                );
        WeatherPlate.SizeDelta = new Vector2(m_WeatherProductUIEntityId == 0 ? 50 : 92, 38);
    }

    public static void OpenDialogOprtionForm() => OpenStory(UIFormId.DialogOptionsForm);

    public static void OpenSpecImageTextForm() => OpenStory(UIFormId.SpecImageTextForm);

    public static void OpenBlackImageTextForm() => OpenStory(UIFormId.BlackImageTextForm);

    private static void OpenStory(UIFormId form) => GameEntry.UI.OpenUIForm(form, new PlotStoryParams(PlotStoryMode.OverMap, Story.Note));

    private void OnElfPowerUpdate() => m_TxtPower.Value = ToPlainText(UserDataManager.Instance.GetElfPower());
}
