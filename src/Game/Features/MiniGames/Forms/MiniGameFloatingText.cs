namespace Vantry.Game;

/// <summary>Shows won or lost points or seconds, which rise and fade out.</summary>
public static class MiniGameFloatingText
{
    private const float c_RiseHeight = 50;

    private static readonly SKColor s_Lost = new(255, 108, 84);
    private static readonly SKColor s_Won = new(151, 223, 88);

    /// <param name="place">The position in the container, from its anchor.</param>
    public static void Show(UINode container, int value, Vector2 place, float seconds, Ease ease)
    {
        bool isWon = value > 0;
        var text = container.Add(Ui.OutlinedText(isWon ? $"+{value}" : $"{value}", 44, Theme.Ink)).Sized(140, 60);
        text.Color = isWon ? s_Won : s_Lost;
        text.AnchoredPosition = place;
        text.FadeTo(0, seconds).SetEase(ease);
        text.MoveYTo(text.LocalPosition.Y + c_RiseHeight, seconds).OnComplete(text.Destroy);
    }
}
