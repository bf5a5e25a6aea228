namespace Vantry.Game;

/// <summary>The view of a stage's tile: the outline that begins there. It also takes taps on open land.</summary>
public sealed class StageTileEntity : Entity
{
    private FillEntity? m_FillEntity;
    private int m_FillEntityId;

    public StageTileCtrl? Ctrl { get; private set; }
    public StageTileEntityInteractive Interactive { get; private set; } = null!;

    /// <summary>The picture in the outline that begins here.</summary>
    public Node? Picture => m_FillEntity?.Picture;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        Interactive = Node.GetOrAdd<StageTileEntityInteractive>();
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (StageTileEntityData)userData!;
        Ctrl = data.Ctrl;
        Name = $"TileEntity [{Ctrl.X},{Ctrl.Y}]";
        Interactive.Init(this);
        data.OnShow?.Invoke(this);
        TryAddFillTile();
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        GameEntry.Entity.TryHideEntity(m_FillEntityId, null, isShutdown);
        m_FillEntityId = 0;
        m_FillEntity = null;
        Ctrl = null;
        base.OnHide(isShutdown, userData);
    }

    /// <summary>Shows the outline when the fog has gone, and updates it when it is filled.</summary>
    public void TryAddFillTile()
    {
        if (Ctrl is not { OutlineDef: { } item, IsHidden: false })
        {
            return;
        }

        if (m_FillEntityId != 0)
        {
            m_FillEntity?.TryUpdateShow(this);
            return;
        }

        m_FillEntityId = GameEntry.Entity.GenerateSerialId();
        var middle = GameUtility.GetTileV3PosByCoord(Ctrl.X + item.W * 0.5f - 0.5f, Ctrl.Y + item.H * 0.5f - 0.5f, needPrecise: true);
        string chapter = StageMapMgr.Instance.Stage!.ChapterID_Ref!.Icon[0];
        GameEntry.Entity.ShowEntity<FillEntity>(
            $"Tile/{chapter}/outline*{item.W}x{item.H}",
            "Tile",
            110,
            new FillEntityData(m_FillEntityId, middle)
            {
                OnShow = entity =>
                {
                    m_FillEntity = entity;
                    entity.TryUpdateShow(this);
                },
            }
        );
    }

    public override string ToString() => Ctrl?.ToString() ?? base.ToString()!;
}

public sealed class StageTileEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public required StageTileCtrl Ctrl { get; init; }
    public Action<StageTileEntity>? OnShow { get; init; }
}

/// <summary>Handles taps on open land of a stage, which send the selected item there. An outline shows the item for which it waits.</summary>
public sealed class StageTileEntityInteractive : TileEntityInteractive
{
    private StageTileEntity? m_StageOwner;

    public StageTileCtrl? Tile => m_StageOwner?.Ctrl;

    public override Node? AwaitedPicture =>
        Tile is { IsHidden: false, CanFill: true, Outline.Place: var place }
            ? StageTileMgr.Instance.GetTile(place.X, place.Y)?.Entity?.Picture
            : null;

    public override void Init(Entity owner) => m_StageOwner = owner as StageTileEntity;

    protected override void OnSelectOver(float selectTime)
    {
        if (Tile is not { Dead: false, IsHidden: false } tile)
        {
            return;
        }

        // The hint is left out only if the item that belongs here is selected, since that one moves here.
        if (
            tile.FillDef is { } item
            && (GameEntry.GameEntityMoverManager.PreviousObject as BoardItemInteractive)?.Owner?.Ctrl.ItemDef != item
        )
        {
            TipsForm.ShowMessage(tile.CanFill ? Texts.Get("Stage/Wanted", item.Name, item.Level) : Texts.Get("Stage/Filled"));
        }

        base.OnSelectOver(selectTime);
        MoveSelectedHere(tile.Outline is { Place: var place } ? (place.X, place.Y) : null);
    }
}
