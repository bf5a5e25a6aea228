/*
 * Keeps the set of opened functions in memory and passes changes on to the entrance that a
 * function's row names. UnlockWhenMet waits on ConditionMgr where the row has a condition and then
 * calls UnlockFunction, which records the function, fires the event and has EntranceMgr count the
 * unlock. LockFunction takes the same steps back.
 */
namespace Vantry.Game;

/// <summary>Which functions of the game are open. Each feature opens its own, when its condition is met or the server says so.</summary>
public sealed class FunctionUnlockMgr : SingLeton<FunctionUnlockMgr>
{
    private readonly HashSet<GameFunctionType> m_UnlockedFunctions = [];

    /// <summary>Without a condition a function always is.</summary>
    public bool IsUnlocked(GameFunctionType gameFunctionType, bool isShowTip = false)
    {
        // A function without a row passes too, since a null row gives a null condition.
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

    /// <summary>
    /// Asks ConditionMgr at the moment of the call, so it can be true before UnlockFunction has
    /// run, while IsUnlocked is still false.
    /// </summary>
    public bool IsMeetUnlockCondition(GameFunctionType gameFunctionType) =>
        m_UnlockedFunctions.Contains(gameFunctionType) || ConditionMgr.Instance.IsMeetCondition(Row(gameFunctionType)?.UnlockCondition);

    public void UnlockFunction(GameFunctionType gameFunctionType, bool isUnlockEntrance = true)
    {
        m_UnlockedFunctions.Add(gameFunctionType);
        GameEntry.Event.Fire(this, GameFunctionLockStateUpdateEventArgs.Create(gameFunctionType, true));
        if (isUnlockEntrance && Row(gameFunctionType) is { EntranceId: not GameFunctionType.None } row)
        {
            EntranceMgr.Instance.UnlockEntranceByEntranceId(row.EntranceId);
        }
    }

    public void LockFunction(GameFunctionType gameFunctionType, bool isLockEntrance = true, bool forcedLock = false)
    {
        // A function that isn't in the set ends here, so a repeated lock can't take another count
        // from an entrance that a second function still holds open.
        if (!m_UnlockedFunctions.Remove(gameFunctionType))
        {
            return;
        }
        GameEntry.Event.Fire(this, GameFunctionLockStateUpdateEventArgs.Create(gameFunctionType, false));
        if (isLockEntrance && Row(gameFunctionType) is { EntranceId: not GameFunctionType.None } row)
        {
            EntranceMgr.Instance.LockEntrance(row.EntranceId, forcedLock);
        }
    }

    /// <summary>Unlocks now, or as soon as the condition is met, and then begins what the feature does.</summary>
    public void UnlockWhenMet(GameFunctionType gameFunctionType, Action? onUnlocked = null)
    {
        // The function is in the set by the time onUnlocked runs, so the callback may rely on
        // IsUnlocked.
        void Unlock()
        {
            UnlockFunction(gameFunctionType);
            onUnlocked?.Invoke();
        }
        if (Row(gameFunctionType)?.UnlockCondition is { } condition)
        {
            ConditionMgr.Instance.AddListener(condition, Unlock);
        }
        else
        {
            Unlock();
        }
    }

    public void ShowUnlockConditionUnmetTip(GameFunctionType functionType)
    {
        if (Row(functionType) is { } row)
        {
            ConditionMgr.Instance.ShowConditionUnmetTip(row.UnlockCondition, row.Name);
        }
    }

    private static DRFunctionUnlock? Row(GameFunctionType type) => GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(type);
}
