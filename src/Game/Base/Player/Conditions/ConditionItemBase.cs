namespace Vantry.Game;

/// <summary>How one kind of condition is measured and told.</summary>
public interface IConditionItem
{
    DRConditionDef? ConditionDef { get; }
    bool IsMeetCondition(ConditionParam conditionParam);
    int GetConditionCurrValue(ConditionParam conditionParam);
    int GetConditionValue(ConditionParam conditionParam);
    void AddListener(int id, ConditionParam conditionParam);
    void RemoveListener(int id, ConditionParam conditionParam);
    string GetConditionDesc(ConditionParam conditionParam, string meertColorStr, string unmetColorStr);
    string GetConditionDesc(ConditionParam conditionParam, string currValueColorStr);
    string GetConditionIconPath(ConditionParam conditionParam);
    string GetConditionUnmetTip(ConditionParam conditionParam, string principal);
    Action? GetWay(ConditionParam conditionParam);
}

/// <summary>A value that must reach the condition's C, and who waits for it.</summary>
public abstract class ConditionItemBase(Condition condition) : IConditionItem
{
    private readonly List<(int Id, ConditionParam ConditionParam)> m_UnmetConditions = [];

    public Condition Kind => condition;
    public DRConditionDef? ConditionDef { get; } = GameEntry.ConfigTable.Tables.DTConditionDef.GetOrDefault(condition);

    public virtual bool IsMeetCondition(ConditionParam conditionParam) =>
        GetConditionCurrValue(conditionParam) >= GetConditionValue(conditionParam);
    public virtual int GetConditionCurrValue(ConditionParam conditionParam) => 0;
    public virtual int GetConditionValue(ConditionParam conditionParam) => conditionParam.C;

    public void AddListener(int id, ConditionParam conditionParam) => m_UnmetConditions.Add((id, conditionParam));
    public void RemoveListener(int id, ConditionParam conditionParam) => m_UnmetConditions.Remove((id, conditionParam));

    public string GetConditionDesc(ConditionParam conditionParam, string meertColorStr, string unmetColorStr) =>
        GetConditionDesc(conditionParam, IsMeetCondition(conditionParam) ? meertColorStr : unmetColorStr);

    public virtual string GetConditionDesc(ConditionParam conditionParam, string currValueColorStr) => Texts.Get(
        ConditionDef?.KeyDesc,
        Colored(GetConditionCurrValue(conditionParam), currValueColorStr), GetConditionValue(conditionParam), NameOf(conditionParam));

    public virtual string GetConditionIconPath(ConditionParam conditionParam) =>
        ConditionDef == null ? "" : "TaskAndAchieve/" + ConditionDef.Icon;

    public virtual string GetConditionUnmetTip(ConditionParam conditionParam, string principal) =>
        Texts.Get(ConditionDef?.LockTip, GetConditionValue(conditionParam), principal, NameOf(conditionParam));

    /// <summary>Leads to where the condition can be met; none where there is no such place, or no way from here.</summary>
    public virtual Action? GetWay(ConditionParam conditionParam) => null;

    protected static string Colored<T>(T value, string color) => $"<color=#{color}>{value}</color>";

    /// <summary>What the condition is about, where it is about one thing.</summary>
    protected virtual string NameOf(ConditionParam conditionParam) => "";

    /// <summary>The event tells that the value may have changed.</summary>
    protected void CheckOn<TEvent>() where TEvent : GameEvent<TEvent>, new() => Scope.Program.Subscribe<TEvent>(_ => Check());

    // Each is told once, in the order in which they came; a callback may add others.
    private void Check()
    {
        foreach (var waiting in m_UnmetConditions.ToArray())
        {
            if (IsMeetCondition(waiting.ConditionParam) && m_UnmetConditions.Remove(waiting))
            {
                ConditionMgr.Instance.CheckConditionMeet(waiting.Id);
            }
        }
    }
}
