namespace Vantry.Engine;

/// <summary>A recipe for particles. Lengths are pixels, angles degrees, times seconds.</summary>
public sealed record EffectData(string Name)
{
    /// <summary>Pictures to choose from, such as "Particle/star".</summary>
    public string[] Pictures { get; init; } = ["Particle/spark"];
    public SKColor[] Colors { get; init; } = [SKColors.White];

    /// <summary>Other effects that play along, behind it.</summary>
    public string[] With { get; init; } = [];

    /// <summary>When it begins.</summary>
    public float Delay { get; init; }

    /// <summary>How many at once, and how many more each second while it lasts.</summary>
    public int Burst { get; init; }
    public float Rate { get; init; }

    /// <summary>How long new ones come; 0 leaves it at the burst, below 0 never ends.</summary>
    public float Lasts { get; init; }
    public float Life { get; init; } = 0.8f;

    /// <summary>Where they begin: a box about the middle.</summary>
    public float Width { get; init; }
    public float Height { get; init; }

    /// <summary>They come anywhere in sight instead, as weather does; the rate is for a screen of 750 x 1334.</summary>
    public bool IsEverywhere { get; init; }

    /// <summary>Which way they go, 90 is up, and how far that differs.</summary>
    public float Direction { get; init; } = 90;
    public float Spread { get; init; } = 360;
    public float Speed { get; init; } = 120;

    /// <summary>Downward pull, and how much of its speed each loses in a second.</summary>
    public float Gravity { get; init; }
    public float Drag { get; init; }
    public float Spin { get; init; }

    /// <summary>Size at birth and at the end, as parts of the picture's own.</summary>
    public float From { get; init; } = 1;
    public float To { get; init; }

    /// <summary>The part of its life after which it fades.</summary>
    public float Fades { get; init; } = 0.75f;

    /// <summary>Waves across its way: leaves, snow.</summary>
    public float Sway { get; init; }

    /// <summary>How far one can get from the middle.</summary>
    internal float Reach => MathF.Max(Width, Height) / 2 + (Speed * 1.4f + Gravity * Life / 2) * Life * 1.25f + MathF.Abs(Sway) + 130 * MathF.Max(From, To);
}
