using GameExpand;

namespace Vantry.Game;

/// <summary>The player has changed which elves appear first.</summary>
public sealed class PriorityElfUpdateEntityEventArgs : PlainEvent<PriorityElfUpdateEntityEventArgs>;

/// <summary>The server has named another strength of an elf.</summary>
public sealed class ElfStrengthUpdateEventArgs : GameEvent<ElfStrengthUpdateEventArgs>
{
    public ElfInfo? ElfInfo { get; private set; }

    /// <summary>Whether it has tired the elf out, or woken it.</summary>
    public bool ChangesStatus { get; private set; }

    public static ElfStrengthUpdateEventArgs Create(ElfInfo elf, int before)
    {
        var e = Acquire();
        e.ElfInfo = elf;
        e.ChangesStatus = before == 0 || elf.ElfWorkCapacityLeft == 0;
        return e;
    }

    public override void Clear() => ElfInfo = null;
}

/// <summary>The player has changed what elves harvest first.</summary>
public sealed class FocusHarvestUpdateEeventArgs : PlainEvent<FocusHarvestUpdateEeventArgs>;

/// <summary>A reason for a guide has come up. The feature that owns the guide may start it.</summary>
public sealed class TryTriggerGuideEventArgs : ValueEvent<TryTriggerGuideEventArgs, GuideID>
{
    public GuideID GuideID => Value;
}

/// <summary>Elves have changed clothes. The lists belong to the sender, and are emptied after the event.</summary>
public sealed class DressChangeSkinSucElftEventArgs : GameEvent<DressChangeSkinSucElftEventArgs>
{
    public List<TAKE_OFF_DRESS> take { get; private set; } = [];
    public List<WEAR_DRESS> wear { get; private set; } = [];

    public static DressChangeSkinSucElftEventArgs Create(List<TAKE_OFF_DRESS> take, List<WEAR_DRESS> wear)
    {
        var e = Acquire();
        e.take = take;
        e.wear = wear;
        return e;
    }

    public override void Clear()
    {
        take.Clear();
        wear.Clear();
    }
}

/// <summary>An elf of the player has appeared on the map.</summary>
public sealed class CreatElfDefEventArgs : ValueEvent<CreatElfDefEventArgs, ElfEntity>
{
    public ElfEntity? Entity => Value;
}
