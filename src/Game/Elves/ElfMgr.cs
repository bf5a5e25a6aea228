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
}
