using Activity;

namespace Vantry.Game;

/// <summary>How the player stands with the newcomer's pass.</summary>
public sealed class ACTIVITY_BP_NEW_INFO
{
    /// <summary>Up to which levels the gifts were taken.</summary>
    public int BpNewFreeRewardLevel { get; set; }
    public int BpNewPayRewardLevel { get; set; }
    public int BpNewPayType { get; set; }
    public int BpNewExp { get; set; }
    public long BpNewEndAt { get; set; }
    public int BpNewLevel { get; set; }
    public List<ACTIVITY_BP_TASK> taskList { get; set; } = [];
}

// The pass of the first weeks. The server alone counts its steps.
public sealed partial class BattlePassMgr
{
    /// <summary>None while it is closed, and once it is over.</summary>
    public ACTIVITY_BP_NEW_INFO? NewBPData { get; private set; }

    public int NewBP_Level => NewBPData?.BpNewLevel ?? 0;
    public bool NewBP_IsPay => NewBPData?.BpNewPayType > PassRules.Free;
    public RedDotNode StartNode_NewBP => GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.NewBattlePass));

    public void Initialization_NewBattlePass() => FunctionUnlockMgr.Instance.BeginWhenMet(GameFunctionType.NewBattlePass, RequestSync_NewBattlePass);

    public void RequestSync_NewBattlePass() => C_ACTIVITY_BP_NEW_INFO();

    /// <param name="then">Only while there is one.</param>
    public void C_ACTIVITY_BP_NEW_INFO(Action? then = null) => Scope.Ask(new C_ACTIVITY_BP_NEW_INFO(), (S_ACTIVITY_BP_NEW_INFO reply) =>
    {
        Show(reply);
        if (NewBPData != null)
        {
            then?.Invoke();
        }
    });

    public void Show(S_ACTIVITY_BP_NEW_INFO reply)
    {
        m_NewChangesAt = Open(GameFunctionType.NewBattlePass, 0, reply.BpNewEndAt);
        NewBPData = m_NewChangesAt == 0 ? null : new ACTIVITY_BP_NEW_INFO
        {
            BpNewFreeRewardLevel = reply.BpNewFreeRewardLevel, BpNewPayRewardLevel = reply.BpNewPayRewardLevel, BpNewPayType = reply.BpNewPayType,
            BpNewExp = reply.BpNewExp, BpNewEndAt = reply.BpNewEndAt, BpNewLevel = reply.BpNewLevel, taskList = [.. reply.ChallengeTaskList]
        };
        ShowChange();
    }

    /// <summary>Takes everything along the road that was reached.</summary>
    public void C_ACTIVITY_BP_NEW_GET_REWARD() => Scope.Claim(new C_ACTIVITY_BP_NEW_GET_REWARD(), (S_ACTIVITY_BP_NEW_GET_REWARD reply) =>
    {
        if (NewBPData != null)
        {
            (NewBPData.BpNewFreeRewardLevel, NewBPData.BpNewPayRewardLevel) = (reply.GetNewFreeRewardLevel, reply.GetNewPayRewardLevel);
            ShowChange();
        }
    });
}
