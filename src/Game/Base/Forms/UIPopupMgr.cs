namespace Vantry.Game;

/// <summary>A form that wants to open by itself.</summary>
/// <param name="childTypeId">Tells pop-ups of one form apart; 0 for none.</param>
/// <param name="mapId">Where it may open; 0 for anywhere.</param>
public sealed class UIPopupParams(UIFormId formId, int childTypeId = 0, int mapId = 0)
{
    // In the order of what opens by itself.
    private const int c_News = 20;

    public DRUIForm? DRUIForm { get; } = GameEntry.ConfigTable.Tables.DTUIForm.GetById((int)formId);
    public int ChildTypeId => childTypeId;
    public int MapId => mapId;

    /// <summary>Whether it is still worth opening when its turn comes.</summary>
    public Func<bool> Holds { get; init; } = static () => true;

    internal object? UserData;

    /// <summary>News and offers, not what the player has earned.</summary>
    internal bool IsInvitation => DRUIForm!.SlapFaceOrderid >= c_News;
    internal (int, int, int) Key => (DRUIForm!.SlapFaceOrderid, DRUIForm.Id, ChildTypeId);

    internal bool IsLike(UIPopupParams other) => DRUIForm == other.DRUIForm && ChildTypeId == other.ChildTypeId;
}

/// <summary>
/// Opens what wants to open by itself, guides first, one after another, while the player isn't busy with a form and his hands rest. Stories, news
/// and offers never interrupt play: once the map is touched they wait until the player comes back to it from a form.
/// </summary>
public sealed class UIPopupMgr : FrameworkComponent
{
    private const int c_HomeMap = 2;
    private const float c_GuideDelay = 0.2f;
    private const double c_Rest = 1;

    // The last guide is served first.
    private readonly List<GuideID> m_PopupGuideID = [];
    private readonly List<UIPopupParams> m_PopupQueue = [];
    private double m_LastTouch = -c_Rest;
    private bool m_WaitsForRest, m_IsPlaying;

    /// <summary>What is shown; it stays in the queue until it closes.</summary>
    public UIPopupParams? CurrentUIPopupParams { get; private set; }
    public bool CanPopup { get; private set; }

    public void AddPopup(UIPopupParams popup, object? userData = null, bool isTryShowNext = true)
    {
        // What can't open would block all others.
        if (popup.DRUIForm == null || !CanAddPopup(popup))
        {
            return;
        }
        popup.UserData = userData;
        int place = m_PopupQueue.FindIndex(each => each.Key.CompareTo(popup.Key) >= 0);
        m_PopupQueue.Insert(place < 0 ? m_PopupQueue.Count : place, popup);
        TryShowNextIfIdle(isTryShowNext);
    }

    /// <summary>A guide that wants to begin.</summary>
    /// <param name="isCheck">Looks first whether any form is in the way.</param>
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

    /// <param name="isCollectWaiting">With the guides that waited for such a moment.</param>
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
        // Between two moves on the map nobody wants to read.
        m_WaitsForRest = Clock.Now - m_LastTouch < c_Rest;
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
            if (m_IsPlaying && IsStory(next))
            {
                continue;
            }
            m_PopupGuideID.RemoveAt(i);
            if (next != GuideID.None && !(MapMgr.Instance.MapId == c_HomeMap && IsAboutTheIsland(next)))
            {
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
            // It may have been closed before it had opened.
            Open(CurrentUIPopupParams);
        }
    }

    /// <summary>Opens the first form that may show on this map.</summary>
    public void ShowNextPopup()
    {
        if (IsCelebrationComing)
        {
            return;
        }
        m_PopupQueue.RemoveAll(static popup => !popup.Holds());
        CurrentUIPopupParams = m_PopupQueue.Find(popup => (popup.MapId == 0 || popup.MapId == MapMgr.Instance.MapId) && !(m_IsPlaying && popup.IsInvitation));
        if (CurrentUIPopupParams != null)
        {
            Open(CurrentUIPopupParams);
        }
    }

    /// <summary>Every form that closes says so.</summary>
    public void CloseCurrentPopup(DRUIForm row)
    {
        if (CurrentUIPopupParams is { } current && current.DRUIForm!.Id == row.Id)
        {
            m_PopupQueue.Remove(current);
            CurrentUIPopupParams = null;
        }
    }

    /// <summary>Opens a queued form of this kind at once, out of turn.</summary>
    public void PreShowPopup(UIPopupParams popup)
    {
        if (m_PopupQueue.Find(popup.IsLike) is { } queued)
        {
            m_PopupQueue.Remove(queued);
            Open(queued);
        }
    }

    public void SetPopupStatus(bool canPopup)
    {
        CanPopup = canPopup;
        m_IsPlaying &= canPopup;
        if (canPopup)
        {
            Scope.Program.Delay(c_GuideDelay, static () => GuideManager.Instance.CheckWaitChangeMap());
        }
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (Input.IsDown || Input.WentUp)
        {
            m_LastTouch = Clock.Now;
            m_IsPlaying |= Input.WentDown && GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog);
        }
        else if (m_WaitsForRest && Clock.Now - m_LastTouch >= c_Rest)
        {
            TryShowNextPopup();
        }
    }

    // What a new level opens waits until the level is celebrated, and that waits for the merge which brought it.
    private bool IsCelebrationComing => UserDataManager.HasInstance && UserDataManager.Instance.PlayerLevelUpInfos.Count > 0
        && !m_PopupQueue.Exists(static popup => popup.DRUIForm!.Id == (int)UIFormId.PlayerLevelUpForm);

    private static bool IsStory(GuideID guide) => GuideManager.GetConfig(guide)?.steps is [{ isPlot: true }, ..];

    private static bool IsAboutTheIsland(GuideID guide) =>
        guide is GuideID.Trigger_Bubble or GuideID.Trigger_GoldOverflow or GuideID.Trigger_WoodOverflow;

    private static void Open(UIPopupParams popup) => GameEntry.UI.OpenUIForm((UIFormId)popup.DRUIForm!.Id, popup.UserData);

    private void TryShowNextIfIdle(bool isTryShowNext)
    {
        // The frame around the map hears of a form only when it has opened.
        if (CanPopup && CurrentUIPopupParams == null && isTryShowNext && GameEntry.UI.IsIdle(UIGroupId.Default))
        {
            TryShowNextPopup();
        }
    }
}
