namespace Vantry.Config;

public enum CookbookType : byte
{
    Normal,
    Travel
}

public sealed partial class DRCookbook
{
    public CookbookType CookbookType => BookBelongsTo_Ref == null ? CookbookType.Normal : CookbookType.Travel;

    /// <summary>Under what it stands in the handbook: what kind of food it is, or where it comes from.</summary>
    public int SubSort => CookbookType == CookbookType.Travel ? BookBelongsTo : (int)FoodType;
}
