using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>Mixes all voices whenever the sound card needs more samples. Without a sound card, only the time of the voices goes on.</summary>
internal sealed unsafe class Mixer : IDisposable
{
    public const int Rate = 44100;

    private const int c_SamplesPerChannel = 512;
    private const float c_RetrySeconds = 2;
    private const int c_UsualVoices = 64;

    // Leaves room for several sounds at once. Peaks above the knee are compressed, and never reach the ceiling, which is 1 dB below the sound card's limit.
    private const float c_Headroom = 0.7f;
    private const float c_Knee = 0.7f;
    private const float c_Ceiling = 0.89f;

    // With room for all, because the thread of the sound card must not allocate.
    private readonly List<Voice> m_Voices = new(c_UsualVoices);

    // What has begun since the last samples. The main thread adds it here, so that it never waits until all voices are mixed.
    private readonly List<Voice> m_NewVoices = [];
    private readonly Lock m_Lock = new();
    private readonly float[] m_Buffer = new float[c_SamplesPerChannel * 2];
    private SDL_AudioStream* m_Stream;
    private GCHandle m_Self;
    private float m_SinceLastTry;

    public Mixer(bool isSilent)
    {
        if (isSilent)
        {
            return;
        }

        AlsaMessages.Silence();
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            Log.Info("There is no sound system; the game is silent.");
            return;
        }

        m_Self = GCHandle.Alloc(this);
        if (!Open())
        {
            Log.Info("There is no sound card; the game is silent until one comes.");
        }
    }

    public void Add(Voice voice)
    {
        lock (m_Lock)
        {
            m_NewVoices.Add(voice);
        }
    }

    /// <summary>Without a sound card, the main thread advances the voices, so that sounds still end on time.</summary>
    public void UpdateWithoutDevice(float seconds)
    {
        if (m_Stream == null && m_Self.IsAllocated)
        {
            m_SinceLastTry += seconds;
            TryOpenAgain();
        }

        if (m_Stream != null)
        {
            return;
        }

        TakeNewVoices();
        foreach (var voice in m_Voices)
        {
            voice.Skip((int)(Math.Min(seconds, 0.25f) * Rate));
        }

        m_Voices.RemoveAll(static voice => voice.IsOver);
    }

    public void Dispose()
    {
        if (m_Stream != null)
        {
            SDL_DestroyAudioStream(m_Stream);
        }

        if (m_Self.IsAllocated)
        {
            m_Self.Free();
        }
    }

    private void TryOpenAgain()
    {
        if (m_SinceLastTry <= c_RetrySeconds)
        {
            return;
        }

        m_SinceLastTry = 0;
        if (Open())
        {
            Log.Info("A sound card has come.");
        }
    }

    private bool Open()
    {
        var format = new SDL_AudioSpec
        {
            format = SDL_AudioFormat.SDL_AUDIO_F32LE,
            channels = 2,
            freq = Rate,
        };
        m_Stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, GCHandle.ToIntPtr(m_Self));
        return m_Stream != null && SDL_ResumeAudioStreamDevice(m_Stream);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint self, SDL_AudioStream* stream, int neededBytes, int total)
    {
        var mixer = (Mixer)GCHandle.FromIntPtr(self).Target!;
        fixed (float* samples = mixer.m_Buffer)
        {
            for (; neededBytes > 0; neededBytes -= mixer.m_Buffer.Length * sizeof(float))
            {
                mixer.Mix(mixer.m_Buffer);
                SDL_PutAudioStreamData(stream, (nint)samples, mixer.m_Buffer.Length * sizeof(float));
            }
        }
    }

    internal void Mix(Span<float> output)
    {
        output.Clear();
        TakeNewVoices();
        foreach (var voice in m_Voices)
        {
            voice.Mix(output);
        }

        m_Voices.RemoveAll(static voice => voice.IsOver);
        foreach (ref float x in output)
        {
            x = Limit(x * c_Headroom);
        }
    }

    private void TakeNewVoices()
    {
        lock (m_Lock)
        {
            m_Voices.AddRange(m_NewVoices);
            m_NewVoices.Clear();
        }
    }

    // Cutting peaks off would distort the sound.
    private static float Limit(float x)
    {
        const float room = c_Ceiling - c_Knee;
        float size = MathF.Abs(x);
        return size <= c_Knee ? x : MathF.CopySign(c_Knee + room * MathF.Tanh((size - c_Knee) / room), x);
    }
}
