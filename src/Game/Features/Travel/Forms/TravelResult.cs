namespace Vantry.Game;

/// <summary>The final value of an attribute after a journey, with its rating.</summary>
public sealed class TravelResult : UINode
{
    private readonly TravelAttributeType m_Type;
    private readonly Text m_Name;
    private readonly Text m_Value;
    private readonly Image m_Check = new() { Name = "Check" };

    public TravelResult(TravelAttributeType type)
        : base(type.ToString())
    {
        m_Type = type;
        Add(new Surface("Card", Surfaces.Card).Stretched());
        Add(Ui.Picture(TravelLooks.IconOf(type), 96).AtAnchor(0.5f, 1, 0, -20));
        m_Name = Add(Ui.Text("", Role.Soft, 0.5f).AtAnchor(0.5f, 1, 0, -122).Sized(190, 30));
        m_Value = Add(
            new Text("0") { Style = new TextStyle(52, Theme.Ink) { Align = 0.5f } }
                .Named("Text0")
                .AtAnchor(0.5f, 1, 0, -152)
                .Sized(190, 60)
        );
        Add(m_Check.Sized(72).AtAnchor(0.5f, 0, 0, 16));
    }

    public void Refresh() =>
        Set(
            TravelMgr.Instance.ValueOf(m_Type),
            TravelMgr.GetRating(
                TravelMgr.Instance.ValueOf(m_Type),
                TravelLooks.StepsOf(TravelLooks.DestinationOf(TravelMgr.Instance.DestinationId), m_Type)
            )
        );

    public void Set(int value, TravelAttributeRating rating)
    {
        m_Name.Value = TravelLooks.NameOf(m_Type);
        m_Value.Value = value.ToString(CultureInfo.InvariantCulture);
        m_Check.Sprite = Sprites.Get(UIExtension.GetTravelAttributeRating(rating));
    }
}
