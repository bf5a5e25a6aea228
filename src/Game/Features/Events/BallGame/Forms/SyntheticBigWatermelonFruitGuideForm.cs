namespace Vantry.Game;

/// <summary>Shows which elf merges into which, and the points for each.</summary>
public sealed class SyntheticBigWatermelonFruitGuideForm : UGuiForm
{
    private readonly List<SyntheticBigWatermelonFruitGuideFormItem> m_FruitItems = [];
    private LinearBox m_ToggleSorts = null!;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        var place = new Place(Texts.Say("谁是谁"), Scenery.Parlour with { Sky = Colors.Rgb(0x7F86CE), Low = Colors.Rgb(0xD6CDF4), Far = Colors.Rgb(0x8E8ACB), Depth = 250 }, 960) { Close = Close };
        place.Stage.With(Ui.Glow(0, Theme.Lamp).Put(215, 90, 320), Ui.Picture("Activity/MatchSuperEleven/Small/11", 230).Mid(375, 250).Afloat(5, 2));
        m_FruitItems.AddRange(Tables.DTElevenBall.DataList.Select(static row => new SyntheticBigWatermelonFruitGuideFormItem(row)));
        place.Lay(Ui.Column(Ui.Tabs(mode => Choose(mode + 1), [.. Tables.DTSuperElevenRate.DataList.Select(static row => Texts.Get("UI/MatchSuperEleven/Rate", row.Rate))]).As(out m_ToggleSorts),
            Ui.Scroll([.. m_FruitItems]).Growing()));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ((Toggle)m_ToggleSorts.Children[0]).SetSilently(true);
        Choose(1);
    }

    private void Choose(int mode) => m_FruitItems.ForEach(item => item.Refresh(Tables.DTSuperElevenRate[mode].Rate));
}

/// <summary>One elf of the guide. The rate multiplies its points, but not its coins and baskets.</summary>
public sealed class SyntheticBigWatermelonFruitGuideFormItem : UINode
{
    private const float c_Height = 112;
    private const float c_Pill = 42;

    private readonly DRElevenBall m_Row;
    private readonly Text m_TxtPoints;

    public SyntheticBigWatermelonFruitGuideFormItem(DRElevenBall row) : base("Item", 0, c_Height)
    {
        m_Row = row;
        var points = Ui.Pill("Item/Currency/402", "", c_Pill);
        m_TxtPoints = points.GetBelow<Text>()!;
        var gifts = Ui.Row(Ui.Text(Texts.Get("UI/MatchSuperEleven/BallLevel", row.ID), Role.Soft).Growing());
        foreach (var gift in row.Reward == 0 ? [] : RewardInfoManager.GetRewardInfoByRewardGroupId(row.Reward))
        {
            gifts.Add(Ui.Pill(UIExtension.GetUIEntityAssetName(gift.configId), $"+{GameUtility.ConversionUnitOfQuantity(gift.Count, 4)}", c_Pill).Sized(124, c_Pill));
        }

        if (row.PointCount > 0)
        {
            gifts.Add(points.Sized(150, c_Pill));
        }

        Add(Ui.CardRow(c_Height, Ui.Picture($"Activity/MatchSuperEleven/Small/{row.Icon}", 88),
            Ui.Column(Ui.Text(Texts.Get(row.KeyName), Role.Heading).Sized(0, 38), gifts.Sized(0, c_Pill)).Growing()).Over());
    }

    public void Refresh(int rate) => m_TxtPoints.Value = $"+{GameUtility.ConversionUnitOfQuantity(rate * m_Row.PointCount, 4)}";
}
