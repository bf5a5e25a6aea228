namespace Vantry.Game;

// The player's data, the clock and the weather.
public abstract partial class MainForm
{
    private const float c_TipSeconds = 5;
    private const float c_TopListWidth = 292;
    private const float c_FoldedTopListWidth = 39;

    private readonly ItemAccessContent m_ItemAccessContent = new();
    private UINode m_HeadParent = null!;
    private UINode m_HeadFrameParent = null!;
    private UINode m_RareWeatherEffectObj = null!;
    private UINode m_TopScrollViewRectTrans = null!;
    private UINode m_UserDateRedTip = null!;
    private UINode m_WeatherTip = null!;
    private UINode m_BtnWeather = null!;
    private Image m_ImgVip = null!;
    private Image m_ImgClock = null!;
    private Image m_ImgWeatherIcon = null!;
    private Text m_TxtLevel = null!;
    private Text m_TxtVipLevel = null!;
    private Text m_TxtGameTime = null!;
    private Text m_TxtWeatherTip = null!;
    private Button m_TopBtnPackUp = null!;
    private Button m_TopBtnLayDown = null!;
    private int m_HeadUIEntityId;
    private int m_HeadFrameUIentityId;
    private Owned? m_WeatherTipSequence;

    // Without a plate, the weather's picture would look like a thing on the island.
    protected Surface WeatherPlate { get; } = new("Purse", Surfaces.Purse, 3) { IsPressTarget = true };

    /// <summary>The item that the current weather produces on the island.</summary>
    protected UINode WeatherProductParent { get; } = new("WeatherProduct", 38, 38);

    protected virtual void RefreshUserInfo()
    {
        var player = UserDataManager.Instance;
        RefreshUserPersonality(player.GetHeadId());
        RefreshUserPersonality(player.GetHeadFrameId());
        m_TxtLevel.Value = ToPlainText(player.GetLevel());
        m_UserDateRedTip.ActiveSelf = player.IsShowRedTip;
        RefreshUserVipLogo();
    }

    protected virtual void RefreshWeather()
    {
        if (WeatherMgr.Instance.CurrDRWeather is { } weather)
        {
            m_RareWeatherEffectObj.ActiveSelf = weather.Rare;
            m_ImgWeatherIcon.Sprite = Sprites.Get("WeatherIcon/" + weather.IconPath);
            m_TxtWeatherTip.Value = weather.Desc;
        }
    }

