namespace Vantry.Game;

/// <summary>The menu around an item with stars on the map: its functions, and the way to the next star.</summary>
public sealed class StarUpForm : UGuiForm
{
    private const float c_CameraTime = 0.4f;
    private const float c_CameraOffset = 5;

    private StarUpCtrl m_StarUpCtrl = null!;
    private Text m_TxtTitle = null!;
    private RoundButton m_BtnInteractive = null!;
    private RoundButton m_BtnMinigame = null!;
    private RoundButton m_BtnSummonWeather = null!;
    private RoundButton m_BtnEffectGain = null!;
    private TextButton m_BtnStarUp = null!;
    private float m_StartCameraZoom;
    private bool m_IsPlayingAnim;

    /// <summary>Whether the camera moves to the item and back.</summary>
    public bool m_PlayFormAnim { get; set; } = true;

    private StarUpInfo Info => m_StarUpCtrl.Info;
    private int Star => m_StarUpCtrl.StarUpDef.Star;

    protected override UINode Build()
    {
        var panel = Ui.Panel().Sized(700, 312).AtAnchor(0.5f, 0, 0, 24);
        var row = panel.Add(
            Ui.Row(
                    new RoundButton("ItemStarUp/xj_gnan_2", "", Theme.Title).As(out m_BtnInteractive).OnClicked(OnBtnInteractive),
                    new RoundButton("MainUI/main_cbl_rk_4", "", Theme.Go).As(out m_BtnMinigame).OnClicked(OnBtnMinigame),
                    new RoundButton("ItemStarUp/xj_gnan_1", "", Theme.Calm).As(out m_BtnSummonWeather).OnClicked(OnBtnSummonWeather),
                    new RoundButton("ItemStarUp/xj_gnan_4", Texts.Get("UI/StarUp/Gifts"), Theme.Buy)
                        .As(out m_BtnEffectGain)
                        .OnClicked(OnBtnEffectGain),
                    new RoundButton("HUD/help", Texts.Get("UI/StarUp/Stars"), Theme.Calm)
                        .Named("BtnStarUpDetail")
                        .OnClicked(OnBtnStarUpDetail)
                )
                .Named("Buttons")
                .Stretched(20, 172, 20, 46)
        );
        // Some names need two lines.
        foreach (var button in row.Children.OfType<RoundButton>())
        {
            button.Label.Style = Ui.StyleOf(Role.Note) with { Align = 0.5f, Wraps = true };
            button.Label.Sized(118, 56).AtAnchor(0.5f, 0, 0, -56);
        }

        row.Gap = 50;
        row.MainAlign = Align.Center;
        panel.Add(
            Ui.Button(Texts.Get("UI/StarUp/Title"), Theme.Go, OnBtnStarUp, CurrencyType.Exp.Picture)
                .Costless()
                .As(out m_BtnStarUp)
                .Sized(380, 76)
                .AtAnchor(0.5f, 0, 0, 26)
        );
        var ribbon = Ui.Ribbon("", 480, Theme.BannerSize).AtAnchor(0.5f, 0, 0, 304);
        m_TxtTitle = ribbon.GetInChildren<Text>()!;
        return new UINode("Content").Stretched().With(new Button("Behind").OnClicked(Close).OnEscape().Stretched(), panel, ribbon);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_StarUpCtrl = (StarUpCtrl)userData!;
        m_StartCameraZoom = Camera.Main.OrthographicSize;
        m_TxtTitle.Value = m_StarUpCtrl.ItemCtrl?.ItemDef.Name ?? "";
        m_BtnEffectGain.ActiveSelf = Info.StarUpDefs.Any(static star => star.RewardRights.Count > 0);
        m_BtnStarUp.ActiveSelf = Star < Info.StarUpDefs.Count;
        Show(m_BtnInteractive, Info.InteractiveStar, static info => info.InteractiveBtnName);
        Show(m_BtnMinigame, Info.MinigameStar, static info => Texts.Get($"UI/MiniGameHouse/{info.RowOf(info.MinigameStar)!.MiniGame}"));
        Show(
            m_BtnSummonWeather,
            Info.SummonWeatherStar,
            static info => Texts.Get(info.RowOf(info.SummonWeatherStar)!.WeatherCall_Ref!.KeyName)
        );
        if (m_PlayFormAnim)
        {
            PlayOpenAnim();
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            // The next star closes the form without an animation.
            GameEntry.CameraManager.UpdateMainCameraOrthographicSize(m_StartCameraZoom);
            GameEntry.CameraManager.StayInBounds();
        }

        m_IsPlayingAnim = false;
        base.OnClose(isShutdown, userData);
    }

