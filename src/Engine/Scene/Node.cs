namespace Vantry.Engine;

/// <summary>
/// A named place in the scene. It moves, turns, scales, shows and ends with its parent. The y axis points up, and children are drawn in their order.
/// Nodes are built in code. A template is a method that builds one.
/// </summary>
public partial class Node
{
    private static readonly List<Node> s_None = [];

    private readonly List<Behaviour> m_Behaviours = [];
    private List<Node> m_Children = s_None;
    private Scope? m_Scope;
    private bool m_ActiveSelf = true;
    private bool m_AreIndexesValid = true;
    private int m_Index;

    public Node(string name = "") => Name = name;

    public string Name { get; set; }
    public Node? Parent { get; private set; }
    public bool IsDestroyed { get; private set; }

    /// <summary>The children in drawing order. Don't store the list, because it changes with them.</summary>
    public IReadOnlyList<Node> Children => m_Children;
    public int ChildCount => m_Children.Count;

    /// <summary>Whether drawing the node has failed once. It isn't tried again, because it would fail in every frame.</summary>
    protected bool HasDrawFailed { get; private set; }

    /// <summary>A scope that ends when the node is destroyed.</summary>
    public Scope Scope => m_Scope ??= new Scope(Name);

    /// <summary>Whether the node is a root of the running scene. Active nodes below it run and show.</summary>
    public bool IsRoot
    {
        get;
        init
        {
            field = value;
            RefreshActive();
        }
    }

    /// <summary>Whether the node itself is switched on, whatever its parents are.</summary>
    public bool ActiveSelf
    {
        get => m_ActiveSelf;
        set
        {
            if (m_ActiveSelf != value)
            {
                m_ActiveSelf = value;
                // Layouts leave no gap for nodes that are switched off.
                Parent?.OnChildrenChanged();
            }

            RefreshActive();
        }
    }

    /// <summary>Whether the node is part of the running scene, which means that it and all nodes above it are switched on.</summary>
    public bool Active { get; private set; }

    public int SiblingIndex
    {
        get
        {
            Parent?.RefreshChildIndexes();
            return Parent == null ? 0 : m_Index;
        }
        set
        {
            if (Parent is not { } parent)
            {
                return;
            }

            parent.m_Children.RemoveAt(SiblingIndex);
            parent.m_Children.Insert(Math.Clamp(value, 0, parent.m_Children.Count), this);
            parent.m_AreIndexesValid = false;
            parent.OnChildrenChanged();
            // The order among the siblings counts as a part of the node's place.
            MarkMoved();
        }
    }

    /// <summary>The names from the scene's root down to this node.</summary>
    public string FullPath => Parent == null ? Name : $"{Parent.FullPath}/{Name}";

    private int Depth
    {
        get
        {
            int depth = 0;
            for (var ancestor = Parent; ancestor != null; ancestor = ancestor.Parent)
            {
                depth++;
            }

            return depth;
        }
    }

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    /// <summary>Moves the node to another parent, as its last child. Its place in the world can also be kept if the parent has a scale of 0.</summary>
    public void SetParent(Node? parent, bool keepWorldPose = true)
    {
        if (parent == Parent)
        {
            return;
        }

        for (var ancestor = parent; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor == this)
            {
                throw new InvalidOperationException($"{Name} can't be put under itself.");
            }
        }

        var pose = keepWorldPose && Parent != null && parent != null ? GetPose() : default(Pose?);
        var oldParent = Parent;
        if (oldParent != null)
        {
            int index = SiblingIndex;
            oldParent.m_Children.RemoveAt(index);
            oldParent.m_AreIndexesValid = index == oldParent.ChildCount;
            oldParent.OnChildrenChanged();
        }

        Parent = parent;
        if (parent != null)
        {
            if (ReferenceEquals(parent.m_Children, s_None))
            {
                parent.m_Children = [];
            }

            m_Index = parent.ChildCount;
            parent.m_Children.Add(this);
            parent.OnChildrenChanged();
        }

