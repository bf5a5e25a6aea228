namespace Vantry.Game;

/// <summary>A menu in a cloud above an entrance of the home island's main form.</summary>
public abstract class EntranceMenuForm : UGuiForm
{
    private const float c_Height = 164;
    private const float c_ButtonWidth = 132;
    private const float c_Margin = 40;
    private const float c_AboveEntrance = 136;
    private const float c_LowestY = 130;
    private const float c_ButtonScale = 1.2f;
    private const float c_NameY = -18;
    private const float c_ScreenMargin = 14;

    private Surface m_Content = null!;
    private LinearBox m_Buttons = null!;

    protected abstract GameFunctionType Anchor { get; }
    protected abstract GameFunctionType[] Functions { get; }

    protected override UINode Build()
    {
        m_Content = new Surface("Speech", PageSurfaces.SpeechBubble, 34) { Variant = 2 }
            .Named("Content")
            .Sized(c_ButtonWidth, c_Height)
            .AtAnchor(0.5f, 0, 0, 220);
        m_Content.Add(Ui.Row().As(out m_Buttons).Stretched(c_Margin / 2, 14, c_Margin / 2, 36));
        m_Buttons.Gap = c_ButtonWidth - 96;
        m_Buttons.MainAlign = Align.Center;
        return new UINode("Menu").Stretched().With(m_Content);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        GameFunctionType[] shown = [.. Functions.Where(EntranceMgr.Instance.IsShown)];
        m_Content.Sized(shown.Length * c_ButtonWidth + c_Margin, c_Height);
        for (int i = 0; i < shown.Length; i++)
        {
            int id = EntranceMgr.OpenEntryButton(
                new CommonEntryButtonParam(m_Buttons, shown[i], i)
                {
                    Scale = c_ButtonScale,
                    TxtPosition = new Vector2(0, c_NameY),
                    OnClick = _ => Close(),
                }
            );
            WhileOpen.OnEnd(() => GameEntry.UISubView.TryCloseUISubView(id));
        }

        if (
            GameEntry.UI.GetUIForm(UIFormId.MockMainForm) is MainForm frame
            && frame.EntranceBtnSerialIdDic.TryGetValue(Anchor, out int serialId)
            && GameEntry.UISubView.GetUISubView(serialId) is { } entrance
            && m_Content.Parent is UINode parent
        )
        {
            var place = parent.ToLocal(entrance.ToWorld(Vector2.Zero));
            float beside = (parent.Width - m_Content.Width) / 2 - c_ScreenMargin;
            float x = Math.Clamp(place.X, -beside, beside);
            // The tail of the cloud points to the entrance.
            m_Content.Variant = (int)(place.X - x + m_Content.Width / 2);
            m_Content.AnchoredPosition = new Vector2(x, Math.Max(c_LowestY, place.Y + parent.Height / 2 + c_AboveEntrance - c_Height / 2));
        }
    }
}

/// <summary>The menu with the restaurant and the trains.</summary>
public sealed class OrderEntranceForm : EntranceMenuForm
{
    protected override GameFunctionType Anchor => GameFunctionType.Order;
    protected override GameFunctionType[] Functions => [GameFunctionType.Feast, GameFunctionType.Train, GameFunctionType.Restaurant];
}

/// <summary>The menu with the school and the recipe handbook.</summary>
public sealed class MockDevelopEntranceForm : EntranceMenuForm
{
    protected override GameFunctionType Anchor => GameFunctionType.MockDevelop;
    protected override GameFunctionType[] Functions => [GameFunctionType.TechTree, GameFunctionType.CookBook];
}
