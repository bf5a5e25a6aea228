namespace Vantry.Game;

/// <summary>How a story is told.</summary>
public static class PlotStoryMode
{
    public const int OverMap = 1;
    public const int OnItsOwn = 2;
    public const int WithFigure = 10;
}
