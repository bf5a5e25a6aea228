namespace Vantry.Config;

/// <summary>Offers of some days.</summary>
/// <param name="Type">The layout: 4 shows a suit, 5 an elf's dress.</param>
/// <param name="AutoShow">Opens by itself, once a day at most.</param>
[ServerFile("TimeLimitPacks")]
public sealed record TimeLimitPack(int ID, List<int> Weeks, int Day, int Days, int Type, bool AutoShow, [Names("thing")] int Dress,
    [Names("picture", "MainUI/{0}")] string EntranceStyle, [Names("text")] string KeyText, [Names("picture", "PackImg/MainImg/{0}")] string Image,
    [Names("picture", "PackImg/Title/{0}")] string Title, [Names("Product")] List<int> Products);

/// <summary>When the pig comes.</summary>
/// <param name="Pack">The one with which it begins.</param>
/// <param name="StopUpshift">After so many days nothing follows a pig that was opened.</param>
[ServerFile("PiggyBank")]
public sealed record PiggyBankTime([Names("PiggyBankPack")] int Pack, List<int> Weeks, int Day, int Days, int StopUpshift);
