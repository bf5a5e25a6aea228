namespace Vantry.Config;

/// <summary>The rules of the ball game, for client and server.</summary>
public static class BallRules
{
    /// <summary>The kinds of moves. The game is saved after each move.</summary>
    public const int Drop = 1;
    public const int Merge = 2;
    public const int Pin = 3;
    public const int Swap = 4;
    public const int Next = 5;

    /// <summary>The largest ball that can come as the next one to drop.</summary>
    public const int LargestToDrop = 5;

    /// <summary>The number of the advert that brings a currency.</summary>
    public static int AdvertOf(CurrencyType currency) =>
        currency switch
        {
            CurrencyType.MatchSuperElevenEliminateItem => 1,
            CurrencyType.MatchSuperElevenSwitchItem => 2,
            CurrencyType.MatchSuperElevenEnergy => 3,
            _ => 0,
        };

    /// <summary>The factor for the points of a game: it grows with the number of moves.</summary>
    public static float ScoreFactor(DRGlobalConstant constants, int steps) =>
        1 + (constants.ElevenStep == 0 ? 0 : constants.ElevenScoreRate * (steps / constants.ElevenStep));
}
