using System.Diagnostics;

namespace Vantry.Engine;

/// <summary>
/// Builds nodes from templates, which are methods registered under asset paths. To avoid stutter, the work is spread over frames, the most urgent
/// first. Each request is answered exactly once, in a later frame. Ending it cancels it.
/// </summary>
public sealed class TemplateComponent : FrameworkComponent
{
    private readonly Dictionary<string, Func<Node>> m_Templates = [];
    private readonly List<(string Folder, Func<string, Node?> Build)> m_Folders = [];
    private readonly PriorityQueue<Request, (int, long)> m_Queue = new();
    private long m_RequestCount;

    /// <summary>The milliseconds per frame that may be spent on building. At least one request per frame is answered.</summary>
    public double FrameBudget { get; set; } = 4;

    public override FrameStep Step => FrameStep.Arrivals;

    public void Register(string path, Func<Node> build) => m_Templates[path] = build;

    /// <summary>Registers a method that builds all paths in a folder. It gets the rest of the path, and returns null if there is no such template.</summary>
    public void RegisterFolder(string folder, Func<string, Node?> build) => m_Folders.Insert(0, (folder, build));

    public Owned Load(string path, int priority, Action<Node> onLoaded, Action<string> onFailed)
    {
        var request = new Request(path, onLoaded, onFailed);
        m_Queue.Enqueue(request, (-priority, m_RequestCount++));
        return request;
    }

    /// <summary>Builds a template at once. Null if there is none of this path.</summary>
    public Node? Build(string path)
    {
        if (m_Templates.TryGetValue(path, out var build))
        {
            return build();
        }

        foreach (var (folder, buildFrom) in m_Folders)
        {
            if (path.StartsWith(folder, StringComparison.Ordinal) && buildFrom(path[folder.Length..]) is { } node)
            {
                return node;
            }
        }

        return null;
    }

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        long start = Stopwatch.GetTimestamp();
        while (m_Queue.TryDequeue(out var request, out _))
        {
            if (!request.IsAlive)
            {
                continue;
            }

            Guard.Run((this, request), static pair => pair.Item1.Answer(pair.request), request.Path);
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > FrameBudget)
            {
                return;
            }
        }
    }

    protected internal override void OnShutdown() => m_Queue.Clear();

    private void Answer(Request request)
    {
        request.End();
        Node? node;
        try
        {
            node = Build(request.Path);
        }
        catch (Exception error)
        {
            Log.Error(error, request.Path);
            request.OnFailed(error.Message);
            return;
        }

        if (node == null)
        {
            request.OnFailed("There is no such template.");
        }
        else
        {
            request.OnLoaded(node);
        }
    }

    private sealed class Request(string path, Action<Node> onLoaded, Action<string> onFailed) : Owned
    {
        public string Path => path;
        public Action<Node> OnLoaded => onLoaded;
        public Action<string> OnFailed => onFailed;

        protected override void OnEnd() { }
    }
}
