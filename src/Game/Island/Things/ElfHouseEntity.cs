namespace Vantry.Game;

/// <summary>A house of elves. Tired elves sleep there, one after another.</summary>
public sealed class ElfHouseEntity : MergeItemEntity
{
    private const int c_DefaultSleepSeconds = 300;
    private const float c_CameraSeconds = 0.5f;
    private const float c_RetrySeconds = 5;

    private readonly EntityWidget<UIProgressMeterCommonEntity> m_UIProgressMeterCommon = new();
    private int m_StartSleepTime;
    private int m_SleepElfCount;
    private int m_NeedSleepCompleteTime;
    private bool m_IsGuiding;
    private Owned? m_Retry;

    /// <summary>The ids of the elves that live in the house.</summary>
    public List<string> ElfHouseAllElfs { get; private set; } = [];

    /// <summary>The open form that wakes elves; null if there is none.</summary>
    public UIForm? m_SpeedForm { get; set; }

    /// <summary>The seconds that an elf sleeps, after everything that shortens the time.</summary>
    public int NeedSleepCompleteTime => ElfRules.ShortenSleep(m_NeedSleepCompleteTime, UserDataManager.Instance.Bonuses);

    public bool CheckElf(string elfId) => ElfHouseAllElfs.Contains(elfId);

    public override void UpdateInfo(bool isInit)
    {
        if (Info.ElfHouseAllElfs.Count > 0)
        {
            ElfHouseAllElfs = [.. Info.ElfHouseAllElfs];
        }
        else if (Info.ElfHouseNeedDelElfs.Count + Info.ElfHouseNewAddElfs.Count > 0)
        {
            ElfHouseAllElfs = [.. ElfHouseAllElfs.Except(Info.ElfHouseNeedDelElfs), .. Info.ElfHouseNewAddElfs];
        }
        else
        {
            ElfHouseAllElfs.Clear();
        }

        ElfMgr.Instance.CheckUpdateElfInfoByElfHouse(this);
        m_NeedSleepCompleteTime = ElfRules.SleepTimeOf(ItemDef);
        if (m_NeedSleepCompleteTime == 0)
        {
            m_NeedSleepCompleteTime = c_DefaultSleepSeconds;
            Log.Error("SleepCompleteTime Config Error");
        }

        UpdateElfSleep(Info.ElfSleepCount, (int)Info.ElfHouseStartSleepTime);
        base.UpdateInfo(isInit);
    }

    public void UpdateElfSleep(int sleepCount, int startSleepTime)
    {
        bool hasWoken = sleepCount < m_SleepElfCount;
        m_SleepElfCount = sleepCount;
        m_StartSleepTime = startSleepTime;
        if (hasWoken)
        {
            ElfMgr.Instance.TryCreateELf(false);
        }

        if (sleepCount < 1 || startSleepTime < 1 || MapMgr.Instance.isFriendMap)
        {
            m_UIProgressMeterCommon.Hide();
            HideGuide();
            return;
        }

        InitOrUpdateUIProgressMeter();
        if (MapGuides.Instance.JustCheckGuide(GuideID.Trigger_ElfHouseNew) != GuideID.None)
        {
            CheckGuideShowUI_ElfHouse("", 0, isIgnore: false);
        }
    }

    public void InitOrUpdateUIProgressMeter()
    {
        if (m_UIProgressMeterCommon.Entity is { } meter)
        {
            Refresh(meter);
        }
        else if (!m_UIProgressMeterCommon.IsLoading)
        {
            m_UIProgressMeterCommon.Show(
                "EntityUI/UIProgressMeter_Common",
                id => new UIProgressMeterCommonEntityData(id, Node.LocalPosition, OffsetAbove(1), SortingLayers.ItemAndElf, 8)
                {
                    UIProgressMeterType = UIProgressMeterType.Sleeping,
                    ClickBtn = Event_Awaken,
                    OnShow = shown =>
                    {
                        CheckGuideShowUI_ElfHouse("", 0, isIgnore: false);
                        Refresh(shown);
                    },
                }
            );
        }

        void Refresh(UIProgressMeterCommonEntity shown) =>
            shown.UpdateUIProgress_Sleeping(m_SleepElfCount, m_StartSleepTime, NeedSleepCompleteTime, NotifyServerElfSleepCompleteCheck);
    }

