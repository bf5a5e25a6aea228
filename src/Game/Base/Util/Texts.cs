namespace Vantry.Game;

/// <summary>Everything that players read.</summary>
public static class Texts
{
    /// <summary>The text of a term, or "".</summary>
    public static string Get(string? term) => Framework.Find<LocalizationComponent>()?.Get(term) ?? "";

    /// <summary>The text of a term, or null where the texts have none.</summary>
    public static string? Find(string term) => Framework.Find<LocalizationComponent>() is { } texts && texts.Has(term) ? texts.Get(term) : null;

    /// <summary>The text of a term with values in its places; a text that doesn't take them is shown as it is.</summary>
    public static string Get(string? term, params ReadOnlySpan<object?> values) => Fill(Get(term), values);

    /// <summary>A text that the code itself says in Chinese, in the player's language.</summary>
    public static string Say(string chinese) => Framework.Find<LocalizationComponent>()?.Say(chinese) ?? chinese;

    public static string Say(string chinese, params ReadOnlySpan<object?> values) => Fill(Say(chinese), values);

    private static string Fill(string text, ReadOnlySpan<object?> values)
    {
        try
        {
            return string.Format(WordChoice.Instance, text, values);
        }
        catch (FormatException)
        {
            Log.Warning($"The text '{text}' doesn't take its values.");
            return text;
        }
    }
}
