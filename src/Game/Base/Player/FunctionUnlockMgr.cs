namespace Vantry.Game;

/// <summary>The functions that are unlocked. Each feature unlocks its own, when the condition is met or the server says so.</summary>
public sealed class FunctionUnlockMgr : SingLeton<FunctionUnlockMgr>
{
    private readonly HashSet<GameFunctionType> m_UnlockedFunctions = [];

    /// <summary>Functions without a condition are always unlocked.</summary>
    public bool IsUnlocked(GameFunctionType gameFunctionType, bool isShowTip = false)
    {
        if (m_UnlockedFunctions.Contains(gameFunctionType) || Row(gameFunctionType)?.UnlockCondition == null)
        {
            return true;
        }

        if (isShowTip)
        {
            ShowUnlockConditionUnmetTip(gameFunctionType);
        }

        return false;
    }

    public bool IsMeetUnlockCondition(GameFunctionType gameFunctionType) =>
        m_UnlockedFunctions.Contains(gameFunctionType) || ConditionMgr.Instance.IsMeetCondition(Row(gameFunctionType)?.UnlockCondition);

    /// <summary>Whether another player, of whom only level and power are known, meets a function's condition.</summary>
    public static bool IsMeetUnlockCondition(GameFunctionType gameFunctionType, int level, int power) =>
        Row(gameFunctionType)?.UnlockCondition switch
        {
            null => true,
            { Condition: Condition.Level, C: var needed } => needed <= level,
            { Condition: Condition.Power, C: var needed } => needed <= power,
            _ => false,
        };

    public void UnlockFunction(GameFunctionType gameFunctionType, bool isUnlockEntrance = true)
    {
        m_UnlockedFunctions.Add(gameFunctionType);
        GameEntry.Event.Fire(this, GameFunctionLockStateUpdateEventArgs.Create(gameFunctionType, isUnlock: true));
        if (isUnlockEntrance && Row(gameFunctionType) is { EntranceId: not GameFunctionType.None } row)
        {
            EntranceMgr.Instance.UnlockEntranceByEntranceId(row.EntranceId);
        }
    }

    public void LockFunction(GameFunctionType gameFunctionType, bool isLockEntrance = true, bool forcedLock = false)
    {
        if (!m_UnlockedFunctions.Remove(gameFunctionType))
        {
            return;
        }

        GameEntry.Event.Fire(this, GameFunctionLockStateUpdateEventArgs.Create(gameFunctionType, isUnlock: false));
        if (isLockEntrance && Row(gameFunctionType) is { EntranceId: not GameFunctionType.None } row)
        {
            EntranceMgr.Instance.LockEntrance(row.EntranceId, forcedLock);
        }
    }

    /// <summary>Unlocks a function as soon as its condition is met, and then calls <c>onUnlocked</c>.</summary>
    public void UnlockWhenMet(GameFunctionType gameFunctionType, Action? onUnlocked = null)
    {
        void Unlock()
        {
            UnlockFunction(gameFunctionType);
            onUnlocked?.Invoke();
        }

        BeginWhenMet(gameFunctionType, Unlock);
    }

    /// <summary>Calls <c>begin</c> as soon as the function's condition is met.</summary>
    public void BeginWhenMet(GameFunctionType gameFunctionType, Action begin)
    {
        if (IsMeetUnlockCondition(gameFunctionType))
        {
            begin();
        }
        else
        {
            AddUnlockConditionMeetListener(gameFunctionType, begin);
        }
    }

    /// <summary>Calls <c>begin</c> as soon as the condition is met. The login waits for it if that is already so.</summary>
    /// <param name="begin">Gets an action to call when it has finished.</param>
    public void BeginWhenMet(GameFunctionType gameFunctionType, Action<Action> begin, Action onComplete)
    {
        Action? pending = onComplete;
        if (!IsMeetUnlockCondition(gameFunctionType))
        {
            Complete();
        }

        BeginWhenMet(gameFunctionType, () => begin(Complete));

        void Complete()
        {
            var onReady = pending;
            pending = null;
            onReady?.Invoke();
        }
    }

    /// <summary>Waits for the function's condition with <see cref="ConditionMgr"/>, which reports an error if there is none.</summary>
    public int AddUnlockConditionMeetListener(GameFunctionType gameFunctionType, Action onUnlock)
    {
        if (Row(gameFunctionType) is { } row)
        {
            return ConditionMgr.Instance.AddListener(row.UnlockCondition, onUnlock);
        }

        Log.Error($"功能解锁配置表 DTFunctionUnlock 中不存在功能类型为 {gameFunctionType} 的解锁配置");
        return 0;
    }

    public void RemoveUnlockConditionMeetListener(int id) => ConditionMgr.Instance.RemoveListener(id);

    /// <summary>Tells when a function opens, and what it will be.</summary>
    public void ShowUnlockConditionUnmetTip(GameFunctionType functionType)
    {
        string tip = GetUnlockConditionUnmetTip(functionType);
        if (tip != "")
        {
            TipsForm.ShowMessage(AddPurpose(tip, functionType));
        }
    }

    public string GetUnlockConditionUnmetTip(GameFunctionType functionType, bool isshowfunctionname = true) =>
        ConditionMgr.Instance.GetConditionUnmetTip(
            Row(functionType)?.UnlockCondition,
            isshowfunctionname ? Row(functionType)?.Name ?? "" : ""
        );

    /// <summary>The name of the text that says what a function is for.</summary>
    public static string PurposeOf(GameFunctionType functionType) => $"GrowthPath/{functionType}";

    /// <summary>Adds a line that says what a function is for.</summary>
    public static string AddPurpose(string tip, GameFunctionType functionType) =>
        Texts.Find(PurposeOf(functionType)) is { } purpose ? $"{tip}\n{purpose}" : tip;

    private static DRFunctionUnlock? Row(GameFunctionType type) => GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(type);
}
