namespace Vantry.Engine;

/// <summary>
/// The layers of the map, from back to front. Within a layer, the order decides, then the depth, then the place in the tree. The ground is stored as one
/// image, so things that move belong to layers below it, such as the sky, or above it.
/// </summary>
public static class SortingLayers
{
    private static readonly string[] s_Names = ["Sky", "Ground", "Tile", "ItemAndElf", "FlyElf", "Fly", "Effect", "Default"];

    public static readonly int Sky = IdOf("Sky");
    public static readonly int Ground = IdOf("Ground");
    public static readonly int Tile = IdOf("Tile");
    public static readonly int ItemAndElf = IdOf("ItemAndElf");
    public static readonly int FlyElf = IdOf("FlyElf");
    public static readonly int Fly = IdOf("Fly");
    public static readonly int Effect = IdOf("Effect");
    public static readonly int Default = IdOf("Default");

    public static int Count => s_Names.Length;

    /// <summary>The layer's id, which is also its level. For an unknown name it is the topmost.</summary>
    public static int IdOf(string name)
    {
        int id = Array.IndexOf(s_Names, name);
        return id >= 0 ? id : s_Names.Length - 1;
    }

    public static string NameOf(int id) => s_Names[id];
}
