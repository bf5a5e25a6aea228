namespace Vantry.Game;

/// <summary>Where gains appear on the map, and which places are kept free for them.</summary>
public sealed class OperationResourceParams : GainHints
{
    public List<MetaTile> SubscribeMetaTiles = [];

    /// <summary>New items without a place get one near this.</summary>
    public MetaTile? UnoccupiedItemSearchAnchor;

    public override void ReleasePlaces() => SubscribeMetaTiles.ForEach(static place => place.UnsubscribeMetaTile());
}
