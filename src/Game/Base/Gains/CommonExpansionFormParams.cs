namespace Vantry.Game;

/// <summary>Something that can be made larger for a currency of its own.</summary>
/// <param name="ExpansionBtnClickAction">Asks the server; without one it is the bag that grows.</param>
public readonly record struct CommonExpansionFormParams(
    int BeforeExpansionUpperLimit, CurrencyType ExpansionCurrencyType, Action? ExpansionBtnClickAction = null);
