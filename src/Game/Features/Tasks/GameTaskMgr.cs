namespace Vantry.Game;

/// <summary>Counts what tasks ask for.</summary>
public sealed class GameTaskMgr : SingLeton<GameTaskMgr>
{
    /// <summary>Counts from now on; before the login ends it would count what the player has had all along.</summary>
    public void EnableTaskListener()
    {
    }

    /// <summary>Leads to where a task can be done.</summary>
    public void TaskJump(DRTaskDef task)
    {
    }

    /// <summary>How many the player has of the thing in A, or of the category in B, or of everything.</summary>
    public int QueryHaveCount(ConditionParam conditionParam)
    {
        if (conditionParam.A is { } id)
        {
            return QueryHaveCount(id);
        }
        return conditionParam.B is { } category
            ? ItemMgr.Instance.GetItemCount(category) + BackpackMgr.Instance.GetItemCount(category) + ElfMgr.Instance.GetElfsCount(category)
            : ItemMgr.Instance.GetItemTotalCount() + BackpackMgr.Instance.GetItemTotalCount() + ElfMgr.Instance.GetTotalElfsCount();
    }

    private static int QueryHaveCount(int id)
    {
        var tables = GameEntry.ConfigTable.Tables;
        switch (tables.GetConfigIdType(id))
        {
            case ConfigIdType.ItemId:
                return ItemMgr.Instance.GetItemCount(id) + BackpackMgr.Instance.GetItemCount(id);
            case ConfigIdType.ElfId when tables.DTElfConfig.GetOrDefault(id) is { } elf:
                return ElfMgr.Instance.GetElfsCount(elf);
            case ConfigIdType.CurrencyId:
                return UserDataManager.Instance.GetCurrencyOrProps(id);
            default:
                Log.Error($"条件A{id}不符合规则");
                return 0;
        }
    }
}
