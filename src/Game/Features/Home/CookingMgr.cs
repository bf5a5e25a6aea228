namespace Vantry.Game;

/// <summary>The player's recipes.</summary>
public sealed class CookingMgr : SingLeton<CookingMgr>
{
    /// <summary>By the ids of the recipes.</summary>
    public Dictionary<int, CookbookCtrl> Cookbooks { get; } = [];

    public CookbookCtrl? GetCookbook(int cookbookId) => Cookbooks.GetValueOrDefault(cookbookId);
}
