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
    public Action? onClose = onClose;
    public Action? onShow = onShow;
    public object? extraParam = extraParam;

    /// <summary>Where the form has shown each kind. The gains fly from there.</summary>
    public Dictionary<int, Vector2> Places { get; } = [];
}

/// <summary>A guide that starts after the reward for a chapter.</summary>
public sealed record ParamReward_MainTask(GuideID guideID);
