namespace Vantry.Game;

/// <summary>Who sent an elf to work.</summary>
public enum ElfWorkingMode : byte
{
    /// <summary>Nobody.</summary>
    Auto,

    /// <summary>The player, by hand.</summary>
    Manual,
    Assign
}

public enum ElfWorkType
{
    None,
    Harvest,
    Build,

    /// <summary>It plays with a thing, which makes something meanwhile.</summary>
    ProductInteractive,
    Cultivate
}

public enum ElfState
{
    Idle = 1,
    Walk,
    Work,
    Cute,
    DragOver
}
