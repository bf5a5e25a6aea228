namespace Vantry.Game;

/// <summary>How the things of a map are put together, by the names under which entities are shown.</summary>
internal static class EntityTemplates
{
    private const string c_Interface = "EntityUI/", c_Elf = "Elf/";

    public static Node? Create(string name)
    {
        if (name.StartsWith(c_Interface, StringComparison.Ordinal))
        {
            return EntityUITemplates.Create(name[c_Interface.Length..]);
        }
        if (name.StartsWith(c_Elf, StringComparison.Ordinal))
        {
            return new FigureNode(ElfBody.Create(name[c_Elf.Length..]));
        }
        return MapTemplates.Create(name) ?? (Sprites.Find(name) is { } picture ? CreatePicture(picture) : null);
    }

    // What is animated hangs below the entity's own node.
    private static Node CreatePicture(Sprite picture)
    {
        var root = new Node();
        root.Add(new Node("AnimTarget")).Add(new SpriteNode(picture, "Body"));
        return root;
    }
}
