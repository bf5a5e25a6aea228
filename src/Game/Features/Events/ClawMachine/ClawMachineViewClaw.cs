namespace Vantry.Game;

/// <summary>The claw: a hub whose speed is set, and two fingers that hang from it.</summary>
public sealed class ClawMachineViewClaw
{
    public const float Hub = 24;

    private const float c_FingerRadius = 7;
    private const float c_TurnSpeed = 25;
    private const float c_Strength = 40;
    private const float c_OpenAngle = 8;
    private const float c_ClosedAngle = -26;

    private readonly PhysicsBoard.PhysicsBody m_Hub;
    private readonly Action<float> m_TurnLeft;
    private readonly Action<float> m_TurnRight;

    public ClawMachineViewClaw(PhysicsBoard board, Vector2 place)
    {
        m_Hub = board.AddPart(place, Hub, true, Vector2.Zero);
        m_ClawSphericalJoint = new ClawMachineViewClawJoint(m_Hub);
        (m_ClawLeftJoint, m_TurnLeft) = Finger(-1);
        (m_ClawRightJoint, m_TurnRight) = Finger(1);

        (ClawMachineViewClawJoint, Action<float>) Finger(int side)
        {
            var finger = board.AddPart(
                place + new Vector2(side * 14, -8),
                c_FingerRadius,
                false,
                FingerOutline.Select(point => point * new Vector2(side, 1)).ToArray()
            );
            return (
                new ClawMachineViewClawJoint(finger),
                board.AddHinge(finger, m_Hub, side > 0 ? c_ClosedAngle : -c_OpenAngle, side > 0 ? c_OpenAngle : -c_ClosedAngle, c_Strength)
            );
        }
    }

    /// <summary>The outline of the right finger, from its hinge to its tip.</summary>
    public static Vector2[] FingerOutline { get; } = [new(0, 0), new(52, -34), new(52, -47), new(26, -74)];

    public ClawMachineViewClawJoint m_ClawSphericalJoint { get; }
    public ClawMachineViewClawJoint m_ClawLeftJoint { get; }
    public ClawMachineViewClawJoint m_ClawRightJoint { get; }
    public Vector2 Place => m_Hub.Place;

    /// <summary>Paints a finger around its hinge; variant 0 is the left one.</summary>
    public static void Finger(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        using var bones = Pen.Shape(b =>
        {
            b.MoveTo(rect.MidX, rect.MidY);
            foreach (var point in FingerOutline[1..])
            {
                b.LineTo(rect.MidX + (key.Variant == 0 ? -point.X : point.X), rect.MidY - point.Y);
            }
        });
        foreach (
            var (color, width) in ((SKColor, float)[])[(Theme.Plum.Fade(0.7f), c_FingerRadius * 2 + 7), (Theme.Stone, c_FingerRadius * 2)]
        )
        {
            using var line = Pen.Line(color, width).Clone();
            line.StrokeJoin = SKStrokeJoin.Round;
            line.StrokeCap = SKStrokeCap.Round;
            canvas.DrawPath(bones, line);
        }
    }

    /// <summary>Paints the rope, which ends in the middle with the claw's hub.</summary>
    public static void Rope(SKCanvas canvas, SKRect rect, PaintCache.Key key)
    {
        canvas.DrawLine(rect.MidX, rect.Top, rect.MidX, rect.MidY, Pen.Line(Theme.Plum.Fade(0.7f), 13));
        canvas.DrawLine(rect.MidX, rect.Top, rect.MidX, rect.MidY, Pen.Line(Theme.Stone, 8));
        canvas.DrawShaded(Pen.Oval(rect.MidX, rect.MidY, Hub + 8, Hub), Theme.Gold, 3, 5);
        canvas.DrawShaded(Pen.Star(rect.MidX, rect.MidY, 13), SKColors.White, 0, 0);
    }

    public void Move(Vector2 speed) => m_Hub.SetVelocity(speed);

    public void ClawOpeningAmdClosing(bool isOpening)
    {
        m_TurnLeft(isOpening ? -c_TurnSpeed : c_TurnSpeed);
        m_TurnRight(isOpening ? c_TurnSpeed : -c_TurnSpeed);
    }
}

/// <summary>A part of the claw that reports the capsules it touches.</summary>
public sealed class ClawMachineViewClawJoint(PhysicsBoard.PhysicsBody joint)
{
    public PhysicsBoard.PhysicsBody Joint => joint;

    /// <summary>The first of these capsules that the part touches; null for none.</summary>
    public T? FindTouched<T>(IReadOnlyDictionary<PhysicsBoard.PhysicsBody, T> balls)
        where T : class => joint.Touched.Select(balls.GetValueOrDefault).FirstOrDefault(static ball => ball != null);
}
