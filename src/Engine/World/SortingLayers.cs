namespace Vantry.Engine;

/// <summary>
/// The levels of the map, from back to front. Within one, order decides, then depth, then the place in the tree. The ground is kept as one picture, so that
/// whatever moves lies below it, in the sky, or above.
/// </summary>
public static class SortingLayers
{
    private static readonly string[] s_Names = ["Sky", "Ground", "Tile", "ItemAndElf", "FlyElf", "Fly", "Effect", "Default"];

    public static readonly int
        Sky = IdOf("Sky"), Ground = IdOf("Ground"), Tile = IdOf("Tile"), ItemAndElf = IdOf("ItemAndElf"), FlyElf = IdOf("FlyElf"),
        Fly = IdOf("Fly"), Effect = IdOf("Effect"), Default = IdOf("Default");

    public static int Count => s_Names.Length;

    /// <summary>The layer's id, which is also its level; an unknown name gives the topmost.</summary>
    public static int IdOf(string name) => Array.IndexOf(s_Names, name) is var id && id >= 0 ? id : s_Names.Length - 1;

    public static string NameOf(int id) => s_Names[id];
}
