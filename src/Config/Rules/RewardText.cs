using System.Globalization;

namespace Vantry.Config;

/// <summary>Reads and writes rewards as texts such as "200101,2;1,50": ids of things, each with its number.</summary>
public static class RewardText
{
    public static string Format(IEnumerable<(int Id, int Count)> rewards) =>
        string.Join(';', rewards.Select(static reward => string.Create(CultureInfo.InvariantCulture, $"{reward.Id},{reward.Count}")));

    /// <summary>Pieces that aren't two numbers are left out. With <paramref name="hasWeights"/>, a weight after the number is ignored.</summary>
    public static IEnumerable<(int Id, int Count)> Parse(string? text, char separator = ';', bool hasWeights = false)
    {
        foreach (string piece in (text ?? "").Split(separator))
        {
            string[] parts = piece.Split(',');
            if (
                (parts.Length == 2 || hasWeights && parts.Length > 2)
                && int.TryParse(parts[0], CultureInfo.InvariantCulture, out int id)
                && int.TryParse(parts[1], CultureInfo.InvariantCulture, out int count)
            )
            {
                yield return (id, count);
            }
        }
    }
}
