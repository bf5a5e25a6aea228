/*
 * Draws the bar of daily rewards and handles taps on its gifts. Refresh rebuilds the whole bar
 * from the controller's RestaurantInfo and also sets m_DROrderReduce, which the order price and
 * the revenue tip need, so it has to run before them. A tap either claims a reward through the
 * controller or opens a bubble that previews it; at most one bubble is kept, in
 * m_DailyTaskRewardBubble.
 */
namespace Vantry.Game;

// The daily rewards for the number of guests served.
public partial class RestaurantForm
{
    /// <summary>
    /// Has to match the length of s_StageProgressValues, which is indexed by stage.
    /// </summary>
    private const int c_Stages = 3;
    private const int c_GiftsInRow = 5;
    private const float c_GiftSize = 86;

    // The places of the rewards on the bar.
    private static readonly float[] s_StageProgressValues = [0.21f, 0.583f, 1];

    private UINode m_DailyTaskBar = null!;
    private UINode? m_DailyTaskRewardBubble;
    private Text m_TxtDailyTaskProgress = null!;

    private void Refresh()
    {
        var info = m_RestaurantBuildCtrl.RestaurantInfo;
        var tables = GameEntry.ConfigTable.Tables;
        m_DROrderReduce = HomeRules.ReductionOf(tables, info.TodayOrderCount);
        m_TxtDailyTaskProgress.Value = $"{info.TodayOrderCount}/{info.DRDailyOrder?.TaskCondition}";
        DRDailyOrder[] stages = [.. Enumerable.Range(1, c_Stages).Select(level => tables.DTDailyOrder[level])];
        m_DailyTaskBar.DestroyChildren();
        var bar = m_DailyTaskBar.Add(
            new GiftBar(
                380,
                ProgressOf(info.TodayOrderCount, [.. stages.Select(static stage => stage.TaskCondition)]),
                [
                    .. stages.Select(
                        (stage, i) => (s_StageProgressValues[i], "EntityUI/wp_jdt_shz", $"{stage.TaskCondition}", CanTake(stage))
                    ),
                ]
            )
        );
        // Zip pairs by position, so the bar's round buttons have to stand in the order of the
        // stages.
        foreach (var (gift, stage) in bar.Children.OfType<RoundButton>().Zip(stages))
        {
            gift.Named($"Stage{stage.RewardLv}").Clicked += () => OnStageClick(gift, stage);
            if (stage.RewardLv <= info.DailyTaskRewardLv)
            {
                gift.Add(Ui.Tick(30).AtAnchor(1, 1, 4, 4));
            }
        }

        bool CanTake(DRDailyOrder stage) => stage.RewardLv > info.DailyTaskRewardLv && stage.TaskCondition <= info.TodayOrderCount;
    }

    /// <summary>How far the bar is filled. It grows evenly between two rewards.</summary>
    private static float ProgressOf(int count, int[] conditions)
    {
        // Counting gives the index of the next reward only because the conditions rise from stage
        // to stage.
        int reached = conditions.Count(condition => condition <= count);
        if (reached == conditions.Length)
        {
            return 1;
        }

        int lastCondition = reached == 0 ? 0 : conditions[reached - 1];
        float lastProgress = reached == 0 ? 0 : s_StageProgressValues[reached - 1];
        // With conditions 10, 20 and 30 and 15 guests, one stage is reached, the share is 5/10,
        // and the bar stands halfway between 0.21 and 0.583, at about 0.397.
        float share = (count - lastCondition) / (float)(conditions[reached] - lastCondition);
        return float.Lerp(lastProgress, s_StageProgressValues[reached], share);
    }

    private void OnStageClick(RoundButton gift, DRDailyOrder stage)
    {
        // Read again at the tap, because the gift may have been drawn from older numbers.
        var info = m_RestaurantBuildCtrl.RestaurantInfo;
        if (stage.RewardLv > info.DailyTaskRewardLv && stage.TaskCondition <= info.TodayOrderCount)
        {
            m_RestaurantBuildCtrl.ReceiveDailyTaskReward();
        }
        else if (ClaimStreak.IsOver)
        {
            ShowDailyTaskReward(gift, stage);
        }
    }

    private void ShowDailyTaskReward(UINode gift, DRDailyOrder stage)
    {
        HideDailyTaskReward();
        m_Speech?.Destroy();
        var rewards = Ui.Column();
        // Each draw gets its own grid; one with several entries is headed by a note that only one
        // of them is given.
        foreach (var draw in GameEntry.ConfigTable.Tables.DTRewardGroup[stage.TaskReward].RewardList)
        {
            if (draw.Count > 1)
            {
                rewards.Add(Ui.Text(Texts.Get("UI/Restaurant/OneOfThese"), Role.Note));
            }

            rewards.Add(
                Ui.Grid(
                    c_GiftSize,
                    c_GiftSize,
                    [.. draw.Select(static reward => UIExtension.Gift(new CommonRewardInfo(reward.ID, reward.Num), c_GiftSize))]
                )
            );
        }

        const float width = c_GiftsInRow * (c_GiftSize + 12) + 24;
        // Keeps the bubble 15 inside the overlay's sides. The width is 5 * 98 + 24 = 514, so the
        // overlay must be at least 544 wide, or Math.Clamp throws because its minimum exceeds its
        // maximum.
        float beside = (Page.Overlay.Width - width) / 2 - 15;
        var bubble = Page.Overlay.Add(
            Ui.Card()
                .Sized(width, rewards.Measure(width - 36).Y + 36)
                .AtAnchor(0.5f, 0, Math.Clamp(gift.AnchoredPosition.X - 158, -beside, beside), c_CounterHeight + 6)
        );
        bubble.Add(rewards.Stretched(18, 18, 18, 18));
        bubble.Attach(new UIOutAreaClickButton()).OnOutAreaClick += HideDailyTaskReward;
        bubble.LocalScale = Vector3.Zero;
        bubble.ScaleTo(1, 0.15f);
        m_DailyTaskRewardBubble = bubble;
    }

    private void HideDailyTaskReward()
    {
        m_DailyTaskRewardBubble?.Destroy();
        m_DailyTaskRewardBubble = null;
    }
}
