namespace Vantry.Game;

/// <summary>A node of the tree of red dots. Features set the values of nodes without children. Others have the sum of their children, a frame later.</summary>
public sealed class RedDotNode
{
    internal static readonly char[] Separators = ['.', '/', '\\'];

    private readonly RedDotComponent m_Tree;
    private Dictionary<string, RedDotNode>? m_Childs;
    private Action<int>? m_ChangeCallback;

    internal bool IsDirty;

    internal RedDotNode(RedDotComponent tree, string name, RedDotNode? parent)
    {
        Check(name, $"节点名称 '{name}' 无效");
        m_Tree = tree;
        Name = name;
        Parent = parent;
    }

    public string Name { get; }
    public RedDotNode? Parent { get; }
    public int Value { get; private set; }

    public int ChildCount => m_Childs?.Count ?? 0;

    /// <summary>All names from the root on, separated by dots.</summary>
    public string FullName => Parent == null ? Name : $"{Parent.FullName}.{Name}";

    /// <summary>All names below the root, separated by dots. Features store under this key what the player has seen.</summary>
    public string RelativePath => Parent?.Parent == null ? Name : $"{Parent.RelativePath}.{Name}";

    public bool HasChild(string name) => GetChild(name) != null;

    public RedDotNode? GetChild(string name)
    {
        Check(name, $"名称 '{name}' 是无效的");
        return m_Childs?.GetValueOrDefault(name);
    }

    public RedDotNode GetOrAddChild(string name)
    {
        if (GetChild(name) is { } child)
        {
            return child;
        }

        child = new RedDotNode(m_Tree, name, this);
        (m_Childs ??= []).Add(name, child);
        return child;
    }

    public IReadOnlyCollection<RedDotNode> GetAllChild() => m_Childs?.Values ?? (IReadOnlyCollection<RedDotNode>)[];

    public void RemoveChild(string name)
    {
        if (HasChild(name))
        {
            m_Childs!.Remove(name);
            m_Tree.MarkDirtyNode(this);
        }
    }

    public void RemoveAllChild()
    {
        if (ChildCount > 0)
        {
            m_Childs!.Clear();
            m_Tree.MarkDirtyNode(this);
        }
    }

    /// <summary>Sets the value. Not possible for nodes with children.</summary>
    public void ChangeValue(int newValue)
    {
        if (ChildCount > 0)
        {
            throw new InvalidOperationException($"不允许直接改变非叶子节点的值：{FullName}");
        }

        InternalChangeValue(newValue, isMarkDirtyParentNode: true);
    }

    /// <summary>Resets this node and everything below it.</summary>
    public void ResetValue(bool isMarkDirtyParentNode = true)
    {
        foreach (var child in GetAllChild())
        {
            child.ResetValue(false);
        }

        InternalChangeValue(0, isMarkDirtyParentNode);
    }

    /// <summary>Resets what lies below this node. What is set again at once doesn't blink.</summary>
    public void ResetAllChild()
    {
        foreach (var child in GetAllChild())
        {
            child.ResetValue();
        }
    }

    public void RefreshValue() => InternalChangeValue(GetAllChild().Sum(static child => child.Value), isMarkDirtyParentNode: true);

    public void AddListener(Action<int> callback) => m_ChangeCallback += callback;

    public void RemoveListener(Action<int> callback) => m_ChangeCallback -= callback;

    public void RemoveAllListener() => m_ChangeCallback = null;

    /// <summary>Collects the values of all nodes without children. Their paths start at <c>startNode</c>, or at this node if it is null.</summary>
    /// <param name="filter">The names of nodes to leave out, or with <paramref name="isReverseFiltering"/> of those to include.</param>
    public void GetAllLeafNodeValue(
        Dictionary<string, int> results,
        RedDotNode? startNode = null,
        IReadOnlySet<string>? filter = null,
        bool isReverseFiltering = false
    )
    {
        startNode ??= this;
        foreach (var child in GetAllChild())
        {
            if (child.m_Childs != null)
            {
                child.GetAllLeafNodeValue(results, startNode, filter, isReverseFiltering);
            }
            else if (filter == null || filter.Contains(child.Name) == isReverseFiltering)
            {
                results[child.FullName[(startNode.FullName.Length + 1)..]] = child.Value;
            }
        }
    }

    public override string ToString() => $"{FullName}: [{Value}]";

    private static void Check(string name, string message)
    {
        if (string.IsNullOrEmpty(name) || name.IndexOfAny(Separators) >= 0)
        {
            throw new ArgumentException(message);
        }
    }

    private void InternalChangeValue(int newValue, bool isMarkDirtyParentNode)
    {
        if (newValue == Value)
        {
            return;
        }

        Value = newValue;
        m_ChangeCallback?.Invoke(newValue);
        if (isMarkDirtyParentNode)
        {
            m_Tree.MarkDirtyNode(Parent);
        }
    }
}
