/*
 * Lists the winners of the claw machine in a ListView. The adapter owns the models and reports
 * their count to the list after each edit; the list then asks for cells and fills them by index.
 * m_Items must therefore change only together with SetCount.
 */
using Activity;

namespace Vantry.Game;

/// <summary>The list of all winners, in pages.</summary>
public sealed class ClawItemGridAdapter : UINode
{
    private readonly List<ClawItemGrideModel> m_Items = [];
    private readonly ListView m_List;

    public ClawItemGridAdapter()
        : base("ClawItemGridAdapter") =>
        m_List = Add(
            new ListView(static () => new ClawItemGrideHolder(), (cell, i) => ((ClawItemGrideHolder)cell).UpdataData(m_Items[i]))
            {
                CellSize = new Vector2(0, 44),
            }.Stretched()
        );

    public void SetItems(IEnumerable<ClawItemGrideModel> items)
    {
        m_Items.Clear();
        AddItemsAt(0, items);
    }

    /// <summary>
    /// The index must lie between 0 and the present count, otherwise InsertRange throws; the count
    /// itself appends.
    /// </summary>
    public void AddItemsAt(int index, IEnumerable<ClawItemGrideModel> items)
    {
        m_Items.InsertRange(index, items);
        m_List.SetCount(m_Items.Count, keepsPlace: true);
    }

    /// <summary>
    /// The whole range must exist, otherwise RemoveRange throws before the list is told anything.
    /// </summary>
    public void RemoveItemsFrom(int index, int count)
    {
        m_Items.RemoveRange(index, count);
        m_List.SetCount(m_Items.Count, keepsPlace: true);
    }
}

public sealed record ClawItemGrideModel(ENTITY_AWARD_LIST Winner);

public sealed class ClawItemGrideHolder : UINode
{
    private readonly Text item;

    public ClawItemGrideHolder()
        : base("ClawItemGrideHolder") => Add(Ui.Text("", Role.Note, 0.5f).As(out item).Named("RewardText").Stretched());

    /// <summary>
    /// Shares its wording with the scroller on the machine's page, so both show a winner alike.
    /// </summary>
    public void UpdataData(ClawItemGrideModel model) => item.Value = ClawMessageScroller.TextOf(model.Winner);
}
