/*
 * Draws the marker under an item and slides it between places. Showing applies the colour, layer
 * and order of the data once; after that, SetColor and MoveTo change the marker directly. The
 * target and the tween are kept between calls, so that a new move can replace the running one and
 * hiding can end it.
 */
namespace Vantry.Game;

public sealed class HighlightEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public SKColor Color { get; set; } = SKColors.White;
    public string SortingLayerName { get; set; } = "Tile";
    public int SortingOrder { get; set; } = 10;
    public Action<HighlightEntity>? OnShow { get; set; }
}

/// <summary>The tinted tiles under a selected or dragged item. They glide to the place where the item would be dropped.</summary>
public sealed class HighlightEntity : Entity
{
    private SpriteNode m_SpriteRenderer = null!;
    private Vector2? m_TargetPos;
    private Owned? m_Tweener;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_SpriteRenderer = Node.GetInChildren<SpriteNode>(true)!;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (HighlightEntityData)userData!;
        // Forgets the target of an earlier showing before the callback runs, so that a MoveTo to
        // that same place isn't skipped.
        m_TargetPos = null;
        data.OnShow?.Invoke(this);
        // Runs after the callback, so the colour, layer and order of the data win over what the
        // callback sets.
        SetColor(data.Color);
        m_SpriteRenderer.Layer = SortingLayers.IdOf(data.SortingLayerName);
        m_SpriteRenderer.Order = data.SortingOrder;
    }

    protected override void OnAttachTo(EntityLogic parentEntity, Node parentNode, object? userData)
    {
        base.OnAttachTo(parentEntity, parentNode, userData);
        if (userData is TransferData data && data.HasValue("PosOffset"))
        {
            Node.LocalPosition = data.GetValue<Vector2>("PosOffset").ToVector3();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Tweener?.End();
        base.OnHide(isShutdown, userData);
    }

    public void SetColor(SKColor color) => m_SpriteRenderer.Color = color;

    public void MoveTo(Vector2 pos)
    {
        // Repeated calls for the same place, closer than 0.00001 units, don't restart the
        // 0.2-second glide.
        if (m_TargetPos is { } target && Vector2.DistanceSquared(pos, target) < 1e-10f)
        {
            return;
        }

        m_TargetPos = pos;
        m_Tweener?.End();
        m_Tweener = WhileShown.Own(Node.MoveTo(pos.ToVector3(), 0.2f));
    }
}
