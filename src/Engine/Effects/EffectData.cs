namespace Vantry.Engine;

/// <summary>Describes a particle effect. Lengths are in pixels, angles in degrees, times in seconds.</summary>
public sealed record EffectData(string Name)
{
    /// <summary>The pictures of which each particle gets one, such as "Particle/star".</summary>
    public string[] Pictures { get; init; } = ["Particle/spark"];
    public SKColor[] Colors { get; init; } = [SKColors.White];

    /// <summary>Other effects that play behind this one.</summary>
    public string[] With { get; init; } = [];

    /// <summary>The time before the effect begins.</summary>
    public float Delay { get; init; }

    /// <summary>The number of particles at the start, and per second after that.</summary>
    public int Burst { get; init; }
    public float Rate { get; init; }

    /// <summary>How long new particles are added after the start. 0 means none, below 0 means without end.</summary>
    public float Lasts { get; init; }
    public float Life { get; init; } = 0.8f;

    /// <summary>The box about the middle in which particles begin.</summary>
    public float Width { get; init; }
    public float Height { get; init; }

    /// <summary>Whether particles begin anywhere in sight, as weather does. The rate is then for a screen of 750 x 1334.</summary>
    public bool IsEverywhere { get; init; }

    /// <summary>The direction in which particles fly (90 is up), and how far it varies.</summary>
    public float Direction { get; init; } = 90;
    public float Spread { get; init; } = 360;
    public float Speed { get; init; } = 120;

    /// <summary>Downward acceleration, and the part of its speed that a particle loses per second.</summary>
    public float Gravity { get; init; }
    public float Drag { get; init; }
    public float Spin { get; init; }

    /// <summary>The size at the start and at the end, relative to the picture's own.</summary>
    public float From { get; init; } = 1;
    public float To { get; init; }

    /// <summary>The part of its life after which a particle fades.</summary>
    public float Fades { get; init; } = 0.75f;

    /// <summary>How far particles sway sideways, as leaves and snow do.</summary>
    public float Sway { get; init; }

    /// <summary>How far a particle can get from the middle.</summary>
    internal float Reach =>
        MathF.Max(Width, Height) / 2 + (Speed * 1.4f + Gravity * Life / 2) * Life * 1.25f + MathF.Abs(Sway) + 130 * MathF.Max(From, To);
}
