using System.Globalization;

namespace Vantry.Config;

/// <summary>The rules of chats, for client and server.</summary>
public static class ChatRules
{
    /// <summary>The chats: of all players, of a club, and of two friends.</summary>
    public const int World = 1;
    public const int Club = 2;
    public const int Friend = 3;

    /// <summary>What players can ask others for.</summary>
    public const int Carriage = 1;
    public const int Things = 2;
    public const int Water = 3;

    public const int Block = 1;
    public const int Unblock = 2;

    private const string c_BeforeSticker = "<#Sprite>";
    private const string c_AfterSticker = "<Sprite>";

    /// <summary>Whether players can ask others for some goods: the row says how much each gives, and how much is needed.</summary>
    public static bool CanBeAsked(DRHomeItemDef? row) => row is { ApplyNum.Count: > 1 };

    /// <summary>The text that is sent for a sticker.</summary>
    public static string StickerText(int emoji) => $"{c_BeforeSticker}{emoji}{c_AfterSticker}";

    public static bool IsSticker(string text) => text.StartsWith(c_BeforeSticker, StringComparison.Ordinal);

    /// <summary>The sticker that a text stands for; -1 if it is another text.</summary>
    public static int StickerIdOf(string text) =>
        IsSticker(text)
        && text.EndsWith(c_AfterSticker, StringComparison.Ordinal)
        && text.Length > c_BeforeSticker.Length + c_AfterSticker.Length
        && int.TryParse(
            text.AsSpan(c_BeforeSticker.Length, text.Length - c_BeforeSticker.Length - c_AfterSticker.Length),
            NumberStyles.None,
            CultureInfo.InvariantCulture,
            out int id
        )
            ? id
            : -1;

    /// <summary>The first of these words that a text contains, in upper or lower case; null if there is none.</summary>
    public static string? UnwantedIn(string text, IEnumerable<string> words) =>
        words.FirstOrDefault(word => word != "" && text.Contains(word, StringComparison.OrdinalIgnoreCase));
}
