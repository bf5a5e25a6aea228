namespace Vantry.Game;

/// <summary>Who sent an elf to work.</summary>
public enum ElfWorkingMode : byte
{
    /// <summary>Nobody.</summary>
    Auto,

    /// <summary>The player, by hand.</summary>
    Manual,

    /// <summary>The player has said what all elves should gather.</summary>
    Assign
}

/// <summary>Something that an elf may keep for its work.</summary>
public interface IWorkPlace
{
    /// <summary>The elf gives it up.</summary>
    void ReleaseFromWorkReservation(ElfEntity worker);
}

/// <summary>Why an elf moves.</summary>
public enum ElfMoveReason : byte
{
    Wander,
    GoWork,

    /// <summary>It carries what it has harvested.</summary>
    PlaceItem,
    GoHome
}
