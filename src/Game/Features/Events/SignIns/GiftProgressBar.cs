/*
 * Draws a bar with gifts and their numbers along it. Show can be called repeatedly, since it
 * removes the earlier gifts before it builds new ones.
 */
namespace Vantry.Game;

/// <summary>A progress bar with several gifts.</summary>
public sealed class GiftProgressBar : UINode
{
    private const float c_GiftSize = 74;
    private readonly Bar m_ProgressBar;
    private readonly UINode m_Gifts;

    public GiftProgressBar(float width)
        : base("GiftWay", width, 124) =>
        this.With(
            new Bar(Theme.Buy).As(out m_ProgressBar).Sized(width, 22).AtAnchor(0, 0, 0, 36),
            new UINode("Gifts").As(out m_Gifts).Stretched()
        );

    /// <param name="gifts">The gifts, each with its share of the bar and the number that it needs.</param>
    public void Show(float value, IEnumerable<(float Share, int Number, CommonRewardInfo Gift, RewardState Progress, Action Take)> gifts)
    {
        m_ProgressBar.FillAmount = value;
        m_Gifts.DestroyChildren();
        foreach (var (share, number, gift, progress, take) in gifts)
        {
            // The gift starts 0.6 of its size left of its point. At a share of 0.5 on a bar 600
            // wide, that is 300 - 44.4 = 255.6.
            float x = Width * share - c_GiftSize * 0.6f;
            var tap = new GiftTap(gift, c_GiftSize, progress, take);
            m_Gifts.With(tap.AtAnchor(0, 0, x, 40), Ui.OutlinedText($"{number}", 24, Theme.Ink).Sized(c_GiftSize, 32).AtAnchor(0, 0, x, 2));
            if (progress == RewardState.Claimable)
            {
                // Opened in the gift's own scope, not the bar's, because the next Show destroys
                // the gift.
                tap.Scope.OpenUIEffect("Effect/SignIn/UI31DSignInTotalRewardEff", new UIEffectItemParam { parent = tap });
            }
        }
    }
}
