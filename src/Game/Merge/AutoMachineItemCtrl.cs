namespace Vantry.Game;

/// <summary>A machine that works by itself, on the thing that is put into it.</summary>
public sealed class AutoMachineItemCtrl(ItemInfo info) : MergeItemCtrl(info);
