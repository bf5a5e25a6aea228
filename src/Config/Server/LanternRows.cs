namespace Vantry.Config;

/// <summary>Rewards for wishing lanterns that aren't in the table of their kinds.</summary>
/// <param name="Bless">The reward for blessing a lantern; Note is the one for writing to its owner. ThanksPerDay limits both together.</param>
[ServerFile("Lanterns")]
public sealed record LanternFile(List<Goods> Bless, List<Goods> Note, int ThanksPerDay, List<LanternUnlock> Unlocks);

/// <summary>A kind of lantern that is unlocked when all these numbers are reached.</summary>
/// <param name="Nights">The number of consecutive days with a lantern.</param>
public sealed record LanternUnlock([Names("LanternDef")] int ID, int Released, int Blessings, int Read, int Nights);
