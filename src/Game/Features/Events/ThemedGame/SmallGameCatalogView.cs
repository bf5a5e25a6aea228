/*
 * Shows a page with two tabs above a scrolling list of small games. The page passes an empty list
 * to the adapter, which then shows its empty state. The tab handler does nothing, so a change of
 * tab leaves the list as it is.
 */
namespace Vantry.Game;

/// <summary>The page for the small games of earlier weeks, which is empty so far.</summary>
public sealed class SmallGameCatalogView : ActivityUISubView
{
    private const float c_SheetHeight = 620 + Foot;

    public SmallGameCatalogView()
    {
        var page = Add(
            new ScenePage(Texts.Get("Function/ThemedEventGame"), EventScenes.Above("ZarIrIzezaZov/week4", c_SheetHeight), c_SheetHeight)
            {
                Close = CloseForm,
            }
        );
        page.AddTabs(
            0,
            static _ => { },
            ("Activity/Icon/ThemedEventGame", Texts.Get("UI/ThemedActivityGame/Easy")),
            ("HUD/star", Texts.Get("UI/ThemedActivityGame/Hard"))
        );
        var games = page.Sheet.Add(new SmallGameCatalogAdapter().Stretched(30, Foot + 20, 30, 30));
        games.SetItems([]);
    }
}

/// <summary>A list of small games, each with a link.</summary>
public sealed class SmallGameCatalogAdapter : UINode
{
    /// <summary>
    /// The inner node of the scroll view, so clearing it leaves the scroll view itself in place.
    /// </summary>
    private readonly UINode m_Content;

    public SmallGameCatalogAdapter()
        : base("Games") => m_Content = Add(Ui.Scroll().Stretched()).Content;

    /// <summary>
    /// Can be called again: entries and the empty state are both children of m_Content, so either
    /// is removed before the new list is shown.
    /// </summary>
    public void SetItems(IReadOnlyCollection<PopItemGrideModel> games)
    {
        m_Content.DestroyChildren();
        foreach (var game in games)
        {
            m_Content.Add(new PopItemGrideHolder(game, showsWay: false));
        }

        if (games.Count == 0)
        {
            m_Content.Add(Ui.EmptyState(new ElfView(Species.Buttonby, ElfBody.Idle, 200), Texts.Get("UI/Fair/NothingOn")));
        }
    }
}
