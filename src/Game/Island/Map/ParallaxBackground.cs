namespace Vantry.Game;

/// <summary>Something behind a map, or high above it: it goes a part of the way with the camera, and so seems far away.</summary>
/// <param name="multiplier">0 stands still, 1 keeps its place on the screen.</param>
public sealed class ParallaxBackground(Vector2 multiplier) : Behaviour
{
    private Vector3 m_StartPos;

    protected override void OnAttach()
    {
        m_StartPos = Node.LocalPosition;
        Node.Scope.EachFrame(Follow);
        Follow();
    }

    private void Follow() => Node.LocalPosition = m_StartPos + (GameEntry.CameraManager.Position2D * multiplier).ToVector3();
}
