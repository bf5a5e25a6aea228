namespace Vantry.Game;

/// <summary>Effects that are figures with bones instead of particles. They fill their parent, and the caller plays their animations.</summary>
public static class EffectFigures
{
    private static readonly List<(string Names, Func<string, FigureView?> Create)> s_All = [];

    /// <summary>Adds the figure for all effects whose names begin with <c>names</c>.</summary>
    public static void Add(string names, Func<string, FigureView?> create) => s_All.Add((names, create));

    /// <summary>The figure for an effect; null if the effect consists of particles.</summary>
    public static FigureView? Create(string effect) =>
        s_All.Find(entry => effect.StartsWith(entry.Names, StringComparison.Ordinal)).Create?.Invoke(effect);
}
