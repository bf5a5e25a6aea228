/*
 * Keeps track of the scenes that are loading or loaded, by asset name, and announces the course of
 * each load through events taken from a pool. LoadScene clears away a scene of the same name,
 * fires an Update event and passes the work to the templates. Their callback then either moves the
 * name from loading to loaded and puts the node below the world's root, or reports the failure.
 */
namespace Vantry.Engine;

public enum SceneEvent : byte
{
    Success,
    Failure,
    Update,
}

public sealed class LoadSceneEventArgs : GameEventArgs
{
    public static readonly int EventId = EventIds.Next();

    public override int Id => EventId;
    public SceneEvent What { get; private set; }
    public string SceneAssetName { get; private set; } = "";
    public float Progress { get; private set; }
    public string ErrorMessage { get; private set; } = "";
    public object? UserData { get; private set; }

    internal static LoadSceneEventArgs Create(SceneEvent what, string sceneAssetName, float progress, string errorMessage, object? userData)
    {
        var args = ReferencePool.Acquire<LoadSceneEventArgs>();
        args.What = what;
        args.SceneAssetName = sceneAssetName;
        args.Progress = progress;
        args.ErrorMessage = errorMessage;
        args.UserData = userData;
        return args;
    }

    public override void Clear()
    {
        // The default is Success, the enum's first value, so What means nothing until Create has
        // set it.
        What = default;
        SceneAssetName = "";
        Progress = 0;
        ErrorMessage = "";
        UserData = null;
    }
}

/// <summary>Loads and unloads scenes. A scene is the backdrop of a place and the limits of its cameras, built by a template below the map's root.</summary>
public sealed class SceneComponent(TemplateComponent templates, EventPool events) : FrameworkComponent
{
    private readonly Dictionary<string, Owned> m_Loading = [];
    private readonly List<(string Name, Node Node)> m_Loaded = [];

    public string[] LoadedSceneAssetNames => [.. m_Loaded.Select(static scene => scene.Name)];

    public void LoadScene(string sceneAssetName, int priority = 0, object? userData = null)
    {
        // Keeps a name from being loaded twice: a pending request is ended, and a scene that
        // already stands is destroyed before its successor is requested.
        UnloadScene(sceneAssetName);
        events.Fire(this, LoadSceneEventArgs.Create(SceneEvent.Update, sceneAssetName, 0.5f, "", userData));
        // The entry is stored after Load has returned, so the callbacks must run later than that.
        // One that ran inside Load would find nothing to remove, and the finished request would
        // stay in m_Loading.
        m_Loading[sceneAssetName] = templates.Load(
            sceneAssetName,
            priority,
            node =>
            {
                m_Loading.Remove(sceneAssetName);
                m_Loaded.Add((sceneAssetName, Roots.World.Add(node)));
                events.Fire(this, LoadSceneEventArgs.Create(SceneEvent.Success, sceneAssetName, 1, "", userData));
            },
            message =>
            {
                m_Loading.Remove(sceneAssetName);
                events.Fire(this, LoadSceneEventArgs.Create(SceneEvent.Failure, sceneAssetName, 0, message, userData));
            }
        );
    }

    /// <summary>Removes a scene. If it is still loading, it never appears.</summary>
    public void UnloadScene(string sceneAssetName)
    {
        if (m_Loading.Remove(sceneAssetName, out var loading))
        {
            loading.End();
        }

        int index = m_Loaded.FindIndex(scene => scene.Name == sceneAssetName);
        // The index is -1 for a name that isn't loaded, so unloading an unknown scene does
        // nothing.
        if (index >= 0)
        {
            m_Loaded[index].Node.Destroy();
            m_Loaded.RemoveAt(index);
        }
    }
}
