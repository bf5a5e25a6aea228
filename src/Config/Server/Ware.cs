namespace Vantry.Config;

/// <summary>Something that players can buy for the coins of a feature.</summary>
/// <param name="Count">How many one purchase brings.</param>
/// <param name="Limit">How often it can be bought; 0 if there is no limit.</param>
public sealed record Ware([Names("thing")] int ConfigID, int Count, int Price, int Limit);
