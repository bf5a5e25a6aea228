namespace Vantry.Game;

/// <param name="ConfigId">The recipe.</param>
/// <param name="Status">1 when the wrong things were guessed, 2 when a dish went wrong.</param>
public sealed record CookbookDevelopmentFailureFormParam(int ConfigId, int Status);
