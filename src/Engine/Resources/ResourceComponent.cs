using System.Diagnostics;
using System.Text;

namespace Vantry.Engine;

public enum ResourceMode : byte
{
    Unspecified,

    /// <summary>All files came with the program.</summary>
    Package,
    Updatable,
    UpdatableWhilePlaying,

    /// <summary>All files come from a server at the start. Those that were fetched before and haven't changed are kept.</summary>
    Cdn,
}

/// <summary>
/// Reads the game's files by their asset paths: texts, pictures and sounds. Each request is answered exactly once, in a later frame, by success or
/// failure. Ending the request cancels it.
/// </summary>
/// <param name="packageFolder">The folder with the program's own files, by default "content" beside it. It is used until a server's files are here.</param>
public sealed partial class ResourceComponent(string? packageFolder = null) : FrameworkComponent
{
    private readonly PriorityQueue<AssetRequest, (int, long)> m_Waiting = new();
    private readonly Queue<AssetRequest> m_Answers = [];
    private readonly CancellationTokenSource m_End = new();
    private readonly ResourceCache m_Cache = new(Path.Combine(DataFolder.Root, "resources"), OpenPackage(packageFolder));
    private IResourceStore m_Store = OpenPackage(packageFolder);
    private long m_RequestCount;
    private bool m_IsCacheCleared;

    public override FrameStep Step => FrameStep.Arrivals;

    public ResourceMode Mode { get; set; } = ResourceMode.Cdn;

    /// <summary>Whether the files of the checkout are read, whatever the mode. This is for developers.</summary>
    public bool EditorResourceMode { get; set; }

    /// <summary>The variant of the files that is used, such as "zh-cn" for a language.</summary>
    public string CurrentVariant { get; set; } = "";

    /// <summary>The address below which the server has its list and files.</summary>
    public string UpdatePrefixUri { get; set; } = "";

    /// <summary>The milliseconds per frame that may be spent on answers. At least one request per frame is answered.</summary>
    public double FrameBudget { get; set; } = 8;

    public bool Has(string path) => m_Store.Has(path);

    /// <summary>Reads a file at once, for callers that can't wait. Null if it doesn't exist.</summary>
    public byte[]? Read(string path) => Read(path, 0, -1);

    /// <summary>Reads a part of a file at once.</summary>
    /// <param name="length">A length below 0 means the rest of the file.</param>
    public byte[]? Read(string path, int at, int length) => m_Store.Read(path, at, length);

    /// <summary>Deletes all fetched files when this run of the program ends.</summary>
    public void ClearCache() => m_IsCacheCleared = true;

    /// <summary>Loads a file on another thread, the most urgent first, as a string, byte[], <see cref="SKImage"/> or <see cref="SoundClip"/>.</summary>
    public Owned LoadAsset<T>(string path, int priority, Action<T> onSuccess, Action<string>? onFailure = null)
        where T : class
    {
        var request = new AssetRequest(
            path,
            typeof(T),
            asset => onSuccess((T)asset),
            onFailure ?? (message => Log.Warning($"{path}: {message}"))
        );
        lock (m_Waiting)
        {
            m_Waiting.Enqueue(request, (-priority, m_RequestCount++));
        }

        Task.Run(ReadNext);
        return request;
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        long start = Stopwatch.GetTimestamp();
        while (TakeAnswer() is { } request)
        {
            request.End();
            Guard.Run(request, static ended => ended.Answer(), request.Path);
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > FrameBudget)
            {
                return;
            }
        }
    }

    protected internal override void OnShutdown()
    {
        m_End.Cancel();
        m_Client.Dispose();
        if (m_IsCacheCleared)
        {
            m_Cache.Clear();
        }
    }

    private static FolderStore OpenPackage(string? folder) => new(folder ?? Path.Combine(AppContext.BaseDirectory, "content"));

    // After a restart of the program, answers to requests from before are dropped.
    private void PostToMainThread(Action action) =>
        MainThread.Post(() =>
        {
            if (!m_End.IsCancellationRequested)
            {
                action();
            }
        });

    private AssetRequest? TakeAnswer()
    {
        lock (m_Answers)
        {
            while (m_Answers.TryPeek(out var next) && (!next.IsAlive || next.Frame < Clock.Frame))
            {
                m_Answers.Dequeue();
                if (next.IsAlive)
                {
                    return next;
                }
            }

            return null;
        }
    }

    private void ReadNext()
    {
        AssetRequest request;
        lock (m_Waiting)
        {
            request = m_Waiting.Dequeue();
        }

        if (!request.IsAlive)
        {
            return;
        }

        try
        {
            request.Asset = m_Store.Read(request.Path, 0, -1) is { } bytes ? Decode(request.Type, bytes) : null;
        }
        catch (Exception error)
        {
            request.Error = error.Message;
        }

        lock (m_Answers)
        {
            m_Answers.Enqueue(request);
        }
    }

    private static object Decode(Type type, byte[] bytes) =>
        type switch
        {
            _ when type == typeof(byte[]) => bytes,
            _ when type == typeof(string) => Encoding.UTF8.GetString(bytes),
            _ when type == typeof(SKImage) => SKImage.FromEncodedData(bytes)?.ToRasterImage(true)
                ?? throw new InvalidDataException("The file is no picture."),
            _ when type == typeof(SoundClip) => SoundClip.Decode(bytes),
            _ => throw new NotSupportedException($"A file can't be read as {type.Name}."),
        };

    private sealed class AssetRequest(string path, Type type, Action<object> onSuccess, Action<string> onFailure) : Owned
    {
        public object? Asset;
        public string Error = "There is no such file.";

        public string Path => path;
        public Type Type => type;
        public long Frame { get; } = Clock.Frame;

        public void Answer()
        {
            if (Asset != null)
            {
                onSuccess(Asset);
            }
            else
            {
                onFailure(Error);
            }
        }

        protected override void OnEnd() { }
    }
}
