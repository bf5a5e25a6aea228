namespace Vantry.Game;

/// <summary>The handbook of clothes.</summary>
public sealed class FashionCatalogManager : SingLeton<FashionCatalogManager>
{
    /// <summary>The player owns these now.</summary>
    public void SetCollectDic(List<int> itemIds)
    {
    }

    /// <summary>Of the player's suits, and of the clothes in them.</summary>
    public void OnUpdatebookDressCollectedRedPoint(OpenViewEnum view)
    {
    }

    public void OnUpdateClothItemRedPoint(OpenViewEnum view)
    {
    }

    /// <summary>Of what elves wear, and of the elves that have something new.</summary>
    public void OnUpdateElfDressCollectedRedPoint(OpenViewEnum view)
    {
    }

    public void OnUpdateElfListRedPoint(OpenViewEnum view)
    {
    }
}

/// <summary>The pages of the handbook of clothes.</summary>
public enum OpenViewEnum
{
    Main,
    Suit,
    Series
}
