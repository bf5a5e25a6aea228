namespace Vantry.Game;

/// <param name="ConfigId">The recipe.</param>
/// <param name="Status">1 if the wrong ingredients were guessed, 2 if the cooking failed.</param>
public sealed record CookbookDevelopmentFailureFormParam(int ConfigId, int Status);
