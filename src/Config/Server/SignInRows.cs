namespace Vantry.Config;

/// <summary>The look of one run of the sign-in event of two weeks.</summary>
[ServerFile("FourteenDays")]
public sealed record FortnightLook(
    int ID,
    [Names("picture")] string Backdrop,
    [Names("picture")] string Title,
    [Names("text")] string Text
);

/// <summary>The prizes of the daily lots, which run for four weeks.</summary>
/// <param name="Days">The gifts for numbers of drawn lots.</param>
[ServerFile("DailyLots")]
public sealed record DailyLotsRow(int ID, List<Lot> Lots, List<LotGift> Days);

/// <param name="IsShown">1 if the form shows it as a special prize.</param>
public sealed record Lot([Names("DailyLottery")] int ID, [Names("thing")] int Thing, int Count, int Weight, int IsShown);

public sealed record LotGift(int Lots, [Names("thing")] int Thing, int Count);
