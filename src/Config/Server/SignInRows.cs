namespace Vantry.Config;

/// <summary>How the sign-in of two weeks looks this time.</summary>
[ServerFile("FourteenDays")]
public sealed record FortnightLook(int ID, [Names("picture")] string Backdrop, [Names("picture")] string Title, [Names("text")] string Text);

/// <summary>What may be drawn in four weeks.</summary>
/// <param name="Days">For so many lots.</param>
[ServerFile("DailyLots")]
public sealed record DailyLotsRow(int ID, List<Lot> Lots, List<LotGift> Days);

/// <param name="IsShown">1 for what the form shows off.</param>
public sealed record Lot([Names("DailyLottery")] int ID, [Names("thing")] int Thing, int Count, int Weight, int IsShown);

public sealed record LotGift(int Lots, [Names("thing")] int Thing, int Count);
