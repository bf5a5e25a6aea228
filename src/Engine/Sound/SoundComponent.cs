using System.Numerics;

namespace Vantry.Engine;

/// <summary>Plays sounds and music by asset path. Each gets a serial id, by which it can be stopped, paused and resumed, even while it loads.</summary>
public sealed class SoundComponent(ResourceComponent resources, bool isSilent = false) : FrameworkComponent
{
    private const float c_FadeSeconds = 0.05f;

    // What ends at once ends with a click.
    private const float c_MinFadeSeconds = 0.03f;
    private const int c_MaxSameSounds = 3;
    private const double c_MinRepeatSeconds = 0.1;

    private readonly Mixer m_Mixer = new(isSilent);
    private readonly Dictionary<string, SoundGroup> m_Groups = [];
    private readonly Dictionary<int, Playing> m_Playing = [];
    private readonly Dictionary<string, SoundClip> m_Clips = [];
    private readonly Dictionary<string, double> m_LastStart = [];
    private readonly HashSet<string> m_Missing = [];
    private readonly List<int> m_Over = [];
    private int m_SerialId;

    /// <summary>The paths of all sounds that were heard since the program has started.</summary>
    internal IEnumerable<string> PlayedSounds => m_LastStart.Keys;

    public SoundGroup AddSoundGroup(string name, int maxSounds = 16)
    {
        var group = new SoundGroup(maxSounds);
        m_Groups[name] = group;
        return group;
    }

    public SoundGroup? GetSoundGroup(string name) => m_Groups.GetValueOrDefault(name);

    internal string? GetAssetName(int serialId) => m_Playing.GetValueOrDefault(serialId)?.AssetName;

    public bool IsPlaying(int serialId) => m_Playing.ContainsKey(serialId);

    /// <summary>Whether a sound began just now, so that the same again would only be louder.</summary>
    public bool HasJustBegun(string assetName) => Clock.RealNow - m_LastStart.GetValueOrDefault(assetName, -1) < c_MinRepeatSeconds;

    /// <summary>A sound that is bound to a node is heard from there. If it loops, it also ends with the node.</summary>
    public int PlaySound(string assetName, string groupName, PlaySoundParams playParams, Node? boundTo = null, Vector2? place = null)
    {
        var group = GetSoundGroup(groupName) ?? throw new ArgumentException($"There is no sound group '{groupName}'.");
        var playing = new Playing(assetName, group, playParams, boundTo) { Place = place };
        m_Playing.Add(++m_SerialId, playing);
        if (m_Clips.TryGetValue(assetName, out var known))
        {
            Start(playing, known);
        }
        else
        {
            playing.Loading = resources.LoadAsset<SoundClip>(
                assetName,
                0,
                clip => OnLoaded(playing, clip),
                message =>
                {
                    if (m_Missing.Add(assetName))
                    {
                        Log.Warning($"{assetName} can't be played: {message}");
                    }

                    playing.IsStopped = true;
                }
            );
        }

        return m_SerialId;
    }

    public bool StopSound(int serialId, float fadeOutSeconds = c_FadeSeconds)
    {
        if (!m_Playing.Remove(serialId, out var playing))
        {
            return false;
        }

        playing.Loading?.End();
        playing.Voice?.Stop(MathF.Max(fadeOutSeconds, c_MinFadeSeconds));
        return true;
    }

    public void PauseSound(int serialId, float fadeOutSeconds = c_FadeSeconds)
    {
        if (m_Playing.TryGetValue(serialId, out var playing))
        {
            playing.IsPaused = true;
            playing.Voice?.Pause(MathF.Max(fadeOutSeconds, c_MinFadeSeconds));
        }
    }

    public void ResumeSound(int serialId, float fadeInSeconds = c_FadeSeconds)
    {
        if (m_Playing.TryGetValue(serialId, out var playing))
        {
            playing.IsPaused = false;
            playing.Voice?.Resume(fadeInSeconds);
        }
    }

