/*
 * Connects the shared merge logic to the stage's server messages. AskForDraws fetches the server's
 * draws, adds them to the plan and lets the check go on; AskForMerge sends the finished plan and
 * completes the merge on the board when the reply is confirmed. Both go through AskWithTimeout,
 * which reports the plan as failed if no reply comes in time. A reply can still arrive after that,
 * so AskForMerge has to ask Confirm first.
 */
using Google.Protobuf;
using Merge;
using Stage;

namespace Vantry.Game;

/// <summary>Merging in a stage: always three items, and never in a chain. The messages are like those of the island.</summary>
public sealed class StageItemMerging() : Merging(StageTileMgr.Instance)
{
    private const int c_ClientId = 1;
    /// <summary>
    /// Seconds without a reply after which the plan fails.
    /// </summary>
    private const float c_TimeoutSeconds = 10;

    protected override bool IsMerge5 => false;
    protected override bool MergesInChain => false;
    protected override Node Root => MapMgr.Instance.Root;

    protected override DRStageItemDef? RowOf(int configId) => GameEntry.ConfigTable.Tables.DTStageItemDef.GetOrDefault(configId);

    /// <summary>
    /// The descriptions are built as island messages and turned into stage messages through their
    /// bytes. This works only as long as both types keep the same field numbers and wire types.
    /// </summary>
    protected override void AskForDraws(ItemMergeInfo plan, IReadOnlyList<MergeDraw> draws) =>
        AskWithTimeout<S_GET_STAGE_PRE_PARAMS>(
            plan,
            new C_GET_STAGE_PRE_PARAMS
            {
                ClientId = c_ClientId,
                ConditionList =
                {
                    ItemMerging.Describe(draws).Select(static each => C_GET_STAGE_PRE_PARAM_CONDITION.Parser.ParseFrom(each.ToByteArray())),
                },
            },
            reply =>
            {
                // The results go the opposite way, from stage to island type, and RowOf makes the
                // lookup use the stage's item table.
                ItemMerging.AddDrawn(
                    plan,
                    [.. reply.PreParams.Select(static each => S_GET_PRE_PARAM_RESULT.Parser.ParseFrom(each.ToByteArray()))],
                    RowOf
                );
                // Has to come after AddDrawn, since the check works on the completed plan.
                NotificationServerItemMergeCheck(plan);
            }
        );

    protected override void AskForMerge(ItemMergeInfo plan) =>
        AskWithTimeout<S_STAGE_MERGE_ITEM>(
            plan,
            new C_STAGE_MERGE_ITEM
            {
                IsMerge5 = false,
                Process =
                {
                    ItemMerging.Describe(plan).Select(static step => C_STAGE_MERGE_ITEM_PROCESS.Parser.ParseFrom(step.ToByteArray())),
                },
            },
            reply =>
            {
                if (Confirm(plan))
                {
                    // The gains are booked in the callback, not at once, so that they follow the
                    // merge on the board.
                    ItemMerge(
                        plan,
                        () =>
                        {
                            AnalysisServerMgr.SyncAnalysisServerResourceData(
                                reply.Resource,
                                new OperationResourceParams { ItemStartPos = plan.MetaTile.Center },
                                GameActionType.Merge
                            );
                            // Some merges bring something for the island, which can't be seen here.
                            RewardInfoManager.OpenRewardInfo(reply.Resource);
                        }
                    );
                }
                else
                {
                    // The client took the merge back before the answer came, but the server has merged.
                    StageMapMgr.Instance.ReloadMap();
                }
            }
        );

    private void AskWithTimeout<TReply>(ItemMergeInfo plan, IMessage request, Action<TReply> onReply)
        where TReply : IMessage<TReply>, new()
    {
        // Shared by the two callbacks below, one variable for each request.
        bool isAnswered = false;
        StageMapMgr.Instance.Ask<TReply>(
            request,
            reply =>
            {
                // Set before the handler runs, so that a handler that throws doesn't also make the
                // plan fail later.
                isAnswered = true;
                onReply(reply);
            }
        );
        // The delay isn't cancelled by a reply; it still fires and then finds isAnswered set. It
        // belongs to WhilePlayed, like the other delays of the stage.
        StageMapMgr.Instance.WhilePlayed.Delay(
            c_TimeoutSeconds,
            () =>
            {
                if (!isAnswered)
                {
                    OnItemMergeFailure(plan);
                }
            }
        );
    }
}
