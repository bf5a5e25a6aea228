/*
 * Packs pitch, yaw and roll into the X, Y and Z of a vector in degrees, and converts that to a
 * quaternion and back.
 */
using System.Numerics;

namespace Vantry.Engine;

/// <summary>Converts between rotations and turns about the axes in degrees.</summary>
public static class Angles
{
    public static Quaternion ToRotation(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(
            float.DegreesToRadians(degrees.Y),
            float.DegreesToRadians(degrees.X),
            float.DegreesToRadians(degrees.Z)
        );

    public static Vector3 FromRotation(Quaternion q)
    {
        // Rounding can push the sine slightly beyond 1, and Asin would then return NaN, hence the
        // clamp.
        float pitch = MathF.Asin(Math.Clamp(2 * (q.W * q.X - q.Y * q.Z), -1, 1));
        float yaw = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y));
        float roll = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        return new Vector3(float.RadiansToDegrees(pitch), float.RadiansToDegrees(yaw), float.RadiansToDegrees(roll));
    }
}
