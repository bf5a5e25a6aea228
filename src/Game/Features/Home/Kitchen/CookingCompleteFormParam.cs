namespace Vantry.Game;

/// <summary>The result of cooking.</summary>
/// <param name="ConfigId">The recipe.</param>
public sealed record CookingCompleteFormParam(int ConfigId, int Num, int PerfectNum)
{
    public bool IsDouble { get; init; }

    /// <summary>Whether this cooking has completed the player's mastery of the recipe.</summary>
    public bool IsEnoughExp { get; init; }
}
