namespace Vantry.Engine;

/// <summary>Texts that move.</summary>
public static class TextEffects
{
    /// <summary>Counts from the number shown before to another one.</summary>
    public static Tween RollTo(this Text text, double from, double to, float seconds, Func<double, string> format)
    {
        Motions.EndAll(text);
        return text.Scope.Tween(0, 1, seconds, t => text.Value = format(Math.Round(from + (to - from) * t))).SetTarget(text);
    }

    /// <summary>Writes the text letter by letter; the tags in it never show.</summary>
    public static Tween TypeOut(this Text text, string value, float secondsPerLetter = 0.06f)
    {
        Motions.EndAll(text);
        string[] steps = [.. Steps(value)];
        return text.Scope.Tween(0, steps.Length - 1, steps.Length * secondsPerLetter, at => text.Value = steps[(int)at]).SetTarget(text).SetEase(Eases.Linear);
    }

    // Every beginning of the text that ends behind a letter, not within a tag.
    private static IEnumerable<string> Steps(string value)
    {
        yield return "";
        for (int i = 0; i < value.Length; i++)
        {
            if (value[i] == '<' && value.IndexOf('>', i) is var end && end > 0 && Markup.Strip(value[i..(end + 1)]) == "")
            {
                i = end;
                continue;
            }
            if (!char.IsHighSurrogate(value[i]))
            {
                yield return value[..(i + 1)];
            }
        }
        yield return value;
    }
}

/// <summary>A line that is too long for its window and passes through it, again and again.</summary>
public sealed class Marquee : UINode
{
    private const float c_Speed = 60, c_Pause = 1.5f;

    private readonly Text m_Text;

    public Marquee(string text, Role role = Role.Body) : base("Marquee")
    {
        ClipsChildren = true;
        m_Text = Add(Ui.Text(text, role));
    }

    public string Value
    {
        get => m_Text.Value;
        set => m_Text.Value = value;
    }

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        float width = m_Text.PreferredSize.X + 2, beyond = width - Width;
        float turn = c_Pause * 2 + MathF.Max(0, beyond) / c_Speed;
        float at = beyond > 0 ? Math.Clamp(((float)(Clock.Now % turn) - c_Pause) * c_Speed, 0, beyond) : 0;
        m_Text.PlaceInParent(-at, 0, width, Height);
    }
}
