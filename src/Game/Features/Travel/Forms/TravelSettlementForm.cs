namespace Vantry.Game;

/// <summary>An empty window, which nothing opens.</summary>
public sealed class TravelSettlementForm : UGuiForm
{
    protected override UINode Build() =>
        AnimatePanel(Ui.Window(Texts.Get("UI/Travel/SoFar"), 690, 300, Ui.Column(), Close).AtAnchor(0.5f, 0.5f));
}
