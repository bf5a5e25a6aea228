/*
 * Ties a drawn capsule to a body on the physics board. OnOpen creates the body at the stored start
 * position and shows the node, SyncWithBody copies place and angle from body to node and does
 * nothing without a body, and OnClose drops the reference and hides the node.
 */
namespace Vantry.Game;

/// <summary>A capsule in the claw machine.</summary>
public sealed class ClawMachineViewBall : UINode
{
    public const float Radius = 40;

    private const float c_Mass = 0.5f;
    private static readonly SKColor[] s_Colors = [Theme.Buy, Theme.Calm, Theme.Stop, Theme.Go, Colors.Rgb(0xC4A0F0), Colors.Rgb(0xFF9EC0)];

    private readonly Vector2 m_StartPos;

    public ClawMachineViewBall(int index, Vector2 start)
        : base("Ball", Radius * 2, Radius * 2)
    {
        m_StartPos = start;
        // Stepping by 5 through 6 colours gives neighbours different ones: indices 0, 1, 2 take
        // colours 0, 5, 4.
        Add(new Surface("Shell", ActivitySurfaces.Capsule, 6) { Color = s_Colors[index * 5 % s_Colors.Length] }.Stretched());
        this.AtAnchor(0.5f, 0.5f);
    }

    public PhysicsBoard.PhysicsBody? Body { get; private set; }

    public void OnOpen(PhysicsBoard board, float startAngle)
    {
        Body = board.AddBall(m_StartPos, Radius, c_Mass);
        Body.Degrees = startAngle;
        ActiveSelf = true;
        SyncWithBody();
    }

    public void SyncWithBody()
    {
        if (Body != null)
        {
            AnchoredPosition = Body.Place;
            this.Rotated(Body.Degrees);
        }
    }

    public void OnClose()
    {
        Body = null;
        ActiveSelf = false;
    }
}
