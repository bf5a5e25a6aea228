namespace Vantry.Engine;

/// <summary>Sounds that are muted and made louder together.</summary>
public sealed class SoundGroup(string name)
{
    public string Name => name;
    public bool Mute { get; set; }
    public float Volume { get; set; } = 1;

    /// <summary>Made softer for a moment while something more important sounds.</summary>
    internal float Ducking = 1;

    internal float Loudness => Mute ? 0 : Volume * Ducking;
}
