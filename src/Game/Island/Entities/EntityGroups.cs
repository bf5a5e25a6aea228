namespace Vantry.Game;

/// <summary>The groups in which entities are kept, in the order in which they lie on the map when nothing else decides.</summary>
internal static class EntityGroups
{
    private static readonly string[] s_World =
        ["GroundBackEffect", "Tile", "ItemFog", "Item", "Elf", "FlyElf", "Bubble", "FlyItemCloud", "FlyItem", "ItemAndElfEffect", "Effect"];

    private static readonly string[] s_Interface = ["FogUI", "ItemUI", "ElfEmojiUI", "ElfHarvestUI"];

    public static void AddTo(EntityComponent entities)
    {
        foreach (string name in s_World)
        {
            entities.AddEntityGroup(name);
        }
        foreach (string name in s_Interface)
        {
            entities.AddEntityGroup(name).Node.LocalScale = new Vector3(1 / entities.UIInstanceRatio);
        }
    }
}
