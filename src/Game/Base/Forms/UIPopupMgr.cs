namespace Vantry.Game;

/// <summary>A form that opens by itself.</summary>
/// <param name="childTypeId">Distinguishes several pop-ups of one form; 0 if that isn't needed.</param>
/// <param name="mapId">The map on which it can open; 0 for any.</param>
public sealed class UIPopupParams(UIFormId formId, int childTypeId = 0, int mapId = 0)
{
    public DRUIForm? DRUIForm { get; } = GameEntry.ConfigTable.Tables.DTUIForm.GetById((int)formId);
    public int ChildTypeId => childTypeId;
    public int MapId => mapId;

    /// <summary>Whether the form is still needed when its turn comes.</summary>
    public Func<bool> IsStillNeeded { get; init; } = static () => true;

    /// <summary>Whether the form comes after all others, whatever its row says.</summary>
    public bool IsLast { get; init; }

    internal object? UserData;

    internal (bool, int, int, int) Key => (IsLast, DRUIForm!.SlapFaceOrderid, DRUIForm.Id, ChildTypeId);

    internal bool IsLike(UIPopupParams other) => DRUIForm == other.DRUIForm && ChildTypeId == other.ChildTypeId;
}

/// <summary>Opens forms by themselves, guides first, one after the other, while no other form is open and the player rests.</summary>
public sealed class UIPopupMgr : FrameworkComponent
{
    private const float c_GuideDelaySeconds = 0.2f;

    // The last guide in the list comes first.
    private readonly List<GuideID> m_PopupGuideID = [];
    private readonly List<UIPopupParams> m_PopupQueue = [];
    private readonly PlayerRest m_PlayerRest = new();
    private bool m_WaitsForRest;
    private int? m_OpenedSerialId;

    /// <summary>The form that is open. It stays in the queue until it is closed.</summary>
    public UIPopupParams? CurrentUIPopupParams { get; private set; }
    public bool CanPopup { get; private set; }

    /// <summary>Whether the player isn't in the middle of something.</summary>
    public bool CanInterrupt => m_PlayerRest.IsResting;

    /// <summary>Whether a guide or form is waiting until nothing else is open.</summary>
    public bool HasNext => CurrentUIPopupParams == null && (m_PopupGuideID.Count > 0 || Next != null);

    /// <summary>Whether a form of the queue is still loading. It covers the map already, so that no tap opens another one behind it.</summary>
    public bool IsOpening => m_OpenedSerialId is { } serialId && GameEntry.UI.IsLoadingUIForm(serialId);

    private UIPopupParams? Next =>
        m_PopupQueue.Find(static popup => (popup.MapId == 0 || popup.MapId == PresentMap.Instance.MapId) && popup.IsStillNeeded());

    public void AddPopup(UIPopupParams popup, object? userData = null, bool isTryShowNext = true)
    {
        // A form that can't be opened would block all others.
        if (popup.DRUIForm == null || !CanAddPopup(popup))
        {
            return;
        }

        popup.UserData = userData;
        int next = m_PopupQueue.FindIndex(queued => queued.Key.CompareTo(popup.Key) >= 0);
        m_PopupQueue.Insert(next < 0 ? m_PopupQueue.Count : next, popup);
        TryShowNextIfIdle(isTryShowNext);
    }

