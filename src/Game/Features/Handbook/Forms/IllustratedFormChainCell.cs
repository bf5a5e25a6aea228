/*
 * Builds the cell from two counts, the kinds found and the kinds with a reward waiting, and passes
 * a tap to the callback only if their sum is above zero. Both are read in the constructor, so a
 * change shows only once the list is rebuilt.
 */
namespace Vantry.Game;

/// <summary>A chain in the list: its picture, which is pale until something was found, and how many of its kinds were found.</summary>
public sealed class IllustratedFormChainCell : Button
{
    private readonly UIEntityAnchoring m_Picture = new();

    public IllustratedFormChainCell(int chain, Action<int> onClick)
        : base(nameof(IllustratedFormChainCell))
    {
        this.Sized(160, 206);
        var kinds = HandbookPages.KindsOf(chain);
        int found = kinds.Count(HandbookPages.IsFound);
        int unclaimed = kinds.Count(HandbookPages.HasUnclaimedReward);
        // A waiting reward is enough to open the page, but the text counts found kinds only. With
        // 1 of 6 waiting and none found, the cell reads 0/6.
        bool isMet = found + unclaimed > 0;
        Add(m_Picture.Sized(124, 124).AtAnchor(0.5f, 1, 0, -4));
        m_Picture.Show(HandbookPages.CoverKindOf(chain), picture => picture.SetAlphaTranslucent(!isMet));
        this.With(
            Ui.Text(HandbookPages.NameOf(chain), Role.Note, 0.5f).Sized(156, 32).AtAnchor(0.5f, 0, 0, 40),
            Ui.Text(isMet ? $"{found}/{kinds.Count}" : Texts.Get("UI/Illustrated/NotFound"), Role.Tiny, 0.5f)
                .Sized(156, 28)
                .AtAnchor(0.5f, 0, 0, 12)
        );
        // QualityOf falls back to C for a chain without elves, so the badge needs this check.
        if (ConfigDataManager.Instance.ChainElfDefDicts.ContainsKey(chain))
        {
            Add(Ui.QualityBadge((int)HandbookPages.QualityOf(chain)).AtAnchor(0, 1, 4, -4));
        }

        if (unclaimed > 0)
        {
            Add(new RedDot().AtAnchor(1, 1, -14, -8));
        }

        Clicked += () =>
        {
            if (isMet)
            {
                onClick(chain);
            }
            else
            {
                TipsForm.ShowMessage(Texts.Get("UI/Illustrated/NotFound"));
            }
        };
    }
}
