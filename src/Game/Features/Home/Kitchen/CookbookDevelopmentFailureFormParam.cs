namespace Vantry.Game;

/// <param name="ConfigId">The recipe.</param>
/// <param name="Status">A <see cref="CookingFailure"/>.</param>
public sealed record CookbookDevelopmentFailureFormParam(int ConfigId, int Status);

/// <summary>Why there is no dish.</summary>
public static class CookingFailure
{
    public const int WrongGuess = 1;
    public const int Burnt = 2;
}
