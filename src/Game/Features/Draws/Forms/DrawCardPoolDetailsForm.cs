/*
 * Fills a window with two pages from the PoolDetails it is opened with: numbered rules, and the
 * prizes of each quality with their chances. Both pages lie in one scroll view, and
 * OnValueChange_Tog shows one of them at a time. OnOpen adds to the columns and the tabs, so
 * OnClose has to empty them, or the next opening would show the old entries too.
 */
namespace Vantry.Game;

/// <summary>Shows the rules and odds of anything that involves chance.</summary>
public sealed class DrawCardPoolDetailsForm : UGuiForm
{
    private const float c_CellWidth = 106;

    private Window m_Window = null!;
    private UINode m_Tabs = null!;
    private string[] m_Names = [];
    private ScrollView m_Pages = null!;
    private LinearBox Details = null!;
    private LinearBox PoolProbability = null!;

    protected override UINode Build()
    {
        m_Pages = Ui.Scroll(Ui.Column().As(out Details), Ui.Column().As(out PoolProbability));
        Details.Padding = PoolProbability.Padding = new Padding(4, 0, 18, 0);
        return AnimatePanel(
            Ui.Window("", 700, 1040, Ui.Column(new UINode("Tabs").As(out m_Tabs).Sized(0, 64), m_Pages.Flexible()), Close)
                .As(out m_Window)
                .FitHeight(400)
                .AtAnchor(0.5f, 0.5f)
        );
    }

    /// <summary>
    /// userData must be a PoolDetails, as anything else fails at the cast or at the first use.
    /// </summary>
    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var details = (PoolDetails)userData!;
        // The text keys count from 1 and include DetailsCount: a prefix of "Rule" and a count of 2
        // read "Rule1" and "Rule2".
        for (int i = 1; i <= details.DetailsCount; i++)
        {
            Details.With(
                Ui.Text(Texts.Get($"{details.LocalText}{i}"), Role.Heading).Sized(0, 44),
                Ui.Paragraph(Texts.Get($"{details.LocalContentText}{i}"), Role.Note)
            );
        }

        // The best quality comes first. Its heading adds up the chances of its prizes, so 0.5 and
        // 1.25 give "1.75%".
        foreach (var (quality, prizes) in details.QualityDic.OrderByDescending(static each => each.Key))
        {
            PoolProbability.With(
                Ui.Row(
                        Ui.QualityBadge((int)quality),
                        Ui.Text(Texts.Get("UI/DrawCardPoolDetail/Probability", UIExtension.GetQualityStr((int)quality)), Role.Heading)
                            .Flexible(),
                        Ui.Text(Percent(prizes.Sum(static prize => prize.m_ItemGaiLv)), Role.Heading, 1)
                    )
                    .Sized(0, 48),
                Ui.Grid(c_CellWidth, c_CellWidth + 30, [.. prizes.Select(Cell)])
            );
        }

        // Has to be set before OnValueChange_Tog, which takes the title of the window from it.
        m_Names = [Texts.Get(details.Toggles1Name), Texts.Get(details.Toggles2Name)];
        m_Tabs.ActiveSelf = details.IsOpenTog;
        m_Tabs.Add(Ui.Tabs(OnValueChange_Tog, m_Names).Stretched());
        // Sets the title and the visible page even when the strip of tabs is hidden.
        OnValueChange_Tog(0);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        Details.DestroyChildren();
        PoolProbability.DestroyChildren();
        m_Tabs.DestroyChildren();
        base.OnClose(isShutdown, userData);
    }

    /// <summary>
    /// The chance is already in percent and isn't multiplied: 0.6 becomes "0.60%".
    /// </summary>
    private static string Percent(float chance) => chance.ToString("0.00", CultureInfo.InvariantCulture) + "%";

    private static UINode Cell(ItemWeightList prize)
    {
        // The grid makes cells of 106 by 136. The extra height of 30 holds the line with the
        // chance, 26 high, below the gift.
        var cell = new UINode("ElfDetail").With(
            UIExtension.Gift(new CommonRewardInfo(prize.ItemID, prize.ItemNum), c_CellWidth, showsOne: false).AtAnchor(0.5f, 1),
            Ui.Text(Percent(prize.m_ItemGaiLv), Role.Tiny, 0.5f).Sized(c_CellWidth, 26).AtAnchor(0.5f, 0)
        );
        return !prize.Xianding
            ? cell
            : cell.With(
                new Surface("xianding", Surfaces.Tag) { Color = Theme.Stop }
                    .Sized(58, 28)
                    .AtAnchor(0, 1, -4, 4)
                    .With(Ui.OutlinedText(Texts.Get("UI/DrawCard/Limited"), 16, Theme.Stop.Darken(0.55f)).Stretched(2, 2, 10))
            );
    }

    /// <summary>
    /// Page 0 holds the rules and page 1 the odds. The offset goes back to the top, because the
    /// pages share one scroll view and would otherwise inherit each other's position.
    /// </summary>
    private void OnValueChange_Tog(int page)
    {
        m_Window.Title = m_Names[page];
        Details.ActiveSelf = page == 0;
        PoolProbability.ActiveSelf = page == 1;
        m_Pages.Offset = 0;
    }
}
