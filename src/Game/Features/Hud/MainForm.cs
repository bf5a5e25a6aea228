namespace Vantry.Game;

/// <summary>
/// The form around the player's maps. Its four regions slide out when another form opens, and back when the last one has closed.
/// </summary>
public abstract partial class MainForm : UGuiForm
{
    private const float c_SlideSeconds = 0.5f;

    // When the buttons have reached their places while they slide in. After that they only swing.
    private const float c_ArrivalSeconds = 0.3f;

    // How long the camera still zooms on a new map.
    private const float c_ZoomSeconds = 0.5f;

    private readonly List<HudPart> m_Parts = [.. Feature.HudParts.Select(static make => make())];
    private readonly UINode m_Top = new("Top");
    private readonly UINode m_Bottom = new("Bottom");
    private readonly UINode m_Left = new("Left");
    private readonly UINode m_Right = new("Right");
    private readonly UINode m_Above = new("Above");
    private UINode m_Frame = null!;
    private UINode m_SafeAreaContainer = null!;
    private FrameMask m_ClickMask = null!;
    private Button m_BtnHideUI = null!;
    private Button m_BtnShowUI = null!;
    private Sequence? m_Sequence;
    private Owned? m_MaskTimer;
    private bool m_IsAnimPlaying;
    private bool m_IsUIOut;
    private bool m_IsBtnUIOut;

    /// <summary>The regions of the form. Features add their own nodes to them.</summary>
    public UINode Top => m_Top;
    public UINode Bottom => m_Bottom;
    public UINode Left => m_Left;
    public UINode Right => m_Right;

    /// <summary>What stays when the regions slide out.</summary>
    public UINode FixedRegion => m_Above;

    /// <summary>The list of entrances on the right.</summary>
    public UINode RightEntrances => m_RightList.Group;

    /// <summary>A scope that ends when the form closes.</summary>
    public Scope WhileFramed => WhileOpen;

    /// <summary>Whether the form is sliding in.</summary>
    public bool IsMoving => m_IsAnimPlaying;

    /// <summary>Slides the form in.</summary>
    /// <param name="isShow">Whether pop-ups are allowed afterwards.</param>
    public void PlayOpenAnim(float frontInterval, bool isShow, Action? complete = null)
    {
        KillAnim();
        m_IsUIOut = m_IsBtnUIOut = false;
        m_SafeAreaContainer.ActiveSelf = true;
        m_BtnHideUI.ActiveSelf = true;
        m_BtnShowUI.ActiveSelf = false;
        bool isArrival = frontInterval > 0;
        m_ClickMask.Show(isArrival ? c_ZoomSeconds : 0);
        m_MaskTimer = Scope.Delay(frontInterval + c_ArrivalSeconds, DelayHideMask);
        Slide(1);
        m_IsAnimPlaying = true;
        var slide = Scope.Tween(1, 0, c_SlideSeconds, Slide).SetEase(Eases.OutBack);
        m_Sequence = Scope.Sequence().AppendInterval(frontInterval).AppendCallback(HideIfCovered).Append(slide).AppendInterval(0.5f);
        m_Sequence
            .OnKill(() =>
            {
                // While the form of a house is open, zooming stays off.
                GameEntry.CameraManager.ProhibitZooming &= IsCovered;
                m_Sequence = null;
                m_IsAnimPlaying = m_IsUIOut = m_IsBtnUIOut = false;
                complete?.Invoke();
                DelayHideMask();
            })
            .OnComplete(() =>
            {
                // Another form may have opened during the animation.
                bool isAlone = GameEntry.UI.IsIdle(UIGroupId.Default);
                UpdatePopup(isShow && isAlone, !isArrival);
                if (IsCovered)
                {
                    PlayOutAnim(false);
                }
            });
    }

    /// <summary>Slides the form out.</summary>
    /// <param name="isBtnHide">Whether the player has hidden the form, and not another form.</param>
    public void PlayOutAnim(bool isBtnHide, Action? complete = null)
    {
        KillAnim();
        m_ClickMask.Show(0);
        m_MaskTimer = Scope.Delay(c_SlideSeconds, DelayHideMask);
        m_Parts.ForEach(static part => part.OnLeave());
        m_Sequence = Scope.Sequence().Append(Scope.Tween(0, 1, c_SlideSeconds, Slide).SetEase(Eases.InQuad)).AppendInterval(0.5f);
        m_Sequence
            .OnKill(() =>
            {
                m_Sequence = null;
                m_IsAnimPlaying = false;
                complete?.Invoke();
                DelayHideMask();
                m_IsBtnUIOut = m_IsBtnUIOut || isBtnHide;
                m_IsUIOut = m_IsUIOut || !isBtnHide;
            })
            .OnComplete(() => m_SafeAreaContainer.ActiveSelf = false);
    }