    /// <summary>Adds a guide that should begin.</summary>
    /// <param name="isCheck">Whether to find out first if forms are open.</param>
    public void AddPopup(GuideID guideID, bool isLowPriority = false, bool isCheck = true, bool isTryShowNext = true)
    {
        if (PresentMap.Instance.isFriendMap || Guides.Instance.JustCheckGuide(guideID) == GuideID.None)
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

    /// <summary>Lets pop-ups wait a moment, because gains are flying to their places and must not be covered.</summary>
    internal void DelayForGains() => m_PlayerRest.DelayForGains();

    public void RemovePopup(GuideID guideID) => m_PopupGuideID.RemoveAll(queued => queued == guideID);

    public bool CanAddPopup(UIPopupParams popup) => popup.ChildTypeId == 0 || !m_PopupQueue.Exists(popup.IsLike);

    /// <param name="isCollectWaiting">Whether guides are included that were waiting for the player.</param>
    public void TryShowNextPopup(bool isCollectWaiting = true)
    {
        var guides = Guides.Instance;
        if (guides.IsGuideRunning || !CanPopup)
        {
            return;
        }

        if (ChannelListManager.Instance.m_CurrJumpUIFormSerialId != null)
        {
            Log.Info("正在跳转界面 不弹窗");
            return;
        }

        // Nothing opens below a dialog, nor while the map is changing, because it would be closed with the map before the player sees it.
        m_WaitsForRest = !CanInterrupt || !GameEntry.UI.IsIdle(UIGroupId.Dialog) || !GameEntry.UI.IsIdle(UIGroupId.Loading);
        if (m_WaitsForRest)
        {
            return;
        }

        if (isCollectWaiting)
        {
            m_PopupGuideID.AddRange(guides.ResetWaitGuide().Except(m_PopupGuideID));
        }

        while (m_PopupGuideID.Count > 0)
        {
            var next = guides.JustCheckGuide(m_PopupGuideID[^1]);
            m_PopupGuideID.RemoveAt(m_PopupGuideID.Count - 1);
            // A guide is skipped if its conditions are no longer met.
            if (
                next != GuideID.None
                && !(PresentMap.Instance.MapId == Map.Cloudrow && IsAboutTheIsland(next))
                && guides.CheckGuide(next) != GuideID.None
            )
            {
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
        m_PopupQueue.RemoveAll(static popup => !popup.IsStillNeeded());
        CurrentUIPopupParams = Next;
        if (CurrentUIPopupParams != null)
        {
            Open(CurrentUIPopupParams);
        }
    }

    /// <summary>Removes a form from the queue. Every form calls this when it closes.</summary>
    public void CloseCurrentPopup(DRUIForm row)
    {
        if (CurrentUIPopupParams is { } current && current.DRUIForm!.Id == row.Id)
        {
            m_PopupQueue.Remove(current);
            CurrentUIPopupParams = null;
            // Some forms leave the map free, and the player may be in the middle of a move there. So the next form waits until the player rests.
            m_WaitsForRest = m_PopupQueue.Count > 0;
        }
    }

    /// <summary>Opens a form of the queue at once, unless it is open with something else. Returns whether it opens.</summary>
    public bool PreShowPopup(UIPopupParams popup)
    {
        if (
            m_PopupQueue.Find(queued => popup.IsLike(queued) && queued.IsStillNeeded()) is not { } next
            || GameEntry.UI.IsOpenOrLoading((UIFormId)next.DRUIForm!.Id)
        )
        {
            return false;
        }

        m_PopupQueue.Remove(next);
        Open(next);
        return true;
    }

    /// <param name="isAfterForm">Whether a form has covered the map until now, so that the last touches weren't moves.</param>
    public void SetPopupStatus(bool canPopup, bool isAfterForm = true)
    {
        if (canPopup && !CanPopup && isAfterForm)
        {
            m_PlayerRest.OnFormClosed();
        }

        CanPopup = canPopup;
        if (canPopup)
        {
            Scope.Program.Delay(c_GuideDelaySeconds, static () => Guides.Instance.CheckWaitChangeMap());
        }
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (Input.IsDown || Input.WasReleasedThisFrame)
        {
            m_PlayerRest.OnTouched();
        }
        else if (m_WaitsForRest && CanInterrupt && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            TryShowNextPopup();
        }
    }

    private static bool IsAboutTheIsland(GuideID guide) =>
        guide is GuideID.Trigger_Bubble or GuideID.Trigger_GoldOverflow or GuideID.Trigger_WoodOverflow;

    private void Open(UIPopupParams popup) => m_OpenedSerialId = GameEntry.UI.OpenUIForm((UIFormId)popup.DRUIForm!.Id, popup.UserData);

    private void TryShowNextIfIdle(bool isTryShowNext)
    {
        // CanPopup is updated only when a form has opened, so loading forms are checked here.
        if (CanPopup && CurrentUIPopupParams == null && isTryShowNext && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            TryShowNextPopup();
        }
    }
}
