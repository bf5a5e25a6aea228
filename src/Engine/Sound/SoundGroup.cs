namespace Vantry.Engine;

/// <summary>Sounds that are muted and made louder together.</summary>
/// <param name="most">How many of them are heard at once; then the least important gives way.</param>
public sealed class SoundGroup(string name, int most)
{
    public string Name => name;
    public int Most => most;
    public bool Mute { get; set; }
    public float Volume { get; set; } = 1;

    /// <summary>Made softer for a moment while something more important sounds.</summary>
    internal float Ducking = 1;

    internal float Loudness => Mute ? 0 : Volume * Ducking;
}
