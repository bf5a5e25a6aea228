namespace Vantry.Game;

/// <summary>Checks the conditions of rows, waits for them, and describes what is missing.</summary>
public sealed class ConditionMgr : SingLeton<ConditionMgr>
{
    // Functions that aren't finished yet have this level as their condition.
    private const int c_UnfinishedLevel = 99;

    private static readonly List<Func<ConditionItemBase>> s_Kinds =
    [
        static () => new LevelConditionItem(),
        static () => new PowerConditionItem(),
        static () => new ComfortConditionItem(),
        static () => new GetConditionItem(),
        static () => new IsFavorConditionItem(),
        static () => new UnlockFunctionConditionItem(),
    ];

    private Dictionary<Condition, IConditionItem> m_ConditionItemDic = [];

    /// <summary>Whether an activity is on now. The feature for activities sets this.</summary>
    public static Func<GameFunctionType, bool> IsActivityOn { get; set; } = static _ => false;

    public Dictionary<int, UnmetConditionInfo> UnmetConditions { get; set; } = [];

    /// <summary>Adds kinds of conditions that a feature measures.</summary>
    public static void Add(params ReadOnlySpan<Func<ConditionItemBase>> kinds) => s_Kinds.AddRange(kinds);

    public override void Init() =>
        m_ConditionItemDic = s_Kinds
            .Select(static make => make())
            .ToDictionary(static item => item.Kind, static IConditionItem (item) => item);

    /// <summary>True also without a condition, and for unknown kinds.</summary>
    public bool IsMeetCondition(ConditionParam? conditionParam) =>
        FindConditionItem(conditionParam)?.IsMeetCondition(conditionParam!) ?? true;

    public bool IsMeetCondition(IReadOnlyList<ConditionParam>? conditionParams) => conditionParams?.All(IsMeetCondition) ?? true;

    /// <summary>
    /// Calls back once, as soon as all conditions are met. Returns an id to end the wait with, or 0 if they are met already.
    /// </summary>
    public int AddListener(IReadOnlyList<ConditionParam>? conditionParams, Action? onMeet)
    {
        if (conditionParams == null || onMeet == null)
        {
            Log.Error(
                $"ConditionMgr.AddUnlockListener()传入的参数{(conditionParams == null ? nameof(conditionParams) : nameof(onMeet))}为空"
            );
            return 0;
        }

        if (IsMeetCondition(conditionParams))
        {
            onMeet();
            return 0;
        }

        var info = UnmetConditionInfo.Create(conditionParams, onMeet);
        UnmetConditions.Add(info.Id, info);
        foreach (var conditionParam in conditionParams.Where(condition => !IsMeetCondition(condition)))
        {
            FindConditionItem(conditionParam)!.AddListener(info.Id, conditionParam);
        }

        return info.Id;
    }

    public int AddListener(ConditionParam? conditionParam, Action? onMeet)
    {
        if (conditionParam == null)
        {
            Log.Error($"ConditionMgr.AddUnlockListener()传入的参数{nameof(conditionParam)}为空");
            return 0;
        }

        return AddListener([conditionParam], onMeet);
    }

    public void RemoveListener(int id)
    {
        if (UnmetConditions.Remove(id, out var info))
        {
            info.ConditionParams.ForEach(conditionParam => FindConditionItem(conditionParam)?.RemoveListener(id, conditionParam));
            info.Release();
        }
    }

    /// <summary>Called when one condition of a listener is met. The others may not be.</summary>
    public void CheckConditionMeet(int id)
    {
        if (UnmetConditions.TryGetValue(id, out var info) && IsMeetCondition(info.ConditionParams))
        {
            UnmetConditions.Remove(id);
            Guard.Run(info.OnMeet!, nameof(ConditionMgr));
            info.Release();
        }
    }

    public int GetConditionCurrValue(ConditionParam? conditionParam) =>
        FindConditionItem(conditionParam)?.GetConditionCurrValue(conditionParam!) ?? 0;

    public int GetConditionValue(ConditionParam? conditionParam) =>
        FindConditionItem(conditionParam)?.GetConditionValue(conditionParam!) ?? 0;

    /// <summary>Describes a condition. The player's value is in one of the two colours, depending on whether the condition is met.</summary>
    public string GetConditionDesc(ConditionParam? conditionParam, string meertColorStr, string unmetColorStr) =>
        FindConditionItem(conditionParam)?.GetConditionDesc(conditionParam!, meertColorStr, unmetColorStr) ?? "";

    public string GetConditionDesc(ConditionParam? conditionParam, string currValueColorStr) =>
        FindConditionItem(conditionParam)?.GetConditionDesc(conditionParam!, currValueColorStr) ?? "";

    public string GetConditionIconPath(ConditionParam? conditionParam) =>
        FindConditionItem(conditionParam)?.GetConditionIconPath(conditionParam!) ?? "";

    /// <summary>An action that leads the player to where the condition can be met; null if there is none.</summary>
    public Action? GetJumpAction(ConditionParam? conditionParam) => FindConditionItem(conditionParam)?.GetJumpAction(conditionParam!);

    /// <summary>The text for a player who touches something locked.</summary>
    /// <param name="principal">The name of what is locked.</param>
    public string GetConditionUnmetTip(ConditionParam? conditionParam, string principal) =>
        conditionParam switch
        {
            { Condition: Condition.Level, C: c_UnfinishedLevel } => Texts.Get("UITips/Hoping"),
            { Condition: Condition.UnlockFunction } when IsActivityOver((GameFunctionType)conditionParam.C) => Texts.Get("UITips/1603001"),
            _ => FindConditionItem(conditionParam)?.GetConditionUnmetTip(conditionParam!, principal) ?? "",
        };

    /// <summary>The text for the first condition that isn't met.</summary>
    public string GetConditionUnmetTip(IReadOnlyList<ConditionParam>? conditionParams, string principal) =>
        GetConditionUnmetTip(conditionParams?.FirstOrDefault(condition => !IsMeetCondition(condition)), principal);

    public void ShowConditionUnmetTip(ConditionParam? conditionParam, string principal)
    {
        string tip = GetConditionUnmetTip(conditionParam, principal);
        if (tip != "")
        {
            TipsForm.ShowMessage(tip);
        }
    }

    // Whether only the time of an activity is over, while the player meets its condition.
    private bool IsActivityOver(GameFunctionType type)
    {
        var tables = GameEntry.ConfigTable.Tables;
        return tables.DTActivity.GetOrDefault(type) != null
            && tables.DTFunctionUnlock.GetOrDefault(type) is { } row
            && IsMeetCondition(row.UnlockCondition)
            && !IsActivityOn(type);
    }

    private IConditionItem? FindConditionItem(ConditionParam? conditionParam) =>
        conditionParam == null ? null : m_ConditionItemDic.GetValueOrDefault(conditionParam.Condition);
}
