namespace Vantry.Game;

/// <summary>The player's elves.</summary>
public sealed class ElfMgr : SingLeton<ElfMgr>
{
    public int GetElfsCount(DRElfConfig elf) => 0;
    public int GetElfsCount(Categories category) => 0;
    public int GetTotalElfsCount() => 0;
}
