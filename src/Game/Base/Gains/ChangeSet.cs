using CommonMap;

namespace Vantry.Game;

/// <summary>The steps in which a change-set is applied.</summary>
public enum GainStep
{
    Elves,

    /// <summary>Before <see cref="Added"/>, to make room for new items.</summary>
    Removed,
    Added,
    Currencies,
    Home,
    Collected,
}

/// <summary>A change-set of the server, with the data that its request has left.</summary>
public sealed record ChangeSet(RESOURCE Resource, GainHints Hints, GameActionType Action)
{
    /// <summary>Whether no request has left any data for it.</summary>
    public bool IsUnasked { get; init; }
}