    public void StopAllSounds()
    {
        foreach (int serialId in m_Playing.Keys.ToArray())
        {
            StopSound(serialId);
        }
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        m_Mixer.UpdateWithoutDevice(realElapseSeconds);
        bool isDucked = false;
        foreach (var (serialId, playing) in m_Playing)
        {
            if (playing.IsStopped || playing.Voice?.IsOver == true || playing is { Params.Loop: true, BoundTo.Active: false })
            {
                m_Over.Add(serialId);
                continue;
            }

            isDucked |= playing.Params.Ducks && playing is { Voice: not null, Group.Mute: false };
            UpdatePan(playing);
        }

        foreach (int serialId in m_Over)
        {
            StopSound(serialId);
        }

        m_Over.Clear();
        if (GetSoundGroup("Music") is { } music)
        {
            music.Ducking = isDucked
                ? MathF.Max(0.4f, music.Ducking - realElapseSeconds * 6)
                : MathF.Min(1, music.Ducking + realElapseSeconds);
        }
    }

    protected internal override void OnShutdown()
    {
        StopAllSounds();
        m_Mixer.Dispose();
    }

    private void OnLoaded(Playing playing, SoundClip clip)
    {
        if (clip.IsFullyDecoded)
        {
            m_Clips[playing.AssetName] = clip;
        }

        Start(playing, clip);
    }

    private void Start(Playing playing, SoundClip clip)
    {
        var playParams = playing.Params;
        if ((!playParams.Loop && HasJustBegun(playing.AssetName)) || !TryMakeRoomAmongSame(playing) || !TryMakeRoom(playing))
        {
            playing.IsStopped = true;
            return;
        }

        m_LastStart[playing.AssetName] = Clock.RealNow;
        playing.Voice = new Voice(clip, playing.Group)
        {
            Loops = playParams.Loop,
            Volume = playParams.VolumeInSoundGroup,
            Speed = playParams.Pitch,
        };
        playing.Voice.Start(playParams.FadeInSeconds);
        if (playing.IsPaused)
        {
            playing.Voice.Pause(0);
        }

        UpdatePan(playing);
        m_Mixer.Add(playing.Voice);
    }

    // The same sound many times at once would only be louder. Of those that loop, the newest are heard, because the player has just caused them.
    private bool TryMakeRoomAmongSame(Playing newcomer)
    {
        int[] same =
        [
            .. m_Playing
                .Where(other => other.Value.Voice != null && other.Value.AssetName == newcomer.AssetName)
                .Select(static other => other.Key),
        ];
        return same.Length < c_MaxSameSounds || newcomer.Params.Loop && StopSound(same.Min());
    }

    private bool TryMakeRoom(Playing newcomer)
    {
        var others = m_Playing.Where(other => other.Value.Group == newcomer.Group && other.Value.Voice != null).ToArray();
        if (others.Length < newcomer.Group.MaxSounds)
        {
            return true;
        }

        // Of sounds with the same priority, the oldest is stopped.
        var leastImportant = others.MinBy(static other => (other.Value.Params.Priority, other.Key));
        return leastImportant.Value.Params.Priority <= newcomer.Params.Priority && StopSound(leastImportant.Key);
    }

    private static void UpdatePan(Playing playing)
    {
        if (playing.BoundTo is { Active: true } node)
        {
            playing.Place = new Vector2(node.Position.X, node.Position.Y);
        }

        if (playing.Voice is not { } voice || playing.Params.SpatialBlend <= 0 || playing.Place is not { } place)
        {
            return;
        }

        (voice.Pan, voice.Nearness) = PanAndNearnessOf(place, Camera.Main.View, playing.Params);
    }

    /// <summary>From which side and how loudly a place is heard. The listener is in the middle of the view, and everything in sight is heard at full volume.</summary>
    internal static (float Pan, float Nearness) PanAndNearnessOf(Vector2 place, SKRect view, PlaySoundParams playParams)
    {
        float reach = view.Width / 2;
        var offset = place - new Vector2(view.MidX, view.MidY);
        float far = Math.Clamp((offset.Length() - reach) / MathF.Max(1, playParams.MaxDistance - reach), 0, 1);
        return (Math.Clamp(offset.X / (reach * 2), -0.7f, 0.7f) * playParams.SpatialBlend, 1 - far * playParams.SpatialBlend);
    }

    private sealed class Playing(string assetName, SoundGroup group, PlaySoundParams playParams, Node? boundTo)
    {
        public string AssetName => assetName;
        public SoundGroup Group => group;
        public PlaySoundParams Params => playParams;
        public Node? BoundTo => boundTo;
        public Vector2? Place;
        public Owned? Loading;
        public Voice? Voice;
        public bool IsPaused;
        public bool IsStopped;
    }
}
