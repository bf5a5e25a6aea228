namespace Vantry.Game;

/// <summary>A listener that waits until its conditions are met.</summary>
public sealed class UnmetConditionInfo : IReference
{
    private static int s_SerialId;

    /// <summary>A negative number; 0 is never used.</summary>
    public int Id { get; private set; }
    public List<ConditionParam> ConditionParams { get; } = [];
    public Action? OnMeet { get; private set; }

    public static int GenerateSerialId() => --s_SerialId;

    public static UnmetConditionInfo Create(IEnumerable<ConditionParam> conditionParams, Action onMeet)
    {
        var info = ReferencePool.Acquire<UnmetConditionInfo>();
        info.Id = GenerateSerialId();
        info.OnMeet = onMeet;
        info.ConditionParams.AddRange(conditionParams);
        return info;
    }

    public static UnmetConditionInfo Create(ConditionParam conditionParam, Action onMeet) => Create([conditionParam], onMeet);

    public void Release() => ReferencePool.Release(this);

    public void Clear()
    {
        Id = 0;
        OnMeet = null;
        ConditionParams.Clear();
    }
}
