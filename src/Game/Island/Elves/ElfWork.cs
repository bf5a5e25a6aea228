namespace Vantry.Game;

/// <summary>Who has sent an elf to work.</summary>
public enum ElfWorkingMode : byte
{
    /// <summary>The elf has chosen the work itself.</summary>
    Auto,

    /// <summary>The player has sent this elf.</summary>
    Manual,

    /// <summary>The player has chosen what all elves harvest.</summary>
    Assign,
}

/// <summary>Something that an elf can reserve for its work.</summary>
public interface IWorkPlace
{
    /// <summary>Ends the elf's reservation.</summary>
    void ReleaseFromWorkReservation(ElfEntity worker);
}

/// <summary>The reason why an elf moves.</summary>
public enum ElfMoveReason : byte
{
    Wander,
    GoWork,

    /// <summary>The elf carries its harvest to a free place.</summary>
    PlaceItem,
    GoHome,
}
