/*
 * Turns selecting and dragging into actions of the owning item and marks the tiles concerned.
 * SelectStart notes where the item was grabbed, Drag uses that to find the tile it would land on
 * and has the owner aim there, and DragOver clears the selection and lets the owner drop. A
 * selection that ends without a drag goes to SelectOver, which opens a filled pot or tries a tap.
 * Mark keeps in m_Marks what is shown, so that each call can remove what no longer applies.
 */
namespace Vantry.Game;

/// <summary>A thing of the board under the finger.</summary>
public sealed class MergeItemEntityInteractive(MergeItemCtrl owner) : EntityInteractive
{
    private Vector2 m_SelectedOffset;
    private (int X, int Y) m_SelectedOffsetCoord;
    private (int, int)? m_LastMouseTileCoord;
    private Dictionary<TileCtrl, string> m_Marks = [];

    public MergeItemCtrl Owner => owner;

    public override bool IsInASelectableState => owner.IsInASelectableState;
    public override bool IsInADraggableState => owner.IsInADraggableState;
    public override bool IsCanShowSelectedState => true;

    public override void SelectStart(Vector2 worldPos)
    {
        SelectedNum++;
        var (x, y) = GameUtility.GetCoordByTilePos(worldPos);
        bool isSmall = owner.Info is { W: 1, H: 1 };
        m_SelectedOffset = isSmall ? Vector2.Zero : worldPos - owner.Entity!.LocalPosition.ToVector2();
        // A larger item keeps the cell it was grabbed by: with its corner at 4 and the finger on
        // 5, the offset is 1, and a finger on 8 later gives the anchor 7. A 1x1 item simply
        // follows the finger.
        m_SelectedOffsetCoord = isSmall ? (0, 0) : (x - owner.Info.CoordX, y - owner.Info.CoordY);
        Mark(owner.MetaTile);
        GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(0, owner.Entity));
        GameEntry.Sound.PlayUISound(owner.Info.ItemDef.SelectAudio, pitch: 0.96f + Random.Shared.NextSingle() * 0.08f);
    }

    public override void SelectOver(float selectTime)
    {
        owner.Entity!.PlayClickAnim();
        if (owner.Entity.Get<GlassPot>() is { ContentItemDef: not null } pot)
        {
            GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, pot);
            return;
        }
        // Every second selection counts as a double click: 1 is single, 2 is double, 3 is single
        // again. DragOver sets the count to 0, so the first tap after a drag is single.
        owner.TryClickGeneration(SelectedNum % 2 == 0);
    }

    protected override void OnDeSelect()
    {
        Mark(null);
        GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(2));
    }

    // It is gone, and with it what showed that it was selected.
    protected override void OnDisable()
    {
        // Without marks it wasn't selected, and the info bar may belong to something else.
        if (m_Marks.Count > 0)
        {
            OnDeSelect();
        }
        base.OnDisable();
    }

    public override void DragStart(Vector2 worldPos)
    {
        owner.Entity!.SetLifted(true);
        // Makes the first Drag look for a target even if the finger is still on the same cell.
        m_LastMouseTileCoord = null;
    }

    public override void Drag(Vector2 worldPos)
    {
        var entity = owner.Entity!;
        entity.LocalPosition = new Vector3(worldPos - m_SelectedOffset, entity.LocalPosition.Z);
        var (x, y) = GameUtility.GetCoordByTilePos(worldPos);
        var anchor = (x - m_SelectedOffsetCoord.X, y - m_SelectedOffsetCoord.Y);
        // Within one cell only the position follows the finger; the search and the marks are left
        // as they are.
        if (anchor == m_LastMouseTileCoord)
        {
            return;
        }
        m_LastMouseTileCoord = anchor;
        var target = TileMgr.Instance.GetNearbyMetaTile(anchor.Item1, anchor.Item2, 1, 1, -1, owner.Info.W, owner.Info.H, allowOccupiedTile: true,
            isFindNearest: true);
        owner.Aim(target);
        // Mark reads the owner's target and merge partners, so it has to come after Aim.
        Mark(owner.TargetMetaTile, owner.Info.ItemDef.Mergable);
    }

    public override void DragOver(Vector2 worldPos)
    {
        SelectedNum = 0;
        OnDeSelect();
        owner.Entity!.SetLifted(false);
        owner.Drop();
    }

    // The place under it glows if it can merge, with the partners of a merge there; everything else of its kind has a ring.
    private void Mark(MetaTile? place, bool isWithCandidates = false)
    {
        Dictionary<TileCtrl, string> marks = [];
        void Add(MetaTile? tiles, string picture)
        {
            foreach (var tile in tiles?.Tiles ?? [])
            {
                marks[tile] = picture;
            }
        }
        // Later entries overwrite earlier ones on the same tile, so the order matters: rings for
        // its kind, then the glow of partners, then the place itself.
        if (isWithCandidates)
        {
            foreach (var item in ItemMgr.Instance.ItemDic.Values.Where(item => item != owner && item.Info.DefId == owner.Info.DefId && item.IsInADraggableState))
            {
                Add(item.MetaTile, "ring");
            }
            foreach (var partner in owner.MergePartners)
            {
                Add(partner.MetaTile, "glow");
            }
        }
        Add(place, owner.Info.IsLock || !owner.Info.ItemDef.Mergable ? "ring" : "glow");
        // Only tiles missing from the new set are cleared here. With no place and no candidates
        // the new set is empty, and all marks go.
        foreach (var tile in m_Marks.Keys.Where(tile => !marks.ContainsKey(tile)))
        {
            tile.Entity?.ShowMark(null);
        }
        foreach (var (tile, picture) in marks)
        {
            tile.Entity?.ShowMark(picture);
        }
        m_Marks = marks;
    }
}