    protected static string ToPlainText(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <summary>Shows the currencies of this map.</summary>
    protected void OpenPurses(params ReadOnlySpan<CurrencyType> purses)
    {
        for (int i = 0; i < purses.Length; i++)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonCurrencyOrPropsColumn,
                new CommonCurrencyOrPropsColumnParam(
                    purses[i],
                    m_Top,
                    Vector2.UnitY,
                    Vector2.UnitY,
                    new Vector2(216 + i * 172, -39),
                    m_CommonCurrencyOrPropsColumns.Add
                )
            );
        }
    }

    /// <summary>Adds the display of an attribute, such as power or comfort. A tap shows how to get more of it.</summary>
    protected Text AddAttribute(CurrencyType type)
    {
        var purse = m_Top.Add(Purse(140, type.Picture, out var text, out _).AtAnchor(0, 1, 138, -72).Named($"{type}"));
        purse.Add(new Button("BtnAttribute").OnClicked(m_ItemAccessContent.ShowUI).Stretched());
        m_ItemAccessContent.SiblingIndex = m_Top.ChildCount - 1;
        return text;
    }

    private void BuildTopBar()
    {
        // The shade is larger than the bar, because the bar overshoots its place when it slides in.
        m_Top.Add(
            new Surface("TopShade", PaintShade, 0)
            {
                AnchorMin = new Vector2(0, 1),
                AnchorMax = Vector2.One,
                Pivot = new Vector2(0.5f, 1),
                SizeDelta = new Vector2(0, 190),
                AnchoredPosition = new Vector2(0, 40),
            }
        );
        var level = new Badge("", Theme.Title).Sized(54, 30).AtAnchor(0.5f, 0, 0, -8);
        m_TxtLevel = level.Label;
        m_Top.Add(
            new Button("BtnUserInfo")
                .OnClicked(OnBtnUserInfo)
                .Sized(104, 104)
                .AtAnchor(0, 1, 12, -12)
                .With(
                    new UINode().As(out m_HeadParent).Stretched(),
                    new UINode().As(out m_HeadFrameParent).Stretched(),
                    level,
                    new RedDot().As(out m_UserDateRedTip).AtAnchor(1, 1, -2, -2)
                )
        );
        m_Top.Add(new Image().As(out m_ImgVip).Sized(50, 50).AtAnchor(0, 1, 2, -8));
        m_ImgVip.Add(Ui.Text("", Role.Label, 0.5f).As(out m_TxtVipLevel).Sized(24, 24).AtAnchor(1, 0, 2, 0));
        BuildTopList();
        m_Top.Add(Ui.Card().OnEscape(HideWeatherTip).As(out m_WeatherTip).Hidden());
        m_WeatherTip.Add(Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtWeatherTip).Stretched(18, 14, 18, 14));
        m_Top.Add(m_ItemAccessContent);
    }

    private void BuildTopList()
    {
        var clock = Purse(190, "WeatherIcon/1", out m_TxtGameTime, out m_ImgClock);
        clock.IsPressTarget = true;
        if (AccountCtrl.Instance.IsOpenGM)
        {
            clock.Add(new Button("BtnClock").OnClicked(OnBtnClock).Stretched());
        }

        m_Top.Add(
            new UINode { ClipsChildren = true }
                .As(out m_TopScrollViewRectTrans)
                .Sized(c_TopListWidth, 56)
                .AtAnchor(0, 1, 318, -63)
        );
        m_TopScrollViewRectTrans.Add(clock.AtAnchor(0, 0.5f, 9));
        m_TopScrollViewRectTrans.Add(
            new Button()
                .OnClicked(OnBtnWeather)
                .As(out m_BtnWeather)
                .Sized(46, 56)
                .AtAnchor(0, 0.5f, 202)
                .With(
                    WeatherPlate.Sized(50, 38).AtAnchor(0, 0.5f, -2),
                    new Surface("Glow", Glow, 0).As(out m_RareWeatherEffectObj).Stretched(-4),
                    new Image().As(out m_ImgWeatherIcon).Stretched(0, 5, 0, 5)
                )
        );
        m_TopScrollViewRectTrans.Add(WeatherProductParent.AtAnchor(0, 0.5f, 248));
        m_Top.Add(Arrow("HUD/packLeft", OnTopBtnPackUp).As(out m_TopBtnPackUp));
        m_Top.Add(Arrow("HUD/layRight", OnTopBtnLayDown).As(out m_TopBtnLayDown).Hidden());
    }

    private static Button Arrow(string picture, Action clicked) =>
        new Button().OnClicked(clicked).Sized(36, 56).AtAnchor(0, 1, 281, -63).With(Ui.Picture(picture, 28).AtAnchor(0.5f, 0.5f));

    private static void PaintShade(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawRect(rect, Pen.VerticalGradient(rect, Theme.SeaDeep.Darken(0.5f).Fade(0.5f), Theme.SeaDeep.Fade(0)));

    private static void OnBtnUserInfo() => GameEntry.UI.OpenUIForm(UIFormId.UserInfoForm);

    private void TopBtnGroupOpen()
    {
        WhileOpen.Subscribe<UserVipLevelEventArgs>(_ => RefreshUserVipLogo());
        RefreshUserInfo();
        UpdateUIWeatherBtnShow();
        RefreshGameTime();
        HideWeatherTip();
        var attribute = MapMgr.Instance switch
        {
            { IsInGardenMap: true } => CurrencyType.Power,
            { IsInHomeMap: true } => CurrencyType.Comfort,
            _ => CurrencyType.None,
        };
        if (GameEntry.ConfigTable.Tables.DTItemCurrencyDef.GetOrDefault((int)attribute) is { } row)
        {
            m_ItemAccessContent.OnInitProduceItem(row);
        }
    }

    private void TopBtnGroupClose(bool isShutdown)
    {
        HideWeatherTip();
        if (!isShutdown)
        {
            GameEntry.UIEntity.TryCloseUIEntity(m_HeadUIEntityId);
            GameEntry.UIEntity.TryCloseUIEntity(m_HeadFrameUIentityId);
        }

        m_HeadUIEntityId = m_HeadFrameUIentityId = 0;
        m_ItemAccessContent.OnHide();
    }

    private void RefreshUserPersonality(int configId)
    {
        if (GameEntry.ConfigTable.Tables.DTUserPersonality.GetOrDefault(configId) is not { } row)
        {
            Log.Error($"用户个性配置表不存在配置id为 {configId} 的配置信息");
            return;
        }

        if (row.PersonalityType == UserPersonalityType.Head)
        {
            ShowPersonality(ref m_HeadUIEntityId, m_HeadParent, configId);
        }
        else if (row.PersonalityType == UserPersonalityType.HeadFrame)
        {
            ShowPersonality(ref m_HeadFrameUIentityId, m_HeadFrameParent, configId);
        }
    }

    private static void ShowPersonality(ref int uiEntityId, UINode parent, int configId)
    {
        GameEntry.UIEntity.TryCloseUIEntity(uiEntityId);
        uiEntityId = GameEntry.UIEntity.OpenUIEntity(configId, new UIEntityItemParam { configID = configId, parent = parent });
    }

    private void RefreshUserVipLogo() =>
        ShopManager.ChangeVipHead(
            m_ImgVip,
            m_TxtVipLevel,
            UserDataManager.Instance.UserPrivilegeVipLevel,
            isUserSelf: true,
            isNeedShowZeroLevel: false
        );

    private void OnUserLevelUpdate(UserLevelUpdateEventArgs e) => m_TxtLevel.Value = ToPlainText(e.Level);

    private void OnUserPersonalityUpdate(UserPersonalityUpdateEventArgs e)
    {
        if (e.IsEquip && e.UserPersonalityType != UserPersonalityType.Epithet)
        {
            RefreshUserPersonality(e.ConfigId);
        }
    }

    private void OnUserDataRedTipUpdate(UserDataRedTipUpdateEventArgs e) => m_UserDateRedTip.ActiveSelf = e.IsShowRedTip;

    private void RefreshGameTime()
    {
        m_TxtGameTime.Value = Texts.Get("Time/Name/Title") + Texts.Get("Time/Name/" + ToPlainText(GameTimeMgr.Instance.CurrentTime));
        m_ImgClock.Sprite = Sprites.Get(GameTimeMgr.Instance.IsDay ? "WeatherIcon/1" : "WeatherIcon/2");
    }

    private static void OnBtnClock() => GameEntry.UI.OpenUIForm(UIFormId.GMForm);

    private void UpdateUIWeatherBtnShow()
    {
        m_BtnWeather.ActiveSelf = WeatherMgr.Instance.IsUnlocked;
        RefreshWeather();
    }

    private void OnBtnWeather()
    {
        if (WeatherMgr.Instance.CurrDRWeather == null)
        {
            return;
        }

        if (m_WeatherTip.ActiveSelf)
        {
            HideWeatherTip();
            return;
        }

        const float width = 300;
        m_WeatherTip.Sized(width, m_TxtWeatherTip.Measure(width - 36).Y + 28).AtAnchor(0, 1, 392, -122);
        m_WeatherTip.ActiveSelf = true;
        m_WeatherTipSequence = Scope.Delay(c_TipSeconds, HideWeatherTip);
    }

    private void HideWeatherTip()
    {
        m_WeatherTipSequence?.End();
        m_WeatherTip.ActiveSelf = false;
    }

    private static void Glow(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawRect(rect, Pen.RadialGradient(rect.MidX, rect.MidY, rect.Width / 2, Theme.Lamp, Theme.Lamp.Fade(0)));

    private static Surface Purse(float width, string icon, out Text text, out Image picture)
    {
        var purse = new Surface("Purse", Surfaces.Purse, 3).Sized(width, 38);
        picture = purse.Add(Ui.Picture(icon, 46).AtAnchor(0, 0.5f, -9));
        text = purse.Add(Ui.Text("", Role.Label, 0.5f).Stretched(36, 0, 8));
        return purse;
    }
}
