namespace Vantry.Game;

/// <summary>Measures and describes one kind of condition.</summary>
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
    Action? GetJumpAction(ConditionParam conditionParam);
}

/// <summary>A condition for which a value must reach the parameter C, and the listeners that wait for that.</summary>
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

    public virtual string GetConditionDesc(ConditionParam conditionParam, string currValueColorStr) =>
        Texts.Get(
            ConditionDef?.KeyDesc,
            Colored(GetConditionCurrValue(conditionParam), currValueColorStr),
            GetConditionValue(conditionParam),
            NameOf(conditionParam)
        );

    public virtual string GetConditionIconPath(ConditionParam conditionParam) =>
        ConditionDef == null ? "" : "TaskAndAchieve/" + ConditionDef.Icon;

    public virtual string GetConditionUnmetTip(ConditionParam conditionParam, string principal) =>
        Texts.Get(ConditionDef?.LockTip, GetConditionValue(conditionParam), principal, NameOf(conditionParam));

    /// <summary>An action that leads the player to where the condition can be met; null if there is no such place, or no way to it now.</summary>
    public virtual Action? GetJumpAction(ConditionParam conditionParam) => null;

    protected static string Colored<T>(T value, string color) => $"<color=#{color}>{value}</color>";

    /// <summary>The name of what the condition is about, for kinds that need it.</summary>
    protected virtual string NameOf(ConditionParam conditionParam) => "";

    /// <summary>Checks the waiting listeners after each event of a type, because the value may have changed then.</summary>
    protected void CheckOnEvent<TEvent>()
        where TEvent : GameEvent<TEvent>, new() => Scope.Program.Subscribe<TEvent>(_ => Check());

    // Copied first, because a callback may add listeners.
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
