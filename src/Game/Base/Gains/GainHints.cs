namespace Vantry.Game;

/// <summary>Data that a request leaves for its reply: where gains appear.</summary>
public class GainHints
{
    /// <summary>Chooses places in the visible part of the map for everything that the player gets from a form. The island sets this.</summary>
    public static Func<GainHints> CreateForView { get; set; } = static () => new();

    /// <summary>The position and the scale with which new items start; zero to let them appear at their places.</summary>
    public Vector3 ItemStartPos;
    public Vector3 ItemStartScale = Vector3.One;

    /// <summary>The position of new elves; zero for any.</summary>
    public Vector3 ElfStartPos;

    /// <summary>Frees the places that were reserved on the island.</summary>
    public virtual void ReleasePlaces() { }
}
