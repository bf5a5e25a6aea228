namespace Vantry.Engine;

/// <summary>The tweens that only rectangles of the interface have.</summary>
public static class UINodeMotion
{
    public static Tween FadeTo(this UINode node, float alpha, float seconds) =>
        node.Scope.Tween(() => node.Alpha, to => node.Alpha = to, alpha, seconds).SetTarget(node);
}
