namespace Vantry.Game;

/// <summary>
/// The form of a building: the camera moves up to the building, and its controls lie on a counter below it. It is opened with the
/// building's controller. A facility's form returns <see cref="CreatePage"/> from its <c>Build</c> and adds its own controls to it.
/// </summary>
public abstract class BuildForm : UGuiForm
{
    private const float c_OpenSeconds = 0.6f;
    private const float c_CloseSeconds = 0.5f;
    private const float c_LeaveSeconds = 0.3f;
    private const float c_HiddenY = -900;
    private const float c_SignHeight = 84;
    private const float c_MaxHeightRatio = 0.95f;

    // The colour that covers everything on the map except this building.
    private static readonly SKColor s_Haze = Colors.Rgb(0xEAF4FF);

    private readonly HouseAttributes m_Attributes = new();
    private Vector2 m_StartCameraPos;
    private float m_StartCameraZoom;
    private bool m_IsClosing;
    private bool m_IsFocused;
    private Owned? m_Opening;
    private long m_LastUpdateTime;

    public override bool ClosesWithMap => true;

    /// <summary>The building; null once its map is gone.</summary>
    protected BuildItemCtrl m_BuildItemCtrl { get; private set; } = null!;
    protected ScenePage Page { get; private set; } = null!;
    protected RoundButton? m_BtnLevelUp { get; private set; }
    protected RoundButton? m_BtnChangeElf { get; private set; }

    /// <summary>The building's comfort and other attributes, in the upper corner.</summary>
    protected UINode Attributes => m_Attributes;

    /// <summary>The size of the camera's view at the building. A larger one shows more of the map.</summary>
    protected virtual float m_CameraZoomFactor => 13;
    protected virtual Vector2 m_CameraOffset => default;

    /// <summary>Whether the widgets over this building stay visible, except its level-up mark. Those over all other buildings are hidden.</summary>
    protected virtual bool m_IsShowBuildEntityUI => false;

    /// <summary>Closes the form while the camera moves back.</summary>
    public override void Close()
    {
        if (Available && m_IsFocused)
        {
            PlayCloseAnim();
        }
        else
        {
            base.Close();
        }
    }

    /// <summary>Closes the form without an animation.</summary>
    public void NotAnimClose() => base.Close();

    /// <summary>Builds the frame of a building's form, with the map behind it.</summary>
    /// <param name="height">The height of the counter.</param>
    /// <param name="color">The colour of its awning.</param>
    protected ScenePage CreatePage(float height, SKColor color = default, SheetStyle front = SheetStyle.Awning, bool hasLevel = true)
    {
        Page = new ScenePage(" ", new UINode("Map").Stretched(), height, front, color) { Close = Close };
        Page.Add(m_Attributes.AtAnchor(0, 1, 18, -24));
        if (hasLevel)
        {
            m_BtnLevelUp = Page.Overlay.Add(
                new RoundButton("HUD/packUp", Texts.Get("Common/LevelUp"), Theme.Buy).Named("BtnLevelUp").AtAnchor(1, 0, -30, height + 60)
            );
            m_BtnLevelUp.Clicked += OnBtnLevelUp;
        }

        m_BtnChangeElf = Page.Overlay.Add(
            new RoundButton("MainUI/Function/ElfList", "", Theme.Calm).Named("BtnChangeElf").AtAnchor(0, 0, 30, height + 60)
        );
        m_BtnChangeElf.Clicked += OnBtnChangeElf;
        return Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Page.AnchoredPosition = Vector2.Zero;
        Page.Alpha = 1;
        Page.ActiveSelf = true;
        m_BuildItemCtrl = (BuildItemCtrl)userData!;
        RefreshTitle();
        RefreshBtnLevelUp();
        RefreshBtnChangeElf();
        RefreshAttributes();
        LoadRedDot();
        WhileOpen.Subscribe<BuildLevelUpdateEventArgs>(e =>
        {
            if (e.BuildItemCtrl == m_BuildItemCtrl)
            {
                OnBuildLevelUpdate();
            }
        });
        WhileOpen.Subscribe<BuildWorkElfUpdateEventArgs>(e =>
        {
            if (e.BuildItemCtrl == m_BuildItemCtrl)
            {
                OnBuildWorkElfUpdate();
            }
        });
        m_BuildItemCtrl.RefreshWorkInBuildElfRedDot();
        PlayOpenAnim();
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        base.OnUpdate(elapseSeconds, realElapseSeconds);
        long now = TimeUtility.GetClientEpochTimestamp();
        if (now != m_LastUpdateTime)
        {
            m_LastUpdateTime = now;
            Tick();
        }
    }

