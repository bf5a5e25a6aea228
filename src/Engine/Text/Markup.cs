using System.Text;

namespace Vantry.Engine;

/// <summary>
/// The only markup in texts: <c>&lt;color=#RRGGBB&gt;</c> ... <c>&lt;/color&gt;</c>, in any letter case. A tag may be opened in one argument
/// of a format and closed in another. Surplus closing tags are dropped.
/// </summary>
public static class Markup
{
    private const string c_Open = "<color=";
    private const string c_Close = "</color>";

    // Looks like "<", but opens no tag.
    private const char c_HarmlessBracket = '‹';

    /// <summary>Escapes a text from players or the server, so that none of it counts as markup.</summary>
    public static string Escape(string text) => text.Replace('<', c_HarmlessBracket);

    /// <summary>The text without tags.</summary>
    public static string Strip(string text)
    {
        var plain = new StringBuilder(text.Length);
        foreach (var (rune, _) in Read(text, default))
        {
            plain.Append(rune.ToString());
        }

        return plain.ToString();
    }

    /// <summary>Each character with its colour.</summary>
    internal static IEnumerable<(Rune Rune, SKColor Color)> Read(string text, SKColor color)
    {
        var colors = new Stack<SKColor>();
        for (int i = 0; i < text.Length; )
        {
            if (text[i] == '<')
            {
                var rest = text.AsSpan(i);
                if (rest.StartsWith(c_Close, StringComparison.OrdinalIgnoreCase))
                {
                    colors.TryPop(out _);
                    i += c_Close.Length;
                    continue;
                }

                int end = rest.IndexOf('>');
                if (
                    end > 0
                    && rest.StartsWith(c_Open, StringComparison.OrdinalIgnoreCase)
                    && Colors.Parse(rest[c_Open.Length..end].Trim("\"' ")) is { } next
                )
                {
                    colors.Push(next);
                    i += end + 1;
                    continue;
                }
            }

            if (Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out int length) != System.Buffers.OperationStatus.Done)
            {
                rune = Rune.ReplacementChar;
            }

            i += length;
            // Variation selectors, joiners, the frames of keycaps and skin tones are skipped, because the fonts have only one picture for each emoji.
            if (rune.Value is not (0xFE0F or 0xFE0E or 0x200D or 0x20E3 or >= 0x1F3FB and <= 0x1F3FF))
            {
                yield return (rune, colors.TryPeek(out var current) ? current : color);
            }
        }
    }
}
