namespace Vantry.Config;

/// <summary>Packs that are offered for some days.</summary>
/// <param name="Type">The layout: 4 shows a suit, 5 an elf's dress.</param>
/// <param name="AutoShow">Whether the offer opens by itself, at most once a day.</param>
[ServerFile("TimeLimitPacks")]
public sealed record TimeLimitPack(
    int ID,
    List<int> Weeks,
    int Day,
    int Days,
    int Type,
    bool AutoShow,
    [Names("thing")] int Dress,
    [Names("picture", "MainUI/{0}")] string EntranceStyle,
    [Names("text")] string KeyText,
    [Names("picture", "PackImg/MainImg/{0}")] string Image,
    [Names("picture", "PackImg/Title/{0}")] string Title,
    [Names("Product")] List<int> Products
);

/// <summary>When the piggy bank is there.</summary>
/// <param name="Pack">The first piggy bank. Others may follow when it was opened.</param>
/// <param name="StopUpshift">After how many days no other one follows.</param>
[ServerFile("PiggyBank")]
public sealed record PiggyBankTime([Names("PiggyBankPack")] int Pack, List<int> Weeks, int Day, int Days, int StopUpshift);
