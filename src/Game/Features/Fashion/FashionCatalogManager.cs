namespace Vantry.Game;

/// <summary>The handbook of clothes.</summary>
public sealed class FashionCatalogManager : SingLeton<FashionCatalogManager>
{
    /// <summary>The player owns these now.</summary>
    public void SetCollectDic(List<int> itemIds)
    {
    }
}
