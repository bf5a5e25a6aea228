using System.Globalization;

namespace Vantry.Config;

/// <summary>What is said in chats, as both sides read it.</summary>
public static class ChatRules
{
    /// <summary>Where something is said.</summary>
    public const int World = 1, Club = 2, Friend = 3;

    /// <summary>What somebody may ask others for.</summary>
    public const int Carriage = 1, Things = 2, Water = 3;

    public const int Block = 1, Unblock = 2;

    private const string c_BeforeSticker = "<#Sprite>", c_AfterSticker = "<Sprite>";

    /// <summary>Whether others may be asked for a thing of Cloudrow: its row says how much each gives, and how much is asked for.</summary>
    public static bool CanBeAsked(DRHomeItemDef? row) => row is { ApplyNum.Count: > 1 };

    /// <summary>A sticker is sent as a text of its own.</summary>
    public static string Sticker(int emoji) => $"{c_BeforeSticker}{emoji}{c_AfterSticker}";

    public static bool IsSticker(string text) => text.StartsWith(c_BeforeSticker, StringComparison.Ordinal);

    /// <summary>The sticker that a text stands for, or -1.</summary>
    public static int StickerOf(string text) => IsSticker(text) && text.EndsWith(c_AfterSticker, StringComparison.Ordinal)
        && text.Length > c_BeforeSticker.Length + c_AfterSticker.Length
        && int.TryParse(text.AsSpan(c_BeforeSticker.Length, text.Length - c_BeforeSticker.Length - c_AfterSticker.Length), NumberStyles.None,
            CultureInfo.InvariantCulture, out int id) ? id : -1;

    /// <summary>The first of these words in a text, in any letter case, or none.</summary>
    public static string? UnwantedIn(string text, IEnumerable<string> words) =>
        words.FirstOrDefault(word => word != "" && text.Contains(word, StringComparison.OrdinalIgnoreCase));
}
