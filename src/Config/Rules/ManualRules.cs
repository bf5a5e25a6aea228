using System.Globalization;

namespace Vantry.Config;

/// <summary>The book of goals for houses that make things, as client and server both read it.</summary>
public static class ManualRules
{
    /// <summary>In place of a house: the rewards for goals on the whole street.</summary>
    public const int Street = 1;

    private const int c_HouseDigits = 6;

    public static bool HasPage(Tables tables, int buildId) => tables.DTProductBook.Get(buildId, 1) != null;

    /// <summary>What a page asks for. The first number that is missing ends it.</summary>
    public static IEnumerable<DRProductTask> TasksOf(Tables tables, int buildId)
    {
        for (int sortId = 1; tables.DTProductTask.Get(buildId, sortId) is { } row; sortId++)
        {
            yield return row;
        }
    }

    /// <summary>The reward that comes next for a page, or for the street; the last one when all are taken.</summary>
    public static DRProductBook? Next(Tables tables, int buildId, int taken) =>
        HomeRules.NextOrLast(sortId => tables.DTProductBook.Get(buildId, sortId), taken);

    /// <summary>Whether enough goals are reached for it.</summary>
    public static bool CanTake(DRProductBook? next, int taken, int reached) => next != null && taken < next.SortID && reached >= next.ProductTaskNum;

    /// <summary>One number for a goal: the digits of its house, then its place on the page.</summary>
    public static int IdOf(DRProductTask row) => int.Parse($"{row.BuildID}{row.SortID}", CultureInfo.InvariantCulture);

    public static (int BuildId, int SortId) Split(int id)
    {
        string digits = id.ToString(CultureInfo.InvariantCulture);
        int Read(Range part) => int.Parse(digits.AsSpan()[part], CultureInfo.InvariantCulture);
        return digits.Length <= c_HouseDigits ? (id, 0) : (Read(..c_HouseDigits), Read(c_HouseDigits..));
    }
}
