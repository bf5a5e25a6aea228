/*
 * Tests an identity number in separate checks, which Validate joins from format to date, check
 * character and region, stopping at the first failure. The later steps rely on the length and
 * digits that CheckFormat has established.
 */
using System.Globalization;

namespace Vantry.Config;

/// <summary>Checks whether a text can be a resident's identity number (GB 11643-1999): region, birth date, sequence number, check character.</summary>
public static class IDCardValidator
{
    private const int c_Length = 18;
    private const int c_DateStart = 6;
    private const int c_DateLength = 8;
    private const string c_CheckCharacters = "10X98765432";
    private static readonly int[] s_Weights = [7, 9, 10, 5, 8, 4, 2, 1, 6, 3, 7, 9, 10, 5, 8, 4, 2];

    public static bool CheckName(string name) => name.Length > 0;

    /// <summary>
    /// The length is compared first, so an empty text fails before any index is read.
    /// </summary>
    public static bool CheckFormat(string number) =>
        number.Length == c_Length
        && number[0] != '0'
        && number[..^1].All(char.IsAsciiDigit)
        && (char.IsAsciiDigit(number[^1]) || number[^1] is 'X' or 'x');

    public static bool CheckBirthDate(string number) => BirthDateOf(number) != null;

    /// <summary>
    /// The weighted sum of the first 17 digits, modulo 11, picks the expected character: remainder
    /// 2 demands X. Characters below '0' could make that index negative, so CheckFormat must come
    /// first.
    /// </summary>
    public static bool CheckChecksum(string number) =>
        number.Length >= c_Length
        && char.ToUpperInvariant(number[c_Length - 1])
            == c_CheckCharacters[s_Weights.Select((weight, i) => weight * (number[i] - '0')).Sum() % c_CheckCharacters.Length];

    public static bool CheckAreaCodePrefix(string prefix) =>
        int.TryParse(prefix, CultureInfo.InvariantCulture, out int area) && area is >= 11 and <= 82;

    public static bool Validate(string number) =>
        CheckFormat(number) && CheckBirthDate(number) && CheckChecksum(number) && CheckAreaCodePrefix(number[..2]);

    /// <summary>
    /// Null if the text is too short or the day doesn't exist, such as 20230229.
    /// </summary>
    public static DateTime? BirthDateOf(string number) =>
        number.Length >= c_DateStart + c_DateLength
        && DateTime.TryParseExact(
            number.AsSpan(c_DateStart, c_DateLength),
            "yyyyMMdd",
            CultureInfo.InvariantCulture,
            DateTimeStyles.None,
            out var date
        )
            ? date
            : null;
}
