namespace Vantry.Game;

/// <summary>Tells whether conditions of configuration rows are met, waits for them, and says in words what is missing.</summary>
public sealed partial class ConditionMgr : MonoSingLeton<ConditionMgr>
{
    private readonly List<UnmetConditionInfo> m_Unmet = [];
    private int s_SerialId;

    /// <summary>Without a condition, and for kinds that nobody measures, it is.</summary>
    public bool IsMeetCondition(ConditionParam? condition) =>
        condition == null || !m_Items.TryGetValue(condition.Condition, out var item) || item.Current(condition) >= item.Target(condition);

    public bool IsMeetCondition(IReadOnlyList<ConditionParam>? conditions) => conditions == null || conditions.All(IsMeetCondition);

    /// <summary>
    /// Calls back once, when all conditions are met: at once, answering 0, or later, answering the id by which the wait can be ended.
    /// </summary>
    public int AddListener(IReadOnlyList<ConditionParam> conditions, Action onMeet)
    {
        if (IsMeetCondition(conditions))
        {
            onMeet();
            return 0;
        }
        m_Unmet.Add(new UnmetConditionInfo(--s_SerialId, [.. conditions], onMeet));
        return s_SerialId;
    }

    public int AddListener(ConditionParam condition, Action onMeet) => AddListener([condition], onMeet);

    public void RemoveListener(int id) => m_Unmet.RemoveAll(info => info.Id == id);

    public int GetConditionCurrValue(ConditionParam condition) => m_Items.TryGetValue(condition.Condition, out var item) ? item.Current(condition) : 0;
    public int GetConditionValue(ConditionParam condition) => m_Items.TryGetValue(condition.Condition, out var item) ? item.Target(condition) : 0;

    /// <summary>What the condition asks for, with the value that the player has in a colour.</summary>
    public string GetConditionDesc(ConditionParam condition, string metColor, string unmetColor) =>
        Row(condition) is { } row && m_Items.TryGetValue(condition.Condition, out var item)
            ? Texts.Get(row.KeyDesc, $"<color=#{(IsMeetCondition(condition) ? metColor : unmetColor)}>{item.Current(condition)}</color>", item.Target(condition), item.Name(condition))
            : "";

    /// <summary>What a player reads who touches something locked.</summary>
    public string GetConditionUnmetTip(ConditionParam? condition, string principal)
    {
        if (condition == null || !m_Items.TryGetValue(condition.Condition, out var item) || Row(condition) is not { } row)
        {
            return "";
        }
        // What isn't part of the game yet is behind a level that nobody reaches.
        if (condition is { Condition: Condition.Level, C: >= 99 })
        {
            return Texts.Get("UITips/Hoping");
        }
        if (condition.Condition == Condition.UnlockFunction && GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault((GameFunctionType)condition.C)?.UnlockCondition is { } inner)
        {
            return GetConditionUnmetTip(inner, principal);
        }
        return Texts.Get(row.LockTip, item.Target(condition), principal, item.Name(condition));
    }

    public void ShowConditionUnmetTip(ConditionParam? condition, string principal)
    {
        if (GetConditionUnmetTip(condition, principal) is var tip and not "")
        {
            TipsForm.ShowMessage(tip);
        }
    }

    private static DRConditionDef? Row(ConditionParam condition) => GameEntry.ConfigTable.Tables.DTConditionDef.GetOrDefault(condition.Condition);

    // A value changed: whoever waits for it is looked at again, with all that it waits for.
    private void OnChanged(Condition condition)
    {
        foreach (var info in m_Unmet.ToArray())
        {
            if (info.Conditions.Exists(each => each.Condition == condition) && IsMeetCondition(info.Conditions) && m_Unmet.Remove(info))
            {
                Guard.Run(info.OnMeet, string.Create(CultureInfo.InvariantCulture, $"{nameof(ConditionMgr)} {condition}"));
            }
        }
    }

    private sealed record UnmetConditionInfo(int Id, List<ConditionParam> Conditions, Action OnMeet);
}
