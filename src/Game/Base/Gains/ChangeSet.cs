using CommonMap;

namespace Vantry.Game;

/// <summary>The steps in which a change-set is applied.</summary>
public enum GainStep
{
    Elves,
    /// <summary>What changed or went makes room for what comes.</summary>
    Removed,
    Added,
    Currencies,
    Home,
    Collected
}

/// <summary>What the server says has changed, and what the request had left for its answer.</summary>
public sealed record ChangeSet(RESOURCE Resource, OperationResourceParams Hints, GameActionType Action)
{
    /// <summary>Nobody had asked for it.</summary>
    public bool IsUnasked { get; init; }
}
