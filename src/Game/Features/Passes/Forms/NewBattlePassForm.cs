/*
 * Supplies PassForm with the newcomer's pass, whose texts, prizes and levels come from config
 * tables while progress, claimed levels and tasks come from Passes.NewBPData. There is a single
 * list of tasks, so TaskHead keeps its default and the tasks page has no tabs of its own.
 */
using Activity;

namespace Vantry.Game;

/// <summary>The newcomer's pass.</summary>
public sealed class NewBattlePassForm() : PassForm(GameFunctionType.NewBattlePass)
{
    protected override (string Title, string Line, int Hero, (int Id, string Caption)[] Others) Showcase
    {
        get
        {
            var row = Tables.DTGlobalConstant.Data;
            // The first prize is the main one. Zip pairs the rest with the captions by position
            // and stops at the shorter list: prizes A, B, C with captions x, y give B with x and C
            // with y.
            return (
                Texts.Get(row.NewPlayerBPText[0]),
                Texts.Get(row.NewPlayerBPText[1]),
                row.NewPlayerBPShowReward[0],
                [.. row.NewPlayerBPShowReward.Skip(1).Zip(row.NewPlayerBPShowRewardText.Select(static term => Texts.Get(term)))]
            );
        }
    }

    protected override UINode Scene => new Backdrop(Scenery.Shore with { HorizonHeight = 330 }).Stretched(0, 730);
    protected override int Tier => Info.BpNewPayType;
    protected override int Level => Passes.NewBP_Level;
    protected override int Exp => Info.BpNewExp;
    protected override long EndAt => Info.BpNewEndAt;
    protected override (int Paid, int Luxury) Products => (Product.NewcomerPass, Product.NewcomerPassInGold);

    /// <summary>
    /// The table rows carry no level here; their position gives it, so row 0 is level 1. Reordering
    /// the rows would therefore move rewards to other levels.
    /// </summary>
    protected override List<BattlePassRewardModel> Rewards =>
        [
            .. Tables.DTNewBPPack.DataList.Select(
                static (row, i) =>
                    new BattlePassRewardModel(
                        i + 1,
                        Passes.NewBP_IsPay,
                        BattlePassRewardData.ForLevel(
                            i + 1,
                            Passes.NewBP_Level,
                            Info.BpNewPayRewardLevel,
                            RewardInfoManager.GetRewardInfoByRewardGroupIdList(row.FundReward)
                        ),
                        BattlePassRewardData.ForLevel(
                            i + 1,
                            Passes.NewBP_Level,
                            Info.BpNewFreeRewardLevel,
                            RewardInfoManager.GetRewardInfoByRewardGroupIdList(row.FreeRewardType)
                        )
                    )
            ),
        ];

    protected override IEnumerable<ACTIVITY_BP_TASK> Tasks => Info.taskList;
    protected override string[] TaskRedDotPaths => ["Task"];

    private static ACTIVITY_BP_NEW_INFO Info => Passes.NewBPData ?? new ACTIVITY_BP_NEW_INFO();

    protected override void RewardOnClick() => Passes.C_ACTIVITY_BP_NEW_GET_REWARD();

    protected override void OpenPayPage() => GameEntry.UI.OpenUIForm(UIFormId.NewPlayerBPPayForm);

    /// <summary>
    /// The task type is fixed because this pass doesn't let the player switch between lists.
    /// </summary>
    protected override void OnClickTask() => Passes.C_ACTIVITY_BP_GET_TASK_REWARD(PassRules.Newcomer, PassRules.Challenge);
}
