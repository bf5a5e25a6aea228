using System.Numerics;

namespace Vantry.Engine;

public partial class Node
{
    private Vector3 m_LocalPosition;
    private Vector3 m_LocalScale = Vector3.One;
    private Quaternion m_LocalRotation = Quaternion.Identity;
    private Matrix3x2 m_World;
    private float m_WorldZ;
    private float m_WorldScaleZ;
    private bool m_IsTransformDirty = true;

    public Vector3 LocalPosition
    {
        get
        {
            RefreshWorld();
            return m_LocalPosition;
        }
        set
        {
            if (LocalPosition != value)
            {
                m_LocalPosition = value;
                OnLocalPositionSet(value);
                MarkMoved();
            }
        }
    }

    public Vector3 LocalScale
    {
        get => m_LocalScale;
        set
        {
            if (m_LocalScale != value)
            {
                m_LocalScale = value;
                MarkMoved();
            }
        }
    }

    public Quaternion LocalRotation
    {
        get => m_LocalRotation;
        set
        {
            if (m_LocalRotation != value)
            {
                m_LocalRotation = value;
                MarkMoved();
            }
        }
    }

    /// <summary>Turns about the three axes in degrees. z turns the node on the screen, counter-clockwise.</summary>
    public Vector3 LocalEulerAngles
    {
        get => Angles.FromRotation(m_LocalRotation);
        set => LocalRotation = Angles.ToRotation(value);
    }

    /// <summary>The transform from the node's own space to the world's, seen from the front.</summary>
    public Matrix3x2 WorldTransform
    {
        get
        {
            RefreshWorld();
            return m_World;
        }
    }

    /// <summary>The place in the world.</summary>
    public Vector3 Position
    {
        get
        {
            RefreshWorld();
            return new Vector3(m_World.Translation, m_WorldZ);
        }
        set =>
            LocalPosition = Parent == null ? value : new Vector3(Parent.ToLocal(new Vector2(value.X, value.Y)), Parent.ToLocalZ(value.Z));
    }

    /// <summary>Whether the node can be seen or hit at all. One that grows from a scale of 0 has no extent at first.</summary>
    public bool HasExtent => WorldTransform.GetDeterminant() != 0;

    public Vector2 ToWorld(Vector2 local) => Vector2.Transform(local, WorldTransform);

    /// <summary>Converts a point of the world to the node's own space. The result is the origin if the node has no extent.</summary>
    public Vector2 ToLocal(Vector2 world) =>
        Matrix3x2.Invert(WorldTransform, out var inverse) ? Vector2.Transform(world, inverse) : default;

    /// <summary>Called when the node's place in the world may have changed, and not again until somebody has read the place.</summary>
    protected virtual void OnMoved() { }

    /// <summary>Called before the place is read if it may have changed, for nodes that compute their own place.</summary>
    protected virtual void OnComputePosition() { }

    protected virtual void OnLocalPositionSet(Vector3 position) { }

    protected internal void MarkMoved()
    {
        if (m_IsTransformDirty)
        {
            return;
        }

        m_IsTransformDirty = true;
        OnMoved();
        for (int i = 0; i < m_Children.Count; i++)
        {
            m_Children[i].MarkMoved();
        }
    }

    /// <summary>Sets the place without notifying anybody, for nodes that compute it themselves.</summary>
    protected void SetPositionSilently(Vector2 position)
    {
        m_LocalPosition.X = position.X;
        m_LocalPosition.Y = position.Y;
    }

    private void RefreshWorld()
    {
        if (!m_IsTransformDirty)
        {
            return;
        }

        OnComputePosition();
        var local = new Matrix3x2(m_LocalScale.X, 0, 0, m_LocalScale.Y, m_LocalPosition.X, m_LocalPosition.Y);
        if (!m_LocalRotation.IsIdentity)
        {
            var rotation = Matrix4x4.CreateFromQuaternion(m_LocalRotation);
            local.M11 = rotation.M11 * m_LocalScale.X;
            local.M12 = rotation.M12 * m_LocalScale.X;
            local.M21 = rotation.M21 * m_LocalScale.Y;
            local.M22 = rotation.M22 * m_LocalScale.Y;
        }

        m_World = Parent == null ? local : local * Parent.WorldTransform;
        m_WorldZ = Parent == null ? m_LocalPosition.Z : Parent.m_WorldZ + m_LocalPosition.Z * Parent.m_WorldScaleZ;
        m_WorldScaleZ = m_LocalScale.Z * (Parent?.m_WorldScaleZ ?? 1);
        m_IsTransformDirty = false;
    }

    private float ToLocalZ(float z) => (z - Position.Z) / (m_WorldScaleZ == 0 ? 1 : m_WorldScaleZ);

    private Pose GetPose() => new(Position, WorldTransform, m_LocalScale);

    // The pose is kept exactly only if the parents turn and scale evenly, as all parents in the scene do.
    private void SetPose(Pose pose)
    {
        Position = pose.Position;
        var parentTransform = Parent!.WorldTransform;
        float parentX = new Vector2(parentTransform.M11, parentTransform.M12).Length();
        float parentY = new Vector2(parentTransform.M21, parentTransform.M22).Length();
        float worldX = new Vector2(pose.WorldTransform.M11, pose.WorldTransform.M12).Length();
        float worldY = new Vector2(pose.WorldTransform.M21, pose.WorldTransform.M22).Length();
        if (parentX == 0 || parentY == 0)
        {
            return;
        }

        LocalScale = new Vector3(
            worldX / parentX * MathF.Sign(pose.LocalScale.X),
            worldY / parentY * MathF.Sign(pose.LocalScale.Y),
            pose.LocalScale.Z
        );
        if (!m_LocalRotation.IsIdentity || parentTransform.M12 != 0 || pose.WorldTransform.M12 != 0)
        {
            int flip = MathF.Sign(pose.LocalScale.X);
            float degrees = float.RadiansToDegrees(
                MathF.Atan2(pose.WorldTransform.M12 * flip, pose.WorldTransform.M11 * flip)
                    - MathF.Atan2(parentTransform.M12, parentTransform.M11)
            );
            LocalEulerAngles = new Vector3(0, 0, degrees);
        }
    }

    private readonly record struct Pose(Vector3 Position, Matrix3x2 WorldTransform, Vector3 LocalScale);
}
