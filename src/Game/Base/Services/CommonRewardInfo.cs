namespace Vantry.Game;

/// <summary>An item or anything else with a configuration id, and its number.</summary>
public sealed class CommonRewardInfo(int configId, int count)
{
    public int configId = configId;
    public int Count = count;
}

/// <summary>Data for the form that shows gains.</summary>
public class ParamReward(List<CommonRewardInfo>? list = null, Action? onClose = null, object? extraParam = null, Action? onShow = null)
{
    public List<CommonRewardInfo>? list = list;
    public Action? onClose = onClose, onShow = onShow;
    public object? extraParam = extraParam;

    /// <summary>Whether the player knows such gains well.</summary>
    public bool IsKnown { get; init; }

    /// <summary>
    /// Whether the game isn't interrupted for these gains: what is well known, a few coins, or what a main task brings unless something of it is of the
    /// highest quality.
    /// </summary>
    public bool IsSmall => IsKnown || list is { Count: > 0 } && list.TrueForAll(extraParam is ParamReward_MainTask ? IsCommon : IsFew);

    private static bool IsFew(CommonRewardInfo gain) => gain.Count < 10 && KindOf(gain) == ConfigIdType.CurrencyId;

    private static bool IsCommon(CommonRewardInfo gain) =>
        KindOf(gain) == ConfigIdType.CurrencyId || GameEntry.ConfigTable.Tables.GetItemQuality(gain.configId) < Quality.SS;

    private static ConfigIdType KindOf(CommonRewardInfo gain) => GameEntry.ConfigTable.Tables.GetConfigIdType(gain.configId);

    /// <summary>Where the form has shown each kind. The gains fly from there.</summary>
    public Dictionary<int, Vector2> Places { get; } = [];
}

/// <summary>A guide that starts after the reward for a chapter.</summary>
public sealed record ParamReward_MainTask(GuideID guideID);
