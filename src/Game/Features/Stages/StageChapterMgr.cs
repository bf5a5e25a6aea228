using Stage;

namespace Vantry.Game;

/// <summary>How far the player has come with the stages, the keys that open the way to them, and the door into one.</summary>
public sealed class StageChapterMgr : MonoSingLeton<StageChapterMgr>
{
    private const int c_HandIn = 1, c_Open = 2, c_AllShown = 4;

    // Those that the fog of the island hides.
    private readonly SortedSet<int> m_stageKeyID_Fog = [];

    // Whoever taps twice asks once.
    private Request? m_Asked;

    /// <summary>None when all are won.</summary>
    public DRChapterList? CurChapter => CurStageLevel?.ChapterID_Ref;
    public DRStageList? CurStageLevel { get; private set; }

    /// <summary>The stages, by the numbers of their chapters.</summary>
    public ILookup<int, DRStageList> ChapterStageDicts { get; } =
        GameEntry.ConfigTable.Tables.DTStageList.DataList.OrderBy(static row => row.ID).ToLookup(static row => row.ChapterID);

    /// <summary>The server has told how far the player is.</summary>
    public bool IsUnlocked { get; private set; }

    /// <summary>All keys are handed in, and the way is open.</summary>
    public bool IsItemStageUnlock { get; private set; }
    public HashSet<int> ItemStageGetConfigIds { get; } = [];

    /// <summary>The stage that the player chose last, and what the server says of it.</summary>
    public int SelectedStageLevelId { get; private set; }
    public S_STAGE_MAP? SelectedStageLevelServerData { get; private set; }

    private HashSet<int> Won { get; } = [];

    public override void Init()
    {
        Scope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (e.Status == c_AllShown)
            {
                ShowNextKey();
            }
        });
        // An answer may have been lost: a key that is handed in, or a stage that is won.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            if (IsUnlocked)
            {
                UnlockStage();
            }
        });
    }

    /// <summary>The player has logged in.</summary>
    public void Initialization()
    {
        if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Stage))
        {
            UnlockStage();
        }
        else
        {
            FunctionUnlockMgr.Instance.AddUnlockConditionMeetListener(GameFunctionType.Stage, () =>
            {
                ShowNextKey();
                UnlockStage();
            });
        }
    }

    /// <summary>Asks how far the player is.</summary>
    public void UnlockStage() => Scope.Ask<S_STAGE_INFO>(new C_STAGE_INFO(), OnSTAGE_INFO);

    /// <summary>Enters a stage.</summary>
    /// <param name="elfIds">Those that come along; none while others are still inside.</param>
    public void C_STAGE_MAP(int levelId, params IEnumerable<string> elfIds) => Scope.Claim(
        new C_STAGE_MAP { StageId = levelId, ElfIds = { elfIds } }, (S_STAGE_MAP reply) =>
        {
            (SelectedStageLevelId, SelectedStageLevelServerData) = (levelId, reply);
            MapMgr.Instance.ChangeMapToStage();
        });

    /// <summary>Puts a key into the door, which shows how it turns, and then what it brings.</summary>
    /// <param name="bring">Shows the key on its way, before anything comes of it.</param>
    public void HandIn(string itemId, Action<Action> bring) => Ask(new C_STAGE_UNLOCK { Type = c_HandIn, ItemId = itemId },
        static gains => GameEntry.UI.OpenUIForm(UIFormId.GameLevelUnlockForm, gains), bring);

    /// <summary>Opens the door, when all keys are in it.</summary>
    public void Open(Action onOpen) => Ask(new C_STAGE_UNLOCK { Type = c_Open }, gains => RewardInfoManager.Show(gains, onOpen), static show => show());

    public bool CheckLevelPassed(DRStageList level) => Won.Contains(level.ID);
    public bool CheckCurLevel(DRStageList level) => StageRules.IsOpen(GameEntry.ConfigTable.Tables, Won, level.ID);

    public int CountPassed(int chapter) => ChapterStageDicts[chapter].Count(CheckLevelPassed);
    public bool IsOpen(int chapter) => ChapterStageDicts[chapter].Any(level => CheckLevelPassed(level) || CheckCurLevel(level));

    public bool isGetUnlockItem(int configId) => ItemStageGetConfigIds.Contains(configId);

    /// <summary>The fog hides this key.</summary>
    public void SetStageKeyID(int itemID)
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            m_stageKeyID_Fog.Add(itemID);
        }
    }

    /// <summary>This key is no longer shown over the fog.</summary>
    public void RemoveStageKeyID(int itemID)
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            m_stageKeyID_Fog.Remove(itemID);
            ShowNextKey();
        }
    }

    // One at a time.
    private void ShowNextKey()
    {
        if (!MapMgr.Instance.isFriendMap && m_stageKeyID_Fog.Count > 0)
        {
            GameEntry.Event.Fire(this, ShowStageKeyUIEventArgs.Create(m_stageKeyID_Fog.Min));
        }
    }

    private void OnSTAGE_INFO(S_STAGE_INFO reply)
    {
        bool hasNewKeys = !ItemStageGetConfigIds.SetEquals(reply.ItemConfigIds);
        IsItemStageUnlock = reply.Unlock == 1;
        Refill(ItemStageGetConfigIds, reply.ItemConfigIds);
        Refill(Won, reply.WinStageIds);
        CurStageLevel = GameEntry.ConfigTable.Tables.DTStageList.GetOrDefault(reply.StageId);
        if (!IsUnlocked)
        {
            IsUnlocked = true;
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Stage);
            hasNewKeys = true;
        }
        if (hasNewKeys)
        {
            GameEntry.Event.Fire(this, GetStageKeyEventArgs.Create());
        }
    }

    // One at a time. What it brings waits until the key has arrived in the door.
    private void Ask(C_STAGE_UNLOCK request, Action<CommonMap.RESOURCE> show, Action<Action> bring)
    {
        if (m_Asked is { IsAlive: true })
        {
            return;
        }
        m_Asked = Scope.Ask<S_STAGE_UNLOCK>(request, reply => bring(() =>
        {
            IsItemStageUnlock = reply.Unlock == 1;
            Refill(ItemStageGetConfigIds, reply.ItemConfigIds);
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            GameEntry.Event.Fire(this, GetStageKeyEventArgs.Create());
            show(reply.Resource);
        }));
    }

    private static void Refill(HashSet<int> all, IEnumerable<int> ids)
    {
        all.Clear();
        all.UnionWith(ids);
    }
}
