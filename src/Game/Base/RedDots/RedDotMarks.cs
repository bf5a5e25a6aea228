namespace Vantry.Game;

public static class RedDotMarks
{
    public const string Name = "RedPoint";

    /// <summary>Adds a red dot to the corner of a node, which is visible while something is set below a path.</summary>
    /// <param name="start">The node where the path starts; null for the root.</param>
    public static T WithRedDot<T>(this T node, float x, float y, RedDotNode? start, string path)
        where T : UINode
    {
        var corner = node.Add(new UINode(Name, 26, 26).AtAnchor(1, 1, x, y));
        corner.Scope.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(corner, path) { StartNode = start });
        return node;
    }
}
