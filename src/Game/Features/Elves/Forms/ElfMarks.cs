namespace Vantry.Game;

internal static class ElfMarks
{
    private const string c_Name = "RedPoint";

    /// <summary>A red dot on its corner, while something waits below a path of the elves' marks.</summary>
    public static T Marked<T>(this T node, float x, float y, params string[] path) where T : UINode
    {
        var corner = node.Add(new UINode(c_Name, 26, 26).At(1, 1, x, y));
        corner.Scope.OpenUISubView(UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(corner, string.Join('.', path)) { StartNode = ElfListManager.Instance.RedDot });
        return node;
    }

    /// <summary>It stands for something else now.</summary>
    public static void DestroyMark(this UINode node) => node.Children.FirstOrDefault(static child => child.Name == c_Name)?.Destroy();
}
