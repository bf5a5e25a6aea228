namespace Vantry.Config;

/// <summary>What wishing lanterns bring besides what their kinds carry.</summary>
/// <param name="Bless">Thanks for blessing one, and for writing to its owner; so many a day, both together.</param>
[ServerFile("Lanterns")]
public sealed record LanternFile(List<Goods> Bless, List<Goods> Note, int ThanksPerDay, List<LanternUnlock> Unlocks);

/// <summary>A kind that shows itself once something was done so often.</summary>
/// <param name="Nights">On so many days running.</param>
public sealed record LanternUnlock([Names("LanternDef")] int ID, int Released, int Blessings, int Read, int Nights);
