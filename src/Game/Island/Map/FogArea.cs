namespace Vantry.Game;

/// <summary>One part of the map in fog, with the sign that says how to clear it.</summary>
public sealed class FogArea : FogBank
{
    private const int c_RefuseSound = 10004;
    private const float c_Glide = 0.4f;

    private bool m_IsSpeedUping;
    private int m_UIFogUnlockSignId, m_UIGuideId;

    private FogArea(int id, DRFogArea row, int unlockStartTime, int waitTime) : base(id) =>
        (DRFogArea, UnlockStartTime, WaitTime) = (row, unlockStartTime, waitTime);

    public DRFogArea DRFogArea { get; }

    /// <summary>Those that come after this one.</summary>
    public HashSet<FogArea> NextUnlockFogAreas { get; } = [];

    /// <summary>When the player asked for it, 0 before, and how long it takes from then.</summary>
    public int UnlockStartTime { get; private set; }
    public int WaitTime { get; private set; }

    public UIFogUnlockSignEntity? UIFogUnlockSignEntity { get; private set; }

    public int DefConditionParam => int.Parse(DRFogArea.ConditionParam, CultureInfo.InvariantCulture);

    public static FogArea Create(int id, DRFogArea row, int unlockStartTime = 0, int waitTime = 0) =>
        new(id, row, unlockStartTime, waitTime);

    public override void Release()
    {
        HideUIUnlockSign();
        HideGuideUI();
        NextUnlockFogAreas.Clear();
        base.Release();
    }

    private string Missing => Texts.Get(DRFogArea.UnlockCondition == Condition.Comfort1 ? "UI/Fog/Cloudrow" : "UI/Fog/NeedPower");

    /// <summary>What the player has of what the area asks for.</summary>
    public int GetUnlockProgress() => DRFogArea.UnlockCondition switch
    {
        Condition.Power => UserDataManager.Instance.GetElfPower(),
        Condition.Comfort1 => UserDataManager.Instance.GetComfort(),
        _ => 0
    };

    /// <param name="conditionParam">What the player offers, where the area asks for a key.</param>
    public bool FitsUnlockCondition(string? conditionParam = null) =>
        UnlockStartTime > 0 && TimeUtility.GetClientEpochTimestamp() >= UnlockStartTime + WaitTime
        || DRFogArea.UnlockCondition switch
        {
            Condition.Power or Condition.Comfort1 => GetUnlockProgress() >= DefConditionParam,
            Condition.Key => conditionParam == DRFogArea.ConditionParam,
            _ => false
        };

    public void AddNextUnlockFogArea(FogArea fogArea) => NextUnlockFogAreas.Add(fogArea);

    public void UnlockFogArea(bool NonGM, Action onGone)
    {
        var next = NextUnlockFogAreas.ToArray();
        HideUIUnlockSign();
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
        var data = new UIFogUnlockSignEntityData(m_UIFogUnlockSignId, UIFogUnlockSignPos ?? Vector3.Zero, Vector2.Zero,
            SortingLayers.ItemAndElf, 9)
        {
            CurrentFogAreaId = Id, OnShow = sign => UIFogUnlockSignEntity = sign
        };
        GameEntry.Entity.ShowEntity<UIFogUnlockSignEntity>("EntityUI/UIFogUnlockSign", "FogUI", 90, data);
    }

    public void HideUIUnlockSign()
    {
        GameEntry.Entity.TryHideEntity(m_UIFogUnlockSignId);
        (m_UIFogUnlockSignId, UIFogUnlockSignEntity) = (0, null);
    }

    /// <summary>The player touched what lies in it: it tells what it waits for. What clears later shows where to begin.</summary>
    public void Refuse()
    {
        var sign = UIFogUnlockSignEntity ?? FogMgr.Instance.NextToClear?.UIFogUnlockSignEntity;
        sign?.Shake();
        if (sign != null && !GameEntry.CameraManager.IsWellInView(sign.Node.Position.ToVector2()))
        {
            GameEntry.CameraManager.SetCameraMove(sign.Node.Position.ToVector2(), c_Glide);
        }
        if (!FitsUnlockCondition())
        {
            GameEntry.Sound.PlayUISound(c_RefuseSound);
            TipsForm.ShowMessage(Missing);
        }
    }

    /// <summary>Points at the sign for a while, and says why.</summary>
    /// <param name="txt">For whoever can clear it. Others hear what is missing.</param>
    public void ShowGuideUI(string txt)
    {
        HideGuideUI();
        m_UIGuideId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<UIEntityGuideEntity>("EntityUI/UIEntityGuide", "ItemUI", 90,
            new UIEntityGuideData(m_UIGuideId, UIFogUnlockSignPos ?? Vector3.Zero, Vector2.Zero, SortingLayers.ItemAndElf, 9)
            {
                showString = FitsUnlockCondition() ? txt : Missing, autoHideTime = 5, IsAboveTarget = true,
                Target = () => UIFogUnlockSignEntity?.InteractiveComponent.Node as UINode
            });
    }

    public void HideGuideUI()
    {
        GameEntry.Entity.TryHideEntity(m_UIGuideId);
        m_UIGuideId = 0;
    }

    /// <summary>The server has begun to clear it.</summary>
    public void StartWaitUnlock(int unlockStartTime, int waitTime)
    {
        (UnlockStartTime, WaitTime) = (unlockStartTime, waitTime);
        UIFogUnlockSignEntity?.RefreshUnlock();
        FogMgr.Instance.UpdateFogUnlockSign(NextUnlockFogAreas);
    }

    /// <summary>The player may spend speed-ups on what is left of the wait.</summary>
    public void SpeedUpTime() =>
        GameEntry.UI.OpenUIForm(UIFormId.SpeedUpTimeUsageForm, new SpeedUpTimeUsageFormParam(UnlockStartTime + WaitTime, null, seconds =>
    {
        if (m_IsSpeedUping)
        {
            Log.Error("正在加速中，请勿频繁点击");
            return;
        }
        m_IsSpeedUping = true;
        OperateMgr.UseSpeedUp_FogUnlock(seconds, Id, () => m_IsSpeedUping = false);
    }));

    public void OnSpeedUpTime(int waitTime)
    {
        (m_IsSpeedUping, WaitTime) = (false, waitTime);
        UIFogUnlockSignEntity?.RefreshUnlock();
    }
}
