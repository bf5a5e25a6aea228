namespace Vantry.Game;

internal static class ElfMarks
{
    /// <summary>Adds a red dot to the corner of a node. It shows while anything below this path of the elves' red dots is set.</summary>
    public static T Marked<T>(this T node, float x, float y, params string[] path) where T : UINode =>
        node.Marked(x, y, ElfListManager.Instance.RedDot, string.Join('.', path));

    /// <summary>Removes the red dot, because the node now shows something else.</summary>
    public static void DestroyMark(this UINode node) => node.Children.FirstOrDefault(static child => child.Name == RedDotMarks.Name)?.Destroy();
}