    /// <summary>Runs once a second, since production goes on without messages from the server, and guides wait for its results.</summary>
    protected virtual void Tick() { }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        var camera = GameEntry.CameraManager;
        camera.CoveredPart = 0;
        if (!isShutdown && m_IsFocused)
        {
            EndFocus();
            camera.UpdateMainCameraOrthographicSize(m_StartCameraZoom);
            camera.StayInBounds();
        }

        m_IsClosing = m_IsFocused = false;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Called when a form that was opened from here has closed.</summary>
    protected override void OnReveal()
    {
        base.OnReveal();
        Page.ActiveSelf = true;
    }

    /// <summary>Moves the camera up to the building.</summary>
    protected virtual void PlayOpenAnim()
    {
        if (m_BuildItemCtrl.BuildEntity is not { } house)
        {
            return;
        }

        var camera = GameEntry.CameraManager;
        m_IsFocused = true;
        m_StartCameraPos = camera.Position2D;
        m_StartCameraZoom = camera.OrthographicSize;
        camera.ProhibitZooming = true;
        camera.IsLocked = true;
        BuildingMgr.Instance.SetProhibitShowAllBuildEntityUI(isProhibit: true, m_IsShowBuildEntityUI ? m_BuildItemCtrl : null);
        if (m_IsShowBuildEntityUI)
        {
            house.HideBuildRedDotEntityUI(false);
        }

        house.InteractiveComponent?.HideSeletedInteractiveUI(true);
        house.InteractiveComponent?.OnSortingToTop();
        camera.SetScreenMaskStatus(true);
        CalculateCameraZoomAndPos(out float zoom, out var place);
        camera.PlayCameraZoomAndMoveAnim(place.X, place.Y, zoom, c_OpenSeconds, covered: Page.Sheet.SizeDelta.Y / Screen.DesignSize.Y);
        // The end of the camera's movement isn't used here, since another movement may replace it without notice.
        m_Opening = WhileOpen
            .Tween(0, CameraManager.ScreenMaskDefaultAlpha, c_OpenSeconds, static alpha => SetHaze(alpha))
            .OnComplete(OnOpenAnimComplete);
    }

    /// <summary>Called when the camera has arrived at the building.</summary>
    protected virtual void OnOpenAnimComplete() { }

    protected virtual void PlayCloseAnim()
    {
        if (m_IsClosing)
        {
            return;
        }

        m_IsClosing = true;
        // The form can be closed while the camera is still moving up.
        m_Opening?.End();
        EndFocus();
        m_IsFocused = false;
        var camera = GameEntry.CameraManager;
        camera.PlayCameraZoomAndMoveAnim(m_StartCameraPos.X, m_StartCameraPos.Y, m_StartCameraZoom, c_CloseSeconds);
        // The zoom is restored even if something else moves the camera before this ends.
        WhileOpen
            .Tween(camera.OrthographicSize, m_StartCameraZoom, c_CloseSeconds, camera.UpdateMainCameraOrthographicSize)
            .OnComplete(base.Close);
        WhileOpen
            .Tween(
                0,
                1,
                c_LeaveSeconds,
                part =>
                {
                    Page.AnchoredPosition = new Vector2(0, c_HiddenY * part);
                    Page.Alpha = 1 - part;
                }
            )
            .SetEase(Eases.InCubic);
    }

    /// <summary>Calculates the place and the zoom at which the building is visible above the counter.</summary>
    protected virtual void CalculateCameraZoomAndPos(out float zoom, out Vector2 place)
    {
        var house = m_BuildItemCtrl.BuildEntity!.Node;
        // Only the building itself counts. Smoke, the elf and the signs of sleep come and go, and their bounds are larger than what is
        // visible of them.
        var picture = ((SpriteNode)house.Find("AnimTarget")!.Find("Body")!).LocalBounds;
        float sheet = Page.Sheet.SizeDelta.Y / Screen.DesignSize.Y;
        float sign = c_SignHeight / Screen.DesignSize.Y;
        // A high building needs a larger view.
        zoom = GameEntry.CameraManager.ClampZoom(
            MathF.Max(m_CameraZoomFactor / m_BuildItemCtrl.ItemDef.UIScale, picture.Height / c_MaxHeightRatio / (1 - sheet - sign) / 2)
        );
        // The building stands in the middle of the space between counter and sign.
        place = house.Position.ToVector2() + new Vector2(0, picture.MidY - zoom * (sheet - sign)) + m_CameraOffset;
    }

