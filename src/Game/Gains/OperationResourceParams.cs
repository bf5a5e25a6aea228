namespace Vantry.Game;

/// <summary>What a request leaves for its reply: where gains come from, and which land was kept for them.</summary>
public sealed class OperationResourceParams
{
    /// <summary>New things fly from here; none: each appears in its place.</summary>
    public Vector3? ItemStartPos;

    public List<MetaTile> SubscribeMetaTiles = [];

    /// <summary>Things without a place look for one around this.</summary>
    public MetaTile? UnoccupiedItemSearchAnchor;

    /// <summary>The thing that was asked to give something.</summary>
    public ItemCtrl? Source;
}
