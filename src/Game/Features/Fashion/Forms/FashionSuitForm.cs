namespace Vantry.Game;

/// <summary>The list of the player's suits or of elves' dresses, without the rest of the catalogue.</summary>
public sealed class FashionSuitForm : FashionShelfForm
{
    private const float c_Top = 34;

    private LinearBox m_Books = null!;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("Function/ClothBook"), Scenery.Wardrobe with { Depth = 200 }, 990) { Least = 300, Close = Close };
        place.Stage.Add(m_Hero.Sized(230, 230).Stand(540, 340));
        m_Books = BuildBooks(place, ShowBook);
        BuildShelves(place, 30);
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Book.GetAllRoleDic();
        ((Toggle)m_Books.Children[(int)Book.Ctype - 1]).SetSilently(true);
        ShowBook(Book.Ctype);
        WhileOpen.Subscribe<HandDressUnLockRewardEventArgs>(_ => m_Series.Rebind());
        Follow<GainsTakenEventArgs>(Refresh, static e => e.Gains.AddUserDress.Count + e.Gains.AddElfDress.Count > 0);
    }

    protected override void Refresh()
    {
        ShowFilters();
        ShowShelves(Filtered());
    }

    protected override void BtnSearch() => ShowShelves(Named(m_InputField.Value));

    // The filter for quality applies to the player's suits only.
    private void ShowBook(ClothType_Local book)
    {
        Book.Ctype = book;
        m_InputField.Value = "";
        Bottom.ActiveSelf = book == ClothType_Local.LeftCloth;
        float top = Arrange(c_Top, m_Search, Bottom);
        m_Series.Put(28, top, 694, 960 - top);
        ShowHero();
        Refresh();
    }
}
