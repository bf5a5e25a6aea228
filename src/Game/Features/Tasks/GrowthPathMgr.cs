using GameExpand;

namespace Vantry.Game;

/// <summary>What opens next as the player grows, and what waits there.</summary>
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
    }

    public void Initialization() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.GrowthPath, UnlockGrowthPath);

    /// <summary>Asks for the state as it is now.</summary>
    public void C_USER_GROW_UP_INFO(Action? onReply) => Scope.Ask(
        new C_USER_GROW_UP_INFO(), (S_USER_GROW_UP_INFO reply) =>
        {
            S_USER_GROW_UP_INFO(reply);
            onReply?.Invoke();
        });

    public void S_USER_GROW_UP_INFO(S_USER_GROW_UP_INFO reply)
    {
        GROW_Info_List.Clear();
        GROW_Info_List.AddRange(reply.GrowUpList);
        OnChanged();
    }

    /// <summary>Claims what waits at a stop.</summary>
    /// <param name="complete">With the gains; without any when it was refused.</param>
    public void C_GET_USER_GROW_UP_REWARD(int unlockId, Action<List<CommonRewardInfo>> complete) => Scope.Claim(
        new C_GET_USER_GROW_UP_REWARD { UnlockId = unlockId }, (S_GET_USER_GROW_UP_REWARD reply) =>
        {
            if (GROW_Info_List.Find(info => info.UnlockId == reply.UnlockId) is { } claimed)
            {
                claimed.RewardStatus = 1;
            }
            OnChanged();
            complete(RewardInfoManager.GetRewardInfo(reply.Resource));
        }, () => complete([]), isShown: false);

    public static bool IsReached(USER_GROW_UP_INFO info) =>
        GameEntry.ConfigTable.Tables.DTGrowthPath.GetOrDefault(info.UnlockId) is { } row && info.Count >= row.Count;

    private void UnlockGrowthPath()
    {
        GameEntry.RedDot.GetOrAddNode(c_RewardDot);
        IsUnlocked = true;
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.GrowthPath);
        C_USER_GROW_UP_INFO(null);
        // What an answer said that was lost with the connection.
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => C_USER_GROW_UP_INFO(null));
    }

    private void OnChanged()
    {
        GetRedTip();
        GameEntry.Event.Fire(this, GrowthPathRefreshEventArgs.Create());
        GameEntry.Event.Fire(this, GrowthPathAllRewardEventArgs.Create(GetAllReward));
        if (GetAllReward)
        {
            EntranceMgr.Instance.LockEntrance(GameFunctionType.GrowthPath, true);
        }
    }

    // By what the player has now, not by what the server said last.
    private void GetRedTip()
    {
        foreach (var info in GROW_Info_List)
        {
            info.Count = GameEntry.ConfigTable.Tables.DTGrowthPath.GetOrDefault(info.UnlockId)?.UnlockConditions switch
            {
                Condition.Level => UserDataManager.Instance.GetLevel(),
                Condition.Power => UserDataManager.Instance.GetElfPower(),
                _ => info.Count
            };
        }
        GameEntry.RedDot.ChangeValue(c_RewardDot, GROW_Info_List.Exists(static info => info.RewardStatus == 0 && IsReached(info)) ? 1 : 0);
    }
}
