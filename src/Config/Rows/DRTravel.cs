namespace Vantry.Config;

public sealed partial class DRTravelArea
{
    private List<int>? m_ExplorationRateGroup1ConfigIds;
    private List<int>? m_ExplorationRateGroup2ConfigIds;
    private List<int>? m_ExplorationRateGroup3ConfigIds;
    private List<int>? m_ExplorationRateGroup4ConfigIds;

    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(Introduction);

    /// <summary>What can be found in the area: postcards, recipes, ingredients and materials.</summary>
    public List<int> ExplorationRateGroup1ConfigIds => m_ExplorationRateGroup1ConfigIds ??= Ids(ExplorationRateGroup1);
    public List<int> ExplorationRateGroup2ConfigIds => m_ExplorationRateGroup2ConfigIds ??= Ids(ExplorationRateGroup2);
    public List<int> ExplorationRateGroup3ConfigIds => m_ExplorationRateGroup3ConfigIds ??= Ids(ExplorationRateGroup3);
    public List<int> ExplorationRateGroup4ConfigIds => m_ExplorationRateGroup4ConfigIds ??= Ids(ExplorationRateGroup4);

    public int TotalExplorationCount =>
        ExplorationRateGroup1ConfigIds.Count
        + ExplorationRateGroup2ConfigIds.Count
        + ExplorationRateGroup3ConfigIds.Count
        + ExplorationRateGroup4ConfigIds.Count;

    // If a column can't be read, this throws, and nothing is cached.
    private static List<int> Ids(string column) =>
        string.IsNullOrWhiteSpace(column)
            ? []
            : [.. column.Split(',').Select(id => int.Parse(id, System.Globalization.CultureInfo.InvariantCulture))];
}

public sealed partial class DRTravelDestination
{
    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);
    public string IconPath => Icon;
}

/// <summary>The score that is needed for a rating in a mini-game.</summary>
public sealed class MiniGameRatingInfo
{
    public MiniGameRating Rating { get; set; }
    public int? TargetScore { get; set; }
}

public sealed partial class DRTravelGameEvent
{
    /// <summary>A new list for each caller, because the mini-game sorts it.</summary>
    public List<MiniGameRatingInfo> MiniGameRatingInfos =>
        Rank.ConvertAll(rank => new MiniGameRatingInfo { Rating = rank.MiniGameRating, TargetScore = rank.Num });
}
