namespace Vantry.Game;

/// <summary>What came out of the pot.</summary>
/// <param name="ConfigId">The recipe.</param>
public sealed record CookingCompleteFormParam(int ConfigId, int Num, int PerfectNum)
{
    public bool IsDouble { get; init; }

    /// <summary>This made the cook a master of it.</summary>
    public bool IsEnoughExp { get; init; }
}
