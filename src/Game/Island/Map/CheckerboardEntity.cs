namespace Vantry.Game;

/// <summary>The picture of a tile. Neighbouring tiles are light and dark in turn, and dead ones grey.</summary>
public sealed class CheckerboardEntity : Entity
{
    private SpriteNode m_Block = null!;
    private SpriteNode m_Border = null!;

    public int CoordX { get; private set; }
    public int CoordY { get; private set; }

    /// <summary>Still pictures that lie below everything else.</summary>
    public static Node Build()
    {
        var root = new Node();
        root.Add(
            new SpriteNode(null, "Border")
            {
                Layer = SortingLayers.Ground,
                Order = 1,
                ActiveSelf = false,
            }
        );

        root.Add(
            new SpriteNode(null, "Block")
            {
                Layer = SortingLayers.Ground,
                Order = 2,
                ActiveSelf = false,
            }
        );

        return root;
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Block = (SpriteNode)Node.Find("Block")!;
        m_Border = (SpriteNode)Node.Find("Border")!;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (CheckerboardEntityData)userData!;
        CoordX = data.CoordX;
        CoordY = data.CoordY;
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Block.ActiveSelf = false;
        m_Border.ActiveSelf = false;
        base.OnHide(isShutdown, userData);
    }

    public void TryUpdateShow(TileEntity tileEntity)
    {
        var tile = tileEntity.Ctrl!;
        bool isDead = tileEntity.DeathComponent != null;
        bool isFogged = !isDead && tile.Fogged;
        bool isBordered =
            tile.Occupant is not { IsUnmovable: true }
            && (MapMgr.Instance.IsInHomeMap ? TileMgr.Instance.IsHomeBordered : SettingManager.MeshSetting);
        if (isFogged && tile.Info.Occupied)
        {
            Log.Error($"{tileEntity}有雾，雾区id为{tile.Info.DRMap?.FogAreaId}");
        }

        string tone = isBordered && (CoordX + CoordY & 1) != 0 ? "dark" : "light";
        Show(m_Block, isDead, "dead" + tone);

        // The grey picture covers the border.
        Show(m_Border, isBordered && !isDead && !isFogged, tone);
    }

    private static void Show(SpriteNode part, bool isShown, string picture)
    {
        if (isShown)
        {
            part.Sprite = Sprites.Get("Tile/" + picture);
        }

        part.ActiveSelf = isShown;
    }
}

public sealed class CheckerboardEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public int CoordX { get; init; }
    public int CoordY { get; init; }
    public Action<CheckerboardEntity>? OnShow { get; init; }
}
