namespace Vantry.Game;

/// <summary>A round button beside what one leafs through.</summary>
public static class PageArrow
{
    /// <param name="way">-1 leads back, 1 onwards.</param>
    public static RoundButton Create(int way, Action<int> turn, float size = 76)
    {
        var arrow = new RoundButton(way < 0 ? "HUD/packLeft" : "HUD/layRight", "", Theme.PaperLine, size);
        arrow.Clicked += () => turn(way);
        return arrow;
    }
}
