/*
 * Shows the player's own place and, below it, one row of prizes for each band of a ranking. Build
 * creates the heading and the column, and OnOpen fills both from its RankRewardFormParam, so Build
 * has to come first.
 */
namespace Vantry.Game;

/// <summary>Lists the prizes for the places of a ranking.</summary>
public sealed class RankRewardForm : UGuiForm
{
    private const float c_RowHeight = 148;

    private LinearBox m_Bands = null!;
    private Text m_TxtSelf = null!;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/RankActivity/Prizes"),
                    680,
                    900,
                    Ui.Column(
                        Ui.Text("", Role.Heading, 0.5f).As(out m_TxtSelf).Sized(0, 44),
                        Ui.Scroll(Ui.Column().As(out m_Bands)).Flexible()
                    ),
                    Close
                )
                .AddBehind(new ElfView(Species.OldStarlace, ElfBody.Idle, 270), -206, 176)
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = (RankRewardFormParam)userData!;
        m_TxtSelf.Value =
            param.SelfRanking > 0 ? Texts.Get("UI/RankActivity/MyPlace", param.SelfRanking) : Texts.Get("UI/RankActivity/NotListed");
        // Rows from an earlier opening would otherwise stay above the new ones.
        m_Bands.DestroyChildren();
        foreach (var band in param.RankRewardInfos)
        {
            var row = Ui.CardRow(
                c_RowHeight,
                Ui.Column(
                        Ui.Text(TitleOf(band), Role.Heading),
                        Ui.Text(band.NeedPoint > 0 ? $"≥ {band.NeedPoint}" : "", Role.Soft).Hidden(band.NeedPoint == 0)
                    )
                    .Flexible()
            );
            // A band without a reward group yields an empty list, so its row has a title but no
            // gifts.
            foreach (var gift in band.DRRewardGroup is { } group ? RewardInfoManager.GetRewardInfoByRewardGroupId(group.ID) : [])
            {
                row.GetInChildren<LinearBox>()!.Add(UIExtension.Gift(gift, 100));
            }

            m_Bands.Add(row);
        }
    }

    /// <summary>
    /// A Last of 0 marks an open end and is tested first. First 101 with Last 0 gives "from 101", 4
    /// with 4 gives the single place 4, and 4 with 10 gives the range.
    /// </summary>
    private static string TitleOf(RankRewardInfo band) =>
        band.Last == 0 ? Texts.Get("UI/RankActivity/PlacesFrom", band.First)
        : band.First == band.Last ? Texts.Get("Common/CompeteRank", band.First)
        : Texts.Get("UI/RankActivity/Places", band.First, band.Last);
}
