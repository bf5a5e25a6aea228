using System.Diagnostics;
using System.Text;

namespace Vantry.Engine;

public enum ResourceMode : byte
{
    Unspecified,
    /// <summary>Everything came with the program.</summary>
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
/// <param name="packageFolder">What came with the program, "content" beside it unless told otherwise; read until a server's files are here.</param>
public sealed partial class ResourceComponent(string? packageFolder = null) : FrameworkComponent
{
    private readonly PriorityQueue<Question, (int, long)> m_Waiting = new();
    private readonly Queue<Question> m_Answers = [];
    private readonly CancellationTokenSource m_End = new();
    private IResourceStore m_Store = new FolderStore(packageFolder ?? Path.Combine(AppContext.BaseDirectory, "content"));
    private long m_Asked;
    private bool m_IsCacheCleared;

    public override FrameStep Step => FrameStep.Arrivals;

    public ResourceMode Mode { get; set; } = ResourceMode.Cdn;

    /// <summary>Developers read the files of their checkout, whatever the mode.</summary>
    public bool EditorResourceMode { get; set; }

    /// <summary>Which of the variants made for a language is used, such as "zh-cn".</summary>
    public string CurrentVariant { get; set; } = "";

    /// <summary>The address below which a server keeps its list and files.</summary>
    public string UpdatePrefixUri { get; set; } = "";

    /// <summary>Milliseconds of each frame that may go into answers; one question is always answered.</summary>
    public double FrameBudget { get; set; } = 8;

    public bool Has(string path) => m_Store.Has(path);

    /// <summary>The file now, for those who can't wait; null when there is none.</summary>
    public byte[]? Read(string path) => Read(path, 0, -1);

    /// <summary>A part of the file.</summary>
    /// <param name="length">Less than 0 for all that follows.</param>
    public byte[]? Read(string path, int at, int length) => m_Store.Read(path, at, length);

    /// <summary>Gives up all that was fetched, once this run no longer needs it.</summary>
    public void ClearCache() => m_IsCacheCleared = true;

    /// <summary>Reads a file beside the frame, the most urgent first, as a string, byte[], <see cref="SKImage"/> or <see cref="SoundClip"/>.</summary>
    public Owned LoadAsset<T>(string path, int priority, Action<T> onSuccess, Action<string>? onFailure = null) where T : class
    {
        var question = new Question(path, typeof(T), asset => onSuccess((T)asset), onFailure ?? (message => Log.Warning($"{path}: {message}")));
        lock (m_Waiting)
        {
            m_Waiting.Enqueue(question, (-priority, m_Asked++));
        }
        Task.Run(ReadNext);
        return question;
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        long start = Stopwatch.GetTimestamp();
        while (TakeAnswer() is { } question)
        {
            question.End();
            Guard.Run(question, static each => each.Answer(), question.Path);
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

    // Nobody of a later start may hear what this one has asked for.
    private void Tell(Action what) => MainThread.Post(() =>
    {
        if (!m_End.IsCancellationRequested)
        {
            what();
        }
    });

    private Question? TakeAnswer()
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
        Question question;
        lock (m_Waiting)
        {
            question = m_Waiting.Dequeue();
        }
        if (!question.IsAlive)
        {
            return;
        }
        try
        {
            question.Asset = m_Store.Read(question.Path, 0, -1) is { } bytes ? Decode(question.Type, bytes) : null;
        }
        catch (Exception error)
        {
            question.Error = error.Message;
        }
        lock (m_Answers)
        {
            m_Answers.Enqueue(question);
        }
    }

    private static object Decode(Type type, byte[] bytes) => type switch
    {
        _ when type == typeof(byte[]) => bytes,
        _ when type == typeof(string) => Encoding.UTF8.GetString(bytes),
        _ when type == typeof(SKImage) => SKImage.FromEncodedData(bytes)?.ToRasterImage(true) ?? throw new InvalidDataException("The file is no picture."),
        _ when type == typeof(SoundClip) => SoundClip.Decode(bytes),
        _ => throw new NotSupportedException($"A file can't be read as {type.Name}.")
    };

    private sealed class Question(string path, Type type, Action<object> onSuccess, Action<string> onFailure) : Owned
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

        protected override void OnEnd()
        {
        }
    }
}
