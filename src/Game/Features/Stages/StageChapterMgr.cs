using Stage;

namespace Vantry.Game;

/// <summary>The player's progress in the stages, the keys that open them, and the way into a stage.</summary>
public sealed class StageChapterMgr : MonoSingLeton<StageChapterMgr>
{
    private const int c_AllShown = 4;

    // The keys that are still hidden by the island's fog.
    private readonly SortedSet<int> m_stageKeyID_Fog = [];

    // The last request. A second tap must not send another one.
    private Request? m_UnlockRequest;

    /// <summary>The current chapter; null if all stages are won.</summary>
    public DRChapterList? CurChapter => CurStageLevel?.ChapterID_Ref;
    public DRStageList? CurStageLevel { get; private set; }

    /// <summary>The stages, by chapter.</summary>
    public ILookup<int, DRStageList> ChapterStageDicts { get; } =
        GameEntry.ConfigTable.Tables.DTStageList.DataList.OrderBy(static row => row.ID).ToLookup(static row => row.ChapterID);

    /// <summary>Whether the stages are open to the player: by his level, or because he has opened the door before.</summary>
    public bool IsUnlocked { get; private set; }

    /// <summary>Whether all keys were handed in and the door is open.</summary>
    public bool IsItemStageUnlock { get; private set; }
    public HashSet<int> ItemStageGetConfigIds { get; } = [];

    /// <summary>The stage that the player chose last, and the server's data of it.</summary>
    public int SelectedStageLevelId { get; private set; }
    public S_STAGE_MAP? SelectedStageLevelServerData { get; private set; }

    private HashSet<int> WonStageIds { get; } = [];
    private static bool MeetsUnlockCondition => FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Stage);

    public override void Init() =>
        Scope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (e.Status == c_AllShown)
            {
                ShowNextKey();
            }
        });

    /// <summary>Asks for the progress at the login, at the level that opens the stages, and after each reconnection, because an answer about a key or a won stage may be lost.</summary>
    public void Initialization()
    {
        Scope.KeepUpToDate(UnlockStage);
        if (!MeetsUnlockCondition)
        {
            FunctionUnlockMgr.Instance.AddUnlockConditionMeetListener(
                GameFunctionType.Stage,
                () =>
                {
                    ShowNextKey();
                    UnlockStage();
                }
            );
        }
    }

    /// <summary>Asks the server for the player's progress.</summary>
    public void UnlockStage() => Scope.Ask<S_STAGE_INFO>(new C_STAGE_INFO(), OnSTAGE_INFO);

    /// <summary>Enters a stage.</summary>
    /// <param name="elfIds">The elves who come along; none if others are still in the stage.</param>
    public void C_STAGE_MAP(int levelId, params IEnumerable<string> elfIds) =>
        Scope.Claim(
            new C_STAGE_MAP { StageId = levelId, ElfIds = { elfIds } },
            (S_STAGE_MAP reply) =>
            {
                SelectedStageLevelId = levelId;
                SelectedStageLevelServerData = reply;
                MapMgr.Instance.ChangeMapToStage();
            }
        );

    /// <summary>Puts a key into the door. The form then shows how it turns, and its rewards.</summary>
    /// <param name="moveKeyToDoor">Plays the key's way to the door, and then calls its argument, which shows the rewards.</param>
    public void HandIn(string itemId, Action<Action> moveKeyToDoor) =>
        AskToUnlock(
            new C_STAGE_UNLOCK { Type = StageDoorAction.HandInKey, ItemId = itemId },
            reply =>
            {
                // The key leaves its place first, because it is removed from the island with the gains.
                moveKeyToDoor(() => ShowKeyInDoor(reply));
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            }
        );

    /// <summary>Opens the door when all keys are in it.</summary>
    public void Open(Action onOpen) =>
        AskToUnlock(
            new C_STAGE_UNLOCK { Type = StageDoorAction.Open },
            reply =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
                UpdateDoor(reply.Unlock == 1, reply.ItemConfigIds);
                RewardInfoManager.Show(reply.Resource, onOpen);
            }
        );

    public bool CheckLevelPassed(DRStageList level) => WonStageIds.Contains(level.ID);

    public bool CheckCurLevel(DRStageList level) => StageRules.IsOpen(GameEntry.ConfigTable.Tables, WonStageIds, level.ID);

    public int CountPassed(int chapter) => ChapterStageDicts[chapter].Count(CheckLevelPassed);

    public bool IsOpen(int chapter) => ChapterStageDicts[chapter].Any(level => CheckLevelPassed(level) || CheckCurLevel(level));

    public bool isGetUnlockItem(int configId) => ItemStageGetConfigIds.Contains(configId);

    /// <summary>Notes that the fog hides this key.</summary>
    public void SetStageKeyID(int itemID)
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            m_stageKeyID_Fog.Add(itemID);
        }
    }

    /// <summary>Notes that this key is no longer shown over the fog.</summary>
    public void RemoveStageKeyID(int itemID)
    {
        if (!MapMgr.Instance.isFriendMap)
        {
            m_stageKeyID_Fog.Remove(itemID);
            ShowNextKey();
        }
    }

    // Only one key at a time is shown over the fog.
    private void ShowNextKey()
    {
        if (!MapMgr.Instance.isFriendMap && m_stageKeyID_Fog.Count > 0)
        {
            GameEntry.Event.Fire(this, ShowStageKeyUIEventArgs.Create(m_stageKeyID_Fog.Min));
        }
    }

    private void OnSTAGE_INFO(S_STAGE_INFO reply)
    {
        Refill(WonStageIds, reply.WinStageIds);
        CurStageLevel = GameEntry.ConfigTable.Tables.DTStageList.GetOrDefault(reply.StageId);
        UpdateDoor(reply.Unlock == 1, reply.ItemConfigIds);
    }

    // The keys open the door at any level, and it stays open.
    private void UpdateDoor(bool isDoorOpen, IEnumerable<int> keys)
    {
        bool hasChanged = IsItemStageUnlock != isDoorOpen || !ItemStageGetConfigIds.SetEquals(keys);
        IsItemStageUnlock = isDoorOpen;
        Refill(ItemStageGetConfigIds, keys);
        if (!IsUnlocked && (isDoorOpen || MeetsUnlockCondition))
        {
            IsUnlocked = true;
            hasChanged = true;
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Stage);
        }

        if (hasChanged)
        {
            GameEntry.Event.Fire(this, GetStageKeyEventArgs.Create());
        }
    }

    private void ShowKeyInDoor(S_STAGE_UNLOCK reply)
    {
        UpdateDoor(reply.Unlock == 1, reply.ItemConfigIds);
        // The form leads on to the stages, where a visitor would have to choose among the friend's elves. So it isn't opened during a visit,
        // and shows the key turning the next time.
        if (FriendManager.Instance.isFriendVisiting)
        {
            RewardInfoManager.Show(reply.Resource, null);
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.GameLevelUnlockForm, reply.Resource);
        }
    }

    // Only one request at a time.
    private void AskToUnlock(C_STAGE_UNLOCK request, Action<S_STAGE_UNLOCK> onReply)
    {
        if (m_UnlockRequest is not { IsAlive: true })
        {
            m_UnlockRequest = Scope.Ask(request, onReply);
        }
    }

    private static void Refill(HashSet<int> all, IEnumerable<int> ids)
    {
        all.Clear();
        all.UnionWith(ids);
    }
}
