namespace Vantry.Game;

/// <summary>
/// A row of chests, each for a number of finished tasks. A tap opens a chest that is ready, and shows the content of the others.
/// </summary>
internal sealed class ChestRow() : UINode(nameof(ChestRow))
{
    /// <param name="chests">For each chest, the number of tasks that it needs, its content and its state.</param>
    /// <param name="claim">Claims a chest by its place in the row.</param>
    public void Show(IReadOnlyList<(int Need, List<int> Reward, RewardState Progress)> chests, Action<int> claim)
    {
        DestroyChildren();
        float step = Width / Math.Max(1, chests.Count);
        for (int i = 0; i < chests.Count; i++)
        {
            var (need, reward, progress) = chests[i];
            bool isReady = progress == RewardState.Claimable;
            float size = MathF.Min(isReady ? 112 : 88, step * (isReady ? 1.1f : 0.9f));
            var chest = Add(new Button().Named($"Chest{i + 1}").FromTopLeft(step * (i + 0.5f) - size / 2, 168 - size, size, size + 40));
            int place = i;
            chest.Clicked += () =>
            {
                if (!isReady)
                {
                    Preview(reward);
                    return;
                }

                // A second tap would claim the chest again.
                chest.IsEnabled = false;
                claim(place);
            };
            if (isReady)
            {
                chest.Add(Ui.Glow(size * 1.8f).CenteredAt(size / 2, size / 2));
            }

            chest.Add(Ui.Chest(progress, Theme.Quality[i % 5], size).FromTopLeft(0, size * 0.18f, size));
            chest.Add(Ui.Pill("", $"{need}", 34).FromTopLeft(size / 2 - 32, size - 2, 64, 34));
            if (isReady)
            {
                chest.Add(new RedDot().FromTopLeft(size - 18, size * 0.3f));
            }
        }
    }

    public static void Preview(IEnumerable<int> groups)
    {
        if (ClaimStreak.IsOver)
        {
            GameEntry.UI.OpenUIForm(
                UIFormId.CommonRewardPreviewShowForm,
                new CommonRewardPreviewShowFormParam(
                    RewardInfoManager.GetRewardInfoByRewardGroupIdList(groups),
                    Texts.Get("UI/TreasureChest/Inside")
                )
            );
        }
    }
}
