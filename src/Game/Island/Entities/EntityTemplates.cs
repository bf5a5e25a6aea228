namespace Vantry.Game;

/// <summary>Builds the nodes of entities by the names of their templates.</summary>
public static class EntityTemplates
{
    private const string c_Interface = "EntityUI/";
    private const string c_Elf = "Elf/";
    private const string c_Effect = "Effect/";

    /// <summary>The templates of the figures that stand on a map.</summary>
    internal const string Avatar = "Avatar/Avatar";
    internal const string Merchant = "Effect/SocialDayNPC";

    private static readonly List<(string Folder, Func<string, Node?> Build)> s_Folders = [];

    // Small enough that figures don't hide what is behind them.
    private const float c_ElfSize = 0.44f;
    private const float c_RoleSize = 0.52f;

    /// <summary>Registers what builds all templates whose names begin with <c>folder</c>. It gets the rest of the name.</summary>
    public static void Add(string folder, Func<string, Node?> build) => s_Folders.Add((folder, build));

    public static Node? Create(string name)
    {
        foreach (var (folder, build) in s_Folders)
        {
            if (name.StartsWith(folder, StringComparison.Ordinal))
            {
                return build(name[folder.Length..]);
            }
        }

        if (name.StartsWith(c_Interface, StringComparison.Ordinal))
        {
            return EntityUITemplates.Create(name[c_Interface.Length..]);
        }

        if (name.StartsWith(c_Elf, StringComparison.Ordinal))
        {
            return CreateFigure(ElfBody.Create(name[c_Elf.Length..]), c_ElfSize);
        }

        if (name is Avatar or Merchant)
        {
            return CreateFigure(name == Avatar ? AvatarBody.Create([]) : MerchantBody.Create(), c_RoleSize);
        }

        if (name.StartsWith(c_Effect, StringComparison.Ordinal))
        {
            return CreateEffect(name[c_Effect.Length..]);
        }

        return ItemTemplates.Create(name)
            ?? FootprintTemplate.Create(name)
            ?? MapTemplates.Create(name)
            ?? (Sprites.Find(name) is { } picture ? CreateThing(new SpriteNode(picture, "Body")) : CreateEffect(name));
    }

    private static EffectTemplate? CreateEffect(string name) => Effects.Find(name) is { } effect ? new EffectTemplate(effect.Name) : null;

    // The shadow isn't part of the animated node, so it stays on the ground when the figure hops.
    private static Node CreateFigure(Figure figure, float size)
    {
        var root = CreateThing(new FigureNode(figure) { LocalScale = new Vector3(size) });
        root.Add(new SpriteNode(Sprites.Get("Map/shadow"), "Shadow") { Order = -1, LocalScale = new Vector3(size) });
        return root;
    }

    // Animations move the child node and leave the entity's own node alone.
    private static Node CreateThing(Drawable body)
    {
        var root = new Node();
        root.Add(new Node("AnimTarget")).Add(body);
        return root;
    }
}
