using NVorbis;

namespace Vantry.Engine;

/// <summary>A decoded sound.</summary>
public sealed class SoundClip
{
    private SoundClip(short[] samples, int channels, int rate) => (Samples, Channels, Rate) = (samples, channels, rate);

    /// <summary>One value for each channel, then the next moment.</summary>
    internal short[] Samples { get; }

    internal int Channels { get; }
    internal int Rate { get; }
    internal int Length => Samples.Length / Channels;

    public float Seconds => (float)Length / Rate;

    public static SoundClip Decode(byte[] ogg)
    {
        using var reader = new VorbisReader(new MemoryStream(ogg), true);
        // The decoder may hand out a little more than there is, which would make loops stumble.
        short[] samples = new short[reader.TotalSamples * reader.Channels];
        float[] part = new float[8192];
        for (int at = 0, count; at < samples.Length && (count = reader.ReadSamples(part, 0, Math.Min(part.Length, samples.Length - at))) > 0; at += count)
        {
            for (int i = 0; i < count; i++)
            {
                samples[at + i] = (short)(Math.Clamp(part[i], -1, 1) * short.MaxValue);
            }
        }
        return new SoundClip(samples, reader.Channels, reader.SampleRate);
    }
}
