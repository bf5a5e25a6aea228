namespace Vantry.Game;

/// <summary>A round button with an arrow, for turning pages.</summary>
public static class PageArrow
{
    /// <param name="way">-1 for the previous page, 1 for the next one.</param>
    public static RoundButton Create(int way, Action<int> turn, float size = 76)
    {
        var arrow = new RoundButton(way < 0 ? "HUD/packLeft" : "HUD/layRight", "", Theme.PaperLine, size) { Sound = SoundId.Page };
        arrow.Clicked += () => turn(way);
        return arrow;
    }
}
