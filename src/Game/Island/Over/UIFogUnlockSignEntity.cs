namespace Vantry.Game;

public sealed class UIFogUnlockSignEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public int CurrentFogAreaId { get; set; }
    public Action<UIFogUnlockSignEntity>? OnShow { get; set; }
}

/// <summary>The sign of a fog area. It shows what the area requires, that it can be cleared, or how long that still takes.</summary>
public sealed class UIFogUnlockSignEntity : EntityUI
{
    private Bar m_ImgFree = null!;
    private Bar m_ImgPayFor = null!;
    private Bar m_ImgWaitingTime = null!;
    private UINode m_UnlockCondition = null!;
    private UINode m_CanUnlock = null!;
    private UINode m_Unlocking = null!;
    private FogArea? m_FogArea;
    private int m_EffectEntityId;
    private int? soundId;

    /// <summary>The touch input of the sign.</summary>
    public UIButtonEntityInteractive InteractiveComponent => Find<UINode>("Collider").Get<UIButtonEntityInteractive>()!;

    /// <summary>Where the board is on the screen.</summary>
    public SKRect BoardOnScreen => GetScreenRect(Find<UINode>("Collider"));

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(
            new Image(Sprites.Get("Map/sign")).Named("Collider").Sized(180, 112).AtAnchor(0.5f, 0.5f, 0, 20),
            CreateBar("Free", Theme.Go),
            CreateBar("PayFor", Theme.Buy),
            CreateBar("WaitingTime", Theme.Calm),
            Ui.Stack(
                    new Image().Named("Icon").Sized(36).AtAnchor(0.5f, 0.5f, -50, 42),
                    CreateText("TxtProgress").Sized(98, 34).AtAnchor(0.5f, 0.5f, 17, 42)
                )
                .Named("UnlockCondition"),
            Ui.Stack(
                    new Image().Named("Coin").Sized(36).AtAnchor(0.5f, 0.5f, -50, 42),
                    CreateText("Text", Texts.Get("UI/Fog/CanOpen")).AtAnchor(0.5f, 0.5f, 0, 42),
                    Ui.Picture("Map/arrow", 56).Named("Arrow").AtAnchor(0.5f, 0, 0, 84)
                )
                .Named("CanUnlock"),
            Ui.Stack(
                    Ui.Picture(CurrencyType.SpeedUpTime.Picture, 42).Named("Wait").AtAnchor(0.5f, 0.5f, 0, 44),
                    CreateText("Done", Texts.Get("UI/Fog/CanOpen")).AtAnchor(0.5f, 0.5f, 0, 42)
                )
                .Named("Unlocking")
        );

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_ImgFree = Find<Bar>("Free");
        m_ImgPayFor = Find<Bar>("PayFor");
        m_ImgWaitingTime = Find<Bar>("WaitingTime");
        m_UnlockCondition = Find<UINode>("UnlockCondition");
        m_CanUnlock = Find<UINode>("CanUnlock");
        m_Unlocking = Find<UINode>("Unlocking");
        AddButton(Find<UINode>("Collider"));
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIFogUnlockSignEntityData)userData!;
        m_FogArea = FogMgr.Instance.GetFogArea(data.CurrentFogAreaId);
        UpdateUISize();
        var arrow = Find<UINode>("CanUnlock/Arrow");
        arrow.LocalPosition = arrow.LocalPosition with { Y = 84 };
        WhileShown.Own(arrow.MoveYTo(96, 0.5f).SetEase(Eases.InOutSine).SetLoops(-1, LoopType.Yoyo));
        RefreshUnlock();
        if (m_FogArea?.DRFogArea.UnlockCondition == Condition.Comfort1)
        {
            WhileShown.Subscribe<ComfortUpdateEventArgs>(_ => OnRefreshUnlock());
        }
        else
        {
            WhileShown.Subscribe<ElfPowerUpdateEventArgs>(_ => RefreshUnlock());
            WhileShown.Subscribe<GameFunctionLockStateUpdateEventArgs>(_ => RefreshUnlock());
        }

        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        StopWork(isShutdown);
        m_FogArea = null;
        base.OnHide(isShutdown, userData);
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (m_FogArea is not { UnlockStartTime: > 0 } area || m_ImgWaitingTime.FillAmount >= 1)
        {
            return;
        }

        m_ImgWaitingTime.FillAmount = PartOfWait(area);
        if (m_ImgWaitingTime.FillAmount >= 1)
        {
            RefreshUnlock();
        }
    }

    protected override void UpdateUISize() => Rescale(1);

    /// <summary>Shows the display for the present state of the area.</summary>
    public void RefreshUnlock()
    {
        if (m_FogArea is not { } area)
        {
            return;
        }

        if (area.UnlockStartTime >= 1)
        {
            m_ImgWaitingTime.FillAmount = PartOfWait(area);
            ShowState(m_Unlocking, m_ImgWaitingTime);
            bool isDone = m_ImgWaitingTime.FillAmount >= 1;
            m_Unlocking.Find("Wait")!.ActiveSelf = !isDone;
            m_Unlocking.Find("Done")!.ActiveSelf = isDone;
            if (isDone)
            {
                StopWork(false);
            }
            else
            {
                StartWork(area);
            }
        }
        else if (!area.FitsUnlockCondition())
        {
            ShowCondition(area);
        }
        else if (area.DRFogArea.UnlockCondition is Condition.Power or Condition.Comfort1)
        {
            GameEntry.Event.Fire(this, LandPareUpdateEventArgs.Create());
            m_ImgWaitingTime.FillAmount = 1;
            ShowPrice(area);
            ShowState(m_CanUnlock, m_ImgWaitingTime);
        }
    }

    public override void OnClick()
    {
        if (m_FogArea is not { } area)
        {
            return;
        }

        if (MapGuides.Instance.IsScreenGuideFingerEnable)
        {
            if (!MapGuides.Instance.CheckGuideSelectFogUnlockEnd())
            {
                return;
            }

            MapGuides.Instance.FingerCheckGuideSuccess();
        }

        GameEntry.Sound.PlayUISound(SoundId.Tap);
        if (m_UnlockCondition.ActiveSelf)
        {
            OnBtnLockTip(area);
        }
        else if (m_CanUnlock.ActiveSelf)
        {
            OnBtnCanUnlock(area);
        }
        else if (m_Unlocking.ActiveSelf)
        {
            OnBtnUnlocking(area);
        }
    }

    /// <summary>Shakes the sign, to draw the player's attention.</summary>
    public void Shake()
    {
        var sign = Find<UINode>("Collider");
        Motions.EndAll(sign);
        sign.LocalRotation = Quaternion.Identity;
        sign.LocalScale = new Vector3(1.15f);
        sign.ScaleTo(1, 0.4f).SetEase(Eases.OutBack);
    }

    // The player's comfort doesn't matter any more once the fog is being cleared.
    private void OnRefreshUnlock()
    {
        if (m_FogArea is { UnlockStartTime: < 1 })
        {
            RefreshUnlock();
        }
    }

    private static Bar CreateBar(string name, SKColor color) => new Bar(color).Sized(130, 22).Named(name).AtAnchor(0.5f, 0.5f, 0, 14);

    private static Text CreateText(string name, string text = "")
    {
        var words = Ui.Text(text, Role.Label, 0.5f).Named(name);
        words.FontSize = 27;
        return words;
    }

    private static float PartOfWait(FogArea area) =>
        area.WaitTime <= 0 ? 1 : 1 - (area.UnlockStartTime + area.WaitTime - TimeUtility.GetClientEpochTimestamp()) / (float)area.WaitTime;

    private void ShowCondition(FogArea area)
    {
        int have = area.GetUnlockProgress();
        int needed = area.DefConditionParam;
        var progress = area.DRFogArea.BuyProduct_Ref == null ? m_ImgFree : m_ImgPayFor;
        progress.FillAmount = have / (float)Math.Max(1, needed);
        var text = Find<Text>("UnlockCondition/TxtProgress");
        text.Value = $"{have}/{needed}";
        text.Color = Colors.Rgb(0xBFF58E);
        Find<Image>("UnlockCondition/Icon").Sprite = Sprites.Get(
            area.DRFogArea.UnlockCondition == Condition.Comfort1 ? "EntityUI/Comfort" : "EntityUI/Power"
        );
        ShowState(m_UnlockCondition, progress);
    }

    // Shows the price in coins, or that the land costs money, before the player taps the sign.
    private void ShowPrice(FogArea area)
    {
        var price = area.IsForSale ? null : area.DRFogArea.ConsumedCoin;
        var coin = Find<Image>("CanUnlock/Coin");
        coin.ActiveSelf = price != null;
        coin.Sprite = price == null ? null : Sprites.Get(((CurrencyType)price.ID).Picture);
        Find<Text>("CanUnlock/Text").Value =
            area.IsForSale ? Texts.Get("UI/Fog/ForSale")
            : price == null ? Texts.Get("UI/Fog/CanOpen")
            : $"{price.Num}";
        // The arrow never points at something that costs money.
        Find<UINode>("CanUnlock/Arrow").ActiveSelf = !area.IsForSale;
    }

    private void ShowState(UINode face, Bar progress)
    {
        foreach (var part in (ReadOnlySpan<UINode>)[m_UnlockCondition, m_CanUnlock, m_Unlocking, m_ImgFree, m_ImgPayFor, m_ImgWaitingTime])
        {
            part.ActiveSelf = part == face || part == progress;
        }
    }

    // Plays sights and sounds of work in the fog while it is being cleared.
    private void StartWork(FogArea area)
    {
        var place = area.UIFogUnlockSignPos ?? Vector3.Zero;
        if (m_EffectEntityId == 0)
        {
            m_EffectEntityId = GameEntry.Entity.GenerateSerialId();
            var data = new EffectEntityData(m_EffectEntityId, place) { SortingLayerID = SortingLayers.ItemAndElf, ExistenceTime = 0 };
            GameEntry.Entity.ShowEntity<EffectEntity>("Effect/MockFieldUnlockEff", "ItemAndElfEffect", 100, data);
        }

        soundId ??= GameEntry.Sound.PlaySound(SoundId.Building, loop: true, place: place.ToVector2());
    }

    private void StopWork(bool isShutdown)
    {
        GameEntry.Entity.TryHideEntity(m_EffectEntityId, null, isShutdown);
        GameEntry.Sound.StopSound(soundId, 0, isShutdown);
        m_EffectEntityId = 0;
        soundId = null;
    }

    private static void OnBtnLockTip(FogArea area)
    {
        if (area.DRFogArea.UnlockCondition == Condition.Comfort1)
        {
            GameEntry.UI.OpenUIForm(UIFormId.UnlockOperateFogForm, area);
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.UnlockMergeFogForm, area.Id);
        }
    }

    private static void OnBtnCanUnlock(FogArea area)
    {
        if (area.IsForSale)
        {
            if (GameEntry.CameraManager.IsLocked && MapMgr.Instance.MapId == Map.Island)
            {
                Log.Info("摄像机锁定了，当前不可点击");
                return;
            }

            GameEntry.UI.OpenUIForm(UIFormId.LandparcelGiftForm, new LandparcelGiftParam(area.DRFogArea.BuyProduct, static () => { }));
        }
        else
        {
            OnBtnUnlock(area);
        }
    }

    private static void OnBtnUnlock(FogArea area)
    {
        if (area.DRFogArea.UnlockCondition == Condition.Comfort1)
        {
            GameEntry.UI.OpenUIForm(UIFormId.UnlockOperateFogForm, area);
        }
        else
        {
            FogMgr.UnlockFogArea(area);
        }
    }

    private static void OnBtnUnlocking(FogArea area)
    {
        if (TimeUtility.JudgeTime(area.UnlockStartTime + area.WaitTime))
        {
            area.SpeedUpTime();
        }
        else
        {
            FogMgr.UnlockFogArea(area);
        }
    }
}
