namespace Vantry.Game;

/// <summary>A chain on its shelf: its picture, pale before anything of it was met, and how much of it was found.</summary>
public sealed class IllustratedFormChainCell : Button
{
    private readonly UIEntityAnchoring m_Picture = new();

    public IllustratedFormChainCell(int chain, Action<int> onClick) : base(nameof(IllustratedFormChainCell))
    {
        this.Sized(160, 178);
        var kinds = HandbookPages.KindsOf(chain);
        int found = kinds.Count(HandbookPages.IsFound), due = kinds.Count(HandbookPages.IsDue);
        bool isMet = found + due > 0;
        Add(m_Picture.Sized(124, 124).At(0.5f, 1, 0, -4));
        m_Picture.Show(HandbookPages.FaceOf(chain), picture => picture.SetAlphaTranslucent(!isMet));
        Add(Ui.Pill("", isMet ? $"{found}/{kinds.Count}" : "?", 34).Sized(92, 34).At(0.5f, 0, 0, 8));
        if (due > 0)
        {
            Add(new RedDot().At(1, 1, -14, -8));
        }
        Clicked += () =>
        {
            if (isMet)
            {
                onClick(chain);
            }
            else
            {
                TipsForm.ShowMessage(Texts.Say("未发现"));
            }
        };
    }
}
