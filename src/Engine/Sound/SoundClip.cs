using NVorbis;

namespace Vantry.Engine;

/// <summary>A sound. Short ones are decoded as a whole. Music would take too much memory for that, so it is decoded while its only voice plays.</summary>
public sealed class SoundClip
{
    private const float c_MaxWholeSeconds = 20;
    private const int c_MomentsPerRead = 4096;

    private VorbisReader? m_Reader;
    private float[] m_Part;
    private long m_Read;

    private SoundClip(byte[] ogg)
    {
        m_Reader = new VorbisReader(new MemoryStream(ogg), closeOnDispose: true);
        Channels = m_Reader.Channels;
        Rate = m_Reader.SampleRate;
        Total = m_Reader.TotalSamples;
        IsFullyDecoded = Seconds < c_MaxWholeSeconds;
        m_Part = new float[c_MomentsPerRead * Channels];
        Samples = new short[(IsFullyDecoded ? Total : c_MomentsPerRead * 2) * Channels];
    }

    /// <summary>The samples, with the values of all channels for one moment side by side.</summary>
    internal short[] Samples { get; private set; }

    internal int Channels { get; }
    internal int Rate { get; }

    /// <summary>Whether the whole clip is decoded, so that any number of voices can play it.</summary>
    internal bool IsFullyDecoded { get; }

    /// <summary>The clip's length in moments.</summary>
    internal long Total { get; }

    /// <summary>The number of decoded moments.</summary>
    internal int Length { get; private set; }

    public float Seconds => (float)Total / Rate;

    public static SoundClip Decode(byte[] ogg)
    {
        var clip = new SoundClip(ogg);
        if (clip.IsFullyDecoded)
        {
            while (clip.DecodeNext()) { }

            clip.m_Reader!.Dispose();
            clip.m_Reader = null;
            clip.m_Part = [];
        }

        return clip;
    }

    /// <summary>Decodes the moments that follow a position, up to the end. Those before it are dropped, and the position is adjusted.</summary>
    internal void DecodeAhead(ref double position, int moments, bool loops)
    {
        if (IsFullyDecoded || Length - (int)position >= moments)
        {
            return;
        }

        int past = Math.Min((int)position, Length);
        Samples.AsSpan(past * Channels, (Length - past) * Channels).CopyTo(Samples);
        position -= past;
        Length -= past;
        if (Samples.Length < (moments + c_MomentsPerRead) * Channels)
        {
            Samples = [.. Samples, .. new short[moments * Channels]];
        }

        try
        {
            while (Length < moments && (DecodeNext() || loops && Rewind() && DecodeNext())) { }
        }
        catch (Exception error)
            when (error is InvalidDataException or InvalidOperationException or IOException or ArgumentException or IndexOutOfRangeException
            )
        {
            Log.Warning($"A piece of music is damaged: {error.Message}");
            m_Read = Total;
        }
    }

    private bool Rewind()
    {
        m_Reader!.SeekTo(0);
        m_Read = 0;
        return true;
    }

    // Samples are limited to the clip's length, because the decoder may return a few more, which would be heard in loops.
    private bool DecodeNext()
    {
        int count = m_Reader!.ReadSamples(m_Part, 0, (int)Math.Min(c_MomentsPerRead, Total - m_Read) * Channels);
        for (int i = 0, at = Length * Channels; i < count; i++)
        {
            Samples[at + i] = (short)(Math.Clamp(m_Part[i], -1, 1) * short.MaxValue);
        }

        Length += count / Channels;
        m_Read += count / Channels;
        return count > 0;
    }
}
