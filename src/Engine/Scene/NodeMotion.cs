using System.Numerics;

namespace Vantry.Engine;

/// <summary>Common tweens of nodes. Each ends with its node and has it as target.</summary>
public static class NodeMotion
{
    public static Tween MoveTo(this Node node, Vector3 local, float seconds) =>
        node.Scope.Tween(() => node.LocalPosition, to => node.LocalPosition = to, local, seconds).SetTarget(node);

    public static Tween MoveXTo(this Node node, float x, float seconds) =>
        node
            .Scope.Tween(() => node.LocalPosition.X, to => node.LocalPosition = node.LocalPosition with { X = to }, x, seconds)
            .SetTarget(node);

    public static Tween MoveYTo(this Node node, float y, float seconds) =>
        node
            .Scope.Tween(() => node.LocalPosition.Y, to => node.LocalPosition = node.LocalPosition with { Y = to }, y, seconds)
            .SetTarget(node);

    public static Tween ScaleTo(this Node node, Vector3 scale, float seconds) =>
        node.Scope.Tween(() => node.LocalScale, to => node.LocalScale = to, scale, seconds).SetTarget(node);

    public static Tween ScaleTo(this Node node, float scale, float seconds) => node.ScaleTo(new Vector3(scale, scale, scale), seconds);

    /// <summary>Moves the node from where it is along a smooth line through all points.</summary>
    public static Tween MoveAlong(this Node node, IReadOnlyList<Vector3> points, float seconds)
    {
        Vector3[] line = [node.LocalPosition, .. points];
        return node.Scope.Tween(0, line.Length - 1, seconds, t => node.LocalPosition = CatmullRom(line, t)).SetTarget(node);
    }

    private static Vector3 CatmullRom(Vector3[] line, float t)
    {
        int i = Math.Clamp((int)t, 0, line.Length - 2);
        t -= i;
        Vector3 a = line[Math.Max(i - 1, 0)];
        Vector3 b = line[i];
        Vector3 c = line[i + 1];
        Vector3 d = line[Math.Min(i + 2, line.Length - 1)];
        return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t));
    }
}
