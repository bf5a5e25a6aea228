namespace Vantry.Config;

/// <summary>The seconds that every small game takes.</summary>
public static class MiniGameRules
{
    /// <summary>Before it begins.</summary>
    public const float Countdown = 3;

    /// <summary>At the board, after it has ended.</summary>
    public const float LastLook = 1.2f;

    /// <summary>Whole seconds between the ends of two games, at least.</summary>
    public const int Shortest = (int)(Countdown + LastLook);
}
