/*
 * Manages what accompanies an item while the island is edited: a foundation plate that can replace
 * its picture, the edit buttons, the long-press meter and the tile highlight. Each is a separate
 * entity requested on demand, so a non-zero id or a widget that is loading already counts as
 * present and blocks a second request. SetLoaclPos carries the foundation and the widgets along
 * with the item, while the highlight is placed separately. Whether the item fully occupies its
 * tile decides the highlight colour and whether the picture loses its colours.
 */
namespace Vantry.Game;

// The widgets that float over an item in edit mode.
public partial class MockItemEntity
{
    private const int c_UIOrder = 9;
    private const int c_HighlightPriority = 90;
    private const int c_BelowItem = -3;
    private const int c_OverHouse = 1;

    // The part of the distance between two rows of tiles that a name takes.
    private const float c_LineHeight = 0.75f;
    private static readonly SKColor s_Overlapping = new(140, 140, 140);
    private static readonly SKColor s_Placed = new(212, 255, 183);

    private readonly EntityWidget<UIMockItemEditEntity> m_UIMockItemEdit = new();
    private readonly EntityWidget<UIProgressMeterEnabledEditEntity> m_UIProgressMeterEnabledEdit = new();
    /// <summary>
    /// Zero means that no foundation is wanted. The id is set at the request, whereas
    /// m_FoundationEntity stays null until the entity reports that it is shown.
    /// </summary>
    private int m_FoundationEntityId;
    private FoundationEntity? m_FoundationEntity;
    /// <summary>
    /// The state last applied to the pictures, so that SetGray walks them only on a change.
    /// </summary>
    private bool m_IsGray;

    /// <summary>
    /// An item without a tile counts as not placed, because null compared with true gives false.
    /// </summary>
    private bool IsPlaced => Ctrl.MetaTile?.IsFullyOccupiedBy(Ctrl, requireSizeCheck: true) == true;

    /// <summary>Shows the item's tiles instead of the item, unless the player is holding it.</summary>
    public void ShowFoundation()
    {
        if (m_FoundationEntityId != 0 || InteractiveComponent?.IsSelectedStatus == true)
        {
            return;
        }

        // Only the picture is switched off; the item's node stays active and keeps its position.
        // HideFoundation must switch the picture on again.
        AnimComponent.AnimTarget.ActiveSelf = false;
        m_FoundationEntityId = GameEntry.Entity.GenerateSerialId();
        // Room grows with the footprint: a 2x1 item gets a width of (2 + 1) = 3 X margins and a
        // height of 1 * 0.75 Y margins. The shorter side limits the height.
        GameEntry.Entity.ShowEntity<FoundationEntity>(
            $"Tile/Foundation{Info.W}x{Info.H}",
            "Tile",
            90,
            new FoundationEntityData(m_FoundationEntityId, Node.LocalPosition)
            {
                Name = ItemDef.Name,
                IsBuilding = this is BuildItemEntity,
                Room = new Vector2(
                    (Info.W + Info.H) * GameUtility.GetTileXMargins(),
                    Math.Min(Info.W, Info.H) * GameUtility.GetTileYMargins() * c_LineHeight
                ),
                OnShow = foundation =>
                {
                    m_FoundationEntity = foundation;
                    // The item may have moved since the data was filled, so the plate is put at
                    // the current position.
                    foundation.UpdatePos(Node.LocalPosition);
                },
            }
        );
    }

    public void HideFoundation(bool isShutdown = false)
    {
        if (m_FoundationEntityId != 0)
        {
            // Hides by id and not by reference, because the reference is still null if the
            // foundation has not been shown yet.
            GameEntry.Entity.TryHideEntity(m_FoundationEntityId, null, isShutdown);
            m_FoundationEntityId = 0;
            m_FoundationEntity = null;
            AnimComponent.AnimTarget.ActiveSelf = true;
        }
    }

    public void ShowEditUI()
    {
        HideGuideUI();
        // Repeated calls are harmless to the widget: it is requested only when it is neither shown
        // nor on its way.
        if (m_UIMockItemEdit is { Entity: null, IsLoading: false })
        {
            m_UIMockItemEdit.Show(
                "EntityUI/UIMockItemEdit",
                id => new UIMockItemEditEntityData(
                    id,
                    Node.LocalPosition,
                    new Vector2(0, -GameUtility.GetTileYMargins()),
                    SortingGroup.Layer,
                    c_UIOrder
                )
                {
                    ItemEntity = this,
                }
            );
        }
    }

    public void HideEditUI(bool isShutdown = false) => m_UIMockItemEdit.Hide(isShutdown);

