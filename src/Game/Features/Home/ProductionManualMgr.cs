namespace Vantry.Game;

/// <summary>The book of goals for houses that make things.</summary>
public sealed class ProductionManualMgr : SingLeton<ProductionManualMgr>
{
    /// <summary>Asks for the book, once the street is known.</summary>
    public void Initialization()
    {
    }
}
