namespace Vantry.Config;

/// <summary>What rows ask of the running game. The client sets it; without it there are no texts, no rights and no weather.</summary>
public static class ConfigEnv
{
    /// <summary>The text of a term in the player's language.</summary>
    public static Func<string, string> Text { get; set; } = static _ => "";

    /// <summary>How values are put into texts: some words depend on their number.</summary>
    public static IFormatProvider Words { get; set; } = System.Globalization.CultureInfo.InvariantCulture;

    /// <summary>The translation of a Chinese text that the code itself says.</summary>
    public static Func<string, string> Say { get; set; } = static chinese => chinese;

    public static Func<int> VipLevel { get; set; } = static () => 0;

    /// <summary>What a right of the player amounts to.</summary>
    public static Func<RightsType, int, float> RightsValue { get; set; } = static (_, _) => 0;

    /// <summary>Whether the current weather is one of the day; null without a weather.</summary>
    public static Func<bool?> IsDay { get; set; } = static () => null;

    /// <summary>A number from 0 to below the argument.</summary>
    public static Func<int, int> Random { get; set; } = System.Random.Shared.Next;

    public static Action<string> Error { get; set; } = static _ => { };

    /// <summary>The tables that the game runs with.</summary>
    public static Func<Tables?> Tables { get; set; } = static () => null;
}
