using GameExpand;

namespace Vantry.Game;

/// <summary>The handbook of all items and elves that the player has found: the entries, their rewards, and its level.</summary>
public sealed class IllustratedManager : MonoSingLeton<IllustratedManager>
{
    private const string c_Things = "2";

    public int UserHandbookLevel { get; private set; }
    public static int HandbookPoint => UserDataManager.Instance.GetHandbookPoint();

    /// <summary>The entries whose reward was taken. Only these are shown in the handbook.</summary>
    public HashSet<int> HandbookReceviedRewardConfigIds { get; } = [];

    /// <summary>Everything that the player has ever had, in that order.</summary>
    public List<int> m_HandbookCollectedConfigIds { get; } = [];

    public List<int> CanRecevieRewardIds { get; private set; } = [];

    /// <summary>The entries whose reward was just taken, which are opened with an animation.</summary>
    public HashSet<int> NeedAnimaIDs { get; } = [];
    public bool ExistCanRecevieUpgradeReward { get; private set; }

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init() =>
        Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
        {
            // The answer to a claim may have been lost with the connection.
            if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Illustrated))
            {
                AskForInfo(static () => { });
            }
        });

    public void Initialization(Action onComplete) =>
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.Illustrated, RequestSync_IllustratedInfo, onComplete);

    public static bool CheckIllustratedCanShow(int configId) => HandbookRules.ChainOf(Tables, configId) != 0;

    /// <summary>Updates the list of rewards that can be taken, and returns whether there are any.</summary>
    public bool CheckIllustratedRedTip()
    {
        CanRecevieRewardIds =
        [
            .. m_HandbookCollectedConfigIds.Where(id => !HandbookReceviedRewardConfigIds.Contains(id) && CheckIllustratedCanShow(id)),
        ];
        ExistCanRecevieUpgradeReward =
            Tables.DTHandbookLevel.GetOrDefault(UserHandbookLevel) is { Point: > 0 } row && HandbookPoint >= row.Point;
        SetRedDot("Illustrated", CanRecevieRewardIds.Count > 0);
        SetRedDot("Extra", ExistCanRecevieUpgradeReward);
        return CanRecevieRewardIds.Count > 0 || ExistCanRecevieUpgradeReward;
    }

    /// <summary>Takes the rewards of this kind and of all others in its chain.</summary>
    /// <param name="onDone">Called with the server's answer, which lists them.</param>
    public void TakeUnlockRewards(int configId, Action<S_GET_HANDBOOK_UNLOCK_REWARD> onDone) =>
        Scope.Claim(
            new C_GET_HANDBOOK_UNLOCK_REWARD
            {
                Type = c_Things,
                HandbookType = HandbookKind.ThingsAndElves,
                ConfigId = configId,
            },
            (S_GET_HANDBOOK_UNLOCK_REWARD reply) =>
            {
                HandbookReceviedRewardConfigIds.UnionWith(reply.ConfigIds);
                NeedAnimaIDs.UnionWith(reply.ConfigIds);
                CheckIllustratedRedTip();
                onDone(reply);
            },
            isShown: false
        );

    public void RemoveAnimaID(int configId) => NeedAnimaIDs.Remove(configId);

    /// <summary>Takes the rewards of all levels that are due.</summary>
    public void TakeLevelRewards(Action<S_GET_HANDBOOK_LEVEL_REWARD> onDone) =>
        Scope.Claim(
            new C_GET_HANDBOOK_LEVEL_REWARD(),
            (S_GET_HANDBOOK_LEVEL_REWARD reply) =>
            {
                while (UserHandbookLevel < reply.UserHandbookLevel)
                {
                    UserHandbookLevel++;
                    ThinkingAnalyticsMgr.Handbook_LevelUp(UserHandbookLevel);
                }

                CheckIllustratedRedTip();
                GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Illustrate));
                onDone(reply);
            },
            isShown: false
        );

    /// <summary>Adds what the player has got. The server keeps a list of its own.</summary>
    public void AddCollected(int configId)
    {
        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Illustrated) && !m_HandbookCollectedConfigIds.Contains(configId))
        {
            m_HandbookCollectedConfigIds.Add(configId);
            CheckIllustratedRedTip();
            GameEntry.Event.Fire(this, IllustratedCollectedEventArgs.Create(configId));
        }
    }

    private static void SetRedDot(string name, bool isLit) =>
        GameEntry.RedDot.GetOrAddNode($"{nameof(GameFunctionType.Illustrated)}.{name}").ChangeValue(isLit ? 1 : 0);

    private void RequestSync_IllustratedInfo(Action onComplete)
    {
        // From now on the player can share elves.
        UserDataManager.Instance.RefreshRedTip(true);
        AskForInfo(
            () =>
            {
                Scope.Subscribe<CreatItemDefEventArgs>(e => AddCollected(e.ItemCtrl!.Info.ItemDef.ID, e.ItemCtrl.Info.Dead));
                Scope.Subscribe<CreatElfDefEventArgs>(e => AddCollected(e.Entity!.ElfInfo.DRElf.ID, isDead: false));
                onComplete();
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Illustrated);
            },
            onComplete
        );
    }

    private void AskForInfo(Action onDone, Action? onRefused = null) =>
        Scope.Ask(
            new C_GET_HANDBOOK_INFO(),
            (S_GET_HANDBOOK_INFO reply) =>
            {
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
                UserHandbookLevel = reply.UserHandbookLevel;
                HandbookReceviedRewardConfigIds.UnionWith(reply.RewardConfigIds);
                m_HandbookCollectedConfigIds.AddRange(reply.Collect.Except(m_HandbookCollectedConfigIds).ToArray());
                CheckIllustratedRedTip();
                onDone();
            },
            onRefused
        );

    private void AddCollected(int configId, bool isDead)
    {
        if (!isDead && !MapMgr.Instance.isFriendMap)
        {
            AddCollected(configId);
        }
    }
}
