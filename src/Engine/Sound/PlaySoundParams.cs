namespace Vantry.Engine;

/// <summary>How a sound is played.</summary>
public sealed record PlaySoundParams
{
    public bool Loop { get; init; }

    /// <summary>In a full group a sound makes room for one that is as important or more.</summary>
    public int Priority { get; init; }
    public float VolumeInSoundGroup { get; init; } = 1;
    public float FadeInSeconds { get; init; }

    /// <summary>1 is as recorded; more is quicker and higher.</summary>
    public float Pitch { get; init; } = 1;

    /// <summary>0 is heard everywhere alike, 1 from where it is.</summary>
    public float SpatialBlend { get; init; }

    /// <summary>Where it can no longer be heard, in world units.</summary>
    public float MaxDistance { get; init; } = 60;

    /// <summary>Music is made softer while it lasts.</summary>
    public bool Ducks { get; init; }
}