    public override void Close()
    {
        if (m_PlayFormAnim)
        {
            PlayCloseAnim();
        }
        else
        {
            base.Close();
        }
    }

    private void Show(RoundButton button, int star, Func<StarUpInfo, string> name)
    {
        button.ActiveSelf = star > 0;
        if (star > 0)
        {
            button.Label.Value = name(Info);
            SetButtonGray(Star < star, button);
        }
    }

    private static void SetButtonGray(bool isGray, RoundButton button)
    {
        button.Picture.IsGray = isGray;
        button.Alpha = isGray ? 0.75f : 1;
    }

    private void PlayOpenAnim()
    {
        if (m_IsPlayingAnim || m_StarUpCtrl.ItemCtrl is not { Entity: { } entity } item)
        {
            return;
        }

        m_IsPlayingAnim = true;
        entity.InteractiveComponent?.HideSeletedInteractiveUI(true);
        var place = entity.Node.LocalPosition;
        GameEntry.CameraManager.PlayCameraZoomAndMoveAnim(
            place.X,
            place.Y - c_CameraOffset / 2,
            Math.Clamp(5 / item.ItemDef.UIScale, 10, 40),
            c_CameraTime
        );
        // The camera's movement may be interrupted, so this doesn't wait for its end.
        WhileOpen.Delay(c_CameraTime, () => m_IsPlayingAnim = false);
    }

    private void PlayCloseAnim()
    {
        if (m_IsPlayingAnim)
        {
            return;
        }

        m_IsPlayingAnim = true;
        var place = GameEntry.CameraManager.Position2D;
        GameEntry.CameraManager.PlayCameraZoomAndMoveAnim(place.X, place.Y, m_StartCameraZoom, c_CameraTime);
        WhileOpen.Delay(c_CameraTime, base.Close);
    }

    // In the data, an item without stars has the number 1, so players see one less.
    private bool HasStar(int star)
    {
        if (Star < star)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TooFewStars, args: star - 1);
        }

        return Star >= star;
    }

    private void OnBtnInteractive()
    {
        if (HasStar(Info.InteractiveStar))
        {
            m_StarUpCtrl.PlayInteractiveAnim();
        }
    }

    private void OnBtnMinigame()
    {
        if (HasStar(Info.MinigameStar))
        {
            GameEntry.UI.OpenUIForm(UIFormId.StarUpMinigameEntranceForm, m_StarUpCtrl);
        }
    }

    private void OnBtnSummonWeather()
    {
        if (!HasStar(Info.SummonWeatherStar) || Info.RowOf(Info.SummonWeatherStar)?.WeatherCall_Ref is not { } call)
        {
            return;
        }

        string obstacle = new WeatherSummonListItemModel(call, GameTimeMgr.Instance.NextTimeIsNight(), static _ => { }).Obstacle;
        if (obstacle != "")
        {
            TipsForm.ShowMessage(obstacle);
            return;
        }

        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                ContentMode = DialogContent.Price,
                Title = Texts.Get("Common/Tips"),
                Message = $"{Texts.Get("Common/ConsumeCallWeather", Texts.Get(call.KeyName))}\n{WeatherSummonListItemModel.Stay}",
                Amount = call.ConsumeItem.Num.ToString(CultureInfo.InvariantCulture),
                ItemEntityID = call.ConsumeItem.ID,
                OnClickConfirm = _ =>
                {
                    if (GameResourceMgr.SatisfyResourceNum(call.ConsumeItem, isShowTip: true))
                    {
                        m_StarUpCtrl.SummonWeather();
                    }
                },
            }
        );
    }

    private void OnBtnStarUp() => GameEntry.UI.OpenUIForm(UIFormId.ItemStarUpForm, m_StarUpCtrl.ItemCtrl);

    private void OnBtnStarUpDetail() => GameEntry.UI.OpenUIForm(UIFormId.ItemStarUpDetailsForm, m_StarUpCtrl.StarUpDef.ID);

    private void OnBtnEffectGain() => GameEntry.UI.OpenUIForm(UIFormId.StarUpEffectGainForm, Info);
}
