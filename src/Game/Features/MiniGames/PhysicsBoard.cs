using nkast.Aether.Physics2D.Dynamics;
using Meters = nkast.Aether.Physics2D.Common.Vector2;

namespace Vantry.Game;

/// <summary>Rigid bodies of a form, in design pixels about the board's own origin, y up. It stands still unless somebody lets time pass.</summary>
public sealed class PhysicsBoard
{
    /// <summary>Seconds of one step.</summary>
    public const float Step = 0.02f;

    private const float c_Meter = 100, c_Gravity = 9.8f;

    private readonly World m_World = new(new Meters(0, -c_Gravity));
    private float m_Time;

    /// <summary>Between two steps bodies may come and go, which they can't while the world is at work.</summary>
    public event Action? Stepped;

    public void Pass(float seconds)
    {
        for (m_Time += seconds; m_Time >= Step; m_Time -= Step)
        {
            m_World.Step(Step);
            Stepped?.Invoke();
        }
    }

    /// <summary>Something that never moves.</summary>
    public PhysicsBody AddGround(Vector2 middle, Vector2 size) => Add(middle, size, BodyType.Static);

    /// <param name="heavySide">From its middle to where its weight is.</param>
    public PhysicsBody AddBox(Vector2 middle, Vector2 size, Vector2 heavySide)
    {
        var box = Add(middle, size, BodyType.Dynamic);
        // Fast ones would sink into what they land on.
        (box.Body.IsBullet, box.Body.LocalCenter) = (true, ToMeters(heavySide));
        return box;
    }

    private PhysicsBody Add(Vector2 middle, Vector2 size, BodyType type)
    {
        var body = m_World.CreateBody(ToMeters(middle), 0, type);
        var shape = body.CreateRectangle(size.X / c_Meter, size.Y / c_Meter, 1, default);
        (shape.Friction, shape.Restitution) = (0.7f, 0);
        return new PhysicsBody(body);
    }

    private static Meters ToMeters(Vector2 place) => new(place.X / c_Meter, place.Y / c_Meter);

    /// <summary>One body, and what it touches.</summary>
    public sealed class PhysicsBody
    {
        internal readonly Body Body;

        internal PhysicsBody(Body body) => (Body, body.Tag) = (body, this);

        public Vector2 Place => new(Body.Position.X * c_Meter, Body.Position.Y * c_Meter);
        public float Degrees => Body.Rotation * 180 / MathF.PI;

        /// <summary>Pixels a second.</summary>
        public float Speed => Body.LinearVelocity.Length() * c_Meter;

        public float Drag
        {
            set => Body.LinearDamping = value;
        }

        /// <summary>Sleeping bodies too: one that rests still touches what it rests on.</summary>
        public IEnumerable<PhysicsBody> Touched
        {
            get
            {
                for (var edge = Body.ContactList; edge != null; edge = edge.Next)
                {
                    if (edge.Contact.IsTouching)
                    {
                        yield return (PhysicsBody)edge.Other.Tag;
                    }
                }
            }
        }
    }
}
