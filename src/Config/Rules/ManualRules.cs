using System.Globalization;

namespace Vantry.Config;

/// <summary>The rules of the book of goals for workshops, for client and server.</summary>
public static class ManualRules
{
    /// <summary>Used instead of the id of a house, for the rewards of the whole street.</summary>
    public const int Street = 1;

    private const int c_HouseDigits = 6;

    public static bool HasPage(Tables tables, int buildId) => tables.DTProductBook.Get(buildId, 1) != null;

    /// <summary>The goals on the page of a house, up to the first number that is missing.</summary>
    public static IEnumerable<DRProductTask> TasksOf(Tables tables, int buildId)
    {
        for (int sortId = 1; tables.DTProductTask.Get(buildId, sortId) is { } row; sortId++)
        {
            yield return row;
        }
    }

    /// <summary>The next reward of a page or of the street; the last one if all were taken.</summary>
    public static DRProductBook? Next(Tables tables, int buildId, int taken) =>
        HomeRules.NextOrLast(sortId => tables.DTProductBook.Get(buildId, sortId), taken);

    /// <summary>Whether enough goals were reached for a reward that wasn't taken yet.</summary>
    public static bool CanTake(DRProductBook? next, int taken, int reached) =>
        next != null && taken < next.SortID && reached >= next.ProductTaskNum;

    /// <summary>The id of a goal in messages: the id of its house, followed by its number on the page.</summary>
    public static int IdOf(DRProductTask row) => int.Parse($"{row.BuildID}{row.SortID}", CultureInfo.InvariantCulture);

    public static (int BuildId, int SortId) Split(int id)
    {
        string digits = id.ToString(CultureInfo.InvariantCulture);
        int Read(Range part) => int.Parse(digits.AsSpan()[part], CultureInfo.InvariantCulture);
        return digits.Length <= c_HouseDigits ? (id, 0) : (Read(..c_HouseDigits), Read(c_HouseDigits..));
    }
}
