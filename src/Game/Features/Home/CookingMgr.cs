namespace Vantry.Game;

/// <summary>The player's cookbooks.</summary>
public sealed class CookingMgr : SingLeton<CookingMgr>
{
    public Dictionary<int, DRCookbook> Cookbooks { get; } = [];

    public DRCookbook? GetCookbook(int cookbookId) => Cookbooks.GetValueOrDefault(cookbookId);
}
