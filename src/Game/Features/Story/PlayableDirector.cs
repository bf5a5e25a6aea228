namespace Vantry.Game;

/// <summary>What whoever plays a timeline may hand to its clips.</summary>
public sealed record TimelineData(string dialogText = "", string charIcon = "", bool showOnLeft = false);

/// <summary>Plays a timeline. Its children are what the clips move and change: each belongs to the track of its name.</summary>
public sealed class PlayableDirector() : UINode("Director")
{
    private readonly List<BasePlayableBehaviour> m_Clips = [];
    private TimelineData? m_Data;

    public TimelineAsset? playableAsset { get; set; }
    public float Time { get; private set; }
    public bool IsPlaying { get; private set; }

    /// <summary>It began, and it ended by itself or was stopped.</summary>
    public event Action? Played, Stopped;

    /// <summary>From the beginning, or on from a break.</summary>
    public void Play()
    {
        if (playableAsset == null || IsPlaying)
        {
            return;
        }
        IsPlaying = true;
        if (m_Clips.Count > 0)
        {
            return;
        }
        Time = 0;
        foreach (var track in playableAsset.Tracks)
        {
            if (Children.FirstOrDefault(child => child.Name == track.Name) is UINode target)
            {
                m_Clips.AddRange(track.Clips.Select(clip => BasePlayableBehaviour.Create(clip, target)));
            }
        }
        if (m_Data != null)
        {
            Initialize(m_Data);
        }
        Played?.Invoke();
    }

    /// <summary>Hands something to all clips, also while they play.</summary>
    public void Initialize(TimelineData data)
    {
        m_Data = data;
        m_Clips.ForEach(clip => clip.Initialize(data));
    }

    public void Pause() => IsPlaying = false;

    public void Stop()
    {
        if (!IsPlaying && m_Clips.Count == 0)
        {
            return;
        }
        IsPlaying = false;
        // Whatever was moved goes back the way it came.
        foreach (var clip in Enumerable.Reverse(m_Clips))
        {
            clip.Leave(false);
            clip.OnPlayableDestroy();
        }
        m_Clips.Clear();
        Stopped?.Invoke();
    }

    protected override void OnEnable() => Scope.EachFrame(Step);

    private void Step()
    {
        if (!IsPlaying)
        {
            return;
        }
        Time += Clock.Delta;
        m_Clips.ForEach(clip => clip.Go(Time));
        if (playableAsset!.Tracks.TrueForAll(track => track.Clips.TrueForAll(clip => Time >= clip.Start + clip.Length)))
        {
            Stop();
        }
    }
}
