namespace Vantry.Game;

/// <summary>Moves a part of the way with the camera, so that the background or a high cloud seems far away.</summary>
/// <param name="multiplier">0 for something that stands still, 1 for something that keeps its place on the screen.</param>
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
