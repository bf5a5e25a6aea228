namespace Vantry.Engine;

/// <summary>The languages that a system may use. The game has texts in the first four.</summary>
public enum Language : byte
{
    Unspecified,
    English,
    ChineseSimplified,
    ChineseTraditional,
    Korean,
    Arabic,
    Dutch,
    French,
    German,
    Indonesian,
    Italian,
    Japanese,
    Polish,
    Portuguese,
    Russian,
    Spanish,
    Thai,
    Turkish,
    Vietnamese,
}

/// <summary>Texts in the player's language, by a term such as "Common/Tips". If a text is missing, the result is "", and it is logged once.</summary>
public sealed class LocalizationComponent : FrameworkComponent
{
    private static readonly (string Code, Language Language)[] s_LanguageCodes =
    [
        ("ko", Language.Korean),
        ("ar", Language.Arabic),
        ("nl", Language.Dutch),
        ("fr", Language.French),
        ("de", Language.German),
        ("id", Language.Indonesian),
        ("it", Language.Italian),
        ("ja", Language.Japanese),
        ("pl", Language.Polish),
        ("pt", Language.Portuguese),
        ("ru", Language.Russian),
        ("es", Language.Spanish),
        ("th", Language.Thai),
        ("tr", Language.Turkish),
        ("vi", Language.Vietnamese),
    ];

    private readonly HashSet<string> m_Missing = [];
    private readonly Dictionary<string, string> m_Texts = new(8192);

    public Language Language { get; set; } = SystemLanguage;

    /// <summary>The language that a developer chose. It is used only while the files of a checkout are read.</summary>
    public Language EditorLanguage { get; set; }

    /// <summary>The system's language, or English if it isn't one of those above.</summary>
    public static Language SystemLanguage => FromCulture(SystemLocale.Name);

    /// <summary>The name of the file with the language's texts.</summary>
    public string LanguageCode =>
        Language switch
        {
            Language.ChineseSimplified => "zh-Hans",
            Language.ChineseTraditional => "zh-Hant",
            Language.Korean => "ko",
            _ => "en",
        };

    /// <summary>
    /// Loads texts of the language, each line with a term, a tab and its text, and "\n" for a line break. Texts that were loaded before stay unless they are
    /// replaced.
    /// </summary>
    public void Load(string lines)
    {
        foreach (var line in lines.AsSpan().EnumerateLines())
        {
            int tab = line.IndexOf('\t');
            if (tab > 0)
            {
                m_Texts[line[..tab].ToString()] = line[(tab + 1)..].ToString().Replace("\\n", "\n", StringComparison.Ordinal);
            }
        }
    }

    public bool Has(string term) => m_Texts.ContainsKey(term);

    public string Get(string? term)
    {
        if (string.IsNullOrEmpty(term))
        {
            return "";
        }

        if (m_Texts.TryGetValue(term, out string? text))
        {
            return text;
        }

        ReportMissing(term);
        return "";
    }

    private static Language FromCulture(string name)
    {
        name = name.Replace('_', '-').ToLowerInvariant();
        return name switch
        {
            _ when name.StartsWith("zh-tw") || name.StartsWith("zh-hk") || name.StartsWith("zh-hant") || name.StartsWith("zh-mo") =>
                Language.ChineseTraditional,
            _ when name.StartsWith("zh") => Language.ChineseSimplified,
            _ => s_LanguageCodes.FirstOrDefault(other => name.Split('-', '.')[0] == other.Code) is { Code: not null } known
                ? known.Language
                : Language.English,
        };
    }

    private void ReportMissing(string term)
    {
        if (m_Missing.Add(term))
        {
            Log.Error($"There is no text for '{term}' in {LanguageCode}.");
        }
    }
}
