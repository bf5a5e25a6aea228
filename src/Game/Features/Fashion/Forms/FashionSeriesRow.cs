namespace Vantry.Game;

/// <summary>A row of the catalogue: the name of a series, and up to four suits or dresses.</summary>
public sealed class FashionSeriesRow : UINode
{
    private const int c_Places = 4;
    private const float c_Step = WardrobeCell.Breadth + 11;
    private const float c_MiddleX = 8 + c_Step * c_Places / 2;

    private readonly Text TextName;
    private readonly WardrobeCell[] m_Cells = new WardrobeCell[c_Places];

    public FashionSeriesRow()
        : base(nameof(FashionSeriesRow))
    {
        Add(new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(4, 4, 686, 40));
        TextName = Add(Ui.OutlinedText("", 24, Theme.FrameDark).Named(nameof(TextName)).FromTopLeft(30, 4, 634, 36));
        for (int i = 0; i < c_Places; i++)
        {
            m_Cells[i] = Add(new WardrobeCell());
        }
    }

    private static FashionCatalogManager Book => FashionCatalogManager.Instance;
    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <param name="series">Null for an empty rail.</param>
    public void Show(DRClothbookSeries? series)
    {
        TextName.Value = series == null ? "" : Texts.Get(series.ChainName);
        int[] shown = series == null ? [] : [.. series.ClothID.Where(FashionCatalogManager.IsShown).Take(c_Places)];
        for (int i = 0; i < c_Places; i++)
        {
            m_Cells[i].ActiveSelf = i < shown.Length;
            if (i < shown.Length)
            {
                m_Cells[i].FromTopLeft(c_MiddleX + (i - shown.Length / 2f) * c_Step, 48, WardrobeCell.Breadth, WardrobeCell.Length);
                Show(m_Cells[i], shown[i]);
            }
        }
    }

    public void Clear() => Array.ForEach(m_Cells, static cell => cell.Clear());

    // A suit is shown as known once the player has one of its pieces.
    private static void Show(WardrobeCell cell, int id)
    {
        bool isRole = Tables.GetConfigIdType(id) == ConfigIdType.ClothSuitId;
        bool isDue = Book.HasUnclaimedReward(id);
        bool isKnown =
            Book.m_HandbookAllCollectedConfigIds.Contains(id)
            || isRole && AvatarBody.PartsOf(id).Any(Book.m_HandbookRoleDressCollectedConfigIds.Contains);
        int chain = isRole ? 0 : Tables.DTElfCloth[id].ElfChainID;
        var figure = isRole ? AvatarBody.Create(AvatarBody.PartsOf(id)) : ElfBody.Create(Tables.DTElfCloth[id].Prefab);
        figure.IsSilhouette = !isKnown;
        figure.Color = isKnown ? SKColors.White : Ui.UnknownColor;
        cell.Show(
            WardrobeCell.CreateStillFigure(figure),
            (int)Tables.GetItemQuality(id),
            isDue,
            Tables.GetItemName(id),
            () =>
                GameEntry.UI.OpenUIForm(
                    UIFormId.FashionStoryForm,
                    new StoryPar(id, chain, isRole ? ClothType_Local.LeftCloth : ClothType_Local.RightCloth)
                )
        );
        if (!isRole && isKnown)
        {
            cell.WithBackground(Tables.DTElfCloth[id].ClothPic);
        }

        cell.Lock.ActiveSelf = !isKnown;
        cell.Sign.ActiveSelf = Book.m_HandbookDressRewardConfigIds.Contains(id);
        cell.ShowRedDot(
            GameFunctionType.ClothBook,
            isRole
                ? $"{OpenViewEnum.Suit}.{ClothType_Local.LeftCloth}.0.{id}"
                : $"{OpenViewEnum.Series}.{ClothType_Local.RightCloth}.1.{chain}.{id}"
        );
    }
}
