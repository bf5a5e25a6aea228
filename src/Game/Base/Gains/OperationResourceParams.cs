namespace Vantry.Game;

/// <summary>Data that a request leaves for its reply: where gains appear, and which places are kept free for them.</summary>
public sealed partial class OperationResourceParams
{
    /// <summary>The places in view where everything appears that a form gives. The island sets this.</summary>
    public static Func<OperationResourceParams> CreateForView { get; set; } = static () => new();

    /// <summary>The position and the scale with which new items start; zero to let them appear at their places.</summary>
    public Vector3 ItemStartPos;
    public Vector3 ItemStartScale = Vector3.One;

    /// <summary>The position of new elves; zero for any.</summary>
    public Vector3 ElfStartPos;

    /// <summary>Ends the reservation of places. The island has them.</summary>
    internal partial void ReleasePlaces();
}
