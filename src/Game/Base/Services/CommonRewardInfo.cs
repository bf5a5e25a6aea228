namespace Vantry.Game;

/// <summary>So many of one thing.</summary>
public sealed class CommonRewardInfo(int configId, int count)
{
    public int configId = configId;
    public int Count = count;
}

/// <summary>What the reward display is opened with.</summary>
public class ParamReward(List<CommonRewardInfo>? list = null, Action? onClose = null, object? extraParam = null, Action? onShow = null)
{
    public List<CommonRewardInfo>? list = list;
    public Action? onClose = onClose, onShow = onShow;
    public object? extraParam = extraParam;

    /// <summary>A few coins, which nobody stops for.</summary>
    public bool IsSmall => list is { Count: > 0 } && list.TrueForAll(static gain => gain.Count < 10
        && GameEntry.ConfigTable.Tables.GetConfigIdType(gain.configId) == ConfigIdType.CurrencyId);

    /// <summary>Where each was seen last, so that it can fly from there.</summary>
    public Dictionary<int, Vector2> Places { get; } = [];
}

/// <summary>A guide to begin after the reward of a chapter.</summary>
public sealed record ParamReward_MainTask(GuideID guideID);
