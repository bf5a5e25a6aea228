namespace Vantry.Config;

/// <summary>What boards ask of the kind of a thing, in whichever table it stands.</summary>
public interface IItemRow
{
    int ID { get; }
    string Name { get; }
    string Prefab { get; }
    float UIScale { get; }
    int W { get; }
    int H { get; }
    int Level { get; }
    Quality Quality { get; }

    /// <summary>What merges make of it: one thing for certain, others by chance or by condition.</summary>
    int CombosObj1 { get; }
    bool HasCombosObj1 { get; }
    bool CheckExtraCombos { get; }
    bool Mergable { get; }
    float CopyChance { get; }

    /// <summary>The diamonds that free a copy from its jar.</summary>
    int CopyCost => 0;
    int CreateAudio { get; }
    int SelectAudio { get; }
    string TapParticles { get; }
}

// Columns are fields, which can't stand for members of an interface.
public sealed partial class DRItemDef : IItemRow
{
    int IItemRow.ID => ID;
    string IItemRow.Prefab => Prefab;
    float IItemRow.UIScale => UIScale;
    int IItemRow.W => W;
    int IItemRow.H => H;
    int IItemRow.Level => Level;
    Quality IItemRow.Quality => Quality;
    int IItemRow.CombosObj1 => CombosObj1;
    float IItemRow.CopyChance => CopyChance;
    int IItemRow.CopyCost => CopyCost;
    int IItemRow.CreateAudio => CreateAudio;
    int IItemRow.SelectAudio => SelectAudio;
    string IItemRow.TapParticles => TapParticles;
}

public sealed partial class DRStageItemDef : IItemRow
{
    int IItemRow.ID => ID;
    string IItemRow.Prefab => Prefab;
    float IItemRow.UIScale => UIScale;
    int IItemRow.W => W;
    int IItemRow.H => H;
    int IItemRow.Level => Level;
    Quality IItemRow.Quality => Quality;
    int IItemRow.CombosObj1 => CombosObj1;
    float IItemRow.CopyChance => CopyChance;
    int IItemRow.CopyCost => CopyCost;
    int IItemRow.CreateAudio => CreateAudio;
    int IItemRow.SelectAudio => SelectAudio;
    string IItemRow.TapParticles => TapParticles;
}

/// <summary>What elves take apart stands on the board too, but merges with nothing.</summary>
public sealed partial class DRStageCollectDef : IItemRow
{
    public string Name => ConfigEnv.Text(KeyName);

    int IItemRow.ID => ID;
    string IItemRow.Prefab => Prefab;
    float IItemRow.UIScale => UIScale;
    int IItemRow.W => W;
    int IItemRow.H => H;
    int IItemRow.Level => 0;
    Quality IItemRow.Quality => Quality.C;
    int IItemRow.CombosObj1 => 0;
    bool IItemRow.HasCombosObj1 => false;
    bool IItemRow.CheckExtraCombos => false;
    bool IItemRow.Mergable => false;
    float IItemRow.CopyChance => 0;
    int IItemRow.CreateAudio => 0;
    int IItemRow.SelectAudio => SelectAudio;
    string IItemRow.TapParticles => TapParticles;
}
