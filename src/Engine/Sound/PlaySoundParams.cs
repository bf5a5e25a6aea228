namespace Vantry.Engine;

/// <summary>How a sound is played.</summary>
public sealed record PlaySoundParams
{
    public bool Loop { get; init; }

    /// <summary>If its group is full, a sound replaces one of the same or a lower priority.</summary>
    public int Priority { get; init; }
    public float VolumeInSoundGroup { get; init; } = 1;
    public float FadeInSeconds { get; init; }

    /// <summary>1 is as recorded. Higher values are faster and higher.</summary>
    public float Pitch { get; init; } = 1;

    /// <summary>0 is heard equally everywhere, 1 only from where the sound is.</summary>
    public float SpatialBlend { get; init; }

    /// <summary>The distance from which the sound can't be heard, in world units.</summary>
    public float MaxDistance { get; init; } = 60;

    /// <summary>Whether music is quieter while the sound plays.</summary>
    public bool Ducks { get; init; }
}
