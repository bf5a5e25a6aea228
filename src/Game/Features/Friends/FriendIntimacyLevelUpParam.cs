namespace Vantry.Game;

/// <summary>Two friends are closer than before. Each level is told of by itself.</summary>
/// <param name="targetLevel">The level that they have reached.</param>
/// <param name="level">The one that is told of now.</param>
public sealed record FriendIntimacyLevelUpParam(int targetLevel, int level, string friendName, IReadOnlyList<int> friendDressIds);
