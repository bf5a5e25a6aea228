using GameExpand;

namespace Vantry.Game;

/// <summary>The player has changed which elves appear first.</summary>
public sealed class PriorityElfUpdateEntityEventArgs : GameEvent<PriorityElfUpdateEntityEventArgs>
{
    public static PriorityElfUpdateEntityEventArgs Create() => Take();
}

/// <summary>The player has changed what elves harvest first.</summary>
public sealed class FocusHarvestUpdateEeventArgs : GameEvent<FocusHarvestUpdateEeventArgs>
{
    public static FocusHarvestUpdateEeventArgs Create() => Take();
}

/// <summary>A reason for a guide has come up. The feature that owns the guide may start it.</summary>
public sealed class TryTriggerGuideEventArgs : GameEvent<TryTriggerGuideEventArgs>
{
    public GuideID GuideID { get; private set; }

    public static TryTriggerGuideEventArgs Create(GuideID guideID)
    {
        var e = Take();
        e.GuideID = guideID;
        return e;
    }

    public override void Clear() => GuideID = GuideID.None;
}

/// <summary>The handbook has a new entry.</summary>
public sealed class IllustratedCollectedEventArgs : GameEvent<IllustratedCollectedEventArgs>
{
    public int configId { get; private set; }

    public static IllustratedCollectedEventArgs Create(int id)
    {
        var e = Take();
        e.configId = id;
        return e;
    }

    public override void Clear() => configId = 0;
}

public sealed class SelectCollectItemEventArgs : GameEvent<SelectCollectItemEventArgs>
{
    public int ItemIndex { get; private set; }

    public static SelectCollectItemEventArgs Create(int itemIndex)
    {
        var e = Take();
        e.ItemIndex = itemIndex;
        return e;
    }
}

public sealed class CheckHandBookRedTipEventArgs : GameEvent<CheckHandBookRedTipEventArgs>
{
    public static CheckHandBookRedTipEventArgs Create() => Take();
}

public sealed class FlyOutEventArgs : GameEvent<FlyOutEventArgs>
{
    public int itemID { get; private set; }

    public static FlyOutEventArgs Create(int itemID)
    {
        var e = Take();
        e.itemID = itemID;
        return e;
    }
}

public sealed class DressSelecElftEventArgs : GameEvent<DressSelecElftEventArgs>
{
    public int ElfId { get; private set; }

    public static DressSelecElftEventArgs Create(int elfId)
    {
        var e = Take();
        e.ElfId = elfId;
        return e;
    }
}

public sealed class DressSkinSelecElftEventArgs : GameEvent<DressSkinSelecElftEventArgs>
{
    public int ElfClothId { get; private set; }

    public static DressSkinSelecElftEventArgs Create(int elfClothId)
    {
        var e = Take();
        e.ElfClothId = elfClothId;
        return e;
    }
}

public sealed class HandDressUnLockRewardEventArgs : GameEvent<HandDressUnLockRewardEventArgs>
{
    public static HandDressUnLockRewardEventArgs Create() => Take();
}

public sealed class FashionSelelctedElfRedTipEventArgs : GameEvent<FashionSelelctedElfRedTipEventArgs>
{
    public int ConfigId { get; private set; }
    public string ClothName { get; private set; } = "";
    public Quality Quality { get; private set; }

    public static FashionSelelctedElfRedTipEventArgs Create(int configId, string clothName, Quality quality)
    {
        var e = Take();
        (e.ConfigId, e.ClothName, e.Quality) = (configId, clothName, quality);
        return e;
    }

    public override void Clear() => ConfigId = 0;
}

public sealed class FashionStoryEventArgs : GameEvent<FashionStoryEventArgs>
{
    public int ConfigId { get; private set; }

    public static FashionStoryEventArgs Create(int id)
    {
        var e = Take();
        e.ConfigId = id;
        return e;
    }

    public override void Clear() => ConfigId = 0;
}

/// <summary>Elves have changed clothes. The lists belong to the sender, and are emptied after the event.</summary>
public sealed class DressChangeSkinSucElftEventArgs : GameEvent<DressChangeSkinSucElftEventArgs>
{
    public List<TAKE_OFF_DRESS> take { get; private set; } = [];
    public List<WEAR_DRESS> wear { get; private set; } = [];

    public static DressChangeSkinSucElftEventArgs Create(List<TAKE_OFF_DRESS> take, List<WEAR_DRESS> wear)
    {
        var e = Take();
        (e.take, e.wear) = (take, wear);
        return e;
    }

    public override void Clear()
    {
        take.Clear();
        wear.Clear();
    }
}

/// <summary>An elf of the player has appeared on the map.</summary>
public sealed class CreatElfDefEventArgs : GameEvent<CreatElfDefEventArgs>
{
    public ElfEntity? Entity { get; private set; }

    public static CreatElfDefEventArgs Create(ElfEntity elfEntity)
    {
        var e = Take();
        e.Entity = elfEntity;
        return e;
    }

    public override void Clear() => Entity = null;
}

/// <summary>The effect of an item's star has been handled.</summary>
public sealed class StarUpCtrlUpdateEventArgs : GameEvent<StarUpCtrlUpdateEventArgs>
{
    public StarUpCtrl? StarUpCtrl { get; private set; }
    public int Star { get; private set; }

    public static StarUpCtrlUpdateEventArgs Create(StarUpCtrl starUpCtrl, int star)
    {
        var e = Take();
        (e.StarUpCtrl, e.Star) = (starUpCtrl, star);
        return e;
    }

    public override void Clear() => (StarUpCtrl, Star) = (null, 0);
}
