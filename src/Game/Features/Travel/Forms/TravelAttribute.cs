namespace Vantry.Game;

/// <summary>One of a journey's attributes: its value, its name, and its rating at the destination.</summary>
public sealed class TravelAttribute : UINode
{
    private const float c_HopScale = 1.18f;
    private const float c_HopTime = 0.18f;

    private readonly Text m_TxtCurrency;
    private readonly Text m_Des;
    private readonly Image m_Rating = new() { Name = "AttributeRating" };

    public TravelAttribute(TravelAttributeType type)
        : base(type.ToString())
    {
        m_TravelAttributeType = type;
        Add(new Surface("Card", Surfaces.Card).Stretched());
        Icon = Add(Ui.Picture(TravelLooks.IconOf(type), 58).AtAnchor(0, 0.5f, 14, 1));
        m_Des = Add(Ui.Text("", Role.Note).Named("Des").AtAnchor(0, 1, 78, -12).Sized(90, 28));
        m_TxtCurrency = Add(
            new Text("0") { Style = new TextStyle(36, Theme.Ink) }
                .Named("TxtCurrency")
                .AtAnchor(0, 0, 82, 12)
                .Sized(78, 42)
        );
        Add(m_Rating.Sized(46).AtAnchor(1, 0, -8, 8));
    }

    public TravelAttributeType m_TravelAttributeType { get; }

    /// <summary>The icon, to which gains fly.</summary>
    public Image Icon { get; }

    public void Refresh() => Show(TravelMgr.Instance.ValueOf(m_TravelAttributeType));

    private void Show(int value)
    {
        m_Des.Value = TravelLooks.NameOf(m_TravelAttributeType);
        m_TxtCurrency.Value = value.ToString(CultureInfo.InvariantCulture);
        var steps = TravelLooks.StepsOf(TravelLooks.DestinationOf(TravelMgr.Instance.DestinationId), m_TravelAttributeType);
        m_Rating.Sprite = Sprites.Get(UIExtension.GetTravelAttributeRating(TravelMgr.GetRating(value, steps)));
    }

    /// <summary>
    /// Shows the value after a gain has arrived. It is passed, because the next step may already have changed the journey's data.
    /// </summary>
    public void ShowGained(int value)
    {
        Show(value);
        Scope.Sequence().Append(Icon.ScaleTo(c_HopScale, c_HopTime).SetEase(Eases.OutBack)).Append(Icon.ScaleTo(1, c_HopTime));
    }
}
