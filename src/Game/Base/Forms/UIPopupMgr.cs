namespace Vantry.Game;

/// <summary>A form that opens by itself.</summary>
/// <param name="childTypeId">Distinguishes several pop-ups of one form; 0 if that isn't needed.</param>
/// <param name="mapId">The map on which it can open; 0 for any.</param>
public sealed class UIPopupParams(UIFormId formId, int childTypeId = 0, int mapId = 0)
{
    // Forms with these orders or higher ones are news, and offers.
    private const int c_News = 20, c_Offers = 40;

    public DRUIForm? DRUIForm { get; } = GameEntry.ConfigTable.Tables.DTUIForm.GetById((int)formId);
    public int ChildTypeId => childTypeId;
    public int MapId => mapId;

    /// <summary>Whether the form is still needed when its turn comes.</summary>
    public Func<bool> Holds { get; init; } = static () => true;

    /// <summary>Whether the form doesn't interrupt play: after a touch on the map it waits until the player has closed another form.</summary>
    public bool IsPatient { get; init; }

    /// <summary>Whether the form answers what the player has done: at once after a tap on a form or button, after a move on the map at the next rest.</summary>
    public bool IsAnswer { get; init; }

    internal object? UserData;

    /// <summary>Whether the form is news or an offer, and not something that the player has earned.</summary>
    internal bool IsInvitation => DRUIForm!.SlapFaceOrderid >= c_News;
    internal bool IsOffer => DRUIForm!.SlapFaceOrderid >= c_Offers;
    internal (int, int, int) Key => (DRUIForm!.SlapFaceOrderid, DRUIForm.Id, ChildTypeId);

    internal bool IsLike(UIPopupParams other) => DRUIForm == other.DRUIForm && ChildTypeId == other.ChildTypeId;
}

/// <summary>
/// Opens forms by themselves, guides first, while no other form is open and the player isn't touching the screen. They come one at a time: the next
/// one waits until the player has played on. What can wait doesn't come while somebody on the map speaks. Stories, news and offers don't interrupt
/// play: after a touch on the map, stories wait until the player has closed another form or comes to a map. News come after the login, and like offers
/// when nobody has touched the screen for long. Between two offers lies a quarter of an hour. What answers the player's last move waits for none of this.
/// </summary>
public sealed class UIPopupMgr : FrameworkComponent
{
    private const int c_HomeMap = 2;
    private const float c_GuideDelay = 0.2f;
    private const double c_Breath = 0.4, c_Rest = 1, c_LongRest = 2, c_Idle = 45;

    private static readonly TimeSpan s_BetweenOffers = TimeSpan.FromMinutes(15);

    // What has happened since the last touch on the map.
    private enum Pause
    {
        None,
        Form,
        Login,
        Idle
    }

    // The last guide in the list comes first.
    private readonly List<GuideID> m_PopupGuideID = [];
    private readonly List<UIPopupParams> m_PopupQueue = [];
    private double m_LastTouch = Clock.Now - c_Rest;
    private bool m_WaitsForRest, m_IsGuided, m_HasArrived;
    private Pause m_Pause;
    private DateTime m_LastOffer;
    private int? m_Opened;

    /// <summary>The form that is open. It stays in the queue until it is closed.</summary>
    public UIPopupParams? CurrentUIPopupParams { get; private set; }
    public bool CanPopup { get; private set; }

    /// <summary>Whether something has come by itself since the last touch on the map.</summary>
    public bool HasCome { get; private set; }

    /// <summary>Whether somebody on the map is telling the player something.</summary>
    public bool IsToldSomething { get; set; }

    /// <summary>Whether the player isn't in the middle of several moves, and has played since something came by itself.</summary>
    public bool MayInterrupt => Clock.Now - m_LastTouch >= c_LongRest && !HasCome;

    /// <summary>Whether a form of the queue is still loading. It covers the map already, so that no tap opens another one behind it.</summary>
    public bool IsOpening => m_Opened is { } serialId && GameEntry.UI.IsLoadingUIForm(serialId);

    public void AddPopup(UIPopupParams popup, object? userData = null, bool isTryShowNext = true)
    {
        // A form that can't be opened would block all others.
        if (popup.DRUIForm == null || !CanAddPopup(popup))
        {
            return;
        }
        popup.UserData = userData;
        int place = m_PopupQueue.FindIndex(each => each.Key.CompareTo(popup.Key) >= 0);
        m_PopupQueue.Insert(place < 0 ? m_PopupQueue.Count : place, popup);
        TryShowNextIfIdle(isTryShowNext);
    }

