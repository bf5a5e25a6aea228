using nkast.Aether.Physics2D.Dynamics;
using nkast.Aether.Physics2D.Dynamics.Joints;
using Meters = nkast.Aether.Physics2D.Common.Vector2;

namespace Vantry.Game;

/// <summary>Simulates rigid bodies in a form. Positions are in design pixels from the board's origin, with the y axis up.</summary>
public sealed class PhysicsBoard
{
    /// <summary>The length of one step in seconds.</summary>
    public const float Step = 0.02f;

    private const float c_PixelsPerMeter = 100;
    private const float c_Gravity = 9.8f;

    // Bodies with the same negative group don't collide.
    private const short c_MachineGroup = -1;

    private readonly World m_World = new(new Meters(0, -c_Gravity));
    private float m_Time;

    /// <summary>Raised between two steps. Bodies can only be added or removed then.</summary>
    public event Action? Stepped;

    public void Simulate(float seconds)
    {
        for (m_Time += seconds; m_Time >= Step; m_Time -= Step)
        {
            m_World.Step(Step);
            Stepped?.Invoke();
        }
    }

    /// <summary>Adds a body that never moves.</summary>
    public PhysicsBody AddGround(Vector2 middle, Vector2 size) => Add(middle, size, BodyType.Static);

    /// <param name="heavySide">The centre of mass, measured from the middle of the box.</param>
    public PhysicsBody AddBox(Vector2 middle, Vector2 size, Vector2 heavySide)
    {
        var box = Add(middle, size, BodyType.Dynamic);
        // Without this setting, fast bodies would sink into what they land on.
        box.Body.IsBullet = true;
        box.Body.LocalCenter = ToMeters(heavySide);
        return box;
    }

    /// <param name="heavySide">The centre of mass, measured from the middle of the ball.</param>
    public PhysicsBody AddBall(Vector2 middle, float radius, float mass, Vector2 heavySide = default)
    {
        var body = m_World.CreateBody(ToMeters(middle), 0, BodyType.Dynamic);
        var shape = body.CreateCircle(radius / c_PixelsPerMeter, 1, ToMeters(heavySide));
        shape.Friction = 0.3f;
        shape.Restitution = 0.12f;
        body.Mass = mass;
        // Without damping, a ball would never stop on level ground.
        body.AngularDamping = 5;
        body.LinearDamping = 0.2f;
        return new PhysicsBody(body);
    }

    /// <summary>
    /// Adds a part of a machine, which has the shape of a thick line along a path. Parts don't collide with each other or with the ground.
    /// </summary>
    /// <param name="isDriven">Whether the part only moves as it is told, and can't be stopped. Others hang from such a part.</param>
    public PhysicsBody AddPart(Vector2 middle, float radius, bool isDriven, params ReadOnlySpan<Vector2> path)
    {
        var body = m_World.CreateBody(ToMeters(middle), 0, isDriven ? BodyType.Kinematic : BodyType.Dynamic);
        for (int i = 0; i < path.Length; i++)
        {
            Fit(body.CreateCircle(radius / c_PixelsPerMeter, 1, ToMeters(path[i])));
            if (i > 0)
            {
                var along = path[i] - path[i - 1];
                var side = Vector2.Normalize(path[i] - path[i - 1]) * radius;
                side = new Vector2(-side.Y, side.X);
                Fit(
                    body.CreatePolygon(
                        [ToMeters(path[i - 1] - side), ToMeters(path[i] - side), ToMeters(path[i] + side), ToMeters(path[i - 1] + side)],
                        1
                    )
                );
            }
        }

        body.IsBullet = true;
        body.SleepingAllowed = false;
        return new PhysicsBody(body);

        static void Fit(Fixture shape)
        {
            shape.Friction = 0.9f;
            shape.Restitution = 0;
            shape.CollisionGroup = c_MachineGroup;
        }
    }

    /// <summary>Connects two parts with a hinge that turns between two angles.</summary>
    /// <returns>Sets the speed of the hinge in degrees a second.</returns>
    public Action<float> AddHinge(PhysicsBody part, PhysicsBody from, float minAngle, float maxAngle, float strength)
    {
        var hinge = new RevoluteJoint(from.Body, part.Body, part.Body.Position, useWorldCoordinates: true)
        {
            LimitEnabled = true,
            LowerLimit = ToRadians(minAngle),
            UpperLimit = ToRadians(maxAngle),
            MotorEnabled = true,
            MaxMotorTorque = strength,
        };
        m_World.Add(hinge);
        return speed => hinge.MotorSpeed = ToRadians(speed);
    }

    public void Remove(PhysicsBody body) => m_World.Remove(body.Body);

    private PhysicsBody Add(Vector2 middle, Vector2 size, BodyType type)
    {
        var body = m_World.CreateBody(ToMeters(middle), 0, type);
        var shape = body.CreateRectangle(size.X / c_PixelsPerMeter, size.Y / c_PixelsPerMeter, 1, default);
        shape.Friction = 0.7f;
        shape.Restitution = 0;
        shape.CollisionGroup = type == BodyType.Static ? c_MachineGroup : (short)0;
        return new PhysicsBody(body);
    }

    private static float ToRadians(float degrees) => degrees * MathF.PI / 180;

    private static Meters ToMeters(Vector2 place) => new(place.X / c_PixelsPerMeter, place.Y / c_PixelsPerMeter);

    /// <summary>A body, and what it touches.</summary>
    public sealed class PhysicsBody
    {
        internal readonly Body Body;

        internal PhysicsBody(Body body)
        {
            Body = body;
            body.Tag = this;
        }

        public Vector2 Place
        {
            get => new(Body.Position.X * c_PixelsPerMeter, Body.Position.Y * c_PixelsPerMeter);
            set => Body.Position = ToMeters(value);
        }

        public float Degrees
        {
            get => Body.Rotation * 180 / MathF.PI;
            set => Body.Rotation = ToRadians(value);
        }

        /// <summary>Whether the body stays in place even if others push it.</summary>
        public bool IsKinematic
        {
            get => Body.BodyType == BodyType.Kinematic;
            set
            {
                Body.BodyType = value ? BodyType.Kinematic : BodyType.Dynamic;
                Body.Awake = true;
            }
        }

        /// <summary>The speed in pixels a second.</summary>
        public float Speed => Body.LinearVelocity.Length() * c_PixelsPerMeter;

        /// <summary>The rotation in degrees a second, anticlockwise.</summary>
        public float AngularSpeed => Body.AngularVelocity * 180 / MathF.PI;

        /// <summary>Sets the speed in pixels and degrees a second. Other bodies are pushed aside.</summary>
        public void SetVelocity(Vector2 speed, float spin = 0)
        {
            Body.LinearVelocity = ToMeters(speed);
            Body.AngularVelocity = ToRadians(spin);
        }

        public float Drag
        {
            set => Body.LinearDamping = value;
        }

        /// <summary>The bodies that this one touches. Sleeping bodies are included, because they still touch what they rest on.</summary>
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