    /// <summary>Stops the animation where it is.</summary>
    public void KillAnim()
    {
        m_Sequence?.End();
        m_IsAnimPlaying = false;
        m_MaskTimer?.End();
    }

    /// <summary>Allows pop-ups, or holds them back.</summary>
    /// <param name="isAfterForm">Whether a form has covered the map until now.</param>
    public static void UpdatePopup(bool isShow, bool isAfterForm = true)
    {
        GameEntry.UIPopupMgr.SetPopupStatus(isShow, isAfterForm);
        if (isShow)
        {
            GameEntry.UIPopupMgr.TryShowNextPopup();
        }
    }

    /// <summary>Shows or hides the whole form, for guides.</summary>
    public void UpdateGuideCheck(bool isShowMainForm) => ActiveSelf = isShowMainForm;

    protected override UINode Build()
    {
        BuildSideLists();
        BuildBottomBar();
        BuildInfoBar();
        BuildMainTask();
        BuildTopBar();
        BuildSidebar();
        m_Left.Add(Eyes(OnBtnHideUI).As(out m_BtnHideUI));
        m_Parts.ForEach(part => part.Build(this));
        return Ui.Stack(
                // The right region lies at the back: behind an open sidebar it has a button that fills the screen, which mustn't cover the
                // other entrances.
                Ui.Stack(m_Right.Stretched(), m_Left.Stretched(), m_Bottom.Stretched(), m_Top.Stretched())
                    .As(out m_SafeAreaContainer)
                    .Stretched(),
                Eyes(OnBtnShowUI).OnEscape().As(out m_BtnShowUI).Hidden(),
                m_Above.Stretched(),
                new FrameMask().As(out m_ClickMask).Stretched()
            )
            .As(out m_Frame);
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        SetAndoridSafeArea();
        OnBtnShowUI();
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_MapType = MapMgr.Instance.MapDef!.MapType;
        m_LeftList.Restore();
        m_RightList.Restore();
        RestoreTopList();
        TopBtnGroupOpen();
        BottomBtnGroupOpen();
        LeftMenuOpen();
        SidebarOpen();
        EntranceBtnOpen();
        m_Parts.ForEach(static part => part.OnOpen());
        SubscribeAll();
        GuideManager.Instance.CheckNewUserGuide_FirstOpenMainForm(
            this,
            () =>
            {
                PlayOpenAnim(1.2f, isShow: true);
                GameEntry.InputManager.PlotStoryInputLock = false;
            }
        );
        GuideManager.Instance.m_MainForm = this;
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        CheckDock();
        CheckLeftRedDot();
        CheckRightRedDot();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        KillAnim();
        // Waiting pop-ups open on the next map, when its buttons have appeared.
        GameEntry.UIPopupMgr.SetPopupStatus(false);
        TopBtnGroupClose(isShutdown);
        BottomBtnGroupClose();
        EntranceBtnClose(isShutdown);
        InfoBarPanelClose(isShutdown);
        base.OnClose(isShutdown, userData);
    }

    protected virtual void OnGameFunctionUnlockUpdate(GameFunctionLockStateUpdateEventArgs e)
    {
        switch (e.FunctionType)
        {
            case GameFunctionType.Task:
                UpdateUIMainTaskPartShow();
                break;
            case GameFunctionType.Weather:
                UpdateUIWeatherBtnShow();
                break;
        }
    }

