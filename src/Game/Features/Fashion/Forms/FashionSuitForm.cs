namespace Vantry.Game;

/// <summary>The list of the player's suits or of elves' dresses, without the rest of the catalogue.</summary>
public sealed class FashionSuitForm : FashionShelfForm
{
    private const float c_Top = 34;

    private LinearBox m_Books = null!;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/ClothBook"), Scenery.Wardrobe with { HorizonHeight = 200 }, 990)
        {
            MinHeight = 300,
            Close = Close,
        };
        page.Scene.Add(m_Hero.Sized(230, 230).StandingAt(540, 340));
        m_Books = BuildBooks(page, ShowBook);
        BuildShelves(page, 30);
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Book.GetAllRoleDic();
        ((Toggle)m_Books.Children[(int)Book.Ctype - 1]).SetSilently(true);
        ShowBook(Book.Ctype);
        WhileOpen.Subscribe<HandDressUnLockRewardEventArgs>(_ => m_Series.Rebind());
        Follow<GainsAppliedEventArgs>(Refresh, static e => e.Gains.AddUserDress.Count + e.Gains.AddElfDress.Count > 0);
    }

    protected override void Refresh()
    {
        ShowFilters();
        ShowShelves(FilterSeries());
    }

    protected override void BtnSearch() => ShowShelves(SearchSeries(m_InputField.Value));

    // The filter for quality applies to the player's suits only.
    private void ShowBook(ClothType_Local book)
    {
        Book.SelectSide(book);
        m_InputField.Value = "";
        Bottom.ActiveSelf = book == ClothType_Local.LeftCloth;
        float top = StackRows(c_Top, m_Search, Bottom);
        m_Series.FromTopLeft(28, top, 694, 960 - top);
        ShowHero();
        Refresh();
    }
}
