namespace Vantry.Game;

/// <summary>A level of a book, with its reward.</summary>
/// <param name="IsHighlight">Whether it is the level that the player has just reached.</param>
public sealed record IllustratedLevelRewardFormItemModel(string Title, DRRewardGroup DRRewardGroup, bool IsReceive, bool IsHighlight);

/// <summary>The levels of a book in a list, with their rewards.</summary>
public sealed class IllustratedLevelRewardFormAdapter : ListView
{
    private const float c_TitleWidth = 230;
    private const float c_MaxRewardSize = 90;
    private const float c_Gap = 12;
    private readonly List<IllustratedLevelRewardFormItemModel> m_Items;

    public IllustratedLevelRewardFormAdapter()
        : this([]) { }

    private IllustratedLevelRewardFormAdapter(List<IllustratedLevelRewardFormItemModel> items)
        : base(static () => Ui.Card(), (cell, index) => Fill((Surface)cell, items[index]))
    {
        m_Items = items;
        CellSize = new Vector2(0, 112);
        Gap = 10;
        Recycled = static cell => cell.DestroyChildren();
    }

    public void SetItems(IEnumerable<IllustratedLevelRewardFormItemModel> items)
    {
        SetCount(0);
        m_Items.Clear();
        m_Items.AddRange(items);
        SetCount(m_Items.Count);
    }

    private static void Fill(Surface cell, IllustratedLevelRewardFormItemModel model)
    {
        cell.DestroyChildren();
        cell.Variant = model.IsHighlight ? 1 : 0;
        cell.Add(Ui.Text(model.Title).Sized(c_TitleWidth, 44).AtAnchor(0, 0.5f, 20));
        var rewards = model.DRRewardGroup.RewardList.SelectMany(static draw => draw).ToArray();
        // The more rewards there are, the smaller they are.
        float size = Math.Min(c_MaxRewardSize, (cell.Width - c_TitleWidth - 50) / Math.Max(1, rewards.Length) - c_Gap);
        float x = -18;
        foreach (var reward in rewards.Reverse())
        {
            cell.Add(
                UIExtension
                    .Gift(new CommonRewardInfo(reward.ID, reward.Num), size, model.IsReceive ? RewardState.Claimed : RewardState.Open)
                    .AtAnchor(1, 0.5f, x)
            );
            x -= size + c_Gap;
        }
    }
}
