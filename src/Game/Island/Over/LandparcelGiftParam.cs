namespace Vantry.Game;

/// <summary>Data for the form that sells an area of land.</summary>
/// <param name="m_BuyProduct">The id of the product.</param>
/// <param name="m_GetBuyCallback">Called when the player has bought it.</param>
public sealed record LandparcelGiftParam(int? m_BuyProduct, Action? m_GetBuyCallback);