    protected virtual void OnBtnLevelUp() => OpenInstead(UIFormId.BuildLevelUpForm);

    /// <summary>Hides this form and opens another one about the same building. This form shows again when the other one closes.</summary>
    protected void OpenInstead(UIFormId form)
    {
        Page.ActiveSelf = false;
        GameEntry.UI.OpenUIForm(form, m_BuildItemCtrl);
    }

    protected virtual void OnBuildLevelUpdate()
    {
        RefreshTitle();
        RefreshBtnLevelUp();
        RefreshAttributes();
    }

    protected virtual void OnBuildWorkElfUpdate()
    {
        RefreshBtnChangeElf();
        RefreshAttributes();
    }

    /// <summary>Starts the guide that some buildings have for the player's first visit.</summary>
    protected virtual void CheckBuildGuide()
    {
        if (m_BuildItemCtrl.ItemDef is DRItemDef { FirstGetGuide: not GuideID.None and var guide })
        {
            GuideManager.Instance.CheckGuide(guide, GuideID.None);
        }
    }

    protected virtual void RefreshTitle() => Page.Sign.SetTitle(m_BuildItemCtrl.ItemDef.Name, m_BuildItemCtrl.BuildInfo.Level);

    protected void RefreshBtnLevelUp()
    {
        if (m_BtnLevelUp is { } button)
        {
            button.ActiveSelf = !MapMgr.Instance.isFriendMap && m_BuildItemCtrl.BuildInfo.DRBuildLevel != null;
            button.Label.Value = Texts.Get(m_BuildItemCtrl.CantLevelUpBuild ? "Common/LevelMax" : "Common/LevelUp");
        }
    }

    protected void RefreshBtnChangeElf()
    {
        if (m_BtnChangeElf is { } button)
        {
            button.ActiveSelf = !MapMgr.Instance.isFriendMap && m_BuildItemCtrl.BuildDef.WorkElf.Count > 0;
            button.Label.Value = Texts.Get(m_BuildItemCtrl.WorkInBuildElfInfo == null ? "Common/Btn/SendElf" : "Common/Btn/Change");
        }
    }

    private static void SetHaze(float alpha) => GameEntry.CameraManager.ScreenMask!.Color = s_Haze.WithAlpha((byte)alpha);

    private void RefreshAttributes() => m_Attributes.Show(m_BuildItemCtrl);

    private void OnBtnChangeElf() => OpenInstead(UIFormId.BuildDispatchingElfForm);

    private void LoadRedDot()
    {
        LoadRedDot(m_BtnLevelUp, "LevelUp");
        LoadRedDot(m_BtnChangeElf, "WorkInBuildElf");
    }

    private void LoadRedDot(Button? button, string path)
    {
        if (button != null)
        {
            WhileOpen.OpenUISubView(
                UISubViewId.CommonRedDotUI,
                new CommonRedDotUIParam(button, path) { StartNode = m_BuildItemCtrl.RedDot, Pos = new Vector2(30, 32) }
            );
        }
    }

    private void EndFocus()
    {
        var camera = GameEntry.CameraManager;
        camera.ProhibitZooming = false;
        camera.IsLocked = false;
        camera.SetScreenMaskStatus(false);
        BuildingMgr.Instance.SetProhibitShowAllBuildEntityUI(isProhibit: false, m_IsShowBuildEntityUI ? m_BuildItemCtrl : null);
        if (m_IsShowBuildEntityUI && !MapMgr.Instance.isFriendMap)
        {
            m_BuildItemCtrl.BuildEntity?.RefreshBuildRedDotEntityUI();
        }

        m_BuildItemCtrl.BuildEntity?.InteractiveComponent?.OnSortingRevert();
    }
}
