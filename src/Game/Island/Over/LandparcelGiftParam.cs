namespace Vantry.Game;

/// <summary>Land that is for sale.</summary>
/// <param name="m_BuyProduct">What is bought.</param>
/// <param name="m_GetBuyCallback">The player has it.</param>
public sealed record LandparcelGiftParam(int? m_BuyProduct, Action? m_GetBuyCallback);
