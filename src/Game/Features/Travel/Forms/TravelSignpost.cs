namespace Vantry.Game;

/// <summary>A sign at the roadside that shows the next event. It moves with the road.</summary>
public sealed class TravelSignpost : UINode
{
    private const float c_IconY = 122;
    private const float c_IconSize = 96;
    private const float c_GrowTime = 0.4f;
    private const float c_OutOfSight = -1500;

    private readonly SpriteView m_Board = new(null);
    private readonly Image EventSprite = new() { Name = "EventSprite" };
    private readonly UIEntityAnchoring EventItem = new() { Name = "EventItem" };
    private float m_From;

    public TravelSignpost()
        : base("Signpost")
    {
        Add(m_Board);
        Add(EventSprite.Sized(c_IconSize).AtAnchor(0.5f, 0.5f, 0, c_IconY));
        Add(EventItem.Sized(c_IconSize).AtAnchor(0.5f, 0.5f, 0, c_IconY));
    }

    /// <param name="at">The distance of the road at which the sign appears.</param>
    /// <param name="scale">The scale of the travellers.</param>
    public void Show(DRTravelEvent travelEvent, float at, float scale)
    {
        m_From = at;
        ActiveSelf = true;
        // In a wide window the sign appears within sight, so it grows.
        LocalScale = new Vector3(0.01f);
        this.ScaleTo(scale, c_GrowTime).SetEase(Eases.OutBack);
        m_Board.Sprite = Sprites.Get($"Journey/sign/{(int)travelEvent.EventLevel}");
        bool hasIcon = !string.IsNullOrEmpty(travelEvent.EventIcon);
        EventSprite.ActiveSelf = hasIcon;
        EventItem.ActiveSelf = !hasIcon;
        EventItem.Clear();
        if (hasIcon)
        {
            EventSprite.Sprite = Sprites.Get(UIExtension.GetTravelEventIcon(travelEvent.EventIcon));
        }
        else if (travelEvent.EventPerf != 0)
        {
            EventItem.Show(travelEvent.EventPerf);
        }
    }

    public void MoveWithRoad(float travelled)
    {
        float x = m_From - travelled;
        this.CenteredAt(x, TravelParallaxBackground.RoadY - 6);
        if (x < c_OutOfSight)
        {
            Clear();
        }
    }

    public void Clear()
    {
        EventItem.Clear();
        ActiveSelf = false;
    }
}
