namespace Vantry.Game;

/// <summary>Effects that are jointed figures instead of particles: they fill their parent and wait for somebody to play them.</summary>
internal static class EffectFigures
{
    private static readonly List<(string Names, Func<string, FigureView?> Create)> s_All = [];

    /// <summary>Every effect whose name begins like this is such a figure.</summary>
    public static void Add(string names, Func<string, FigureView?> create) => s_All.Add((names, create));

    /// <summary>None for an effect that is particles.</summary>
    public static FigureView? Create(string effect) =>
        s_All.Find(each => effect.StartsWith(each.Names, StringComparison.Ordinal)).Create?.Invoke(effect);
}
