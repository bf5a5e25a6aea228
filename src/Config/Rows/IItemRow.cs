namespace Vantry.Config;

/// <summary>What boards need to know about a kind of thing, from any table.</summary>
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

    /// <summary>What merging gives: one certain product, and others by chance or under a condition.</summary>
    int CombosObj1 { get; }
    bool HasCombosObj1 { get; }
    bool CheckExtraCombos { get; }
    bool Mergable { get; }
    float CopyChance { get; }

    /// <summary>The price in diamonds for freeing a copy from its jar.</summary>
    int CopyCost => 0;
    int CreateAudio { get; }
    int SelectAudio { get; }
    string TapParticles { get; }
}

// The columns are fields, which can't implement an interface.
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

/// <summary>Things that elves harvest in stages. They stand on the board too, but don't merge.</summary>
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
