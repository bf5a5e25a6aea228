/*
 * Keeps the player's achievements in step with the server and decides which rewards can be
 * claimed. A full sync rebuilds the collections, while claims and progress counts change single
 * entries. StoreState sorts each achievement into the open or the finished ones, and the red dot
 * is worked out from both afterwards. After each change of the open achievements,
 * ConfigDataManager is given their dictionary again.
 */
using GameExpand;

namespace Vantry.Game;

/// <summary>Achievements. Each counts one thing, and has several steps with a reward each.</summary>
public sealed class AchievementMgr : MonoSingLeton<AchievementMgr>
{
    private const string c_RedDot = $"{nameof(GameFunctionType.DailyTask)}.{nameof(GameFunctionType.Achievement)}";
    /// <summary>
    /// Both flags are set only in UpdateProgressRewardRedTip, which must run after each change to
    /// the claims or the steps.
    /// </summary>
    private bool m_ShowAchievementRewardRedTip;
    private bool m_ShowProgressRewardRedTip;

    /// <summary>The number of steps whose reward was claimed, over all achievements.</summary>
    public int CurrentCompletedAchievementTaskCount { get; private set; }

    /// <summary>The numbers of the total rewards that were claimed, from 1 on. They are given for a number of claimed steps.</summary>
    public List<int> CurrentReceivedExtraRewardIndexLists { get; } = [];

    /// <summary>The achievements with a reward still to claim.</summary>
    public Dictionary<int, ACHIEVEMENT_TASK> AchievementDataDicts { get; } = [];

    /// <summary>The finished achievements of each type.</summary>
    public Dictionary<int, List<int>> AchievementTypeCompletedCountDicts { get; } = [];
    /// <summary>
    /// Also true before the first answer of the server, when the dictionary is still empty.
    /// </summary>
    public bool IsCompleteAllAchievementTask => AchievementDataDicts.Count == 0;
    public bool IsHaveRedTip => m_ShowAchievementRewardRedTip || m_ShowProgressRewardRedTip;
    /// <summary>
    /// Set when the first sync is requested, so it can be true before any data has arrived.
    /// </summary>
    public bool IsUnlocked { get; private set; }

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public void Initialization(Action onComplete) => Scope.KeepUpToDate(RequestSync, onComplete, GameFunctionType.Achievement);

    /// <summary>Claims the next reward of an achievement.</summary>
    /// <param name="complete">Called with the gains; the list is empty if the server refused.</param>
    public void Notify_GET_ACHIEVEMENT_REWARD(int achievementId, Action<List<CommonRewardInfo>> complete) =>
        Scope.Claim(
            new C_GET_ACHIEVEMENT_REWARD { AchievementId = achievementId },
            (S_GET_ACHIEVEMENT_REWARD reply) => OnGET_ACHIEVEMENT_REWARD(reply, complete),
            () => complete([]),
            isShown: false
        );

    /// <summary>Claims the reward for a number of claimed steps. The rewards count from 1.</summary>
    public void Notify_GET_ACHIEVEMENT_PROGRESS_REWARD(int rewardIndex, Action complete) =>
        Scope.Claim(
            new C_GET_ACHIEVEMENT_PROGRESS_REWARD { RewardIndex = rewardIndex },
            (S_GET_ACHIEVEMENT_PROGRESS_REWARD reply) =>
            {
                CurrentReceivedExtraRewardIndexLists.Add(reply.RewardIndex);
                UpdateProgressRewardRedTip();
            },
            complete,
            complete
        );

    /// <summary>Whether the achievement is shown: the one before it is finished.</summary>
    public bool IsListed(int achievementId) => !AchievementDataDicts.ContainsKey(Tables.DTAchievementMission[achievementId].PreviousID);

    /// <summary>The steps of an achievement that can be claimed now, in order.</summary>
    public List<int> ClaimableSteps(int achievementId) =>
        AchievementDataDicts.TryGetValue(achievementId, out var state) && IsListed(achievementId)
            ? ConfigDataManager.Instance.StepsToClaim(achievementId, state)
            : [];

    /// <summary>
    /// A type without achievements in the configuration gives false.
    /// </summary>
    public bool HasAchievementTypeRedPoint(int type) =>
        ConfigDataManager.Instance.AchievementTypeDicts.GetValueOrDefault(type)?.Exists(id => ClaimableSteps(id).Count > 0) ?? false;

    public void UpdateProgressRewardRedTip()
    {
        // With 10 claimed steps, a row that needs 10 counts until its ID is in the list of claimed
        // rewards.
        m_ShowProgressRewardRedTip = Tables.DTAchievementReward.DataList.Exists(row =>
            row.AchievementNum <= CurrentCompletedAchievementTaskCount && !CurrentReceivedExtraRewardIndexLists.Contains(row.ID)
        );
        // Asks ClaimableSteps, so an achievement that is not listed yet does not light the dot.
        m_ShowAchievementRewardRedTip = AchievementDataDicts.Keys.Any(id => ClaimableSteps(id).Count > 0);
        GameEntry.RedDot.ChangeValue(c_RedDot, IsHaveRedTip ? 1 : 0);
    }

