using System.Diagnostics;

namespace Vantry.Engine;

/// <summary>
/// Builds nodes from templates: methods registered under asset paths. Building is spread over frames, the most urgent first, so that a map
/// appears without a stutter. Whoever asked is answered exactly once, in a later frame; ending the request takes it back.
/// </summary>
public sealed class TemplateComponent : FrameworkComponent
{
    private readonly Dictionary<string, Func<Node>> m_Templates = [];
    private readonly List<(string Folder, Func<string, Node?> Build)> m_Folders = [];
    private readonly PriorityQueue<Request, (int, long)> m_Queue = new();
    private long m_Asked;

    /// <summary>Milliseconds of each frame that may go into building; one request is always answered.</summary>
    public double FrameBudget { get; set; } = 4;

    public override FrameStep Step => FrameStep.Arrivals;

    public void Register(string path, Func<Node> build) => m_Templates[path] = build;

    /// <summary>Answers for every path that begins with the folder; the rest of the path is handed over, and no node means no such template.</summary>
    public void RegisterFolder(string folder, Func<string, Node?> build) => m_Folders.Insert(0, (folder, build));

    public bool Has(string path) => m_Templates.ContainsKey(path) || m_Folders.Exists(folder => path.StartsWith(folder.Folder, StringComparison.Ordinal));

    public Owned Load(string path, int priority, Action<Node> onLoaded, Action<string> onFailed)
    {
        var request = new Request(path, onLoaded, onFailed);
        m_Queue.Enqueue(request, (-priority, m_Asked++));
        return request;
    }

    /// <summary>Builds one now; null when there is no such template.</summary>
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

        protected override void OnEnd()
        {
        }
    }
}
