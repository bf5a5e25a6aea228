using System.Numerics;

namespace Vantry.Engine;

/// <summary>How a sound is played.</summary>
public sealed record PlaySoundParams
{
    public bool Loop { get; init; }
    public int Priority { get; init; }
    public float VolumeInSoundGroup { get; init; } = 1;
    public float FadeInSeconds { get; init; }

    /// <summary>1 is as recorded; more is quicker and higher.</summary>
    public float Pitch { get; init; } = 1;

    /// <summary>0 is heard everywhere alike, 1 from where it is.</summary>
    public float SpatialBlend { get; init; }
    public float MaxDistance { get; init; } = 60;

    /// <summary>Music is made softer while it lasts.</summary>
    public bool Ducks { get; init; }
}

/// <summary>Plays sounds and music by asset path. Each gets a serial id, by which it is stopped, paused and resumed, also while it still loads.</summary>
public sealed class SoundComponent(ResourceComponent resources, bool isSilent = false) : FrameworkComponent
{
    private const int c_SameAtOnce = 3;
    private const double c_SameApart = 0.05;

    private readonly Mixer m_Mixer = new(isSilent);
    private readonly Dictionary<string, SoundGroup> m_Groups = [];
    private readonly Dictionary<int, Playing> m_Playing = [];
    private readonly Dictionary<string, SoundClip> m_Clips = [];
    private readonly Dictionary<string, double> m_LastStart = [];
    private readonly List<int> m_Over = [];
    private int m_SerialId;

    /// <summary>Where the listener is: the middle of the view, and half its width.</summary>
    public Func<(Vector2 Place, float Reach)> Ear { get; set; } = static () => (new Vector2(Camera.Main.Position.X, Camera.Main.Position.Y), Camera.Main.OrthographicSize);

    public SoundGroup AddSoundGroup(string name) => m_Groups[name] = new SoundGroup(name);
    public SoundGroup? GetSoundGroup(string name) => m_Groups.GetValueOrDefault(name);
    public bool IsPlaying(int serialId) => m_Playing.ContainsKey(serialId);

    public int PlaySound(string assetName, string groupName, PlaySoundParams how, Node? boundTo = null, Vector2? place = null)
    {
        var group = GetSoundGroup(groupName) ?? throw new ArgumentException($"There is no sound group '{groupName}'.");
        var playing = new Playing(assetName, group, how, boundTo, place);
        int serialId = ++m_SerialId;
        m_Playing.Add(serialId, playing);
        if (m_Clips.TryGetValue(assetName, out var clip))
        {
            Start(playing, clip);
            return serialId;
        }
        playing.Loading = resources.LoadBytes(assetName, bytes => Task.Run(() => SoundClip.Decode(bytes)).ContinueWith(task => MainThread.Post(() =>
        {
            if (task.IsFaulted)
            {
                Log.Warning($"{assetName} is no sound: {task.Exception!.InnerException!.Message}");
                playing.IsStopped = true;
                return;
            }
            m_Clips[assetName] = task.Result;
            if (!playing.IsStopped)
            {
                Start(playing, task.Result);
            }
        }), TaskScheduler.Default), message =>
        {
            Log.Warning($"{assetName} can't be played: {message}");
            playing.IsStopped = true;
        });
        return serialId;
    }

    public bool StopSound(int serialId, float fadeOutSeconds = 0.05f)
    {
        if (!m_Playing.Remove(serialId, out var playing))
        {
            return false;
        }
        playing.IsStopped = true;
        playing.Loading?.End();
        playing.Voice?.Stop(fadeOutSeconds);
        return true;
    }

    public void PauseSound(int serialId, float fadeOutSeconds = 0.05f) => m_Playing.GetValueOrDefault(serialId)?.Voice?.Pause(fadeOutSeconds);

    public void ResumeSound(int serialId, float fadeInSeconds = 0.05f) => m_Playing.GetValueOrDefault(serialId)?.Voice?.FadeIn(fadeInSeconds);

    public void StopAllSounds()
    {
        foreach (int serialId in m_Playing.Keys.ToArray())
        {
            StopSound(serialId);
        }
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        m_Mixer.Keep(realElapseSeconds);
        bool isDucked = false;
        foreach (var (serialId, playing) in m_Playing)
        {
            if (playing.IsStopped || playing.Voice?.IsOver == true)
            {
                m_Over.Add(serialId);
                continue;
            }
            isDucked |= playing.How.Ducks && playing.Voice != null;
            Place(playing);
        }
        foreach (int serialId in m_Over)
        {
            m_Playing.Remove(serialId);
        }
        m_Over.Clear();
        if (GetSoundGroup("Music") is { } music)
        {
            music.Ducking = isDucked ? MathF.Max(0.4f, music.Ducking - realElapseSeconds * 6) : MathF.Min(1, music.Ducking + realElapseSeconds);
        }
    }

    protected internal override void OnShutdown()
    {
        StopAllSounds();
        m_Mixer.Dispose();
    }

    private void Start(Playing playing, SoundClip clip)
    {
        // A crowd of the same sound would only be loud.
        int same = m_Playing.Values.Count(each => each.Voice is { IsOver: false } && each.AssetName == playing.AssetName);
        if (!playing.How.Loop && (same >= c_SameAtOnce || Clock.RealNow - m_LastStart.GetValueOrDefault(playing.AssetName, -1) < c_SameApart))
        {
            playing.IsStopped = true;
            return;
        }
        m_LastStart[playing.AssetName] = Clock.RealNow;
        playing.Voice = new Voice(clip, playing.Group) { Loops = playing.How.Loop, Volume = playing.How.VolumeInSoundGroup, Speed = playing.How.Pitch, Priority = playing.How.Priority };
        playing.Voice.FadeIn(playing.How.FadeInSeconds);
        Place(playing);
        m_Mixer.Add(playing.Voice);
    }

    private void Place(Playing playing)
    {
        if (playing.Voice is not { } voice || playing.How.SpatialBlend <= 0 || (playing.Where ?? Of(playing.BoundTo)) is not { } place)
        {
            return;
        }
        var (ear, reach) = Ear();
        var way = place - ear;
        float far = Math.Clamp((way.Length() - reach) / MathF.Max(1, playing.How.MaxDistance - reach), 0, 1);
        voice.Pan = Math.Clamp(way.X / (reach * 2), -0.7f, 0.7f) * playing.How.SpatialBlend;
        voice.Nearness = 1 - far * playing.How.SpatialBlend;
    }

    private static Vector2? Of(Node? node) => node is { IsDestroyed: false } ? new Vector2(node.Position.X, node.Position.Y) : null;

    private sealed class Playing(string assetName, SoundGroup group, PlaySoundParams how, Node? boundTo, Vector2? where)
    {
        public string AssetName => assetName;
        public SoundGroup Group => group;
        public PlaySoundParams How => how;
        public Node? BoundTo => boundTo;
        public Vector2? Where => where;
        public Owned? Loading;
        public Voice? Voice;
        public bool IsStopped;
    }
}
