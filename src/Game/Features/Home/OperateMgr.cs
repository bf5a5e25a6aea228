namespace Vantry.Game;

/// <summary>How the player arranges the home island, and what speeds things up there.</summary>
public sealed partial class OperateMgr : SingLeton<OperateMgr>
{
    /// <summary>The home is being rearranged.</summary>
    public bool EnabledEditMode => false;

    /// <summary>Several things may be selected together.</summary>
    public bool EnabledMultiSelect => false;

    /// <summary>The edges of its tiles show meanwhile.</summary>
    public bool EnabledBorder => false;

    /// <summary>Like things merge meanwhile, where they are put together.</summary>
    public bool EnabledMerge => false;

    /// <summary>Only the land of everything shows meanwhile, with its name.</summary>
    public bool EnabledFoundation => false;

    /// <summary>Things may be put away meanwhile.</summary>
    public bool EnabledStorage => false;

    /// <summary>Only one thing is moved, and then the home is as before.</summary>
    public bool EnabledQuickEdit => false;

    /// <summary>What the player has done to a thing since it was picked up; none when nothing.</summary>
    public EditItemStepInfo? GetEditItemStepInfo(string itemId) => null;

    public void SetEditModeEnabled(bool isOn, bool isNotify)
    {
    }

    public void SetQuickEditEnabled(bool isOn, bool isNotify)
    {
    }

    public void SetStorageEnabled(bool isOn, bool isNotify)
    {
    }

    /// <summary>Puts everything back where it was picked up.</summary>
    public void CancelEditStep()
    {
    }

    public void SaveEditStep()
    {
    }

    /// <returns>False when something stands where it can't.</returns>
    public bool SaveEdit(Action? onComplete) => false;

    /// <summary>A thing has another place now.</summary>
    public void ItemMove(MockItemCtrl item, int coordX, int coordY)
    {
    }

    /// <summary>Puts a thing away.</summary>
    public void ItemStorage(MockItemCtrl? item)
    {
    }

    /// <summary>Turns it the other way round.</summary>
    public void ItemMirrorFlip(MockItemCtrl? item)
    {
    }
}

/// <param name="InPlace">It stands where it stood.</param>
public sealed record EditItemStepInfo(bool InPlace);
