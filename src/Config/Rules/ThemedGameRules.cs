namespace Vantry.Config;

/// <summary>The games of the event open one after another, the hard ones after all easy ones were won.</summary>
public static class ThemedGameRules
{
    public static bool IsHardOpen(DRThemedEventGame row, ICollection<int> won) => won.Count >= row.EasyGameList.Count;

    /// <summary>The next game to win, or 0.</summary>
    public static int Next(List<int> games, ICollection<int> won) => games.Find(id => !won.Contains(id));

    /// <summary>Whether a game can be played: it was won, or is the next one.</summary>
    public static bool IsOpen(DRThemedEventGame row, ICollection<int> won, int id) =>
        won.Contains(id) || id != 0 && (id == Next(row.EasyGameList, won) || IsHardOpen(row, won) && id == Next(row.HardGameList, won));
}
