namespace Vantry.Game;

// The page with the levels of intimacy and their rewards.
public sealed partial class FriendGiftForm
{
    private const int c_RowHeight = 132;

    private readonly UINode m_progressImg = new UINode("progressImg").Sized(0, 118);
    private readonly LinearBox m_rewardItmeContent = Ui.Column();

    private void ShowRewards()
    {
        var rows = Tables.DTIntimacyLevel.DataList;
        m_progressImg.DestroyChildren();
        Vector2[] stops = [.. rows.Select((_, i) => new Vector2(52 + i * 586f / Math.Max(1, rows.Count - 1), 44 + i % 2 * 24))];
        float part = Tables.DTIntimacyLevel.GetOrDefault(dInfo.IntimacyLevel + 1) is { } next
            ? (float)(dInfo.Intimacy - Tables.DTIntimacyLevel[dInfo.IntimacyLevel].IntimacyCount)
                / (next.IntimacyCount - Tables.DTIntimacyLevel[dInfo.IntimacyLevel].IntimacyCount)
            : 0;
        m_progressImg.Add(
            new ProgressPath(stops)
            {
                Reached = dInfo.IntimacyLevel - 1 + part,
                Breadth = 24,
                Color = Theme.Quality[4],
            }.Stretched()
        );
        for (int i = 0; i < rows.Count; i++)
        {
            bool isThere = rows[i].ID <= dInfo.IntimacyLevel;
            m_progressImg.Add(
                new Image(Sprites.Get(UIExtension.GetFriendIntimacyLevel(rows[i].Icon)))
                {
                    IsSilhouette = !isThere,
                    Color = isThere ? SKColors.White : Theme.InkPale,
                }
                    .Sized(rows[i].ID == dInfo.IntimacyLevel ? 88 : 66)
                    .CenteredAt(stops[i].X, stops[i].Y)
            );
        }

        m_rewardItmeContent.DestroyChildren();
        foreach (var row in rows.Where(static row => row.ID >= GiftRules.FirstRewardLevel))
        {
            m_rewardItmeContent.Add(
                new FriendRewardItem(
                    row,
                    dInfo.Intimacy,
                    dInfo.IntimacyLevelReward.Contains(row.ID),
                    () => LevelRewardOnClick(row.ID)
                ).Sized(0, c_RowHeight)
            );
        }
    }

    private void LevelRewardOnClick(int level) =>
        Friends.C_FRIEND_INTIMACY_LEVEL_UP_REWARD(
            dInfo.UserId,
            level,
            claimed =>
            {
                if (!dInfo.IntimacyLevelReward.Contains(claimed))
                {
                    dInfo.IntimacyLevelReward.Add(claimed);
                }

                if (Available)
                {
                    ShowRewards();
                }
            }
        );
}
