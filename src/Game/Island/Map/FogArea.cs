namespace Vantry.Game;

/// <summary>An area of fog, with the sign that says how to clear it.</summary>
public sealed class FogArea : FogBank
{
    private bool m_IsSpeedUping;
    private int m_UIFogUnlockSignId;
    private int m_UIGuideId;

    private FogArea(int id, DRFogArea row, int unlockStartTime, int waitTime)
        : base(id)
    {
        DRFogArea = row;
        UnlockStartTime = unlockStartTime;
        WaitTime = waitTime;
    }

    /// <summary>
    /// Spends speed-up time: how much, for which area, and what is done if that fails. The feature for the home sets this.
    /// </summary>
    public static Action<int, int, Action?> UseSpeedUp { private get; set; } = static (_, _, _) => { };

    public DRFogArea DRFogArea { get; }

    /// <summary>The areas that can be cleared after this one.</summary>
    public HashSet<FogArea> NextUnlockFogAreas { get; } = [];

    /// <summary>When the player started to clear the area (0 if not yet), and the seconds that it takes.</summary>
    public int UnlockStartTime { get; private set; }
    public int WaitTime { get; private set; }

    /// <summary>Whether the player has nothing to do here but to wait.</summary>
    internal bool IsBeingCleared => UnlockStartTime > 0 && TimeUtility.GetClientEpochTimestamp() < UnlockStartTime + WaitTime;

    public UIFogUnlockSignEntity? UIFogUnlockSignEntity { get; private set; }

    public int DefConditionParam => int.Parse(DRFogArea.ConditionParam, CultureInfo.InvariantCulture);

    private string MissingText => Texts.Get(DRFogArea.UnlockCondition == Condition.Comfort1 ? "UI/Fog/Cloudrow" : "UI/Fog/NeedPower");

