namespace Vantry.Game;

/// <summary>The groups of entities, from the lowest to the highest on the map. Sorting layers and orders take precedence.</summary>
internal static class EntityGroups
{
    private static readonly string[] s_World =
    [
        "GroundBackEffect",
        "Tile",
        "ItemFog",
        "Item",
        "Elf",
        "FlyElf",
        "Bubble",
        "FlyItemCloud",
        "FlyItem",
        "ItemAndElfEffect",
        "Effect",
    ];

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
