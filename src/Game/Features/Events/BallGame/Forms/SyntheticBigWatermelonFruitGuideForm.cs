/*
 * Lists the rows of the ball table with their rewards and points, and recalculates the points for
 * the rate whose tab is chosen. Build creates one item for each row and one tab for each rate. The
 * items' pictures and gifts stay fixed; Choose passes the rate to each item's Refresh, which
 * writes the points. Until the first Choose, which OnOpen calls, the points are blank.
 */
namespace Vantry.Game;

/// <summary>Shows which elf merges into which, and the points for each.</summary>
public sealed class SyntheticBigWatermelonFruitGuideForm : UGuiForm
{
    private readonly List<SyntheticBigWatermelonFruitGuideFormItem> m_FruitItems = [];
    private LinearBox m_ToggleSorts = null!;

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    protected override UINode Build()
    {
        var page = new ScenePage(
            Texts.Get("UI/MatchSuperEleven/WhoIsWho"),
            Scenery.Parlour with
            {
                Sky = Colors.Rgb(0x7F86CE),
                LowerSky = Colors.Rgb(0xD6CDF4),
                Horizon = Colors.Rgb(0x8E8ACB),
                HorizonHeight = 250,
            },
            960
        )
        {
            Close = Close,
        };
        page.Scene.With(
            Ui.Glow(0, Theme.Lamp).FromTopLeft(215, 90, 320),
            Ui.Picture("Activity/MatchSuperEleven/Small/11", 230).CenteredAt(375, 250).Bobbing(5, 2)
        );
        // The same items go into the scroll view below and stay in this list, so that Choose can
        // reach them without searching the view.
        m_FruitItems.AddRange(Tables.DTElevenBall.DataList.Select(static row => new SyntheticBigWatermelonFruitGuideFormItem(row)));
        page.SetContent(
            Ui.Column(
                Ui.Tabs(
                        mode => Choose(mode + 1),
                        [.. Tables.DTSuperElevenRate.DataList.Select(static row => Texts.Get("UI/MatchSuperEleven/Rate", row.Rate))]
                    )
                    .As(out m_ToggleSorts),
                Ui.Scroll([.. m_FruitItems]).Flexible()
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        ((Toggle)m_ToggleSorts.Children[0]).SetSilently(true);
        // The first tab was selected silently, so the points are set here. Otherwise they would
        // still show the rate chosen when the form was last open.
        Choose(1);
    }

    /// <summary>
    /// Takes the ID of a rate, not its position. The tabs pass their index + 1, so the table's IDs
    /// must run 1, 2, 3 in the order of its rows.
    /// </summary>
    private void Choose(int mode) => m_FruitItems.ForEach(item => item.Refresh(Tables.DTSuperElevenRate[mode].Rate));
}

/// <summary>One elf of the guide. The rate multiplies its points, but not its coins and baskets.</summary>
public sealed class SyntheticBigWatermelonFruitGuideFormItem : UINode
{
    private const float c_Height = 112;
    private const float c_PillHeight = 42;

    private readonly DRElevenBall m_Row;
    private readonly Text m_TxtPoints;

    public SyntheticBigWatermelonFruitGuideFormItem(DRElevenBall row)
        : base("Item", 0, c_Height)
    {
        m_Row = row;
        var points = Ui.Pill(CurrencyType.MatchSuperElevenPoints.Picture, "", c_PillHeight);
        m_TxtPoints = points.GetInChildren<Text>()!;
        var gifts = Ui.Row(Ui.Text(Texts.Get("UI/MatchSuperEleven/BallLevel", row.ID), Role.Soft).Flexible());
        // A Reward of 0 stands for no gifts, so no group is looked up.
        foreach (var gift in row.Reward == 0 ? [] : RewardInfoManager.GetRewardInfoByRewardGroupId(row.Reward))
        {
            gifts.Add(
                Ui.Pill(
                        UIExtension.GetUIEntityAssetName(gift.configId),
                        $"+{GameUtility.ConversionUnitOfQuantity(gift.Count, 4)}",
                        c_PillHeight
                    )
                    .Sized(124, c_PillHeight)
            );
        }

        // Without points the pill isn't shown. Refresh may still write to its text, which then is
        // part of no view.
        if (row.PointCount > 0)
        {
            gifts.Add(points.Sized(150, c_PillHeight));
        }

        Add(
            Ui.CardRow(
                    c_Height,
                    Ui.Picture($"Activity/MatchSuperEleven/Small/{row.Icon}", 88),
                    Ui.Column(Ui.Text(Texts.Get(row.KeyName), Role.Heading).Sized(0, 38), gifts.Sized(0, c_PillHeight)).Flexible()
                )
                .Stretched()
        );
    }

    /// <summary>
    /// The rate multiplies the points of the row: 20 points at a rate of 5 show as +100.
    /// </summary>
    public void Refresh(int rate) => m_TxtPoints.Value = $"+{GameUtility.ConversionUnitOfQuantity(rate * m_Row.PointCount, 4)}";
}