    /// <summary>Tells the server that an elf has slept enough.</summary>
    public void NotifyServerElfSleepCompleteCheck()
    {
        if (m_SpeedForm is { } form)
        {
            GameEntry.UI.CloseUIForm(form);
        }

        ElfMgr.Instance.NotifyServerElfSleepComplete(ItemId);
    }

    /// <summary>Opens the form that wakes elves. On a new day the number of adverts starts again.</summary>
    public void Event_Awaken()
    {
        if (TimeUtility.IsNewDayFromOldTime(SettingManager.DailyElfHouseSpeedAdCheckTime))
        {
            SettingManager.DailyElfHouseSpeedAdCheckTime = (int)TimeUtility.GetClientEpochTimestamp();
            UserDataManager.Instance.ResetElfHouse_AdvCountLimit();
        }

        GameEntry.UI.OpenUIForm(UIFormId.ElfHouseSpeedForm, this);
        HideGuide();
    }

    /// <summary>The price of waking an elf in diamonds. The last minute is free.</summary>
    public int GetCost() => ElfRules.WakePriceOf(GetTime());

    /// <summary>The seconds that the first elf still sleeps.</summary>
    public int GetTime() => (int)((m_UIProgressMeterCommon.Entity?.GetSleepingTimeMinute() ?? 0) * 60);

    /// <param name="txt">The text beside the pointing hand.</param>
    /// <param name="time">How long the hand stays.</param>
    /// <param name="isIgnore">Whether the hand is shown even if the guide isn't due.</param>
    public void CheckGuideShowUI_ElfHouse(string txt, float time, bool isIgnore)
    {
        if (
            ElfMgr.Instance.isElfHouseGuiding
            || m_UIProgressMeterCommon.Entity == null
            || !isIgnore && MapGuides.Instance.JustCheckGuide(GuideID.Trigger_ElfHouseNew) == GuideID.None
        )
        {
            return;
        }

        if (!isIgnore && UIEntityGuideEntity.IsAnyoneSpeaking)
        {
            // A hand that the player has asked for goes first.
            m_Retry?.End();
            m_Retry = WhileShown.Delay(c_RetrySeconds, () => CheckGuideShowUI_ElfHouse(txt, time, isIgnore));
            return;
        }

        m_UIGuide.Show(
            "EntityUI/UIEntityGuide",
            id => new UIEntityGuideData(id, Node.LocalPosition, OffsetAbove(1), SortingLayers.Effect, 9)
            {
                showString = txt,
                showTime = time,
                showType = 1,
                guideID = GuideID.Trigger_ElfHouseNew,
                Target = () => m_UIProgressMeterCommon.Entity?.WakeButton,
                OnShow = _ =>
                {
                    var place = Node.Position.ToVector2();
                    if (isIgnore)
                    {
                        GameEntry.CameraManager.SetCameraMove(place, c_CameraSeconds);
                    }
                    else
                    {
                        GameEntry.CameraManager.TryShowPlace(place, c_CameraSeconds);
                    }
                },
                OnHide = _ => m_IsGuiding = false,
            }
        );

        m_IsGuiding = true;
        ElfMgr.Instance.isElfHouseGuiding = true;
    }

    public override void HideGuide()
    {
        base.HideGuide();

        // The flag is only cleared by the house that has set it.
        if (m_IsGuiding)
        {
            m_IsGuiding = false;
            ElfMgr.Instance.isElfHouseGuiding = false;
        }
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        m_UIProgressMeterCommon.Entity?.UpdatePos(pos);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        if (ItemMgr.Instance.ElfHouseItemDic.Count >= GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BaseElfHouseLimit)
        {
            MapGuides.Instance.CheckGuide(GuideID.Trigger_ElfHouseOverflow);
        }

        WhileShown.Subscribe<TryTriggerGuideEventArgs>(e =>
        {
            if (e.GuideID == GuideID.Trigger_ElfHouse_NoElf)
            {
                CheckGuideShowUI_ElfHouse("", 0, isIgnore: true);
            }
        });
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        ElfMgr.Instance.AddElfHouse(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_SpeedForm = null;
        m_UIProgressMeterCommon.Hide(isShutdown);
        m_SleepElfCount = 0;
        m_NeedSleepCompleteTime = 0;
        ElfMgr.Instance.RemoveElfHouse(this, isShutdown);
        HideGuide();
        base.OnHide(isShutdown, userData);
    }
}
