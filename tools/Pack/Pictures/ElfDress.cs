using System.Globalization;

namespace Vantry.Packing;

/// <summary>The look of one kind of elf, as a row describes it: "skin F3C19C, hair A86B45 short, apron F6C77E/FFF9E1, hat beret, tool spoon".</summary>
internal sealed record ElfDress(SKColor Skin, SKColor Hair, string Cut, string Wear, SKColor Top, SKColor Trim, string Hat, string Tool)
{
    private static readonly string[] s_Cuts = ["bob", "short", "tails", "long", "curls", "buns", "tuft"];
    private static readonly string[] s_Wear = ["tunic", "apron", "overall", "coat", "frock", "cape", "robe"];
    private static readonly string[] s_Hats =
    [
        "none",
        "straw",
        "chef",
        "pointed",
        "shell",
        "beret",
        "wool",
        "acorn",
        "goggles",
        "petal",
        "lamp",
        "feather",
        "crown",
        "top",
        "leaf",
    ];
    private static readonly string[] s_Tools =
    [
        "hammer",
        "basket",
        "broom",
        "net",
        "key",
        "lantern",
        "brush",
        "flute",
        "umbrella",
        "book",
        "wand",
        "spoon",
        "can",
    ];

    /// The text has another form, or names something that can't be drawn.
    public static ElfDress Parse(string look)
    {
        string[] words = look.Split([',', ' ', '/'], StringSplitOptions.RemoveEmptyEntries);
        if (words is not ["skin", _, "hair", _, _, _, _, _, "hat", _, "tool", _])
        {
            throw new FormatException("is no look of an elf");
        }

        SKColor Color(int index) =>
            uint.TryParse(words[index], NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint rgb)
                ? Colors.Rgb(rgb)
                : throw Unknown(index, "colour");
        string One(string[] known, int index, string what) => known.Contains(words[index]) ? words[index] : throw Unknown(index, what);
        FormatException Unknown(int index, string what) => new($"has a {what} that nobody knows, '{words[index]}'");
        return new ElfDress(
            Color(1),
            Color(3),
            One(s_Cuts, 4, "cut"),
            One(s_Wear, 5, "garment"),
            Color(6),
            Color(7),
            One(s_Hats, 9, "hat"),
            One(s_Tools, 11, "tool")
        );
    }
}
