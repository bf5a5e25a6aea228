/*
 * Derives from an item's data, its definition and its Location what can be done with it at
 * present. Nearly all of it is computed on each read, so it follows every server update and local
 * change without being refreshed. Location holds a single state, which the setters at the end
 * replace outright.
 */
namespace Vantry.Game;

// What follows from the item's data and its kind.
public sealed partial class ItemInfo
{
    public (int X, int Y) Coord => (CoordX, CoordY);
    /// <summary>
    /// Flipping swaps the sides: a 2 by 1 item takes up 1 by 2 tiles.
    /// </summary>
    public int W => IsFlip ? itemDef.H : itemDef.W;
    public int H => IsFlip ? itemDef.W : itemDef.H;
    public string NewPrefab => itemDef.Prefab;
    public bool Unmovable => itemDef.Unmovable;
    public int DefId => itemDef.ID;
    public float DefUIScale => itemDef.UIScale;
    public float DefLevel => itemDef.Level;
    public Quality DefQuality => itemDef.Quality;
    public string DefName => itemDef.KeyName;
    public string DefDesc => itemDef.KeyDesc;
    public List<Categories> DefCategories => itemDef.Categories;
    public Categories DefCustomFunction => itemDef.CustomFunction;
    public int DefCreateAudio => itemDef.CreateAudio;
    public int DefDoubleTapAudio => itemDef.DoubleTapAudio;
    public string DefTapParticles => itemDef.TapParticles;
    public bool ItemDefMergable => itemDef.Mergable;
    /// <summary>
    /// A flipped item mirrors only the horizontal offset, so (0.5, 1, 0) becomes (-0.5, 1, 0).
    /// </summary>
    public Vector3 InteractElfOffset => itemDef.InteractElfOffset * new Vector3(IsFlip ? -1 : 1, 1, 1);

    public bool IsNormalStatus => Location == ItemLocation.OnLand;
    public bool Dead => Location == ItemLocation.OnDeadLand;
    public bool IsBuildingToBeRepaired => Location == ItemLocation.ToBeRepaired;
    /// <summary>
    /// Doesn't ask for the normal state, so an unlocked building that still has to be repaired
    /// passes too.
    /// </summary>
    public bool CanActiveInteractive => !Dead && !IsLock;
    public bool CanActiveMerge => CanActiveInteractive && ItemDefMergable;
    public bool CanPutInBackpack => CanActiveInteractive && !itemDef.CantStorage;
    public bool CanPlaceStatus => FurnishRules.CanLeaveIsland(Location, IsLock, CurInteractElfId);
    public bool Editable => FurnishRules.IsEditable(itemDef, Location, CurInteractElfId);
    /// <summary>
    /// The field is set only by a server update, so until the first one this is false even for an
    /// elf house.
    /// </summary>
    public bool IsElfHouseEffective => m_IsElfHouseEffective && itemDef.IsElfHouse;

    /// <summary>
    /// A maximum of 0 or less means no limit, and the remaining number is then ignored. With a
    /// maximum of 3, harvesting ends when the remaining number reaches 0.
    /// </summary>
    public bool CanHarvest => IsOperational && itemDef.CanHarvest && (itemDef.HarvestMaxCount <= 0 || RemainingHarvestNum >= 1);
    /// <summary>
    /// True from the very second in which the cooling ends, measured by the client's clock.
    /// </summary>
    public bool NeedCharge => IsOperational && itemDef.CanCharge && ChargeCoolingEndTime <= TimeUtility.GetClientEpochTimestamp();
    public bool CanProduceInteractive => IsOperational && itemDef.CanProduceInteractive;
    public bool CanCultivate => IsOperational && itemDef.CanCultivate && (itemDef.CultivateMaxCount <= 0 || CurrCultivateResidueCount >= 1);

    // On a friend's map the player can't use items for work.
    private bool IsOperational => IsNormalStatus && !MapMgr.Instance.isFriendMap;

    /// <summary>Called when the item gets its place. Some buildings have to be repaired first.</summary>
    internal void SetPlaced() =>
        Location = GameEntry.ConfigTable.Tables.DTBuildDef.GetOrDefault(DefId) is { UnlockCondition.Count: > 0 }
            ? ItemLocation.ToBeRepaired
            : ItemLocation.OnLand;

    /// <summary>Called when the building was repaired.</summary>
    public void SetRepaired() => Location = ItemLocation.OnLand;

    /// <summary>Sets whether the item is on dead land.</summary>
    internal void SetDead(bool isDead) => Location = isDead ? ItemLocation.OnDeadLand : ItemLocation.OnLand;
}
