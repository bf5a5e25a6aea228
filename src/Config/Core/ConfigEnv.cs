namespace Vantry.Config;

/// <summary>What rows need to know of the running game. The client sets these functions; the defaults stand for no texts, no rights and no weather.</summary>
public static class ConfigEnv
{
    /// <summary>The text of a term in the player's language.</summary>
    public static Func<string, string> Text { get; set; } = static _ => "";

    /// <summary>How values are put into texts. Some languages change words with the number.</summary>
    public static IFormatProvider FormatProvider { get; set; } = System.Globalization.CultureInfo.InvariantCulture;

    public static Func<int> VipLevel { get; set; } = static () => 0;

    /// <summary>The value of a right that the player has.</summary>
    public static Func<RightsType, int, float> RightsValue { get; set; } = static (_, _) => 0;

    /// <summary>True if the current weather is one of the day, false if it is one of the night; null without weather.</summary>
    public static Func<bool?> IsDay { get; set; } = static () => null;

    /// <summary>A random number that is at least 0 and less than the argument.</summary>
    public static Func<int, int> Random { get; set; } = System.Random.Shared.Next;

    public static Action<string> Error { get; set; } = static _ => { };

    /// <summary>The tables that the running game uses.</summary>
    public static Func<Tables?> Tables { get; set; } = static () => null;

    /// <summary>What something is for in plain words, if it has them, and the sentence about it in the next line.</summary>
    public static string Describe(string? keyUse, string keyDesc) =>
        string.IsNullOrEmpty(keyUse) ? Text(keyDesc) : $"{Text(keyUse)}\n{Text(keyDesc)}";
}
