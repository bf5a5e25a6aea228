namespace Vantry.Server;

/// <summary>Measures what the conditions of rows ask for. Each feature announces what it knows of a player.</summary>
internal static class Conditions
{
    private static readonly Dictionary<Condition, Func<Player, ConditionParam, int>> s_Measures = [];

    /// <summary>Announces how to measure a state of the player: see <see cref="TaskRules.IsState"/>. Results of several features are added.</summary>
    public static void AddMeasure(Condition kind, Func<Player, ConditionParam, int> measure) =>
        s_Measures[kind] = s_Measures.TryGetValue(kind, out var other)
            ? (player, asked) => other(player, asked) + measure(player, asked)
            : measure;

    public static bool IsMeasured(Condition kind) => s_Measures.ContainsKey(kind);

    /// <summary>Measures a state of the player; 0 if no feature measures it.</summary>
    public static int Measure(Player player, ConditionParam asked) =>
        s_Measures.GetValueOrDefault(asked.Condition)?.Invoke(player, asked) ?? 0;

    /// <summary>Whether a row's condition for opening something is met.</summary>
    public static bool IsMet(Player player, ConditionParam? condition) =>
        condition switch
        {
            null => true,
            { Condition: Condition.UnlockFunction } => IsOpen(player, (GameFunctionType)condition.C),
            // This condition names a house and has no number.
            { Condition: Condition.UnlockMockBuild } => Measure(player, condition) > 0,
            _ => Measure(player, condition) >= condition.C,
        };

    public static bool IsOpen(Player player, GameFunctionType function) =>
        IsMet(player, World.Tables.DTFunctionUnlock.GetOrDefault(function)?.UnlockCondition);
}
