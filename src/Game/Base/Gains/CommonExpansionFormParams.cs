namespace Vantry.Game;

/// <summary>Something that holds more if the player pays with a special currency.</summary>
/// <param name="ExpansionBtnClickAction">Sends the request; null for the travelling bag.</param>
public readonly record struct CommonExpansionFormParams(
    int BeforeExpansionUpperLimit,
    CurrencyType ExpansionCurrencyType,
    Action? ExpansionBtnClickAction = null
);
