using CommonMap;

namespace Vantry.Game;

/// <summary>The player's elves.</summary>
public sealed class ElfMgr : SingLeton<ElfMgr>
{
    /// <summary>A guide points at a new elf house.</summary>
    public bool isElfHouseGuiding { get; set; }

    public int GetElfsCount(DRElfConfig elf) => 0;
    public int GetElfsCount(Categories category) => 0;
    public int GetTotalElfsCount() => 0;

    /// <summary>Merges elves of a kind, one of them by its id.</summary>
    public void NotifyELF_MERGE(int num, int configId, string elfId)
    {
    }

    /// <summary>The elves of the map that is being built, and which of them come first.</summary>
    public void InitGetElfData(List<ELF> elfs, List<ELF_SORT_LIST> prioritySpawnElfIds)
    {
    }

    /// <summary>They come out of their homes.</summary>
    /// <param name="isFirst">The map has just been built.</param>
    public void TryCreateELf(bool isFirst)
    {
    }

    /// <summary>The elf of a record, or none when the tables don't know it.</summary>
    public ElfInfo? AnalysisServerElfData(ELF server) =>
        GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(server.ConfigId ?? 0) is { } row ? new ElfInfo(row, server.ElfId) : null;

    /// <summary>A new elf comes to the map.</summary>
    public void CreateNewElf(ElfInfo elf)
    {
    }

    public void UpdateELF(ELF server)
    {
    }

    public void RemoveELF(string elfId)
    {
    }

    public void RemoveAllElf()
    {
    }
}
