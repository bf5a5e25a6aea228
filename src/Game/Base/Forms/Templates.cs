namespace Vantry.Game;

/// <summary>Creates forms, panels and pictures by name. Forms and panels are the classes with these names.</summary>
public static class Templates
{
    private const string c_TitlePrefix = "UserPersonality/Title/";

    private static Dictionary<string, Type> s_Types = [];

    /// <summary>Sets the types of the whole client, among which forms and panels are found.</summary>
    public static void Init(IEnumerable<Type> types) =>
        s_Types = types.Where(type => !type.IsAbstract && type.IsSubclassOf(typeof(Node))).ToDictionary(type => type.Name);

    public static bool Has(string name) => s_Types.ContainsKey(name);

    /// <summary>A new instance of the class with this name; null if there is none.</summary>
    public static Node? Create(string name) => s_Types.TryGetValue(name, out var type) ? (Node?)Activator.CreateInstance(type) : null;

    /// <summary>The picture with this name: an animated elf, a portrait, an effect, or a still picture.</summary>
    public static Node? CreatePicture(string name)
    {
        if (name.StartsWith("Elf/", StringComparison.Ordinal))
        {
            return new FigureView(ElfBody.Create(name[4..]));
        }

        if (name.StartsWith(c_TitlePrefix, StringComparison.Ordinal))
        {
            return new TitlePlate(
                GameEntry.ConfigTable.Tables.DTUserPersonality[int.Parse(name[c_TitlePrefix.Length..], CultureInfo.InvariantCulture)]
            );
        }

        if (name.StartsWith("UserPersonality/", StringComparison.Ordinal))
        {
            return new Portrait(name["UserPersonality/".Length..]);
        }

        if (name.StartsWith("Effect/", StringComparison.Ordinal))
        {
            return new UIEffectItem(name["Effect/".Length..]);
        }

        if (name == UIExtension.Avatar)
        {
            // Created without clothes. The caller dresses the figure.
            return new FigureView(AvatarBody.Create([]));
        }

        if (name == UIExtension.ImageEntity)
        {
            return new Image();
        }

        return new Image(Sprites.Get(name)) { PreserveAspect = true };
    }
}