    /// <summary>
    /// Takes a new count for one task of an achievement, and moves on to the next step when the
    /// current one is reached.
    /// </summary>
    public void VerifyTaskByServer(int achievementId, int taskId, int completeCount)
    {
        // Finished achievements are no longer in the dictionary, so late counts for them are
        // ignored.
        if (!IsUnlocked || !AchievementDataDicts.TryGetValue(achievementId, out var state))
        {
            return;
        }

        state.Completed = completeCount;
        // Only the current step can be reached; a TaskId of 0 means that no step is left to reach.
        if (taskId == state.TaskId && taskId != 0 && completeCount >= state.ConditionParam)
        {
            // Finds the first step that needs more than the count, so several can be passed at
            // once. With steps of 5, 10 and 20, a count of 12 leads to the step of 20, and a count
            // of 25 finds none and gives 0.
            state.TaskId = Tables
                .DTAchievementMission[achievementId]
                .AchievementMission.Find(id => (Tables.DTTaskDef[id].TaskCondition?.C ?? 0) > completeCount);
            if (state.TaskId != 0)
            {
                state.ConditionParam = Tables.DTTaskDef[state.TaskId].TaskCondition?.C ?? 0;
            }

            UpdateProgressRewardRedTip();
            if (IsListed(achievementId))
            {
                // Names the step just reached, not the next one now stored in the state.
                GameEntry.UI.OpenTaskTipForm(new TaskTipParams(taskId, TaskTipEnum.Achieve));
            }
        }

        // Runs even if no step was reached, because the count has changed.
        ConfigDataManager.Instance.RefeshAchievementTask(AchievementDataDicts);
    }

    private void RequestSync(Action? onComplete)
    {
        IsUnlocked = true;
        Scope.Ask(
            new C_ACHIEVEMENT_INFO(),
            (S_ACHIEVEMENT_INFO reply) =>
            {
                // The data must be stored before the callback, the unlocking and the event, so
                // that those who react to them read the new state.
                OnACHIEVEMENT_INFO(reply);
                onComplete?.Invoke();
                FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.Achievement);
                GameEntry.Event.Fire(this, TasksCountedEventArgs.Create());
            },
            onComplete
        );
    }

    private void OnACHIEVEMENT_INFO(S_ACHIEVEMENT_INFO reply)
    {
        // The node is created here, before UpdateProgressRewardRedTip sets its value at the end.
        GameEntry.RedDot.GetOrAddNode(c_RedDot);
        CurrentCompletedAchievementTaskCount = reply.FinishTaskCount;
        CurrentReceivedExtraRewardIndexLists.Clear();
        CurrentReceivedExtraRewardIndexLists.AddRange(reply.ExtraRewardList);
        AchievementDataDicts.Clear();
        AchievementTypeCompletedCountDicts.Clear();
        // Gives each configured type a list, so that types without a finished achievement have an
        // entry too.
        foreach (int type in ConfigDataManager.Instance.AchievementTypeLists)
        {
            AchievementTypeCompletedCountDicts.Add(type, []);
        }

        foreach (var state in reply.AchievementList)
        {
            // Rows that are unknown or have no steps are left out; StoreState reads the last step
            // and would throw on an empty list.
            if (Tables.DTAchievementMission.GetOrDefault(state.AchievementId) is { AchievementMission.Count: > 0 } row)
            {
                StoreState(row, state);
            }
        }

        ConfigDataManager.Instance.RefeshAchievementTask(AchievementDataDicts);
        UpdateProgressRewardRedTip();
    }

    // Stores the state of an achievement, which is finished when its last step was claimed.
    private void StoreState(DRAchievementMission row, ACHIEVEMENT_TASK state)
    {
        // Only the claim of the last step counts. With steps 1, 2 and 3, an achievement stays open
        // while 3 is missing from the claimed ones, even if all are reached.
        if (!state.GetRewardTaskId.Contains(row.AchievementMission[^1]))
        {
            AchievementDataDicts[row.ID] = state;
            return;
        }

        // Matters after a claim, when the achievement was still open; its removal also makes the
        // one that follows it listed.
        AchievementDataDicts.Remove(row.ID);
        // Covers a type that is missing from the configured list.
        if (!AchievementTypeCompletedCountDicts.TryGetValue(row.AchievementClass, out var finished))
        {
            finished = [];
            AchievementTypeCompletedCountDicts.Add(row.AchievementClass, finished);
        }

        if (!finished.Contains(row.ID))
        {
            finished.Add(row.ID);
        }
    }

    private void OnGET_ACHIEVEMENT_REWARD(S_GET_ACHIEVEMENT_REWARD reply, Action<List<CommonRewardInfo>> complete)
    {
        // The reply is used for the state of one achievement only, so the total is counted up here
        // until the next sync replaces it. It must be raised before the red dot is updated, which
        // compares it with the total rewards.
        CurrentCompletedAchievementTaskCount++;
        StoreState(Tables.DTAchievementMission[reply.Info.AchievementId], reply.Info);
        ConfigDataManager.Instance.RefeshAchievementTask(AchievementDataDicts);
        UpdateProgressRewardRedTip();
        // Called after the update, so the caller can already read the new steps and totals.
        complete(RewardInfoManager.GetRewardInfo(reply.Resource));
        // Reports the last entry of the claimed steps; without an entry this is 0, and nothing is
        // reported unless the table has a row with a condition for it.
        int claimed = reply.Info.GetRewardTaskId.LastOrDefault();
        if (Tables.DTTaskDef.GetOrDefault(claimed)?.TaskCondition is { } condition)
        {
            ThinkingAnalyticsMgr.Task_Complete(claimed, condition.Condition);
        }
    }
}
