namespace Vantry.Game;

/// <summary>One tile of a stage.</summary>
public sealed class StageTileCtrl
{
    /// <summary>What the tile asks to be filled with.</summary>
    public DRStageItemDef? FillDef { get; init; }

    /// <summary>It still waits for that.</summary>
    public bool CanFill => FillDef != null;
}

/// <summary>What is seen of a stage's tile.</summary>
public sealed class StageTileEntity : Entity
{
    public StageTileCtrl? Ctrl { get; private set; }
}
