/*
 * Builds its window once with an empty grid, then fills in the building's name and the elves'
 * cards each time it opens for a building.
 */
namespace Vantry.Game;

/// <summary>Lists all kinds of elves that can work in a building.</summary>
public sealed class BuildCanDispatchedElfForm : UGuiForm
{
    private List<(DRElfConfig Elf, bool IsUnlock)> m_Models = [];
    private ListView m_Adapter = null!;
    private Text m_TxtDesc = null!;

    protected override UINode Build()
    {
        m_Adapter = new ListView(
            static () => new UINode("Cell"),
            (cell, index) =>
            {
                // A cell may be drawn again for another index, so its former card has to go first.
                cell.DestroyChildren();
                cell.Add(WorkElves.CardOf(m_Models[index].Elf, m_Models[index].IsUnlock).Stretched());
            }
        )
        {
            Columns = 3,
            CellSize = new Vector2(176, 190),
        };
        var content = Ui.Column(Ui.Paragraph("", Role.Body, 0.5f).As(out m_TxtDesc).Sized(0, 72), m_Adapter.Flexible());
        return AnimatePanel(Ui.Window(Texts.Get("Function/ElfList"), 640, 480, content, Close).FitHeight(240, 760).AtAnchor(0.5f, 0.5f));
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The opener must pass the building itself; an id would fail at this cast.
        var build = (BuildItemCtrl)userData!;
        m_TxtDesc.Value = Texts.Get("UI/BuildCanDispatchedElf/Desc", build.ItemDef.Name);
        m_Models = WorkElves.KindsOf(build);
        // Comes after the new list is set, since the cells read it by index.
        m_Adapter.SetCount(m_Models.Count);
    }
}
