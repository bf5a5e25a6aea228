namespace Vantry.Config;

/// <summary>A challenge of seven days. The calendar tells when it runs.</summary>
/// <param name="Steps">The rewards for numbers of claimed tasks.</param>
[ServerFile("SevenDayChallenge")]
public sealed record SevenDaysRow(int ID, int Skin, [Names("text")] string Text, List<SevenDaysDay> Days, List<SevenDaysStep> Steps);

/// <param name="Rebates">The value of each pack, in percent of its price.</param>
public sealed record SevenDaysDay([Names("TaskDef")] List<int> Tasks, [Names("Product")] List<int> Packs, List<int> Rebates);

public sealed record SevenDaysStep(int Count, [Names("thing")] int Thing, int Number);
