namespace Vantry.Game;

/// <summary>A tile, or a circle around it, that stays bright while a guide darkens the map.</summary>
public sealed class GuideScreenMaskEntity : Entity
{
    private Node m_Board = null!;
    private Node m_Circle = null!;

    public int CoordX { get; private set; }
    public int CoordY { get; private set; }

    public static Node Build()
    {
        var root = new Node();
        root.Add(CreateMask("SpriteMask_Board", "Tile/glow"));
        root.Add(CreateMask("SpriteMask_Circle", "Map/aura"));
        return root;

        static SpriteNode CreateMask(string name, string picture) =>
            new(Sprites.Get(picture), name) { Layer = SortingLayers.Tile, ActiveSelf = false };
    }

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_Board = Node.Find("SpriteMask_Board")!;
        m_Circle = Node.Find("SpriteMask_Circle")!;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (GuideScreenMaskEntityData)userData!;
        CoordX = data.CoordX;
        CoordY = data.CoordY;
        m_Board.ActiveSelf = !data.IsCircle;
        m_Circle.ActiveSelf = data.IsCircle;
        m_Circle.LocalPosition = data.CircleOffset.ToVector3();
        m_Circle.LocalScale = data.CircleScale.ToVector3();
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Board.ActiveSelf = false;
        m_Circle.ActiveSelf = false;
        base.OnHide(isShutdown, userData);
    }
}

public sealed class GuideScreenMaskEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public int CoordX { get; init; }
    public int CoordY { get; init; }
    public bool IsCircle { get; init; }
    public Vector2 CircleOffset { get; init; }
    public Vector2 CircleScale { get; init; }
    public Action<GuideScreenMaskEntity>? OnShow { get; init; }
}
