using System.Globalization;

namespace Vantry.Packing;

/// <summary>How one kind of elf looks, as a row tells it: "skin F3C19C, hair A86B45 short, apron F6C77E/FFF9E1, hat beret, tool spoon".</summary>
internal sealed record ElfDress(SKColor Skin, SKColor Hair, string Cut, string Wear, SKColor Top, SKColor Trim, string Hat, string Tool)
{
    public static ElfDress Parse(string look)
    {
        string[] words = look.Split([',', ' ', '/'], StringSplitOptions.RemoveEmptyEntries);
        SKColor Color(int index) => Colors.Rgb(uint.Parse(words[index], NumberStyles.HexNumber, CultureInfo.InvariantCulture));
        return new ElfDress(Color(1), Color(3), words[4], words[5], Color(6), Color(7), words[9], words[11]);
    }
}
