namespace Vantry.Game;

// The places on the map.
public partial class OperationResourceParams
{
    public List<MetaTile> SubscribeMetaTiles = [];

    /// <summary>New items without a place get one near this.</summary>
    public MetaTile? UnoccupiedItemSearchAnchor;

    internal partial void ReleasePlaces() => SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
}
