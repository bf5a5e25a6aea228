/*
 * Keeps the list of selected items and drags them as a group. OnMultiSelectItemDragStart notes how
 * far each item is from the finger, OnMultiSelectItemDrag moves the occupied tiles,
 * SetMultiSelectItemLocalPos moves the pictures, and OnMultiSelectItemDragOver puts the pictures
 * back on the tiles. The offsets match the selection by index, so the selection must not change
 * between start and end of a drag.
 */
namespace Vantry.Game;

// Selects several items and moves them together.
public sealed partial class OperateMgr
{
    private const int c_MaxSelected = 20;
    private const int c_MaxPerTile = 2;

    private readonly List<MockItemEntity> m_MultiSelectItem = [];

    // The distance from the finger to each item while they are dragged, in tiles and in world units.
    private readonly List<(int X, int Y)> m_MultiSelectItemSelectedOffsetCoord = [];
    private readonly List<Vector2> m_MultiSelectItemSelectedOffset = [];
    private bool m_DoAllFit;

    /// <returns>False if the item is already selected, or if the selection is full.</returns>
    public bool AddMultiSelectItem(MockItemEntity entity)
    {
        bool isAdded = m_MultiSelectItem.Count < c_MaxSelected && !m_MultiSelectItem.Contains(entity);
        if (isAdded)
        {
            m_MultiSelectItem.Add(entity);
        }

        return isAdded;
    }

    public void RemoveMultiSelectItem(MockItemEntity entity) => m_MultiSelectItem.Remove(entity);

    public void OnMultiSelectItemDragStart(Vector2 worldPos)
    {
        ForgetOffsets();
        m_DoAllFit = true;
        var (x, y) = GameUtility.GetCoordByTilePos(worldPos);
        foreach (var entity in m_MultiSelectItem)
        {
            // With the finger on column 10 and the item on 7 the offset is 3, so a finger on
            // column 12 puts the item on 9.
            m_MultiSelectItemSelectedOffsetCoord.Add((x - entity.Ctrl.X, y - entity.Ctrl.Y));
            m_MultiSelectItemSelectedOffset.Add(worldPos - entity.Node.LocalPosition.ToVector2());
        }
    }

    public void SetMultiSelectItemLocalPos(Vector2 worldPos)
    {
        for (int i = 0; i < m_MultiSelectItemSelectedOffset.Count; i++)
        {
            m_MultiSelectItem[i].SetLoaclPosV2(worldPos - m_MultiSelectItemSelectedOffset[i]);
        }
    }

    /// <summary>Moves all selected items with the finger, or none if one of them would leave the map or overlap two others.</summary>
    public void OnMultiSelectItemDrag(Vector2 worldPos)
    {
        // From is where the item stands now, not where the drag began, so a refused move falls
        // back to the last place that fitted.
        var (x, y) = GameUtility.GetCoordByTilePos(worldPos);
        // A selected item that lies below another one stays below it.
        (MockItemCtrl Item, MetaTile From, MetaTile? To)[] moves =
        [
            .. m_MultiSelectItem
                .Zip(
                    m_MultiSelectItemSelectedOffsetCoord,
                    (entity, offset) =>
                        (
                            Item: entity.MockItemCtrl!,
                            entity.Ctrl.MetaTile!,
                            TileMgr.Instance.GetMetaTile(x - offset.X, y - offset.Y, entity.Ctrl.W, entity.Ctrl.H)
                        )
                )
                .OrderByDescending(static move => move.Item.MetaTile!.IsFullyOccupiedBy(move.Item, requireSizeCheck: true)),
        ];
        // The array is complete by now, which matters because From and the order are read while
        // the items still hold their tiles. All of them leave before the check, so they don't
        // block each other.
        Array.ForEach(moves, static move => move.Item.VacateOnEditMode());
        // Counts for each tile the moved items that want it plus those that stay there. Two moved
        // items on a free tile make 2 and fit; with an occupant already there they make 3, and
        // nothing moves.
        m_DoAllFit =
            Array.TrueForAll(moves, static move => move.To != null)
            && moves
                .SelectMany(static move => move.To!.Tiles)
                .CountBy(static tile => tile)
                .All(static held =>
                    held.Value + (held.Key.Occupant == null ? 0 : 1) + (held.Key.OverlapOccupant == null ? 0 : 1) <= c_MaxPerTile
                );
        foreach (var (item, from, to) in moves)
        {
            // The items have left their tiles, so each must occupy some again even if the move is
            // refused.
            item.OccupyMetaTileOnEditMode(m_DoAllFit ? to : from, m_DoAllFit);
            if (m_DoAllFit)
            {
                item.MockItemEntity?.SetHighlightPos(to!.Center.ToVector2());
            }
        }
    }

    public void OnMultiSelectItemDragOver()
    {
        // Pictures followed the finger freely, so they return to the tiles their items hold.
        m_MultiSelectItem.ForEach(static entity => entity.BackToMetaTile());
        ForgetOffsets();
        // Tells how the last drag step ended; it starts as true, so a press without a move shows
        // no prompt.
        if (!m_DoAllFit)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoRoomHere);
        }
    }

    private void ReleaseMultiSelectItems()
    {
        // Loops over a copy, so that deselecting may remove the item from the list.
        foreach (var entity in m_MultiSelectItem.ToArray())
        {
            entity.InteractiveComponent?.DeSelect(isNeedHideInfoBar: false, isNeedSaveEdit: false);
        }

        m_MultiSelectItem.Clear();
        ForgetOffsets();
    }

    private void ForgetOffsets()
    {
        m_MultiSelectItemSelectedOffsetCoord.Clear();
        m_MultiSelectItemSelectedOffset.Clear();
    }
}
