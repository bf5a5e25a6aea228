namespace Vantry.Game;

/// <summary>
/// Celebrates something: a figure or an item in the light, the new level as a large number, the gains one after another, and a button.
/// <c>new Celebration(Scenery.Garden, "Level up", OkButton(), rewards, ...)</c>
/// </summary>
public sealed class Celebration : UINode
{
    private const float c_MaxHeight = 690;
    private const float c_MinHeight = 360;
    private const float c_HeroY = 606;
    private const float c_RaysY = 390;
    private const float c_NumberDelay = 0.2f;
    private const float c_SecondsBetweenParts = 0.1f;

    private readonly PopIns m_PopIns = new();
    private readonly UINode m_Hero;
    private readonly LevelStar m_Number;
    private readonly Text m_Title;
    private float m_Delay;

    /// <param name="rows">The rows on the sheet, from top to bottom. Empty ones take no room.</param>
    public Celebration(Scenery scenery, string title, TextButton button, params ReadOnlySpan<UINode> rows)
        : base("Celebration")
    {
        Stretch();
        // Taps beside the sheet reach the mask, which closes the form.
        var page = Add(new ScenePage("", scenery, c_MaxHeight) { MinHeight = c_MinHeight, IsPressTarget = false });
        page.Sheet.IsPressTarget = true;
        page.Scene.With(
            new Rays(SKColors.White, 1100).CenteredAt(375, c_RaysY),
            new Rays(Theme.Lamp, 860).CenteredAt(375, c_RaysY),
            new UINode("Hero", 1, 1).As(out m_Hero).CenteredAt(375, c_HeroY)
        );
        page.Add(new LevelStar("", 176, Theme.Buy).As(out m_Number).AtAnchor(0.5f, 1, 0, -28));
        m_Title = page.Overlay.Add(Ui.Ribbon(title, 520, 40).CenteredAt(375, Screen.DesignSize.Y - c_MaxHeight - 6)).GetInChildren<Text>()!;
        var inside = Ui.Column(rows);
        inside.Padding = new Padding(0, 26, 0, 0);
        page.SetContent(inside);
        page.SetButtons(button);
    }

    public string Title
    {
        set => m_Title.Value = value;
    }

    /// <summary>The large number; hidden if it is 0.</summary>
    public int Number
    {
        set
        {
            m_Number.Level = $"{value}";
            m_Number.ActiveSelf = value > 0;
        }
    }

    /// <summary>Whether all animations have ended.</summary>
    public bool IsFinished => m_PopIns.IsDone;

    /// <summary>Starts the celebration again with other figures or items.</summary>
    public void Show(params ReadOnlySpan<UINode> heroes)
    {
        m_PopIns.Clear();
        m_Hero.DestroyChildren();
        foreach (var hero in heroes)
        {
            m_Hero.Add(hero);
        }

        m_Delay = 0;
        PopIn(m_Hero);
        m_Delay = c_NumberDelay;
        PopIn(m_Number);
    }

    /// <summary>Lets a node appear after the earlier ones.</summary>
    public void PopIn(UINode node)
    {
        m_PopIns.Add(node, m_Delay);
        m_Delay += c_SecondsBetweenParts;
    }

    /// <summary>Ends all animations at once.</summary>
    public void Finish() => m_PopIns.Finish();

    protected override void OnDisable() => m_Hero.DestroyChildren();
}
