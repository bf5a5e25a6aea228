namespace Vantry.Game;

/// <summary>The base of forms that celebrate a new level of a handbook: the rewards, and the permanent effects.</summary>
public abstract class HandbookLevelForm(Scenery scenery) : RewardInfoForm
{
    private Celebration m_Celebration = null!;
    private Text m_TxtLevel = null!;
    private LinearBox m_Gains = null!;

    protected override UINode Build()
    {
        m_Celebration = Celebrate(scenery, Ui.Text("", Role.Heading, 0.5f).As(out m_TxtLevel), Ui.Row().As(out m_Gains).Sized(0, 54));
        m_Gains.MainAlign = Align.Center;
        return m_Celebration;
    }

    /// <summary>The level before the rewards were claimed, which the caller passes with them.</summary>
    protected static int LevelBefore(ParamReward param, int level) => param.extraParam as int? ?? level - 1;

    /// <param name="reader">The elf that sits in front of the book.</param>
    protected void Show(int level, string words, UINode book, string reader, params ReadOnlySpan<UINode> gains)
    {
        m_Celebration.Number = level;
        m_TxtLevel.Value = words;
        m_Celebration.Show(book, new ElfView(reader, ElfBody.Cute, 230).AtAnchor(0.5f, 0, 172, -16));
        m_Gains.DestroyChildren();
        m_Gains.With(gains).ActiveSelf = gains.Length > 0;
    }
}
