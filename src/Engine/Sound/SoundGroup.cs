namespace Vantry.Engine;

/// <summary>Sounds that share a volume and are muted together.</summary>
/// <param name="maxSounds">The most sounds that play at once. A further one replaces the least important.</param>
public sealed class SoundGroup(int maxSounds)
{
    public int MaxSounds => maxSounds;
    public bool Mute { get; set; }
    public float Volume { get; set; } = 1;

    /// <summary>The factor by which the group is quieter while a more important sound plays.</summary>
    internal float Ducking = 1;

    internal float Loudness => Mute ? 0 : Volume * Ducking;
}
