namespace Vantry.Game;

/// <summary>All texts for players.</summary>
public static class Texts
{
    /// <summary>The text of a term; "" if there is none.</summary>
    public static string Get(string? term) => Framework.Find<LocalizationComponent>()?.Get(term) ?? "";

    /// <summary>The text of a term; null if there is none.</summary>
    public static string? Find(string term) =>
        Framework.Find<LocalizationComponent>() is { } texts && texts.Has(term) ? texts.Get(term) : null;

    /// <summary>The text of a term with values inserted. If the text has no places for them, it is returned unchanged.</summary>
    public static string Get(string? term, params ReadOnlySpan<object?> values) => Fill(Get(term), values);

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
