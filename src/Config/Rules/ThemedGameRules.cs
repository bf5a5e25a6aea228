namespace Vantry.Config;

/// <summary>Small games of an event open one after the other; the hard ones when all easy ones were won.</summary>
public static class ThemedGameRules
{
    public static bool IsHardOpen(DRThemedEventGame row, ICollection<int> won) => won.Count >= row.EasyGameList.Count;

    /// <summary>The one to win next, or 0.</summary>
    public static int Next(List<int> games, ICollection<int> won) => games.Find(id => !won.Contains(id));

    /// <summary>It was won, or is the next.</summary>
    public static bool IsOpen(DRThemedEventGame row, ICollection<int> won, int id) =>
        won.Contains(id) || id != 0 && (id == Next(row.EasyGameList, won) || IsHardOpen(row, won) && id == Next(row.HardGameList, won));
}
