using System.Globalization;

namespace Vantry.Engine;

public enum Language : byte
{
    Unspecified,
    English,
    ChineseSimplified,
    ChineseTraditional,
    Korean
}

/// <summary>
/// Texts in the player's language: of terms, such as "Common/Tips", and of what the program itself says in Chinese. A missing text gives "" for a
/// term and the Chinese itself for a phrase; each is logged once.
/// </summary>
public sealed class LocalizationComponent : FrameworkComponent
{
    private readonly HashSet<string> m_Missing = [];
    private Dictionary<string, string> m_Texts = [];

    public Language Language { get; set; } = SystemLanguage;

    /// <summary>The language that the system speaks; English when the game doesn't know it.</summary>
    public static Language SystemLanguage => FromCulture(
        Environment.GetEnvironmentVariable("LC_ALL") ?? Environment.GetEnvironmentVariable("LANG") ?? CultureInfo.CurrentUICulture.Name);

    /// <summary>The file name of the language's texts.</summary>
    public string LanguageCode => Language switch
    {
        Language.ChineseSimplified => "zh-Hans",
        Language.ChineseTraditional => "zh-Hant",
        Language.Korean => "ko",
        _ => "en"
    };

    /// <summary>Takes the texts of a language: lines of a term, a tab and its text, with "\n" for a line break.</summary>
    public void Load(string lines)
    {
        m_Texts = new Dictionary<string, string>(8192);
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
        Miss(term);
        return "";
    }

    /// <summary>The translation of a text that the program says itself.</summary>
    public string Say(string chinese)
    {
        if (Language == Language.ChineseSimplified || m_Texts.Count == 0)
        {
            return chinese;
        }
        if (m_Texts.TryGetValue("Phrases/" + chinese.Replace("\n", "\\n", StringComparison.Ordinal), out string? text))
        {
            return text;
        }
        Miss(chinese);
        return chinese;
    }

    private static Language FromCulture(string name)
    {
        name = name.Replace('_', '-').ToLowerInvariant();
        return name switch
        {
            _ when name.StartsWith("zh-tw") || name.StartsWith("zh-hk") || name.StartsWith("zh-hant") || name.StartsWith("zh-mo") =>
                Language.ChineseTraditional,
            _ when name.StartsWith("zh") => Language.ChineseSimplified,
            _ when name.StartsWith("ko") => Language.Korean,
            _ => Language.English
        };
    }

    private void Miss(string term)
    {
        if (m_Missing.Add(term))
        {
            Log.Info($"There is no text for '{term}' in {LanguageCode}.");
        }
    }
}
