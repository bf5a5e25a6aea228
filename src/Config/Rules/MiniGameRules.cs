namespace Vantry.Config;

/// <summary>Times that are the same for all small games, in seconds.</summary>
public static class MiniGameRules
{
    /// <summary>The countdown before a game.</summary>
    public const float CountdownSeconds = 3;

    /// <summary>How long the board is shown after a game.</summary>
    public const float ResultSeconds = 1.2f;

    /// <summary>The shortest possible time between the ends of two games.</summary>
    public const int MinSecondsPerGame = (int)(CountdownSeconds + ResultSeconds);
}
