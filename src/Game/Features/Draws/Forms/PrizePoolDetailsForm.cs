/*
 * Shows the sign-in rewards as a grid with one cell for each entry, holding the item and its
 * chance. The cells are made in OnOpen and destroyed in OnClose, so a grid that is shown again
 * doesn't keep the old ones.
 */
namespace Vantry.Game;

/// <summary>Shows the possible prizes of the daily lots, with their odds.</summary>
public sealed class PrizePoolDetailsForm : UGuiForm
{
    private GridBox m_Rect = null!;

    protected override UINode Build()
    {
        m_Rect = Ui.Grid(120, 150);
        return AnimatePanel(
            Ui.Window(Texts.Get("UI/DrawCardPoolDetail/ElfProbability"), 640, 900, Ui.Scroll(m_Rect), Close)
                .FitHeight(330, 900)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        foreach (var (id, chance) in RegularSignInMgr.Instance.ShowSignInRewardDicts)
        {
            // The chance is a fraction, so 0.0125 becomes "1.25%". The invariant culture keeps the
            // decimal point in every language.
            m_Rect.Add(
                new UINode("Item").With(
                    UIExtension.Gift(new CommonRewardInfo(id, 1), 106, showsOne: false).AtAnchor(0.5f, 1),
                    Ui.Text((chance * 100).ToString("0.00", CultureInfo.InvariantCulture) + "%", Role.Tiny, 0.5f)
                        .Sized(120, 28)
                        .AtAnchor(0.5f, 0, 0, 8)
                )
            );
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_Rect.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }
}
