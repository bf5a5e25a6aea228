namespace Vantry.Game;

/// <summary>A window onto a larger map, which can be dragged. A drag that begins on a destination doesn't move it.</summary>
public sealed class TravelMapWindow : UINode
{
    /// <param name="width">The width of the map.</param>
    /// <param name="height">The height of the map.</param>
    public TravelMapWindow(float width, float height)
        : base("MapWindow")
    {
        ClipsChildren = IsPressTarget = true;
        MoveContainer = Add(new UINode("MoveContainer", width, height).AtAnchor(0.5f, 0.5f));
    }

    public UINode MoveContainer { get; }

    /// <summary>
    /// Moves a point of the map as near to the middle as its edges allow. The point is measured from the map's upper left corner.
    /// </summary>
    public void CenterOn(Vector2 point) =>
        MoveContainer.AnchoredPosition = CorrectedMapPos(
            new Vector2(MoveContainer.Width / 2 - point.X, point.Y - MoveContainer.Height / 2)
        );

    protected override bool HandlesDrag(PointerEvent e) => e.Pressed == null;

    protected override void OnDrag(PointerEvent e) =>
        MoveContainer.AnchoredPosition = CorrectedMapPos(MoveContainer.AnchoredPosition + e.Delta);

    // Keeps the map large enough for the window, so that nothing beyond its edges is visible.
    private Vector2 CorrectedMapPos(Vector2 place)
    {
        var limit = Vector2.Max(Vector2.Zero, MoveContainer.Size - Size) / 2;
        return Vector2.Clamp(place, -limit, limit);
    }
}
