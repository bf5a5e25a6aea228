namespace Vantry.Config;

public enum CookbookType : byte
{
    Normal,
    Travel,
}

public sealed partial class DRCookbook
{
    public CookbookType CookbookType => BookBelongsTo_Ref == null ? CookbookType.Normal : CookbookType.Travel;

    /// <summary>The recipe's section in the handbook: the kind of food, or the place from where the recipe comes.</summary>
    public int SubSort => CookbookType == CookbookType.Travel ? BookBelongsTo : (int)FoodType;
}
