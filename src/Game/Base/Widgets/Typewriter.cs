namespace Vantry.Game;

/// <summary>Writes texts letter by letter. The layout is that of the whole text, so that no word moves to the next line.</summary>
/// <param name="letterTime">The seconds for each letter.</param>
/// <param name="onEnd">Called when all texts are complete.</param>
public sealed class Typewriter(float letterTime = 0.06f, Action? onEnd = null)
{
    private IReadOnlyList<(Text Field, string Text)> m_Texts = [];
    private Owned? m_Typing;

    public bool IsTyping => m_Texts.Count > 0;

    public void Type(Scope scope, Text field, string text) => Type(scope, [(field, text)]);

    /// <summary>Starts to write other texts. An unfinished one stays as it is.</summary>
    public void Type(Scope scope, IReadOnlyList<(Text Field, string Text)> texts)
    {
        m_Typing?.End();
        m_Texts = texts;
        int shown = 0;
        int length = texts.Max(static entry => entry.Text.Length);
        ShowPart();
        m_Typing = scope.Repeat(
            letterTime,
            () =>
            {
                if (shown >= length)
                {
                    Finish();
                    return;
                }

                ShowPart();
            }
        );

        void ShowPart()
        {
            shown++;
            foreach (var (field, text) in texts)
            {
                int end = Math.Min(shown, text.Length);
                if (end < text.Length && char.IsLowSurrogate(text[end]))
                {
                    // Both halves of an emoji appear together.
                    end++;
                }

                field.Value = $"{text[..end]}<color=#00000000>{text[end..]}</color>";
            }
        }
    }

    /// <summary>Shows the rest of the texts at once.</summary>
    public void Finish()
    {
        m_Typing?.End();
        if (!IsTyping)
        {
            return;
        }

        var texts = m_Texts;
        m_Texts = [];
        foreach (var (field, text) in texts)
        {
            field.Value = text;
        }

        onEnd?.Invoke();
    }
}
