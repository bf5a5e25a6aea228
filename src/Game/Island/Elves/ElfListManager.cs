namespace Vantry.Game;

/// <summary>The list of the player's elves.</summary>
public sealed class ElfListManager : SingLeton<ElfListManager>
{
    /// <summary>The marks of all elves hang below it.</summary>
    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.ElfList));

    /// <summary>How many elves a merge of this one takes; 0 when it can't merge.</summary>
    public int GetElfMergeCount(ElfInfo elf) => 0;

    /// <summary>The next of its kind that arrives may be introduced to the player.</summary>
    public void AddJudgeNewElfFormShowByConfigIds(int configId)
    {
    }

    /// <summary>Counts eggs and elves anew.</summary>
    public void UpdateData()
    {
    }

    public void ElfListFormRefresh(bool isAll, bool isFilterReset)
    {
    }

    /// <summary>Other elves live here than before.</summary>
    public void UpdateElfAllList()
    {
    }
}
