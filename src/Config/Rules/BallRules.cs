namespace Vantry.Config;

/// <summary>Rules of the ball game for both sides.</summary>
public static class BallRules
{
    /// <summary>Kinds of moves, as the game is saved after each.</summary>
    public const int Drop = 1, Merge = 2, Pin = 3, Swap = 4, Next = 5;

    /// <summary>Nothing larger waits by itself.</summary>
    public const int LargestToDrop = 5;

    /// <summary>Adverts of a day, by what they bring.</summary>
    public static int AdvertOf(CurrencyType currency) => currency switch
    {
        CurrencyType.MatchSuperElevenEliminateItem => 1,
        CurrencyType.MatchSuperElevenSwitchItem => 2,
        CurrencyType.MatchSuperElevenEnergy => 3,
        _ => 0
    };

    /// <summary>Long games are worth more.</summary>
    public static float RateOf(DRGlobalConstant constants, int steps) =>
        1 + (constants.ElevenStep == 0 ? 0 : constants.ElevenScoreRate * (steps / constants.ElevenStep));
}
