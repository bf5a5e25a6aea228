namespace Vantry.Config;

public enum CookbookType : byte
{
    Normal,
    Travel
}

public sealed partial class DRCookbook
{
    public CookbookType CookbookType => BookBelongsTo_Ref == null ? CookbookType.Normal : CookbookType.Travel;
}
