namespace Vantry.Game;

/// <summary>
/// The form of a building: the map's own view moves up to the house, and what can be done there lies on a counter before it. It is opened with the
/// building's controller. A facility's form returns <see cref="House"/> from its <c>Build</c> and lays its own things onto that.
/// </summary>
public abstract class BuildForm : UGuiForm
{
    private const float c_ZoomMin = 10, c_ZoomMax = 40, c_OpenTime = 0.6f, c_CloseTime = 0.5f;

    private Vector2 m_StartCameraPos;
    private float m_StartCameraZoom;
    private bool m_IsPlayingAnim, m_IsFocused;

    /// <summary>The building; none once its map is gone.</summary>
    protected BuildItemCtrl m_BuildItemCtrl { get; private set; } = null!;
    protected Place Place { get; private set; } = null!;
    protected Button? m_BtnLevelUp { get; private set; }
    protected Button? m_BtnChangeElf { get; private set; }

    /// <summary>How near the view comes. Larger sees more.</summary>
    protected virtual float m_CameraZoomFactor => 13;
    protected virtual Vector2 m_CameraOffset => default;

    /// <summary>What floats over this house stays, while that of all others goes.</summary>
    protected virtual bool m_IsShowBuildEntityUI => false;

    /// <summary>Closes with the way back of the view.</summary>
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

    /// <summary>Closes at once.</summary>
    public void NotAnimClose() => base.Close();

    /// <summary>The frame of every building's form, with the map behind it.</summary>
    /// <param name="height">Of the counter.</param>
    /// <param name="color">Of its awning.</param>
    /// <param name="hasWorker">Elves can work there.</param>
    protected Place House(float height, SKColor color = default, Front front = Front.Awning, bool hasLevel = true, bool hasWorker = true)
    {
        Place = new Place(" ", new UINode("Map").Over(), height, front, color) { Close = Close };
        if (hasLevel)
        {
            Place.Float.Add(new RoundButton("HUD/packUp", Texts.Get("Common/LevelUp"), Theme.Buy).OnClicked(OnBtnLevelUp).Named("BtnLevelUp").As(out var levelUp)
                .At(1, 0, -30, height + 60));
            m_BtnLevelUp = levelUp;
        }
        if (hasWorker)
        {
            Place.Float.Add(new RoundButton("MainUI/Function/ElfList", Texts.Get("Common/Btn/SendElf"), Theme.Calm).OnClicked(OnBtnChangeElf).Named("BtnChangeElf")
                .As(out var changeElf).At(0, 0, 30, height + 60));
            m_BtnChangeElf = changeElf;
        }
        return Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_BuildItemCtrl = (UICurrentListJump is [var configId, ..] ? BuildingMgr.Instance.GetBuild(configId) : null) ?? (BuildItemCtrl)userData!;
        RefreshTitle();
        RefreshBtnLevelUp();
        RefreshBtnChangeElf();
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

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown && m_IsFocused)
        {
            EndFocus();
            GameEntry.CameraManager.UpdateMainCameraOrthographicSize(m_StartCameraZoom);
        }
        m_IsPlayingAnim = m_IsFocused = false;
        base.OnClose(isShutdown, userData);
    }

    /// <summary>Moves up to the house.</summary>
    protected virtual void PlayOpenAnim()
    {
        if (m_IsPlayingAnim || m_BuildItemCtrl.BuildEntity is not { } house)
        {
            return;
        }
        var camera = GameEntry.CameraManager;
        (m_IsPlayingAnim, m_IsFocused, m_StartCameraPos, m_StartCameraZoom) = (true, true, camera.Position2D, camera.OrthographicSize);
        (camera.ProhibitZooming, camera.IsLocked) = (true, true);
        BuildingMgr.Instance.SetProhibitShowAllBuildEntityUI(true, m_IsShowBuildEntityUI ? m_BuildItemCtrl : null);
        house.InteractiveComponent?.OnSortingToTop();
        CalculateCameraZoomAndPos(out float zoom, out var place);
        camera.PlayCameraZoomAndMoveAnim(place.X, place.Y, zoom, c_OpenTime, OnOpenAnimComplete);
    }

    /// <summary>The view has arrived.</summary>
    protected virtual void OnOpenAnimComplete() => m_IsPlayingAnim = false;

    protected virtual void PlayCloseAnim()
    {
        if (m_IsPlayingAnim)
        {
            return;
        }
        m_IsPlayingAnim = true;
        EndFocus();
        m_IsFocused = false;
        GameEntry.CameraManager.PlayCameraZoomAndMoveAnim(m_StartCameraPos.X, m_StartCameraPos.Y, m_StartCameraZoom, c_CloseTime, base.Close);
    }

    /// <summary>Where the view has to be to see the house above the counter.</summary>
    protected virtual void CalculateCameraZoomAndPos(out float zoom, out Vector2 place)
    {
        zoom = Math.Clamp(m_CameraZoomFactor / m_BuildItemCtrl.ItemDef.UIScale, c_ZoomMin, c_ZoomMax);
        // The house stands in the middle of what the counter leaves free.
        float hidden = Place.Sheet.SizeDelta.Y / Screen.Design.Y;
        place = m_BuildItemCtrl.BuildEntity!.Node.Position.ToVector2() - new Vector2(0, zoom * hidden) + m_CameraOffset;
    }

    protected virtual void OnBtnLevelUp() => GameEntry.UI.OpenUIForm(UIFormId.BuildLevelUpForm, m_BuildItemCtrl);

    protected virtual void OnBuildLevelUpdate()
    {
        RefreshTitle();
        RefreshBtnLevelUp();
    }

    protected virtual void OnBuildWorkElfUpdate() => RefreshBtnChangeElf();

    /// <summary>Some houses are shown to the player when they are entered the first time.</summary>
    protected virtual void CheckBuildGuide()
    {
        if (m_BuildItemCtrl.ItemDef is DRItemDef { FirstGetGuide: not GuideID.None and var guide })
        {
            GuideManager.Instance.CheckGuide(guide, GuideID.None);
        }
    }

    protected void RefreshTitle() => Place.Sign.Set(m_BuildItemCtrl.ItemDef.Name, m_BuildItemCtrl.BuildInfo.Level);

    protected void RefreshBtnLevelUp() => m_BtnLevelUp?.ActiveSelf = !MapMgr.Instance.isFriendMap && m_BuildItemCtrl.BuildInfo.DRBuildLevel != null;

    protected void RefreshBtnChangeElf() => m_BtnChangeElf?.ActiveSelf = !MapMgr.Instance.isFriendMap && m_BuildItemCtrl.BuildDef.WorkElf.Count > 0;

    private void OnBtnChangeElf() => GameEntry.UI.OpenUIForm(UIFormId.BuildDispatchingElfForm, m_BuildItemCtrl);

    private void LoadRedDot()
    {
        foreach (var (button, path) in ((Button?, string)[])[(m_BtnLevelUp, "LevelUp"), (m_BtnChangeElf, "WorkInBuildElf")])
        {
            if (button != null)
            {
                WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(button, path) { StartNode = m_BuildItemCtrl.RedDot, Pos = new Vector2(30, 32) });
            }
        }
    }

    private void EndFocus()
    {
        var camera = GameEntry.CameraManager;
        (camera.ProhibitZooming, camera.IsLocked) = (false, false);
        BuildingMgr.Instance.SetProhibitShowAllBuildEntityUI(false, m_IsShowBuildEntityUI ? m_BuildItemCtrl : null);
        m_BuildItemCtrl.BuildEntity?.InteractiveComponent?.OnSortingRevert();
    }
}
