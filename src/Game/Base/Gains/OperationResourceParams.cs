namespace Vantry.Game;

/// <summary>Data that a request leaves for its reply: where gains appear, and which places are kept free for them.</summary>
public sealed class OperationResourceParams
{
    /// <summary>The position and the scale with which new items start; zero to let them appear at their places.</summary>
    public Vector3 ItemStartPos;
    public Vector3 ItemStartScale = Vector3.One;

    /// <summary>The position of new elves; zero for any.</summary>
    public Vector3 ElfStartPos;

    public List<MetaTile> SubscribeMetaTiles = [];

    /// <summary>New items without a place get one near this.</summary>
    public MetaTile? UnoccupiedItemSearchAnchor;
}
