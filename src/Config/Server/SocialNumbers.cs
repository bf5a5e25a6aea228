namespace Vantry.Config;

/// <summary>Settings for neighbours, which only the server needs. Times are in seconds, if nothing else is said. Lists are ranges, from and to.</summary>
[ServerFile("Social")]
public sealed record SocialNumbers(
    List<int> AppliesAfter,
    List<int> AcceptsAfter,
    int GiftLog,
    int Recommended,
    int NotesOnPage,
    int MarketPreview,
    int MarketOpen,
    int MarketPause,
    int MarketWishes,
    float MarketIsland,
    int ClubAnswers,
    int ClubPopularity,
    int PopularityOfGift,
    List<int> ClubKnocks,
    List<int> ContestStart,
    List<int> ContestEnd,
    int ContestFields,
    List<float> ContestPace,
    int ContestMoves,
    Dictionary<string, int> ContestLevel,
    int WorldChannels,
    List<int> TalkEvery,
    List<int> TalkPause,
    int TalkAgainDays,
    List<int> TalkAfter,
    List<int> ClubTalkEvery,
    List<int> AnswerAfter,
    int MessageLength,
    List<int> LanternHours,
    List<int> BlessAfter
);