        MarkMoved();
        if (pose is { } kept)
        {
            SetPose(kept);
        }

        RefreshActive();
    }

    /// <summary>Adds children, each at its own local place, and returns the node itself.</summary>
    public T Add<T>(T child)
        where T : Node
    {
        child.SetParent(this, keepWorldPose: false);
        return child;
    }

    public T GetOrAdd<T>()
        where T : Behaviour, new() => Get<T>() ?? Attach(new T());

    public T Attach<T>(T behaviour)
        where T : Behaviour
    {
        behaviour.Node = this;
        m_Behaviours.Add(behaviour);
        behaviour.OnAttach();
        if (Active)
        {
            behaviour.OnEnable();
        }

        return behaviour;
    }

    /// <summary>Destroys the node and everything below it, at once.</summary>
    public void Destroy()
    {
        if (IsDestroyed)
        {
            return;
        }

        ActiveSelf = false;
        while (m_Children.Count > 0)
        {
            m_Children[^1].Destroy();
        }

        IsDestroyed = true;
        foreach (var behaviour in m_Behaviours)
        {
            Guard.Run(behaviour, static destroyed => destroyed.OnDestroy(), Name);
        }

        OnDestroy();
        m_Scope?.End();
        SetParent(null, keepWorldPose: false);
    }

    public void DestroyChildren()
    {
        while (m_Children.Count > 0)
        {
            m_Children[^1].Destroy();
        }
    }

    /// <summary>Tells which of two nodes comes later in the tree. It is drawn in front if nothing else decides.</summary>
    internal static int CompareInTree(Node a, Node b)
    {
        int depthA = a.Depth;
        int depthB = b.Depth;
        int deeper = depthA - depthB;
        for (; depthA > depthB; depthA--)
        {
            a = a.Parent!;
        }

        for (; depthB > depthA; depthB--)
        {
            b = b.Parent!;
        }

        if (a == b)
        {
            return deeper;
        }

        while (a.Parent != b.Parent)
        {
            a = a.Parent!;
            b = b.Parent!;
        }

        return a.SiblingIndex - b.SiblingIndex;
    }

    public override string ToString() => $"{GetType().Name} {Name}";

    /// <summary>Called whenever the node becomes part of the running scene.</summary>
    protected virtual void OnEnable() { }

    protected virtual void OnDisable() { }

    protected virtual void OnDestroy() { }

    protected virtual void OnChildrenChanged() { }

    /// <summary>Logs why a node can't be drawn, and leaves it out from now on. The rest of the frame is still drawn.</summary>
    protected void DisableDrawing(SKCanvas canvas, int saveCount, Exception error)
    {
        HasDrawFailed = true;
        canvas.RestoreToCount(saveCount);
        Log.Error(error, FullPath);
    }

    // Each child stores its index, because searching the thousands of children of the map would be slow.
    private void RefreshChildIndexes()
    {
        for (int i = 0; !m_AreIndexesValid && i < m_Children.Count; i++)
        {
            m_Children[i].m_Index = i;
        }

        m_AreIndexesValid = true;
    }

    private void RefreshActive()
    {
        bool active = m_ActiveSelf && !IsDestroyed && (IsRoot || Parent?.Active == true);
        if (active == Active)
        {
            return;
        }

        Active = active;
        Guard.Run((this, active), static change => change.Item1.RaiseActiveChanged(change.active), Name);
        for (int i = 0; i < m_Children.Count; i++)
        {
            m_Children[i].RefreshActive();
        }
    }

    private void RaiseActiveChanged(bool active)
    {
        if (active)
        {
            OnEnable();
        }
        else
        {
            OnDisable();
        }

        for (int i = 0; i < m_Behaviours.Count; i++)
        {
            if (active)
            {
                m_Behaviours[i].OnEnable();
            }
            else
            {
                m_Behaviours[i].OnDisable();
            }
        }
    }
}
