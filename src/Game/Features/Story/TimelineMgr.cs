/*
 * Keeps the loaded cutscenes in a dictionary from name to director. Loading gives the director its
 * asset and registers it, and playing goes through that entry. When the director stops, a handler
 * added while loading raises OnTimelineFinish and unloads the entry, so a cutscene must be loaded
 * again for another run. PlaySceneTimeline works without the dictionary and leaves the asset in
 * place, so a form can repeat its timeline.
 */
namespace Vantry.Game;

/// <summary>Plays cutscenes by name, and tells listeners when they begin and end.</summary>
public sealed class TimelineMgr : SingLeton<TimelineMgr>
{
    private readonly Dictionary<string, PlayableDirector> _timelineDict = [];

    public event Action<string>? OnTimelineStart,
        OnTimelineFinish;

    /// <summary>
    /// A director that is null or has no asset gives false, since null never equals a name that is
    /// not empty.
    /// </summary>
    public static bool HasTimelineAsset(string timelineFileName, PlayableDirector? targetDirector) =>
        timelineFileName != "" && targetDirector?.playableAsset?.Name == timelineFileName;

    /// <summary>Loads the timeline, if the director has none yet.</summary>
    public bool LoadTimelineByFileName(string timelineFileName, PlayableDirector? targetDirector)
    {
        if (targetDirector == null || timelineFileName == "")
        {
            return false;
        }

        // The table is only read for a director without an asset.
        targetDirector.playableAsset ??= GameEntry.ConfigTable.Tables.DTTimeline.GetOrDefault(timelineFileName);
        if (targetDirector.playableAsset == null)
        {
            Log.Error("未找到Timeline：" + timelineFileName);
            return false;
        }

        UnloadTimeline(timelineFileName);
        targetDirector.ActiveSelf = true;
        _timelineDict[timelineFileName] = targetDirector;
        SubscribeOnce(
            targetDirector,
            null,
            () =>
            {
                // UnloadTimeline removes the entry before it stops the director. This test then
                // fails, so unloading from outside raises no OnTimelineFinish and does not unload
                // twice.
                if (_timelineDict.GetValueOrDefault(timelineFileName) == targetDirector)
                {
                    OnTimelineFinish?.Invoke(timelineFileName);
                    UnloadTimeline(timelineFileName);
                }
            }
        );
        Log.Info("加载成功：" + timelineFileName);
        return true;
    }

    public bool LoadTimelineWithData(string timelineName, PlayableDirector? director, TimelineData data)
    {
        // The director has no clips yet at this point. It keeps the data, and its Play passes them
        // to the clips it creates.
        bool isLoaded = LoadTimelineByFileName(timelineName, director);
        ApplyDataToTracks(timelineName, data);
        return isLoaded;
    }

    public void ApplyDataToTracks(string timelineName, TimelineData data) =>
        _timelineDict.GetValueOrDefault(timelineName)?.Initialize(data);

    public void RefreshTrackData(string timelineName, TimelineData newData) => ApplyDataToTracks(timelineName, newData);

    public void Play(string timelineName)
    {
        if (_timelineDict.TryGetValue(timelineName, out var director))
        {
            director.Play();
            // Raised after the director has started, so the onStart of PlayTimeline comes first.
            // Resume calls the director directly and does not raise it.
            OnTimelineStart?.Invoke(timelineName);
        }
    }

    /// <summary>Plays a loaded timeline. The callbacks apply only to this run.</summary>
    public bool PlayTimeline(
        string timelineFileName,
        PlayableDirector targetDirector,
        Action<string>? onStart = null,
        Action<string>? onFinish = null
    )
    {
        if (!HasTimelineAsset(timelineFileName, targetDirector))
        {
            return false;
        }

        if (_timelineDict.ContainsKey(timelineFileName))
        {
            // Must come before Play, which raises Played before it returns. The handler from
            // loading was added earlier, so at the end OnTimelineFinish and the unloading come
            // before onFinish.
            SubscribeOnce(
                targetDirector,
                onStart == null ? null : () => onStart(timelineFileName),
                () => onFinish?.Invoke(timelineFileName)
            );
            Play(timelineFileName);
        }

        // True means that the director holds this asset; nothing starts if the name is not loaded.
        return true;
    }

    public bool PlayTimelineWithData(
        string timelineName,
        PlayableDirector director,
        TimelineData data,
        Action<string>? onStart = null,
        Action<string>? onFinish = null
    ) => LoadTimelineWithData(timelineName, director, data) && PlayTimeline(timelineName, director, onStart, onFinish);

    /// <summary>Plays a timeline that is already part of a form from its beginning, and hides it afterwards.</summary>
    public static void PlaySceneTimeline(
        string timelineFileName,
        PlayableDirector? director,
        TimelineData data,
        Action<string>? onStart = null,
        Action<string>? onFinish = null
    )
    {
        if (!HasTimelineAsset(timelineFileName, director))
        {
            return;
        }

        // Ends an earlier run first, so that its clips are undone, its callbacks run before the
        // new ones are added, and Play starts at time 0.
        director!.Stop();
        SubscribeOnce(
            director,
            () => onStart?.Invoke(timelineFileName),
            () =>
            {
                onFinish?.Invoke(timelineFileName);
                director.ActiveSelf = false;
            }
        );
        director.ActiveSelf = true;
        director.Initialize(data);
        director.Play();
    }

    public void Pause(string timelineName) => _timelineDict.GetValueOrDefault(timelineName)?.Pause();

    public void Resume(string timelineName) => _timelineDict.GetValueOrDefault(timelineName)?.Play();

    public void Stop(string timelineName) => _timelineDict.GetValueOrDefault(timelineName)?.Stop();

    public void UnloadTimeline(string timelineName)
    {
        if (_timelineDict.Remove(timelineName, out var director))
        {
            // After a normal end the director is already stopped and has no clips, so this call
            // returns at once.
            director.Stop();
            director.playableAsset = null;
        }
    }

    // The handlers are removed when the timeline has ended.
    private static void SubscribeOnce(PlayableDirector director, Action? played, Action stopped)
    {
        // Adding null leaves the event unchanged, so a caller may omit this handler.
        director.Played += played;
        director.Stopped += End;

        void End()
        {
            // Both handlers are removed before the callback runs, so the callback can start a new
            // run without being called again for it.
            director.Played -= played;
            director.Stopped -= End;
            stopped();
        }
    }
}
