/*
 * Counts the unlocks of each entrance in memory and turns a tap into a map change or a form.
 * UnlockEntranceByEntranceId and LockEntrance move the count, and fire EntranceUpdateEventArgs
 * only when an entrance goes from no count to one or loses its count. OpenUIForm asks
 * IsUnlockEntrance first, so an entrance whose function has no condition opens without ever having
 * been counted.
 */
namespace Vantry.Game;

/// <summary>The ways into functions: which are open, and what a tap on one does. Each unlock counts, and needs its own lock.</summary>
public sealed class EntranceMgr : SingLeton<EntranceMgr>
{
    private readonly Dictionary<GameFunctionType, int> m_EntranceDic = [];

    /// <summary>
    /// A missing row in DTFunctionUnlock is not the same as a row without a condition: such an
    /// entrance needs a count to be open.
    /// </summary>
    public bool IsUnlockEntrance(GameFunctionType entranceId) =>
        Row(entranceId) != null
        && (GameEntry.ConfigTable.Tables.DTFunctionUnlock.GetOrDefault(entranceId) is { UnlockCondition: null } || m_EntranceDic.ContainsKey(entranceId));

    public void UnlockEntranceByEntranceId(GameFunctionType entranceId)
    {
        if (Row(entranceId) is not { } row)
        {
            return;
        }
        int count = m_EntranceDic.GetValueOrDefault(entranceId);
        m_EntranceDic[entranceId] = count + 1;
        if (count == 0)
        {
            GameEntry.Event.Fire(this, EntranceUpdateEventArgs.Create(row, true));
        }
    }

    public void LockEntrance(GameFunctionType entranceId, bool forcedLock = false)
    {
        if (Row(entranceId) is not { } row || !m_EntranceDic.TryGetValue(entranceId, out int count))
        {
            return;
        }
        // Two unlocks and one lock leave a count of 1, so the entrance stays open and no event is
        // fired; a forced lock drops the whole count at once.
        if (!forcedLock && count > 1)
        {
            m_EntranceDic[entranceId] = count - 1;
            return;
        }
        m_EntranceDic.Remove(entranceId);
        GameEntry.Event.Fire(this, EntranceUpdateEventArgs.Create(row, false));
    }

    /// <summary>What a tap does; false when nothing opened.</summary>
    public bool OpenUIForm(GameFunctionType entranceId, object? userData = null)
    {
        if (GameEntry.CameraManager.IsLocked)
        {
            return false;
        }
        if (!IsUnlockEntrance(entranceId))
        {
            FunctionUnlockMgr.Instance.ShowUnlockConditionUnmetTip(entranceId);
            return false;
        }
        switch (entranceId)
        {
            case GameFunctionType.MainMap:
                MapMgr.Instance.ChangeMap(1);
                break;
            case GameFunctionType.OperateMap:
                MapMgr.Instance.ChangeMap(2);
                break;
            default:
                // Row can't be null here, since IsUnlockEntrance has already required it.
                GameEntry.UI.OpenUIForm(Row(entranceId)!.UIFormId, userData);
                break;
        }
        return true;
    }

    private static DREntranceList? Row(GameFunctionType entranceId)
    {
        var row = GameEntry.ConfigTable.Tables.DTEntranceList.GetByID(entranceId);
        if (row == null)
        {
            Log.Debug($"入口表EntranceList不存在id为{entranceId}的数据");
        }
        return row;
    }
}
