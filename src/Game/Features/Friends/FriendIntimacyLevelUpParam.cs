namespace Vantry.Game;

/// <summary>A new level of intimacy with a friend. Each level is shown on its own.</summary>
/// <param name="targetLevel">The level that was reached.</param>
/// <param name="level">The level that is shown now.</param>
public sealed record FriendIntimacyLevelUpParam(int targetLevel, int level, string friendName, IReadOnlyList<int> friendDressIds);
