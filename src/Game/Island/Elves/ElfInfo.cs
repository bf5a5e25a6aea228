namespace Vantry.Game;

/// <summary>One of the player's elves, as the server has it.</summary>
public sealed class ElfInfo(DRElfConfig drElf, string elfServerId)
{
    public DRElfConfig DRElf => drElf;
    public string ElfServerId => elfServerId;

    public Vector3 Pos { get; set; }

    /// <summary>What it wears; 0 for nothing special.</summary>
    public int ElfDressId { get; set; }

    /// <summary>How much it can still do before it must sleep.</summary>
    public int ElfWorkCapacityLeft { get; set; } = drElf.WorkCapacity;
}