    /// <summary>Adds a guide that should begin.</summary>
    /// <param name="isCheck">Whether to find out first if forms are open.</param>
    public void AddPopup(GuideID guideID, bool isLowPriority = false, bool isCheck = true, bool isTryShowNext = true)
    {
        if (MapMgr.Instance.isFriendMap || GuideManager.Instance.JustCheckGuide(guideID) == GuideID.None)
        {
            return;
        }
        if (!m_PopupGuideID.Contains(guideID))
        {
            m_PopupGuideID.Insert(isLowPriority ? 0 : m_PopupGuideID.Count, guideID);
        }
        if (isCheck)
        {
            SetPopupStatus(GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog));
        }
        TryShowNextIfIdle(isTryShowNext);
    }

    public void RemovePopup(GuideID guideID) => m_PopupGuideID.RemoveAll(each => each == guideID);

    public bool CanAddPopup(UIPopupParams popup) => popup.ChildTypeId == 0 || !m_PopupQueue.Exists(popup.IsLike);

    /// <param name="isCollectWaiting">Whether guides are included that were waiting for the player.</param>
    public void TryShowNextPopup(bool isCollectWaiting = true)
    {
        var guides = GuideManager.Instance;
        if (guides.IsGuideRunning || !CanPopup)
        {
            return;
        }
        if (ChannelListManager.Instance.m_CurrJumpUIFormSerialId != null)
        {
            Log.Info("正在跳转界面 不弹窗");
            return;
        }
        // The player is just playing on the map, so this waits until the screen hasn't been touched for a while.
        m_WaitsForRest = !IsUntouched;
        if (m_WaitsForRest)
        {
            return;
        }
        if (isCollectWaiting)
        {
            m_PopupGuideID.AddRange(guides.ResetWaitGuide().Except(m_PopupGuideID));
        }
        for (int i = m_PopupGuideID.Count - 1; i >= 0; i--)
        {
            var next = guides.JustCheckGuide(m_PopupGuideID[i]);
            var first = GuideManager.GetConfig(next)?.steps.FirstOrDefault();
            bool isStory = first is { isPlot: true }, canWait = isStory || first is { isFinger: true };
            if (canWait && (HasCome || IsToldSomething) || isStory && m_Pause == Pause.None)
            {
                continue;
            }
            m_PopupGuideID.RemoveAt(i);
            if (next != GuideID.None && !(MapMgr.Instance.MapId == c_HomeMap && IsAboutTheIsland(next)))
            {
                HasCome |= canWait;
                guides.CheckGuide(next);
                return;
            }
        }
        if (CurrentUIPopupParams == null)
        {
            ShowNextPopup();
        }
        else
        {
            // The form was closed before it had opened completely, so it is opened again.
            Open(CurrentUIPopupParams);
        }
    }

    /// <summary>Opens the first form of the queue that can be shown on this map.</summary>
    public void ShowNextPopup()
    {
        if (IsCelebrationComing)
        {
            return;
        }
        m_PopupQueue.RemoveAll(static popup => !popup.Holds());
        CurrentUIPopupParams = m_PopupQueue.Find(popup => (popup.MapId == 0 || popup.MapId == MapMgr.Instance.MapId) && IsTimely(popup));
        if (CurrentUIPopupParams != null)
        {
            HasCome = true;
            m_LastOffer = CurrentUIPopupParams.IsOffer ? WallClock.UtcNow : m_LastOffer;
            Open(CurrentUIPopupParams);
        }
    }

    public bool HasNext(UIFormId formId) => FindNext(formId) != null;

    /// <summary>Removes the next pop-up of a form from the queue, so that the open form can show it as well.</summary>
    /// <returns>Its data, or null if there is none.</returns>
    public object? TakeNext(UIFormId formId)
    {
        var next = FindNext(formId);
        m_PopupQueue.Remove(next!);
        return next?.UserData;
    }

    /// <summary>Removes a form from the queue. Every form calls this when it closes.</summary>
    public void CloseCurrentPopup(DRUIForm row)
    {
        if (CurrentUIPopupParams is { } current && current.DRUIForm!.Id == row.Id)
        {
            m_PopupQueue.Remove(current);
            CurrentUIPopupParams = null;
        }
    }

    /// <summary>Removes a form from the queue, because another one has told the same.</summary>
    public void RemovePopup(UIPopupParams popup) => m_PopupQueue.RemoveAll(popup.IsLike);

    /// <summary>Opens a form by itself, without the queue. The caller has waited until it <see cref="MayInterrupt"/>.</summary>
    public int? Interrupt(UIFormId form, object? userData)
    {
        HasCome = true;
        return GameEntry.UI.OpenUIForm(form, userData);
    }

    /// <summary>Opens a form of the queue at once.</summary>
    public void PreShowPopup(UIPopupParams popup)
    {
        if (m_PopupQueue.Find(popup.IsLike) is { } queued)
        {
            m_PopupQueue.Remove(queued);
            Open(queued);
        }
    }

    /// <summary>Called when the main form of a map opens. The first time follows the login.</summary>
    public void Arrive() => (m_Pause, HasCome, m_HasArrived) = (m_HasArrived ? Pause.Form : Pause.Login, false, true);

    public void SetPopupStatus(bool canPopup)
    {
        CanPopup = canPopup;
        if (!canPopup)
        {
            m_Pause = (Pause)Math.Max((int)m_Pause, (int)Pause.Form);
        }
        else
        {
            Scope.Program.Delay(c_GuideDelay, static () => GuideManager.Instance.CheckWaitChangeMap());
        }
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (Input.IsDown || Input.WentUp)
        {
            m_LastTouch = Clock.Now;
            if (Input.WentDown && GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog))
            {
                // Others may be waiting because something had come.
                m_WaitsForRest |= HasCome;
                (m_Pause, HasCome) = (Pause.None, false);
            }
            m_IsGuided = Input.WentDown ? GuideManager.Instance.IsGuideRunning : m_IsGuided;
        }
        else if (CanPopup && m_Pause != Pause.Idle && Clock.Now - m_LastTouch >= c_Idle)
        {
            m_Pause = Pause.Idle;
            TryShowNextPopup();
        }
        else if (m_WaitsForRest && IsUntouched)
        {
            TryShowNextPopup();
        }
    }

    // Whoever merges moves on soon, unless it was a guide that asked for the merge.
    private bool IsUntouched => Clock.Now - m_LastTouch >= (!m_PopupQueue.Exists(static popup => popup.IsAnswer) ? c_Rest
        : m_IsGuided || GameEntry.InputManager.UGUI_Click ? c_Breath : c_LongRest);

    // Forms that a new level has unlocked wait for the form that celebrates the level, which itself waits for the end of the merge.
    private bool IsCelebrationComing => UserDataManager.HasInstance && UserDataManager.Instance.PlayerLevelUpInfos.Count > 0
        && !m_PopupQueue.Exists(static popup => popup.DRUIForm!.Id == (int)UIFormId.PlayerLevelUpForm);

    private UIPopupParams? FindNext(UIFormId formId) => m_PopupQueue.Find(popup => popup != CurrentUIPopupParams && popup.DRUIForm!.Id == (int)formId);

    private static bool IsAboutTheIsland(GuideID guide) =>
        guide is GuideID.Trigger_Bubble or GuideID.Trigger_GoldOverflow or GuideID.Trigger_WoodOverflow;

    private bool IsTimely(UIPopupParams popup) => popup.IsAnswer || !HasCome && (popup switch
    {
        { IsOffer: true } => m_Pause == Pause.Idle && !IsToldSomething && (WallClock.UtcNow - m_LastOffer).Duration() >= s_BetweenOffers,
        { IsInvitation: true } => m_Pause >= Pause.Login && !IsToldSomething,
        { IsPatient: true } => m_Pause >= Pause.Form && !IsToldSomething,
        _ => true
    });

    private void Open(UIPopupParams popup) => m_Opened = GameEntry.UI.OpenUIForm((UIFormId)popup.DRUIForm!.Id, popup.UserData);

    private void TryShowNextIfIdle(bool isTryShowNext)
    {
        // <see cref="CanPopup"/> is updated only when a form has opened, so loading forms are checked here.
        if (CanPopup && CurrentUIPopupParams == null && isTryShowNext && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            TryShowNextPopup();
        }
    }
}
