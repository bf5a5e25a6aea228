using SDL;
using static SDL.SDL3;

namespace Vantry.Engine;

/// <summary>Adds up all voices on a thread of its own and hands the sum to the sound card. Without one it keeps time in silence.</summary>
internal sealed unsafe class Mixer : IDisposable
{
    public const int Rate = 44100;

    private const int c_Chunk = 512, c_Ahead = c_Chunk * 3 * 2 * sizeof(float);

    private readonly List<Voice> m_Voices = [];
    private readonly Lock m_Lock = new();
    private readonly float[] m_Buffer = new float[c_Chunk * 2];
    private readonly Thread? m_Thread;
    private readonly SDL_AudioStream* m_Stream;
    private volatile bool m_IsOver;

    public Mixer(bool isSilent)
    {
        if (isSilent || !SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            return;
        }
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = Rate };
        m_Stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0);
        if (m_Stream == null)
        {
            Log.Info("There is no sound card; the game is silent.");
            return;
        }
        SDL_ResumeAudioStreamDevice(m_Stream);
        m_Thread = new Thread(Run) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.AboveNormal };
        m_Thread.Start();
    }

    public void Add(Voice voice)
    {
        lock (m_Lock)
        {
            m_Voices.Add(voice);
        }
    }

    /// <summary>Without a sound card the main thread moves the voices on, so that sounds end when they should.</summary>
    public void Keep(float seconds)
    {
        if (m_Thread != null)
        {
            return;
        }
        for (int frames = (int)(Math.Min(seconds, 0.25f) * Rate); frames > 0; frames -= c_Chunk)
        {
            Mix();
        }
    }

    public void Dispose()
    {
        m_IsOver = true;
        m_Thread?.Join();
        if (m_Stream != null)
        {
            SDL_DestroyAudioStream(m_Stream);
        }
    }

    private void Run()
    {
        while (!m_IsOver)
        {
            if (SDL_GetAudioStreamQueued(m_Stream) >= c_Ahead)
            {
                Thread.Sleep(4);
                continue;
            }
            Mix();
            fixed (float* samples = m_Buffer)
            {
                SDL_PutAudioStreamData(m_Stream, (nint)samples, m_Buffer.Length * sizeof(float));
            }
        }
    }

    private void Mix()
    {
        Array.Clear(m_Buffer);
        lock (m_Lock)
        {
            foreach (var voice in m_Voices)
            {
                voice.Mix(m_Buffer);
            }
            m_Voices.RemoveAll(static voice => voice.IsOver);
        }
        // Many sounds together may pass the limit: they are bent, not cut.
        for (int i = 0; i < m_Buffer.Length; i++)
        {
            float x = m_Buffer[i], size = MathF.Abs(x);
            m_Buffer[i] = size <= 0.7f ? x : MathF.CopySign(0.7f + 0.3f * MathF.Tanh((size - 0.7f) / 0.3f), x);
        }
    }
}
