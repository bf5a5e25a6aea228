namespace Vantry.Game;

/// <summary>Writes texts letter by letter. All of each has its place from the start, so that no word jumps to the next line.</summary>
/// <param name="letterTime">Seconds for a letter.</param>
/// <param name="onEnd">They stand there whole.</param>
public sealed class Typewriter(float letterTime = 0.06f, Action? onEnd = null)
{
    private IReadOnlyList<(Text Field, string Text)> m_Texts = [];
    private Owned? m_Typing;

    public bool IsTyping => m_Texts.Count > 0;

    public void Type(Scope scope, Text field, string text) => Type(scope, [(field, text)]);

    /// <summary>Takes the place of what it was writing, which stays as it is.</summary>
    public void Type(Scope scope, IReadOnlyList<(Text Field, string Text)> texts)
    {
        m_Typing?.End();
        m_Texts = texts;
        int shown = 0, length = texts.Max(static each => each.Text.Length);
        ShowPart();
        m_Typing = scope.Repeat(letterTime, () =>
        {
            if (shown >= length)
            {
                Finish();
                return;
            }
            ShowPart();
        });

        void ShowPart()
        {
            shown++;
            foreach (var (field, text) in texts)
            {
                int end = Math.Min(shown, text.Length);
                end += end < text.Length && char.IsLowSurrogate(text[end]) ? 1 : 0;
                field.Value = $"{text[..end]}<color=#00000000>{text[end..]}</color>";
            }
        }
    }

    /// <summary>Writes the rest at once.</summary>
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
