using System.Globalization;

namespace Vantry.Config;

/// <summary>Reads the texts in which some columns keep numbers: parts between ";", pieces between "_", values between ",".</summary>
internal static class ParameterText
{
    public static int Number(string text) => TryNumber(text, out int number) ? number : 0;

    public static bool TryNumber(string text, out int number) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);

    public static float Decimal(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number : 0;

    /// <summary>The numbers between the separators, without what is none.</summary>
    public static List<int> Numbers(string text)
    {
        List<int> numbers = [];
        foreach (string part in text.Split(';'))
        {
            if (TryNumber(part, out int number))
            {
                numbers.Add(number);
            }
        }
        return numbers;
    }

    /// <summary>The numbers between the separators; what is none counts as 0.</summary>
    public static List<int> NumbersOrZero(string text) => [.. text.Split(';').Select(Number)];
}
