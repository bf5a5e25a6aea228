/*
 * Shows one search result as a reusable row and makes it the selected item when it is tapped.
 * ScrollCellIndex fills the row from listPar, and ScrollCellReturn releases its icon.
 */
namespace Vantry.Game;

/// <summary>A row of the testers' panel, with an item that can be given.</summary>
public sealed class GMItem : Button
{
    private readonly Surface m_Card;
    private readonly UINode m_Parent;
    private readonly Text m_Text;
    private readonly Text m_IdText;
    /// <summary>
    /// Owns the icon of the current item; null while the row is not bound.
    /// </summary>
    private Scope? m_Icon;

    public GMItem(Action chosen)
        : base("GMItem")
    {
        m_Card = Add(Ui.Card().Stretched());
        m_Parent = Add(new UINode("Icon").Sized(56, 56).AtAnchor(0, 0.5f, 10));
        // Leaves 76 for the icon (10 + 56, and a gap of 10) and 130 for the id (110 + 20).
        m_Text = Add(Ui.Text("", Role.Note).Stretched(76, 0, 130));
        m_IdText = Add(Ui.Text("", Role.Note, 1).Sized(110, 40).AtAnchor(1, 0.5f, -20));
        Clicked += () =>
        {
            // Set before the callback, which compares the rows with it.
            GMManager.Instance.CurrentConfigId = CurrentConfigId;
            chosen();
        };
    }

    public int CurrentConfigId { get; private set; }

    public void ScrollCellIndex(int idx)
    {
        // After a new search, the list may still ask for rows beyond the end of the results.
        var item = idx < GMManager.Instance.listPar.Count ? GMManager.Instance.listPar[idx] : new ItemParam("", 0, 0, 0);
        CurrentConfigId = item.ConfigId;
        string name = item.Level != 0 ? Texts.Get("Common/BuildItemName", item.Name, item.Level) : item.Name;
        m_Text.Value = $"{name} ({GameResourceMgr.GetResourceNumText(item.ConfigId, item.Num)})";
        m_IdText.Value = item.ConfigId.ToString(CultureInfo.InvariantCulture);
        RefreshMark();
        // A row can be bound again without being returned, so the old icon ends here first.
        m_Icon?.End();
        m_Icon = new Scope("Icon");
        if (CurrentConfigId != 0)
        {
            m_Icon.OpenUIEntity(CurrentConfigId, new UIEntityItemParam { configID = CurrentConfigId, parent = m_Parent });
        }
    }

    public void ScrollCellReturn()
    {
        GMManager.Instance.CurrentConfigId = 0;
        m_Icon?.End();
        m_Icon = null;
    }

    /// <summary>
    /// Without the test for 0, an empty row would be marked whenever nothing is selected.
    /// </summary>
    public void RefreshMark() => m_Card.Variant = CurrentConfigId != 0 && GMManager.Instance.CurrentConfigId == CurrentConfigId ? 1 : 0;
}
