namespace Vantry.Game;

/// <summary>Whether the goods for a carriage are there.</summary>
public static class CarriageState
{
    public const int Incomplete = 0;
    public const int Loadable = 1;
    public const int Loaded = 2;
}
