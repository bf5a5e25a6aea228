namespace Vantry.Config;

/// <summary>What the balls of the claw machine hold.</summary>
/// <param name="Code">What the gift code of a pillow gives.</param>
[ServerFile("ClawMachine")]
public sealed record ClawFile(List<ClawPrize> Prizes, List<Pillow> Pillows, List<Goods> Code);

public sealed record ClawPrize([Names("thing")] int ID, int Count, float Weight);

public sealed record Pillow(int ID, float Weight, [Names("text")] string Name);