    /// <summary>Whether the land is sold. Until then it can be cleared with elf power.</summary>
    public bool IsForSale =>
        DRFogArea.BuyProduct is not (null or 0)
        && GeneralInformationManager.GetIOSOpenPay
        && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.LandUnlockPack);

    public static FogArea Create(int id, DRFogArea row, int unlockStartTime = 0, int waitTime = 0) =>
        new(id, row, unlockStartTime, waitTime);

    public override void Release()
    {
        HideUIUnlockSign();
        HideGuideUI();
        NextUnlockFogAreas.Clear();
        base.Release();
    }

    /// <summary>How much the player has of what the area requires.</summary>
    public int GetUnlockProgress() =>
        DRFogArea.UnlockCondition switch
        {
            Condition.Power => UserDataManager.Instance.GetElfPower(),
            Condition.Comfort1 => UserDataManager.Instance.GetComfort(),
            _ => 0,
        };

    /// <param name="conditionParam">The key that the player offers, if the area requires one.</param>
    public bool FitsUnlockCondition(string? conditionParam = null) =>
        UnlockStartTime > 0 && TimeUtility.GetClientEpochTimestamp() >= UnlockStartTime + WaitTime
        || DRFogArea.UnlockCondition switch
        {
            Condition.Power or Condition.Comfort1 => GetUnlockProgress() >= DefConditionParam,
            Condition.Key => conditionParam == DRFogArea.ConditionParam,
            _ => false,
        };

    public void AddNextUnlockFogArea(FogArea fogArea) => NextUnlockFogAreas.Add(fogArea);

    public void UnlockFogArea(bool NonGM, Action onGone)
    {
        var next = NextUnlockFogAreas.ToArray();
        HideUIUnlockSign();
        HideGuideUI();
        DriftAway(onGone);
        if (NonGM && !MapMgr.Instance.IsInHomeMap)
        {
            FogMgr.Instance.UpdateFogUnlockSign(next);
        }

        GameEntry.Event.Fire(this, LandPareHaveEventArgs.Create());
    }

    public void ShowUIUnlockSign()
    {
        if (MapMgr.Instance.isFriendMap || m_UIFogUnlockSignId != 0)
        {
            return;
        }

        m_UIFogUnlockSignId = GameEntry.Entity.GenerateSerialId();
        var data = new UIFogUnlockSignEntityData(
            m_UIFogUnlockSignId,
            UIFogUnlockSignPos ?? Vector3.Zero,
            Vector2.Zero,
            SortingLayers.Effect,
            9
        )
        {
            CurrentFogAreaId = Id,
            OnShow = sign => UIFogUnlockSignEntity = sign,
        };

        GameEntry.Entity.ShowEntity<UIFogUnlockSignEntity>("EntityUI/UIFogUnlockSign", "FogUI", 90, data);
    }

    public void HideUIUnlockSign()
    {
        GameEntry.Entity.TryHideEntity(m_UIFogUnlockSignId);
        m_UIFogUnlockSignId = 0;
        UIFogUnlockSignEntity = null;
    }

    /// <summary>
    /// Called when the player touches the fog. It says what is missing, and shakes the sign of this area or of the next one to clear.
    /// </summary>
    public void ShowWhyLocked()
    {
        if (MapMgr.Instance.isFriendMap)
        {
            MapMgr.ShowHostOnlyTip();
            return;
        }

        var next = UIFogUnlockSignEntity != null ? this : FogMgr.Instance.NextToClear ?? FogMgr.Instance.NextOnCloudrow;
        next?.UIFogUnlockSignEntity?.Shake();
        // Nobody needs more power while other fog can go already.
        bool isReady = FitsUnlockCondition() || next?.FitsUnlockCondition() == true;
        if (!isReady || next != this)
        {
            GameEntry.Sound.PlayUISound(SoundId.Refuse);
            TipsForm.ShowMessage(isReady ? Texts.Get("UI/Fog/Queue") : MissingText);
        }
    }

    /// <summary>Points at the sign for a while, with a text. Where the fog is going already, the hand says nothing.</summary>
    /// <param name="txt">The text if the player can clear the area. Otherwise it says what is missing.</param>
    public void ShowGuideUI(string txt)
    {
        HideGuideUI();
        m_UIGuideId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<UIEntityGuideEntity>(
            "EntityUI/UIEntityGuide",
            "ItemUI",
            90,
            new UIEntityGuideData(m_UIGuideId, UIFogUnlockSignPos ?? Vector3.Zero, Vector2.Zero, SortingLayers.Effect, 9)
            {
                showType = IsBeingCleared ? 1 : 0,
                showString = FitsUnlockCondition() ? txt : MissingText,
                autoHideTime = 5,
                IsAboveTarget = true,
                Target = () => UIFogUnlockSignEntity?.InteractiveComponent.Node as UINode,
            }
        );
    }

    public void HideGuideUI()
    {
        GameEntry.Entity.TryHideEntity(m_UIGuideId);
        m_UIGuideId = 0;
    }

    /// <summary>Sets the time that clearing takes, when the server has started it.</summary>
    public void StartWaitUnlock(int unlockStartTime, int waitTime)
    {
        UnlockStartTime = unlockStartTime;
        WaitTime = waitTime;
        HideGuideUI();
        UIFogUnlockSignEntity?.RefreshUnlock();
        FogMgr.Instance.UpdateFogUnlockSign(NextUnlockFogAreas);
    }

    /// <summary>Opens the form in which the player can shorten the time.</summary>
    public void SpeedUpTime() =>
        GameEntry.UI.OpenUIForm(
            UIFormId.SpeedUpTimeUsageForm,
            new SpeedUpTimeUsageFormParam(
                UnlockStartTime + WaitTime,
                null,
                seconds =>
                {
                    if (m_IsSpeedUping)
                    {
                        Log.Error("正在加速中，请勿频繁点击");
                        return;
                    }

                    m_IsSpeedUping = true;
                    UseSpeedUp(seconds, Id, () => m_IsSpeedUping = false);
                }
            )
        );

    public void OnSpeedUpTime(int waitTime)
    {
        m_IsSpeedUping = false;
        WaitTime = waitTime;
        UIFogUnlockSignEntity?.RefreshUnlock();
    }
}
