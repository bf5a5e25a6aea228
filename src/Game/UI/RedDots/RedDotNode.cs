namespace Vantry.Game;

/// <summary>One named mark. A leaf holds what its feature wrote; every other node the sum of its children.</summary>
public sealed class RedDotNode(string name, RedDotNode? parent)
{
    private readonly Dictionary<string, RedDotNode> m_Childs = [];
    private Action<int>? m_ChangeCallback;

    internal bool IsDirty;

    public string Name => name;
    public RedDotNode? Parent => parent;
    public int Value { get; private set; }
    public IReadOnlyCollection<RedDotNode> Childs => m_Childs.Values;

    /// <summary>The names from below the root, joined by dots: the key under which a feature remembers that a mark was seen.</summary>
    public string RelativePath => parent?.Parent == null ? name : $"{parent.RelativePath}.{name}";

    public RedDotNode? GetChild(string childName) => m_Childs.GetValueOrDefault(childName);

    public override string ToString() => $"{RelativePath}: [{Value}]";

    internal RedDotNode GetOrAddChild(string childName)
    {
        if (!m_Childs.TryGetValue(childName, out var child))
        {
            m_Childs.Add(childName, child = new RedDotNode(childName, this));
        }
        return child;
    }

    internal bool RemoveChild(string childName) => m_Childs.Remove(childName);

    internal void AddListener(Action<int> callback) => m_ChangeCallback += callback;
    internal void RemoveListener(Action<int> callback) => m_ChangeCallback -= callback;

    /// <summary>True when it changed.</summary>
    internal bool SetValue(int value)
    {
        if (value == Value)
        {
            return false;
        }
        Value = value;
        m_ChangeCallback?.Invoke(value);
        return true;
    }
}
