namespace Vantry.Game;

/// <summary>A round button with an arrow, for turning pages.</summary>
public static class PageArrow
{
    /// <param name="direction">-1 for the previous page, 1 for the next one.</param>
    public static RoundButton Create(int direction, Action<int> onTurn, float size = 76)
    {
        var arrow = new RoundButton(direction < 0 ? "HUD/packLeft" : "HUD/layRight", "", Theme.PaperLine, size) { Sound = SoundId.Page };
        arrow.Clicked += () => onTurn(direction);
        return arrow;
    }
}
