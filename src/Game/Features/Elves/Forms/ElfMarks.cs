namespace Vantry.Game;

internal static class ElfMarks
{
    /// <summary>A red dot on its corner, while something waits below a path of the elves' marks.</summary>
    public static T Marked<T>(this T node, float x, float y, params string[] path) where T : UINode =>
        node.Marked(x, y, ElfListManager.Instance.RedDot, string.Join('.', path));

    /// <summary>It stands for something else now.</summary>
    public static void DestroyMark(this UINode node) => node.Children.FirstOrDefault(static child => child.Name == RedDotMarks.Name)?.Destroy();
}