    /// <summary>Shows how much longer the press must last until the item can be moved.</summary>
    public void ShowUIProgressMeterEnabledEdit()
    {
        if (m_UIProgressMeterEnabledEdit is { Entity: null, IsLoading: false })
        {
            // The offset follows the item's depth in tiles: with H = 2 the meter floats 2 * 0.6 =
            // 1.2 Y margins above the position.
            var above = new Vector2(0, GameUtility.GetTileYMargins() * Info.H * 0.6f);
            m_UIProgressMeterEnabledEdit.Show(
                "EntityUI/UIProgressMeterEnabledEdit",
                id => new UIProgressMeterEnabledEditEntityData(id, Node.LocalPosition, above, SortingGroup.Layer, c_UIOrder)
            );
        }
    }

    public void RefreshUIProgressMeterEnabledEdit(float progress) => m_UIProgressMeterEnabledEdit.Entity?.UpdateProgress(progress);

    public void HideUIProgressMeterEnabledEdit(bool isShutdown = false) => m_UIProgressMeterEnabledEdit.Hide(isShutdown);

    /// <summary>Highlights the item's tiles. In edit mode they are grey while the item overlaps something else.</summary>
    public override void ShowHighlight(bool isShowToQuality, bool isForcedSetColor, SKColor forcedColor)
    {
        if (!OperateMgr.Instance.EnabledEditMode)
        {
            // The caller's forced colour is dropped here, and the edit branch below ignores all
            // three arguments too.
            base.ShowHighlight(isShowToQuality, isForcedSetColor: false, default);
            return;
        }

        if (m_HighlightEntityId != 0)
        {
            return;
        }

        m_HighlightEntityId = GameEntry.Entity.GenerateSerialId();
        // Starts white for a placed item; RefreshHighlight later changes that to the colour of
        // s_Placed. A house's highlight sorts one step above the item, any other three steps below
        // it.
        GameEntry.Entity.ShowEntity<HighlightEntity>(
            $"Tile/TileViewGrid{Info.W}x{Info.H}Entity",
            "Effect",
            c_HighlightPriority,
            new HighlightEntityData(m_HighlightEntityId, Node.LocalPosition)
            {
                Color = Veil(IsPlaced ? SKColors.White : s_Overlapping),
                SortingLayerName = SortingLayers.NameOf(SortingGroup.Layer),
                SortingOrder = SortingGroup.Order + (this is BuildItemEntity ? c_OverHouse : c_BelowItem),
                OnShow = highlight => m_HighlightEntity = highlight,
            }
        );
    }

    public override void RefreshHighlight()
    {
        // Outside edit mode this is false, so a refresh there also brings back the picture's
        // colours.
        bool isOverlapping = OperateMgr.Instance.EnabledEditMode && !IsPlaced;
        SetHighlightColor(Veil(isOverlapping ? s_Overlapping : s_Placed));
        SetGray(isOverlapping);
    }

    public override void HideHighlight(bool isShutdown)
    {
        // The grey belongs to the highlight's lifetime: without this an overlapping item would
        // stay grey after it is deselected.
        SetGray(false);
        base.HideHighlight(isShutdown);
    }

    public override void ShowMergableItemHighlight()
    {
        if (OperateMgr.Instance.EnabledMerge)
        {
            base.ShowMergableItemHighlight();
        }
    }

    /// <summary>Moves the item onto its tiles without an animation.</summary>
    public void SnapToTiles()
    {
        ToIdle();
        // An item without a tile keeps its present position.
        SetLoaclPos(Ctrl.MetaTile?.Center ?? Node.LocalPosition);
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        // Entities that are not shown yet are skipped; the widgets get the position when their
        // data is built.
        m_FoundationEntity?.UpdatePos(pos);
        m_UIMockItemEdit.Entity?.UpdatePos(pos);
        m_UIProgressMeterEnabledEdit.Entity?.UpdatePos(pos);
    }

    public override void TryUpdateUILayerFollow(bool isTop)
    {
        base.TryUpdateUILayerFollow(isTop);
        // The edit buttons were given the sorting layer when requested, so a later change of the
        // item's sorting has to be passed on.
        m_UIMockItemEdit.Entity?.UpdateLayer(SortingGroup);
    }

    // Houses hide the tiles below them, so their highlight is drawn over the picture and has to be translucent.
    private SKColor Veil(SKColor color) => this is BuildItemEntity ? color.Fade(0.6f) : color;

    private void SetGray(bool isGray)
    {
        if (m_IsGray != isGray)
        {
            m_IsGray = isGray;
            List<SpriteNode> pictures = [];
            AnimComponent.AnimTarget.GetAllInChildren(pictures);
            pictures.ForEach(picture => picture.Desaturation = isGray ? 1 : 0);
        }
    }
}
