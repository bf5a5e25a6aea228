namespace Vantry.Game;

/// <summary>
/// The tree of red dots, which mark buttons behind which something waits. A path consists of names separated by ".", "/" or "\". The first
/// one is usually that of a function. Changes reach the parents one level per frame.
/// </summary>
public sealed class RedDotComponent : FrameworkComponent
{
    private readonly List<RedDotNode> m_DirtyNodes = [];
    private readonly List<RedDotNode> m_TempDirtyNodes = [];

    public RedDotComponent() => Root = new RedDotNode(this, "Root", null);

    public RedDotNode Root { get; }

    public RedDotNode? GetNode(string path, RedDotNode? start = null)
    {
        var node = start ?? Root;
        foreach (string name in Split(path))
        {
            if (node.GetChild(name) is not { } child)
            {
                return null;
            }

            node = child;
        }

        return node;
    }

    public RedDotNode GetOrAddNode(string path, RedDotNode? start = null) =>
        Split(path).Aggregate(start ?? Root, static (node, name) => node.GetOrAddChild(name));

    public void RemoveNode(string path, RedDotNode? start = null)
    {
        if (GetNode(path, start) is { } node)
        {
            node.Parent?.RemoveChild(node.Name);
        }
    }

    public int GetValue(string path, RedDotNode? start = null) => GetNode(path, start)?.Value ?? 0;

    /// <summary>Sets the value of an existing node, which must not have children.</summary>
    public void ChangeValue(string path, int newValue, RedDotNode? start = null) => GetNode(path, start)?.ChangeValue(newValue);

    /// <summary>Resets a node and everything below it.</summary>
    public void ResetValue(string path, RedDotNode? start = null) => GetNode(path, start)?.ResetValue();

    /// <summary>Calls back after each change. The node is created if it doesn't exist.</summary>
    public RedDotNode AddListener(string path, Action<int> callback, RedDotNode? start = null)
    {
        var node = GetOrAddNode(path, start);
        node.AddListener(callback);
        return node;
    }

    public void RemoveListener(string path, Action<int> callback, RedDotNode? start = null) =>
        GetNode(path, start)?.RemoveListener(callback);

    public void RemoveAllListener(string path, RedDotNode? start = null) => GetNode(path, start)?.RemoveAllListener();

    // Each node is added only once. The root's value isn't needed.
    internal void MarkDirtyNode(RedDotNode? node)
    {
        if (node != null && node != Root && !node.IsDirty)
        {
            node.IsDirty = true;
            m_DirtyNodes.Add(node);
        }
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        if (m_DirtyNodes.Count == 0)
        {
            return;
        }

        m_TempDirtyNodes.AddRange(m_DirtyNodes);
        m_DirtyNodes.Clear();
        foreach (var node in m_TempDirtyNodes)
        {
            node.IsDirty = false;
            Guard.Run(node, static dirtyNode => dirtyNode.RefreshValue(), nameof(RedDotComponent));
        }

        m_TempDirtyNodes.Clear();
    }

    private static string[] Split(string? path) => (path ?? "").Split(RedDotNode.Separators, StringSplitOptions.RemoveEmptyEntries);
}
