namespace Vantry.Config;

/// <summary>A challenge of seven days, which the calendar names.</summary>
/// <param name="Steps">What so many claimed tasks pay.</param>
[ServerFile("SevenDays")]
public sealed record SevenDaysRow(int ID, int Skin, [Names("text")] string Text, List<SevenDaysDay> Days, List<SevenDaysStep> Steps);

/// <param name="Rebates">What each pack is worth, in percent of its price.</param>
public sealed record SevenDaysDay([Names("TaskDef")] List<int> Tasks, [Names("Product")] List<int> Packs, List<int> Rebates);

public sealed record SevenDaysStep(int Count, [Names("thing")] int Thing, int Number);
