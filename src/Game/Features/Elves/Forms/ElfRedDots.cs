namespace Vantry.Game;

internal static class ElfRedDots
{
    /// <summary>Adds a red dot to the corner of a node. It shows while anything below this path of the elves' red dots is set.</summary>
    public static T WithRedDot<T>(this T node, float x, float y, params string[] path)
        where T : UINode => node.WithRedDot(x, y, ElfListManager.Instance.RedDot, string.Join('.', path));

    /// <summary>Removes the red dot, because the node now shows something else.</summary>
    public static void RemoveRedDot(this UINode node) =>
        node.Children.FirstOrDefault(static child => child.Name == RedDotMarks.Name)?.Destroy();
}
