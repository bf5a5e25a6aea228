namespace Vantry.Game;

/// <summary>A widget over an entity. It follows the entity, and stays readable when the camera is far away.</summary>
public abstract class EntityUI : Entity
{
    private const float c_Margin = 10;
    private const float c_FingerWidth = 46;
    private const float c_MaxButtonWidth = 200;

    // The outline of a button is drawn around its rectangle.
    private const float c_Outline = 4;

    private Vector2 m_Offset;

    /// <summary>The node in which the widget's parts are found by name.</summary>
    protected UINode Content => Canvas.Content;

    /// <summary>0 when the camera is nearest, 1 when it is furthest away.</summary>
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
        Canvas.Layer = data.SortingLayerID;
        Canvas.Order = data.SortingOrder;
        m_Offset = data.Offset;
        UpdatePos(data.Position);
        if (data.IsUpdateSize)
        {
            WhileShown.Subscribe<MainCameraOrthographicSizeUpdateEventArgs>(_ => UpdateUISize());
        }
    }

    /// <summary>Moves the widget with its owner.</summary>
    public void UpdatePos(Vector3 pos) =>
        Node.LocalPosition = new Vector3(pos.X + m_Offset.X, pos.Y + m_Offset.Y, pos.Z) * GameEntry.Entity.UIInstanceRatio;

    public void UpdateLayer(SortingGroup sortingGroup) => UpdateLayer(sortingGroup.Layer);

    public void UpdateLayer(int sortingLayerID) => Canvas.Layer = sortingLayerID;

    /// <summary>Called when the widget or one of its buttons is tapped.</summary>
    public virtual void OnClick() { }

    /// <summary>Called when the camera has zoomed.</summary>
    protected virtual void UpdateUISize() { }

    /// <summary>Scales the widget by a factor, and up to twice that the further the camera is away.</summary>
    protected void Rescale(float factor) => SetScale(factor * (1 + ZoomRatio));

    protected void SetScale(float scale) => Node.LocalScale = new Vector3(scale, scale, 0);

    protected T Find<T>(string path)
        where T : UINode => (T)Content.Find(path)!;

    /// <summary>Where a part of a widget is on the screen, in pixels from the lower left corner.</summary>
    public static SKRect GetScreenRect(UINode part)
    {
        // The part's own rectangle has its y pointing down.
        var rect = part.Rect;
        Vector2 from = Camera.Main.WorldToScreen(part.ToWorld(new Vector2(rect.Left, -rect.Bottom)));
        Vector2 to = Camera.Main.WorldToScreen(part.ToWorld(new Vector2(rect.Right, -rect.Top)));
        return new SKRect(from.X, from.Y, to.X, to.Y);
    }

    /// <summary>
    /// Moves the widget aside, so that its visible part lies beside the buttons at the edges of the screen. It stays near its owner, even
    /// if that leaves the screen.
    /// </summary>
    protected void KeepInView(SKRect seen)
    {
        float unit = GetScreenRect(Content).Width / Content.Rect.Width;
        seen.Offset(-Content.AnchoredPosition.X * unit, 0);
        bool isNear = seen.Right > -seen.Width && seen.Left < Screen.Width + seen.Width && seen.Bottom > 0 && seen.Top < Screen.Height;
        Content.AnchoredPosition = Content.AnchoredPosition with
        {
            X = isNear ? Math.Clamp(GetShiftIntoView(seen), -seen.Width, seen.Width) / unit : 0,
        };
    }

    /// <summary>
    /// How far something has to move sideways on the screen, so that it isn't cut off and lies beside the buttons at the edges.
    /// </summary>
    protected static float GetShiftIntoView(SKRect place)
    {
        float left = c_Margin;
        float right = Screen.Width - c_Margin;
        float finger = c_FingerWidth * Screen.UIScale;
        float widest = c_MaxButtonWidth * Screen.UIScale;
        if (place.Left > widest && place.Right < Screen.Width - widest)
        {
            return 0;
        }

        for (float y = place.Top; y < place.Bottom + finger; y += finger)
        {
            float height = MathF.Min(y, place.Bottom);
            left = MathF.Max(left, FindButtonEdge(new Vector2(finger, height), 1) ?? left);
            right = MathF.Min(right, FindButtonEdge(new Vector2(Screen.Width - finger, height), 0) ?? right);
        }

        return place.Width > right - left ? 0 : Math.Clamp(0, left - place.Left, right - place.Right);
    }

    /// <summary>
    /// One side of the buttons at the edge of the screen that lie at a point: 0 is the left one, 1 the right one. Null if there are none.
    /// </summary>
    internal static float? FindButtonEdge(Vector2 point, float side)
    {
        var found = Framework.Get<Pointers>().TopNodeAt(point);
        while (found?.Parent is UINode { Width: < c_MaxButtonWidth } list)
        {
            found = list;
        }

        return found is { Width: < c_MaxButtonWidth }
            ? Screen.FromUI(found.ToWorld(new Vector2((side - found.Pivot.X) * found.Width, 0))).X
            : null;
    }

    /// <summary>Lets a part react to taps: with an action of its own, or with <see cref="OnClick"/>.</summary>
    protected void AddButton(UINode part, Action? clicked = null)
    {
        part.Attach(new RectCollider { Margin = c_Outline });
        part.Attach(new UIButtonEntityInteractive { Clicked = clicked }).Init(this);
    }

    /// <summary>Lets a part catch taps, so that they don't reach the map.</summary>
    protected static void AddMask(UINode part, RectCollider? collider = null)
    {
        part.Attach(collider ?? new RectCollider());
        part.Attach(new UIButtonMaskEntityInteractive());
    }

    /// <summary>The place of a round button that keeps its distance from the owner.</summary>
    protected static Vector2 GetButtonPosition(Vector2 offset) => offset * GameEntry.Entity.UIInstanceRatio / 3.3f;

    protected void HideSelf() => GameEntry.Entity.TryHideEntity(Id);
}

/// <summary>The data with which a widget is shown.</summary>
/// <param name="entityId">A new id.</param>
/// <param name="position">The position of the owner.</param>
/// <param name="offset">The distance from there, in world units.</param>
/// <param name="sortingLayerID">The sorting layer.</param>
/// <param name="sortingOrder">The order within the layer.</param>
/// <param name="rotation">The rotation; null for none.</param>
/// <param name="isUpdateSize">Whether the widget becomes larger on the map when the camera moves away.</param>
public class UIEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null,
    bool isUpdateSize = false
) : EntityData(entityId, position, rotation)
{
    public Vector2 Offset { get; } = offset;
    public int SortingLayerID { get; } = sortingLayerID;
    public int SortingOrder { get; } = sortingOrder;

    public bool IsUpdateSize { get; set; } = isUpdateSize;
}
