namespace Vantry.Game;

/// <summary>What lies behind one entrance of the street's frame, in a cloud above it.</summary>
public abstract class EntranceMenuForm : UGuiForm
{
    private const float c_Height = 132, c_Button = 112, c_Margin = 34, c_Above = 128, c_Lowest = 130;

    private UINode m_Content = null!;
    private LinearBox m_Buttons = null!;

    protected abstract GameFunctionType Anchor { get; }
    protected abstract GameFunctionType[] Functions { get; }

    protected override UINode Build()
    {
        m_Content = new Surface("Speech", Furniture.Speech, 34) { Variant = 2 }.Named("Content").Sized(Functions.Length * c_Button + c_Margin, c_Height).At(0.5f, 0, 0, 220);
        m_Content.Add(Ui.Row().As(out m_Buttons).Over(c_Margin / 2, 12, c_Margin / 2, 14));
        return new UINode("Menu").Over().With(m_Content);
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        for (int i = 0; i < Functions.Length; i++)
        {
            int id = EntranceMgr.OpenEntryButton(new CommonEntryButtonParam(m_Buttons, Functions[i], i) { OnClick = _ => Close() });
            WhileOpen.OnEnd(() => GameEntry.UISubView.TryCloseUISubView(id));
        }
        if (GameEntry.UI.GetUIForm(UIFormId.MockMainForm) is MainForm frame && frame.EntranceBtnSerialIdDic.TryGetValue(Anchor, out int serialId)
            && GameEntry.UISubView.GetUISubView(serialId) is { } entrance && m_Content.Parent is UINode parent)
        {
            var place = parent.ToLocal(entrance.ToWorld(Vector2.Zero));
            float beside = (parent.Width - m_Content.Width) / 2;
            m_Content.AnchoredPosition = new Vector2(Math.Clamp(place.X, -beside, beside), Math.Max(c_Lowest, place.Y + parent.Height / 2 + c_Above - c_Height / 2));
        }
    }
}

/// <summary>Where guests and trains wait for goods.</summary>
public sealed class OrderEntranceForm : EntranceMenuForm
{
    protected override GameFunctionType Anchor => GameFunctionType.Order;
    protected override GameFunctionType[] Functions => [GameFunctionType.Feast, GameFunctionType.Train, GameFunctionType.Restaurant];
}

/// <summary>The ways to the school and to the cookbook.</summary>
public sealed class MockDevelopEntranceForm : EntranceMenuForm
{
    protected override GameFunctionType Anchor => GameFunctionType.MockDevelop;
    protected override GameFunctionType[] Functions => [GameFunctionType.TechTree, GameFunctionType.CookBook];
}
