namespace Vantry.Game;

/// <summary>Someone who waits until conditions are met.</summary>
public sealed class UnmetConditionInfo : IReference
{
    private static int s_SerialId;

    /// <summary>Below 0; 0 is nobody's.</summary>
    public int Id { get; private set; }
    public List<ConditionParam> ConditionParams { get; } = [];
    public Action? OnMeet { get; private set; }

    public static int GenerateSerialId() => --s_SerialId;

    public static UnmetConditionInfo Create(IEnumerable<ConditionParam> conditionParams, Action onMeet)
    {
        var info = ReferencePool.Acquire<UnmetConditionInfo>();
        (info.Id, info.OnMeet) = (GenerateSerialId(), onMeet);
        info.ConditionParams.AddRange(conditionParams);
        return info;
    }

    public static UnmetConditionInfo Create(ConditionParam conditionParam, Action onMeet) => Create([conditionParam], onMeet);

    public void Release() => ReferencePool.Release(this);

    public void Clear()
    {
        (Id, OnMeet) = (0, null);
        ConditionParams.Clear();
    }
}
