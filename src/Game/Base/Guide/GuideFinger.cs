namespace Vantry.Game;

/// <summary>What the finger of a guide shows.</summary>
public static class GuideFinger
{
    public const int Drag = 1;
    public const int Tap = 2;

    /// <summary>A tap on the sign in the fog.</summary>
    public const int FogSign = 4;

    /// <summary>An elf that is dragged to its work.</summary>
    public const int ElfToWork = 5;
}
