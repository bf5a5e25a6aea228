namespace Vantry.Game;

/// <summary>Tells below the top bar what one of its signs means, long enough to be read or until the sign is pressed again.</summary>
public sealed class TopBarTip : Surface
{
    private const float c_Margin = 18, c_ReadingTime = 5;
    private readonly LinearBox m_Content = Ui.Column();
    private Owned? m_Sequence;

    public TopBarTip() : base("Card", Surfaces.Card)
    {
        Add(m_Content.Over(c_Margin, c_Margin, c_Margin, c_Margin));
        ActiveSelf = false;
    }

    /// <summary>What is opened here closes with the tip.</summary>
    public Scope WhileShown { get; } = new(nameof(TopBarTip));

    public void Toggle(UINode sign, float width, Action<LinearBox> fill)
    {
        bool isSame = ActiveSelf && Name == sign.Name + "Tip";
        Hide();
        if (isSame)
        {
            return;
        }
        Name = sign.Name + "Tip";
        WhileShown.Restart();
        m_Content.DestroyChildren();
        fill(m_Content);
        this.Sized(width, m_Content.Measure(width - 2 * c_Margin).Y + 2 * c_Margin).At(0, 1, sign.AnchoredPosition.X, -122);
        ActiveSelf = true;
        m_Sequence = Scope.Delay(c_ReadingTime, Hide);
    }

    public void Hide()
    {
        m_Sequence?.End();
        WhileShown.End();
        ActiveSelf = false;
    }
}
