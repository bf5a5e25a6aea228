using Activity;

namespace Vantry.Game;

/// <summary>The player's progress in the newcomer's pass.</summary>
public sealed class ACTIVITY_BP_NEW_INFO
{
    /// <summary>The levels up to which the rewards were claimed.</summary>
    public int BpNewFreeRewardLevel { get; set; }
    public int BpNewPayRewardLevel { get; set; }
    public int BpNewPayType { get; set; }
    public int BpNewExp { get; set; }
    public long BpNewEndAt { get; set; }
    public int BpNewLevel { get; set; }
    public List<ACTIVITY_BP_TASK> taskList { get; set; } = [];
}

// The newcomer's pass of the first weeks. Only the server counts its progress.
public sealed partial class BattlePassMgr
{
    /// <summary>The progress; null if the pass is closed or over.</summary>
    public ACTIVITY_BP_NEW_INFO? NewBPData { get; private set; }

    public int NewBP_Level => NewBPData?.BpNewLevel ?? 0;
    public bool NewBP_IsPay => NewBPData?.BpNewPayType > PassRules.Free;
    public RedDotNode StartNode_NewBP => GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.NewBattlePass));

    public void Initialization_NewBattlePass() =>
        FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.NewBattlePass, RequestSync_NewBattlePass);

    public void RequestSync_NewBattlePass() => C_ACTIVITY_BP_NEW_INFO();

    /// <param name="then">Called only if there is a pass.</param>
    public void C_ACTIVITY_BP_NEW_INFO(Action? then = null) =>
        Scope.Ask(
            new C_ACTIVITY_BP_NEW_INFO(),
            (S_ACTIVITY_BP_NEW_INFO reply) =>
            {
                Show(reply);
                if (NewBPData != null)
                {
                    then?.Invoke();
                }
            }
        );

    public void Show(S_ACTIVITY_BP_NEW_INFO reply)
    {
        m_NewChangesAt = UpdateAvailability(GameFunctionType.NewBattlePass, 0, reply.BpNewEndAt);
        NewBPData =
            m_NewChangesAt == 0
                ? null
                : new ACTIVITY_BP_NEW_INFO
                {
                    BpNewFreeRewardLevel = reply.BpNewFreeRewardLevel,
                    BpNewPayRewardLevel = reply.BpNewPayRewardLevel,
                    BpNewPayType = reply.BpNewPayType,
                    BpNewExp = reply.BpNewExp,
                    BpNewEndAt = reply.BpNewEndAt,
                    BpNewLevel = reply.BpNewLevel,
                    taskList = [.. reply.ChallengeTaskList],
                };
        OnChanged();
    }

    /// <summary>Claims all rewards of the levels that were reached.</summary>
    public void C_ACTIVITY_BP_NEW_GET_REWARD() =>
        Scope.Claim(
            new C_ACTIVITY_BP_NEW_GET_REWARD(),
            (S_ACTIVITY_BP_NEW_GET_REWARD reply) =>
            {
                if (NewBPData != null)
                {
                    NewBPData.BpNewFreeRewardLevel = reply.GetNewFreeRewardLevel;
                    NewBPData.BpNewPayRewardLevel = reply.GetNewPayRewardLevel;
                    OnChanged();
                }
            }
        );
}
