namespace Vantry.Game;

/// <summary>Data that the caller of a timeline passes to its clips.</summary>
public sealed record TimelineData(string dialogText = "", string charIcon = "", bool showOnLeft = false);

/// <summary>Plays a timeline. Its clips move and change the child node that has the name of their track.</summary>
public sealed class PlayableDirector() : UINode("Director")
{
    private readonly List<BasePlayableBehaviour> m_Clips = [];
    private TimelineData? m_Data;

    public TimelineAsset? playableAsset { get; set; }
    public float Time { get; private set; }
    public bool IsPlaying { get; private set; }

    /// <summary>Raised when the timeline begins, and when it ends or is stopped.</summary>
    public event Action? Played,
        Stopped;

    /// <summary>Starts the timeline, or continues it after a pause.</summary>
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

    /// <summary>Passes data to all clips. This is also possible while they play.</summary>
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
        // The clips undo their changes in reverse order.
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
        m_Clips.ForEach(clip => clip.Evaluate(Time));
        if (playableAsset!.Tracks.TrueForAll(track => track.Clips.TrueForAll(clip => Time >= clip.Start + clip.Length)))
        {
            Stop();
        }
    }
}
