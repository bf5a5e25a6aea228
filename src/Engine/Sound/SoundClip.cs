using NVorbis;

namespace Vantry.Engine;

/// <summary>A decoded sound: stereo samples at the mixer's rate.</summary>
public sealed class SoundClip
{
    private SoundClip(float[] samples) => Samples = samples;

    internal float[] Samples { get; }

    public float Seconds => Samples.Length / 2f / Mixer.Rate;

    public static SoundClip Decode(byte[] ogg)
    {
        using var reader = new VorbisReader(new MemoryStream(ogg), true);
        // The decoder may hand out a little more than there is, which would make loops stumble.
        int frames = (int)reader.TotalSamples, channels = reader.Channels;
        float[] raw = new float[frames * channels];
        int read = 0;
        while (read < raw.Length && reader.ReadSamples(raw, read, raw.Length - read) is var got and > 0)
        {
            read += got;
        }
        if (reader.SampleRate == Mixer.Rate && channels == 2)
        {
            return new SoundClip(raw);
        }
        double step = (double)reader.SampleRate / Mixer.Rate;
        float[] samples = new float[(int)(frames / step) * 2];
        for (int i = 0; i < samples.Length; i += 2)
        {
            double at = i / 2 * step;
            int first = Math.Min((int)at, frames - 1), next = Math.Min(first + 1, frames - 1);
            float part = (float)(at - first);
            for (int channel = 0; channel < 2; channel++)
            {
                int source = Math.Min(channel, channels - 1);
                samples[i + channel] = raw[first * channels + source] * (1 - part) + raw[next * channels + source] * part;
            }
        }
        return new SoundClip(samples);
    }
}
