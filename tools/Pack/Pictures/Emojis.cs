using System.Collections.Concurrent;
using System.Text;

namespace Vantry.Packing;

/// <summary>The emoji that pictures are made of. The system's font may be older than some of them, so an older one stands in for each that it lacks.</summary>
internal static class Emojis
{
    private const int c_FirstEmoji = 0x1F000;

    private static readonly Dictionary<Rune, Rune> s_Older = """
        🛖🏯 🛼⛸ 🦣🐃 🦫🦦 🧋🥃 🩴👡 🪃🏹 🪄🌠 🪅🎊 🪆🎎 🪗🎹 🪙💰 🪚🔪 🪛🔌 🪜🎞 🪝🔱 🪞🔎 🪟🔲 🪡🖊 🪢📿 🪣🗑 🪥🪒 🪧📛 🪨🗿 🪲🕷 🪴🎍 🪵🥢 🪶🖋 🫐🍇
        🫒🍐 🫓🥞 🫕🍢 🫖☕ 🛝🎢 🛞💿 🛟🔘 🩵💙 🪇🍗 🪈🎸 🪩🌐 🪭🐚 🪮💈 🪷💮 🪸🥦 🪹🕳 🪺🧆 🪻🎋 🪽🦅 🪿🐓 🫎🦌 🫏🐴 🫗🥂 🫘🥜 🫙🍶 🫚🦴 🫛🥑 🫧💧
        """.Split((char[])[' ', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries).Select(static pair =>
        pair.EnumerateRunes().ToArray()
    ).ToDictionary(static pair => pair[0], static pair => pair[1]);

    private static readonly ConcurrentDictionary<Rune, bool> s_Missing = [];

    /// <summary>Whether anything looks otherwise than meant until the font is a newer one.</summary>
    public static bool AreMissing => !s_Missing.IsEmpty;

    /// <summary>Those that can't be drawn at all.</summary>
    public static string Undrawn =>
        string.Concat(s_Missing.Keys.Where(static rune => !s_Older.TryGetValue(rune, out var older) || !Has(older)).Order());

    /// <summary>The emoji of a text that the font lacks.</summary>
    public static string MissingIn(string text)
    {
        var missing = text.EnumerateRunes().Where(static rune => rune.Value >= c_FirstEmoji && !Has(rune)).Distinct().ToArray();
        Array.ForEach(missing, static rune => s_Missing[rune] = true);
        return string.Concat(missing);
    }

    /// <summary>What is drawn for an emoji.</summary>
    public static string For(string emoji)
    {
        var rune = Rune.GetRuneAt(emoji, 0);
        return !Has(rune) && s_Older.TryGetValue(rune, out var older) ? older.ToString() : emoji;
    }

    private static bool Has(Rune rune) => Fonts.Emoji.Has(rune.Value);
}