    private void SubscribeAll()
    {
        WhileOpen.Subscribe<SetInfoBarPanelStateEventArgs>(SetInfoBarPanelState);
        WhileOpen.Subscribe<ElfStrengthUpdateEventArgs>(e => ShowStrength(e.ElfInfo!));
        WhileOpen.Subscribe<UserPersonalityUpdateEventArgs>(OnUserPersonalityUpdate);
        WhileOpen.Subscribe<UserDataRedTipUpdateEventArgs>(OnUserDataRedTipUpdate);
        WhileOpen.Subscribe<UserLevelUpdateEventArgs>(OnUserLevelUpdate);
        WhileOpen.Subscribe<GameTimeUpdateEventArgs>(_ => RefreshGameTime());
        WhileOpen.Subscribe<WeatherUpdateEventArgs>(_ => RefreshWeather());
        WhileOpen.Subscribe<GameFunctionLockStateUpdateEventArgs>(OnGameFunctionUnlockUpdate);
        WhileOpen.Subscribe<EntranceUpdateEventArgs>(OnEntranceUpdate);
        WhileOpen.Subscribe<MainTaskUpdateEventArgs>(OnMainTaskUpdate);
        WhileOpen.Subscribe(OpenUIFormSuccessEventArgs.EventId, DefaultUIGroupRefresh);
        WhileOpen.Subscribe(CloseUIFormCompleteEventArgs.EventId, DefaultUIGroupRefresh);
        WhileOpen.Subscribe<PlayOpenAnimEventArgs>(_ => PlayOpenAnim(0, isShow: true));
        WhileOpen.Subscribe<PlayCloseAnimEventArgs>(_ => PlayOutAnim(true));
        WhileOpen.Subscribe<GuideEventArgs>(OnGuideEvent);
    }

    // Slides out when another form covers the map, and back when none does any more, but not while it is sliding in.
    private void DefaultUIGroupRefresh(object? sender, GameEventArgs args)
    {
        var group = (args as OpenUIFormSuccessEventArgs)?.UIForm.UIGroup ?? (args as CloseUIFormCompleteEventArgs)?.UIGroup;
        if (m_IsAnimPlaying || group?.Name != nameof(UIGroupId.Default))
        {
            return;
        }

        bool isAlone = GameEntry.UI.IsIdle(UIGroupId.Default);
        bool isNextOnItsWay = GameEntry.UI.GetLoadingSerialIds(group).Any();
        if (!IsCovered && !isNextOnItsWay && (m_IsUIOut || isAlone && (m_IsBtnUIOut || m_Sequence != null)))
        {
            PlayOpenAnim(0, isShow: true);
            return;
        }

        UpdatePopup(isAlone);
        if (IsCovered && args is OpenUIFormSuccessEventArgs)
        {
            PlayOutAnim(false);
        }
    }

    private static bool IsCovered =>
        GameEntry.UI.GetUIGroup(UIGroupId.Default).Forms.Any(static form => form is not UGuiForm { IsModeless: true });

    private void OnGuideEvent(GuideEventArgs e)
    {
        if (e.GuideMonment == GuideMonment.GuideDone)
        {
            // The guide may have unfolded the lists to point at an entrance.
            m_LeftList.Restore();
            m_RightList.Restore();
        }

        // These guides point at the currencies, so the form has to be visible.
        bool needsPurses =
            e.GuideMonment == GuideMonment.StartStep && e.GuideID is GuideID.Trigger_GoldOverflow or GuideID.Trigger_WoodOverflow;
        if (m_IsBtnUIOut && needsPurses)
        {
            PlayOpenAnim(0, isShow: true);
        }
    }

    // Other forms keep their width in a wide window, but this one extends to its edges.
    private void SetAndoridSafeArea() => m_Frame.StretchedOverWindow();

    private void OnBtnHideUI()
    {
        HideWeatherTip();
        UpdatePopup(false);
        PlayOutAnim(true);
        // The button that shows the form again takes the same place, so that a second tap there doesn't reach the island.
        m_BtnHideUI.ActiveSelf = false;
        m_BtnShowUI.ActiveSelf = true;
    }

    private void OnBtnShowUI() => PlayOpenAnim(0, isShow: true);

    // If the player has opened a form before the regions slide in, they stay hidden until it is closed.
    private void HideIfCovered()
    {
        if (IsCovered)
        {
            KillAnim();
            m_IsUIOut = true;
            m_SafeAreaContainer.ActiveSelf = false;
        }
    }

    private void DelayHideMask() => m_ClickMask.ActiveSelf = false;

    // Places the regions: 0 is inside the screen, 1 outside.
    private void Slide(float away)
    {
        m_Top.AnchoredPosition = new Vector2(0, 250 * away);
        m_Bottom.AnchoredPosition = new Vector2(0, -460 * away);
        m_Left.AnchoredPosition = new Vector2(-250 * away, 0);
        m_Right.AnchoredPosition = new Vector2(250 * away, 0);
    }

    // The button that hides the form, to look at the island alone.
    private static Button Eyes(Action clicked) =>
        new Button().OnClicked(clicked).Sized(56, 56).AtAnchor(0, 1, 10, -134).With(Ui.Picture("HUD/hide", 46).AtAnchor(0.5f, 0.5f));
}
