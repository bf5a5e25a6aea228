namespace Vantry.Game;

/// <summary>A piece of interface that floats over a thing of the map, goes with it, and stays readable when the map is far away.</summary>
public abstract class EntityUI : Entity
{
    private Vector2 m_Offset;

    /// <summary>Where its parts are found by their names.</summary>
    protected UINode Content => Canvas.Content;

    /// <summary>0 when the map is nearest, 1 when it is furthest.</summary>
    protected static float ZoomRatio => GameEntry.CameraManager.GetZoomRatio();

    private WorldCanvas Canvas => (WorldCanvas)Node;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        Node.LocalScale = Vector3.One;
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIEntityData)userData!;
        (Canvas.Layer, Canvas.Order, m_Offset) = (data.SortingLayerID, data.SortingOrder, data.Offset);
        UpdatePos(data.Position);
        if (data.IsUpdateSize)
        {
            WhileShown.Subscribe<MainCameraOrthographicSizeUpdateEventArgs>(_ => UpdateUISize());
        }
    }

    /// <summary>Its owner stands here now.</summary>
    public void UpdatePos(Vector3 pos) =>
        Node.LocalPosition = new Vector3(pos.X + m_Offset.X, pos.Y + m_Offset.Y, pos.Z) * GameEntry.Entity.UIInstanceRatio;

    public void UpdateLayer(SortingGroup sortingGroup) => UpdateLayer(sortingGroup.Layer);
    public void UpdateLayer(int sortingLayerID) => Canvas.Layer = sortingLayerID;

    /// <summary>One of its buttons was tapped.</summary>
    public virtual void OnClick()
    {
    }

    /// <summary>The map came nearer or went away.</summary>
    protected virtual void UpdateUISize()
    {
    }

    /// <summary>As large as this when the map is nearest, and twice that when it is furthest.</summary>
    protected void Rescale(float factor) => SetScale(factor * (1 + ZoomRatio));

    protected void SetScale(float scale) => Node.LocalScale = new Vector3(scale, scale, 0);

    protected T Find<T>(string path) where T : UINode => (T)Content.Find(path)!;

    /// <summary>Makes a part answer to taps on the map: with an action of its own, or as the widget does.</summary>
    protected void AddButton(UINode part, Action? clicked = null)
    {
        part.Attach(new RectCollider());
        part.Attach(new UIButtonEntityInteractive { Clicked = clicked }).Init(this);
    }

    /// <summary>Taps on this part do nothing, and reach nothing below it.</summary>
    protected static void AddMask(UINode part)
    {
        part.Attach(new RectCollider());
        part.Attach(new UIButtonMaskEntityInteractive());
    }

    /// <summary>Where a round button stands that keeps its distance from its owner.</summary>
    protected static Vector2 ButtonPlace(Vector2 offset) => offset * GameEntry.Entity.UIInstanceRatio / 3.3f;

    protected void HideSelf() => GameEntry.Entity.TryHideEntity(Id);
}

/// <summary>What a widget over the map is shown with.</summary>
/// <param name="entityId">A fresh id.</param>
/// <param name="position">Where its owner stands.</param>
/// <param name="offset">How far from there it floats, in world units.</param>
/// <param name="sortingLayerID">The layer in which it lies.</param>
/// <param name="sortingOrder">Its place within the layer.</param>
/// <param name="rotation">As a rule none.</param>
/// <param name="isUpdateSize">It grows while the map goes away.</param>
public class UIEntityData(
    int entityId, Vector3 position, Vector2 offset, int sortingLayerID, int sortingOrder, Quaternion? rotation = null,
    bool isUpdateSize = false)
    : EntityData(entityId, position, rotation)
{
    public Vector2 Offset { get; } = offset;
    public int SortingLayerID { get; } = sortingLayerID;
    public int SortingOrder { get; } = sortingOrder;

    public bool IsUpdateSize { get; set; } = isUpdateSize;
}
