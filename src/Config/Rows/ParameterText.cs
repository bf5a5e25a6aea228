using System.Globalization;

namespace Vantry.Config;

/// <summary>Reads numbers from text columns. Parts are separated by ";", pieces by "_", and values by ",".</summary>
internal static class ParameterText
{
    public static int Number(string text) => TryNumber(text, out int number) ? number : 0;

    public static bool TryNumber(string text, out int number) =>
        int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);

    public static float Decimal(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number : 0;

    /// <summary>The numbers between the separators. Other texts are left out.</summary>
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

    /// <summary>The numbers between the separators. Other texts count as 0.</summary>
    public static List<int> NumbersOrZero(string text) => [.. text.Split(';').Select(Number)];
}
