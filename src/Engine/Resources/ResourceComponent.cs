using System.Text;

namespace Vantry.Engine;

public enum ResourceMode : byte
{
    Unspecified,
    Package,
    Updatable,
    UpdatableWhilePlaying,
    /// <summary>Everything comes from a server at start; what was fetched before and hasn't changed is kept.</summary>
    Cdn
}

/// <summary>
/// Files of the game by their asset paths: texts, pictures, sounds. Every question is answered exactly once, in a later frame, by success or
/// failure; ending the question takes it back.
/// </summary>
public sealed class ResourceComponent : FrameworkComponent
{
    private readonly Queue<Question> m_Answers = [];
    private readonly Lock m_Lock = new();
    private IResourceStore m_Store = new FolderStore("");

    public override FrameStep Step => FrameStep.Arrivals;

    public ResourceMode Mode { get; set; } = ResourceMode.Cdn;

    /// <summary>Developers read the files of their checkout and change them while the game runs.</summary>
    public bool EditorResourceMode { get; set; }

    /// <summary>Which of the variants made for a language is used, such as "zh-cn".</summary>
    public string CurrentVariant { get; set; } = "";

    /// <summary>The address below which a server keeps the lists and files.</summary>
    public string UpdatePrefixUri { get; set; } = "";

    /// <summary>Reads from a folder from now on.</summary>
    public void ReadFrom(string folder) => m_Store = new FolderStore(folder);

    /// <summary>Reads the lists below <see cref="UpdatePrefixUri"/> and fetches what is missing here. Errors are only logged, and it is tried again.</summary>
    public void InitCdnResources(Action onComplete, Action<float, string>? onProgress = null)
    {
        var store = new CdnStore(UpdatePrefixUri, Path.Combine(DataFolder.Root, "resources"));
        _ = store.Fetch(
            (part, text) => MainThread.Post(() => onProgress?.Invoke(part, text)),
            () => MainThread.Post(() =>
            {
                m_Store = store;
                onComplete();
            }));
    }

    public bool Has(string path) => m_Store.Has(path);

    /// <summary>The file now, for those who can't wait; null when there is none.</summary>
    public byte[]? Read(string path) => m_Store.Read(path);

    public Owned LoadBytes(string path, Action<byte[]> onLoaded, Action<string>? onFailed = null, int priority = 0)
    {
        var question = new Question(path, onLoaded, onFailed ?? (message => Log.Warning($"{path}: {message}")));
        // Reading is quick; it happens beside the frame, and the answers come in the order of asking within a priority.
        Task.Run(() =>
        {
            try
            {
                question.Bytes = m_Store.Read(path);
            }
            catch (IOException error)
            {
                question.Error = error.Message;
            }
            lock (m_Lock)
            {
                m_Answers.Enqueue(question);
            }
        });
        return question;
    }

    public Owned LoadText(string path, Action<string> onLoaded, Action<string>? onFailed = null, int priority = 0) =>
        LoadBytes(path, bytes => onLoaded(Encoding.UTF8.GetString(bytes)), onFailed, priority);

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        int count;
        lock (m_Lock)
        {
            count = m_Answers.Count;
        }
        for (; count > 0; count--)
        {
            Question question;
            lock (m_Lock)
            {
                question = m_Answers.Dequeue();
            }
            if (question.IsAlive)
            {
                question.End();
                Guard.Run(question, static each => each.Answer(), question.Path);
            }
        }
    }

    private sealed class Question(string path, Action<byte[]> onLoaded, Action<string> onFailed) : Owned
    {
        public byte[]? Bytes;
        public string? Error;

        public string Path => path;

        public void Answer()
        {
            if (Bytes != null)
            {
                onLoaded(Bytes);
            }
            else
            {
                onFailed(Error ?? "There is no such file.");
            }
        }

        protected override void OnEnd()
        {
        }
    }
}
