namespace Vantry.Game;

/// <summary>The colours in which texts tell whether the player has enough.</summary>
public static class ConditionColors
{
    public const string Met = "5D9E2F";
    public const string Unmet = "F55F46";
}
