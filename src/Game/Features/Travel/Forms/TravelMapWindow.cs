namespace Vantry.Game;

/// <summary>A window onto a map that is larger. A finger on the map moves it, one on a place doesn't.</summary>
public sealed class TravelMapWindow : UINode
{
    /// <param name="width">Of the map.</param>
    /// <param name="height">Of the map.</param>
    public TravelMapWindow(float width, float height) : base("MapWindow")
    {
        ClipsChildren = IsTarget = true;
        MoveContainer = Add(new UINode("MoveContainer", width, height).At(0.5f, 0.5f));
    }

    public UINode MoveContainer { get; }

    /// <summary>Brings a point of the map, counted from its upper left corner, as near to the middle as the map's edges allow.</summary>
    public void Look(Vector2 point) => MoveContainer.AnchoredPosition = CorrectedMapPos(new Vector2(MoveContainer.Width / 2 - point.X, point.Y - MoveContainer.Height / 2));

    protected override bool HandlesDrag(PointerEvent e) => e.Pressed == null;

    protected override void OnDrag(PointerEvent e) => MoveContainer.AnchoredPosition = CorrectedMapPos(MoveContainer.AnchoredPosition + e.Delta);

    // No edge of the map comes into sight that isn't one.
    private Vector2 CorrectedMapPos(Vector2 place)
    {
        var most = Vector2.Max(Vector2.Zero, MoveContainer.Size - Size) / 2;
        return Vector2.Clamp(place, -most, most);
    }
}
