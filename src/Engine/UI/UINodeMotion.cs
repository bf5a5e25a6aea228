namespace Vantry.Engine;

/// <summary>Tweens for nodes of the interface only.</summary>
public static class UINodeMotion
{
    public static Tween FadeTo(this UINode node, float alpha, float seconds) =>
        node.Scope.Tween(() => node.Alpha, to => node.Alpha = to, alpha, seconds).SetTarget(node);
}
