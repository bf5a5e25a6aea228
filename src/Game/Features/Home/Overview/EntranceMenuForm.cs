namespace Vantry.Game;

/// <summary>A menu in a cloud above an entrance of the home island's main form.</summary>
public abstract class EntranceMenuForm : UGuiForm
{
    private const float c_Height = 164;
    private const float c_Button = 132;
    private const float c_Margin = 40;
    private const float c_Above = 136;
    private const float c_Lowest = 130;
    private const float c_Larger = 1.2f;
    private const float c_NameY = -18;
    private const float c_Edge = 14;

    private Surface m_Content = null!;
    private LinearBox m_Buttons = null!;

    protected abstract GameFunctionType Anchor { get; }
    protected abstract GameFunctionType[] Functions { get; }

    protected override UINode Build()
    {
        m_Content = new Surface("Speech", Furniture.Speech, 34) { Variant = 2 }.Named("Content").Sized(c_Button, c_Height).At(0.5f, 0, 0, 220);
        m_Content.Add(Ui.Row().As(out m_Buttons).Over(c_Margin / 2, 14, c_Margin / 2, 36));
        m_Buttons.Gap = c_Button - 96;
        m_Buttons.Main = Align.Center;
        return new UINode("Menu").Over().With(m_Content);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        GameFunctionType[] shown = [.. Functions.Where(EntranceMgr.Instance.IsShown)];
        m_Content.Sized(shown.Length * c_Button + c_Margin, c_Height);
        for (int i = 0; i < shown.Length; i++)
        {
            int id = EntranceMgr.OpenEntryButton(new CommonEntryButtonParam(m_Buttons, shown[i], i) { Scale = c_Larger, TxtPosition = new Vector2(0, c_NameY), OnClick = _ => Close() });
            WhileOpen.OnEnd(() => GameEntry.UISubView.TryCloseUISubView(id));
        }

        if (GameEntry.UI.GetUIForm(UIFormId.MockMainForm) is MainForm frame && frame.EntranceBtnSerialIdDic.TryGetValue(Anchor, out int serialId)
            && GameEntry.UISubView.GetUISubView(serialId) is { } entrance && m_Content.Parent is UINode parent)
        {
            var place = parent.ToLocal(entrance.ToWorld(Vector2.Zero));
            float beside = (parent.Width - m_Content.Width) / 2 - c_Edge;
            float x = Math.Clamp(place.X, -beside, beside);
            // The tail of the cloud points to the entrance.
            m_Content.Variant = (int)(place.X - x + m_Content.Width / 2);
            m_Content.AnchoredPosition = new Vector2(x, Math.Max(c_Lowest, place.Y + parent.Height / 2 + c_Above - c_Height / 2));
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
