namespace Vantry.Game;

/// <summary>
/// The marks that tell the player that something new waits behind a button. A path names nodes, joined by ".", "/" or "\"; the first is usually
/// called like its function. A change climbs one level per frame.
/// </summary>
public sealed class RedDotComponent : FrameworkComponent
{
    private static readonly char[] s_Separators = ['.', '/', '\\'];

    private readonly List<RedDotNode> m_DirtyNodes = [];

    public RedDotNode Root { get; } = new("Root", null);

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

    public RedDotNode GetOrAddNode(string path, RedDotNode? start = null) => Split(path).Aggregate(start ?? Root, static (node, name) => node.GetOrAddChild(name));

    public void RemoveNode(string path, RedDotNode? start = null)
    {
        if (GetNode(path, start) is { Parent: { } parent } node && parent.RemoveChild(node.Name))
        {
            MarkDirty(parent);
        }
    }

    public int GetValue(string path, RedDotNode? start = null) => GetNode(path, start)?.Value ?? 0;

    /// <summary>Writes a mark. Only a node without children can be written.</summary>
    public void ChangeValue(string path, int newValue, RedDotNode? start = null)
    {
        if (GetNode(path, start) is not { } node)
        {
            return;
        }
        if (node.Childs.Count > 0)
        {
            throw new InvalidOperationException($"不允许直接改变非叶子节点的值：{node.RelativePath}");
        }
        Change(node, newValue);
    }

    /// <summary>Clears a mark and all below it.</summary>
    public void ResetValue(string path, RedDotNode? start = null)
    {
        if (GetNode(path, start) is { } node)
        {
            Reset(node);
        }
    }

    /// <summary>Tells of every change until the scope ends; a missing node is created.</summary>
    public RedDotNode AddListener(Scope scope, string path, Action<int> callback, RedDotNode? start = null)
    {
        var node = GetOrAddNode(path, start);
        node.AddListener(callback);
        scope.OnEnd(() => node.RemoveListener(callback));
        return node;
    }

    protected override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        int count = m_DirtyNodes.Count;
        for (int i = 0; i < count; i++)
        {
            var node = m_DirtyNodes[i];
            node.IsDirty = false;
            Change(node, node.Childs.Sum(static child => child.Value));
        }
        m_DirtyNodes.RemoveRange(0, count);
    }

    private static string[] Split(string path) => path.Split(s_Separators, StringSplitOptions.RemoveEmptyEntries);

    private void Reset(RedDotNode node)
    {
        foreach (var child in node.Childs)
        {
            Reset(child);
        }
        Change(node, 0);
    }

    private void Change(RedDotNode node, int value)
    {
        if (node.SetValue(value) && node.Parent != null)
        {
            MarkDirty(node.Parent);
        }
    }

    private void MarkDirty(RedDotNode node)
    {
        if (node != Root && !node.IsDirty)
        {
            node.IsDirty = true;
            m_DirtyNodes.Add(node);
        }
    }
}
