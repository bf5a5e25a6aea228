namespace Vantry.Game;

public static class RedDotMarks
{
    public const string Name = "RedPoint";

    /// <summary>A red dot on its corner, while something waits below a path. It goes with the node.</summary>
    /// <param name="start">Where the path begins, if not at the root.</param>
    public static T Marked<T>(this T node, float x, float y, RedDotNode? start, string path) where T : UINode
    {
        var corner = node.Add(new UINode(Name, 26, 26).At(1, 1, x, y));
        corner.Scope.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(corner, path) { StartNode = start });
        return node;
    }
}
