namespace Vantry.Game;

/// <summary>A claw on a rope: its middle moves as it is told, and two fingers hang from it.</summary>
public sealed class ClawMachineViewClaw
{
    public const float Hub = 24;

    private const float c_Finger = 7, c_Turn = 25, c_Strength = 40, c_Open = 8, c_Closed = -26;

    private readonly PhysicsBoard.PhysicsBody m_Hub;
    private readonly Action<float> m_TurnLeft, m_TurnRight;

    public ClawMachineViewClaw(PhysicsBoard board, Vector2 place)
    {
        m_Hub = board.AddPart(place, Hub, true, Vector2.Zero);
        m_ClawSphericalJoint = new ClawMachineViewClawJoint(m_Hub);
        (m_ClawLeftJoint, m_TurnLeft) = Finger(-1);
        (m_ClawRightJoint, m_TurnRight) = Finger(1);

        (ClawMachineViewClawJoint, Action<float>) Finger(int side)
        {
            var finger = board.AddPart(place + new Vector2(side * 14, -8), c_Finger, false, Path.Select(point => point * new Vector2(side, 1)).ToArray());
            return (new ClawMachineViewClawJoint(finger), board.Hang(finger, m_Hub, side > 0 ? c_Closed : -c_Open, side > 0 ? c_Open : -c_Closed, c_Strength));
        }
    }

    /// <summary>A finger from its hinge to its tip, on the right.</summary>
    public static Vector2[] Path { get; } = [new(0, 0), new(52, -34), new(52, -47), new(26, -74)];

    public ClawMachineViewClawJoint m_ClawSphericalJoint { get; }
    public ClawMachineViewClawJoint m_ClawLeftJoint { get; }
    public ClawMachineViewClawJoint m_ClawRightJoint { get; }
    public Vector2 Place => m_Hub.Place;

    public void Move(Vector2 speed) => m_Hub.Drive(speed);

    public void ClawOpeningAmdClosing(bool isOpening)
    {
        m_TurnLeft(isOpening ? -c_Turn : c_Turn);
        m_TurnRight(isOpening ? c_Turn : -c_Turn);
    }
}

/// <summary>A part of the claw that feels balls.</summary>
public sealed class ClawMachineViewClawJoint(PhysicsBoard.PhysicsBody joint)
{
    public PhysicsBoard.PhysicsBody Joint => joint;

    /// <summary>What it touches now, of these.</summary>
    public T? Touched<T>(IReadOnlyDictionary<PhysicsBoard.PhysicsBody, T> balls) where T : class =>
        joint.Touched.Select(balls.GetValueOrDefault).FirstOrDefault(static ball => ball != null);
}
