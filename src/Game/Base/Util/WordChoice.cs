namespace Vantry.Game;

/// <summary>Chooses a word that depends on a value: "{0:day|days}" by the number, "{0:을|를}" by its last sound, for Korean.</summary>
internal sealed class WordChoice : IFormatProvider, ICustomFormatter
{
    private const string c_KoreanDigits = "영일이삼사오육칠팔구";

    public static readonly WordChoice Instance = new();

    public object? GetFormat(Type? formatType) => formatType == typeof(ICustomFormatter) ? this : null;

    public string Format(string? format, object? arg, IFormatProvider? formatProvider)
    {
        string value =
            (arg as IFormattable)?.ToString(format?.Contains('|') == true ? null : format, CultureInfo.InvariantCulture)
            ?? arg?.ToString()
            ?? "";
        return format?.Split('|') is [var first, var second]
            ? IsFirst(first, Markup.Strip(value))
                ? first
                : second
            : value;
    }

    private static bool IsFirst(string first, string value)
    {
        if (first is not [>= '가' and <= '힣', ..])
        {
            return value == "1";
        }

        char last = value.LastOrDefault(char.IsLetterOrDigit);
        if (char.IsAsciiDigit(last))
        {
            last = c_KoreanDigits[last - '0'];
        }

        // The final consonant of the last syllable. Before "로", ㄹ counts as none.
        int final = last is >= '가' and <= '힣' ? (last - '가') % 28 : 0;
        return final != 0 && !(final == 8 && first == "으로");
    }
}
