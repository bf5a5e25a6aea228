namespace Vantry.Game;

/// <summary>What a request leaves for its reply: where gains come from, and which land was kept for them.</summary>
public sealed class OperationResourceParams
{
    /// <summary>New things fly from here, and begin in this size; zero: each appears in its place.</summary>
    public Vector3 ItemStartPos;
    public Vector3 ItemStartScale = Vector3.One;

    /// <summary>New elves begin here; zero: anywhere.</summary>
    public Vector3 ElfStartPos;

    public List<MetaTile> SubscribeMetaTiles = [];

    /// <summary>Things without a place look for one around this.</summary>
    public MetaTile? UnoccupiedItemSearchAnchor;
}
