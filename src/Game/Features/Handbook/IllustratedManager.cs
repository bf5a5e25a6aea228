using GameExpand;

namespace Vantry.Game;

/// <summary>The handbook of everything that the player has met: things and elves, what was paid for them, and its level.</summary>
public sealed class IllustratedManager : MonoSingLeton<IllustratedManager>
{
    private const int c_ThingsAndElves = 1;
    private const string c_Things = "2";

    public int UserHandbookLevel { get; private set; }
    public static int HandbookPoint => UserDataManager.Instance.GetHandbookPoint();

    /// <summary>Everything for which the reward was taken: it shows in the handbook.</summary>
    public HashSet<int> HandbookReceviedRewardConfigIds { get; } = [];

    /// <summary>All that was ever met, in that order.</summary>
    public List<int> m_HandbookCollectedConfigIds { get; } = [];

    public List<int> CanRecevieRewardIds { get; private set; } = [];

    /// <summary>What was just claimed: its cells are seen to open.</summary>
    public HashSet<int> NeedAnimaIDs { get; } = [];
    public bool ExistCanRecevieUpgradeReward { get; private set; }

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init() => Scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ =>
    {
        // What was paid with an answer that was lost.
        if (FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Illustrated))
        {
            AskForInfo(static () => { });
        }
    });

    public void Initialization(Action onComplete) => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.Illustrated, RequestSync_IllustratedInfo, onComplete);

    public static bool CheckIllustratedCanShow(int configId) => HandbookRules.ChainOf(Tables, configId) != 0;

    /// <summary>Finds out what can be claimed, and tells whether there is anything.</summary>
    public bool CheckIllustratedRedTip()
    {
        CanRecevieRewardIds = [.. m_HandbookCollectedConfigIds.Where(id => !HandbookReceviedRewardConfigIds.Contains(id) && CheckIllustratedCanShow(id))];
        ExistCanRecevieUpgradeReward = Tables.DTHandbookLevel.GetOrDefault(UserHandbookLevel) is { Point: > 0 } row && HandbookPoint >= row.Point;
        SetDot("Illustrated", CanRecevieRewardIds.Count > 0);
        SetDot("Extra", ExistCanRecevieUpgradeReward);
        return CanRecevieRewardIds.Count > 0 || ExistCanRecevieUpgradeReward;
    }

    /// <summary>Takes what is due for this kind, and for the others of its chain.</summary>
    /// <param name="onDone">Hears which.</param>
    public void ReceviedUnlockReward(int configId, Action<S_GET_HANDBOOK_UNLOCK_REWARD> onDone) => Scope.Claim(
        new C_GET_HANDBOOK_UNLOCK_REWARD { Type = c_Things, HandbookType = c_ThingsAndElves, ConfigId = configId }, (S_GET_HANDBOOK_UNLOCK_REWARD reply) =>
        {
            HandbookReceviedRewardConfigIds.UnionWith(reply.ConfigIds);
            NeedAnimaIDs.UnionWith(reply.ConfigIds);
            CheckIllustratedRedTip();
            onDone(reply);
        }, isShown: false);

    public void RemoveAnimaID(int configId) => NeedAnimaIDs.Remove(configId);

    public void ReceviedLevelReward(Action<S_GET_HANDBOOK_LEVEL_REWARD> onDone) => Scope.Claim(
        new C_GET_HANDBOOK_LEVEL_REWARD(), (S_GET_HANDBOOK_LEVEL_REWARD reply) =>
        {
            UserHandbookLevel = reply.UserHandbookLevel;
            CheckIllustratedRedTip();
            GameEntry.Event.Fire(this, GameTaskEventArgs.CreateByCondition(Condition.Illustrate));
            ThinkingAnalyticsMgr.Handbook_LevelUp(UserHandbookLevel);
            onDone(reply);
        }, isShown: false);

    private static void SetDot(string name, bool isLit) =>
        GameEntry.RedDot.GetOrAddNode($"{nameof(GameFunctionType.Illustrated)}.{name}").ChangeValue(isLit ? 1 : 0);

    private void RequestSync_IllustratedInfo(Action onComplete)
    {
        // Elves can be shown to others from now on.
        UserDataManager.Instance.RefreshRedTip(true);
        AskForInfo(() =>
        {
            Scope.Subscribe<CreatItemDefEventArgs>(e => Meet(e.ItemCtrl!.Info.ItemDef.ID, e.ItemCtrl.Info.Dead));
            Scope.Subscribe<CreatElfDefEventArgs>(e => Meet(e.Entity!.ElfInfo.DRElf.ID, false));
            onComplete();
            FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Illustrated);
        }, onComplete);
    }

    private void AskForInfo(Action onDone, Action? onRefused = null) => Scope.Ask(
        new C_GET_HANDBOOK_INFO(), (S_GET_HANDBOOK_INFO reply) =>
        {
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
            UserHandbookLevel = reply.UserHandbookLevel;
            HandbookReceviedRewardConfigIds.UnionWith(reply.RewardConfigIds);
            m_HandbookCollectedConfigIds.AddRange(reply.Collect.Except(m_HandbookCollectedConfigIds).ToArray());
            CheckIllustratedRedTip();
            onDone();
        }, onRefused);

    // The server keeps a record of its own.
    private void Meet(int configId, bool isDead)
    {
        if (isDead || MapMgr.Instance.isFriendMap || m_HandbookCollectedConfigIds.Contains(configId))
        {
            return;
        }
        m_HandbookCollectedConfigIds.Add(configId);
        CheckIllustratedRedTip();
        GameEntry.Event.Fire(this, IllustratedCollectedEventArgs.Create(configId));
    }
}
