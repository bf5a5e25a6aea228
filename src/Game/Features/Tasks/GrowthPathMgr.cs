using GameExpand;

namespace Vantry.Game;

/// <summary>The features that open next as the player progresses, with the reward for each.</summary>
public sealed class GrowthPathMgr : MonoSingLeton<GrowthPathMgr>
{
    private const string c_RewardDot = nameof(GameFunctionType.GrowthPath) + ".reward";

    public List<USER_GROW_UP_INFO> GROW_Info_List { get; } = [];
    public bool IsUnlocked { get; private set; }
    public bool GetAllReward => GROW_Info_List.TrueForAll(static info => info.RewardStatus != 0);

    public override void Init()
    {
        Scope.Subscribe<GameFunctionLockStateUpdateEventArgs>(_ => GetRedTip());
        Scope.Subscribe<UserLevelUpdateEventArgs>(_ => GetRedTip());
        Scope.Subscribe<ElfPowerUpdateEventArgs>(_ => GetRedTip());
        Scope.Subscribe<BuildLevelUpdateEventArgs>(_ => GetRedTip());
    }

    public void Initialization() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.GrowthPath, UnlockGrowthPath);

    /// <summary>Asks the server for the current state.</summary>
    public void C_USER_GROW_UP_INFO(Action? onReply) =>
        Scope.Ask(
            new C_USER_GROW_UP_INFO(),
            (S_USER_GROW_UP_INFO reply) =>
            {
                S_USER_GROW_UP_INFO(reply);
                onReply?.Invoke();
            }
        );

    public void S_USER_GROW_UP_INFO(S_USER_GROW_UP_INFO reply)
    {
        GROW_Info_List.Clear();
        GROW_Info_List.AddRange(reply.GrowUpList);
        OnChanged();
    }

    /// <summary>Claims the reward of a stop.</summary>
    /// <param name="complete">Called with the gains; the list is empty if the server refused.</param>
    public void C_GET_USER_GROW_UP_REWARD(int unlockId, Action<List<CommonRewardInfo>> complete) =>
        Scope.Claim(
            new C_GET_USER_GROW_UP_REWARD { UnlockId = unlockId },
            (S_GET_USER_GROW_UP_REWARD reply) =>
            {
                if (GROW_Info_List.Find(info => info.UnlockId == reply.UnlockId) is { } claimed)
                {
                    claimed.RewardStatus = 1;
                }

                OnChanged();
                complete(RewardInfoManager.GetRewardInfo(reply.Resource));
            },
            () => complete([]),
            isShown: false
        );

    public static bool IsReached(USER_GROW_UP_INFO info) =>
        GameEntry.ConfigTable.Tables.DTGrowthPath.GetOrDefault(info.UnlockId) is { } row && info.Count >= row.Count;

    private void UnlockGrowthPath()
    {
        GameEntry.RedDot.GetOrAddNode(c_RewardDot);
        IsUnlocked = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.GrowthPath);
        Scope.KeepUpToDate(Read);
    }

    private void Read() => C_USER_GROW_UP_INFO(null);

    private void OnChanged()
    {
        GetRedTip();
        GameEntry.Event.Fire(this, GrowthPathRefreshEventArgs.Create());
        GameEntry.Event.Fire(this, GrowthPathAllRewardEventArgs.Create(GetAllReward));
        if (GetAllReward)
        {
            EntranceMgr.Instance.LockEntrance(GameFunctionType.GrowthPath, forcedLock: true);
        }
    }

    // The progress is measured in the client, because the server's last message may be out of date.
    private void GetRedTip()
    {
        foreach (var info in GROW_Info_List)
        {
            var row = GameEntry.ConfigTable.Tables.DTGrowthPath.GetOrDefault(info.UnlockId);
            info.Count = row?.UnlockConditions switch
            {
                Condition.Level => UserDataManager.Instance.GetLevel(),
                Condition.Power => UserDataManager.Instance.GetElfPower(),
                Condition.MockBuildLevel => BuildingMgr.Instance.GetBuildingInfo(row.TargetItemID)?.Level ?? info.Count,
                _ => info.Count,
            };
        }

        GameEntry.RedDot.ChangeValue(c_RewardDot, GROW_Info_List.Exists(static info => info.RewardStatus == 0 && IsReached(info)) ? 1 : 0);
    }
}
