namespace Vantry.Engine;

/// <summary>
/// A named place in the scene: moves, turns, scales, shows and ends with its parent. The y axis points up, children are drawn in their order.
/// Nodes are built in code; a template is a method that builds one.
/// </summary>
public partial class Node
{
    private static readonly List<Node> s_None = [];

    private readonly List<Behaviour> m_Behaviours = [];
    private List<Node> m_Children = s_None;
    private Scope? m_Scope;
    private bool m_ActiveSelf = true, m_IsCounted = true;
    private int m_Index;

    public Node(string name = "") => Name = name;

    public string Name { get; set; }
    public Node? Parent { get; private set; }
    public bool IsDestroyed { get; private set; }

    /// <summary>The children in drawing order. Don't keep it: it changes with them.</summary>
    public IReadOnlyList<Node> Children => m_Children;
    public int ChildCount => m_Children.Count;

    /// <summary>Drawing it has failed, and would fail again in every frame.</summary>
    protected bool CannotDraw { get; private set; }

    /// <summary>What is started here ends when the node is destroyed.</summary>
    public Scope Scope => m_Scope ??= new Scope(Name);

    /// <summary>True for the nodes that are the scene itself: what hangs below an active one runs and shows.</summary>
    public bool IsRoot
    {
        get;
        init
        {
            field = value;
            RefreshActive();
        }
    }

    /// <summary>The node's own switch.</summary>
    public bool ActiveSelf
    {
        get => m_ActiveSelf;
        set
        {
            if (m_ActiveSelf != value)
            {
                m_ActiveSelf = value;
                // A layout leaves no gap for what is switched off.
                Parent?.OnChildrenChanged();
            }
            RefreshActive();
        }
    }

    /// <summary>Whether the node is part of the running scene: it and everything above it is switched on.</summary>
    public bool Active { get; private set; }

    public int SiblingIndex
    {
        get
        {
            Parent?.CountChildren();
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
            parent.m_IsCounted = false;
            parent.OnChildrenChanged();
            // Where it lies between the others counts as its place too.
            MarkMoved();
        }
    }

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    /// <summary>Puts the node under another one, as its last child. Keeping its world pose also works under a parent of scale 0.</summary>
    public void SetParent(Node? parent, bool keepWorldPose = true)
    {
        if (parent == Parent)
        {
            return;
        }
        for (var above = parent; above != null; above = above.Parent)
        {
            if (above == this)
            {
                throw new InvalidOperationException($"{Name} can't be put under itself.");
            }
        }
        var pose = keepWorldPose && Parent != null && parent != null ? GetPose() : default(Pose?);
        var former = Parent;
        if (former != null)
        {
            int index = SiblingIndex;
            former.m_Children.RemoveAt(index);
            former.m_IsCounted = index == former.ChildCount;
            former.OnChildrenChanged();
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
    public T Add<T>(T child) where T : Node
    {
        child.SetParent(this, false);
        return child;
    }

    /// <summary>The names from the scene's root down to this node.</summary>
    public string FullPath => Parent == null ? Name : $"{Parent.FullPath}/{Name}";

    public T GetOrAdd<T>() where T : Behaviour, new() => Get<T>() ?? Attach(new T());

    public T Attach<T>(T behaviour) where T : Behaviour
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

    /// <summary>Ends the node and everything below it, at once.</summary>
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
            Guard.Run(behaviour, static each => each.OnDestroy(), Name);
        }
        OnDestroy();
        m_Scope?.End();
        SetParent(null, false);
    }

    public void DestroyChildren()
    {
        while (m_Children.Count > 0)
        {
            m_Children[^1].Destroy();
        }
    }

    /// <summary>Which of two nodes comes later in the tree, and so lies in front when nothing else decides.</summary>
    internal static int CompareInTree(Node a, Node b)
    {
        int depthA = a.Depth, depthB = b.Depth, deeper = depthA - depthB;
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
            (a, b) = (a.Parent!, b.Parent!);
        }
        return a.SiblingIndex - b.SiblingIndex;
    }

    public override string ToString() => $"{GetType().Name} {Name}";

    /// <summary>Called whenever the node begins to be part of the running scene.</summary>
    protected virtual void OnEnable()
    {
    }

    protected virtual void OnDisable()
    {
    }

    protected virtual void OnDestroy()
    {
    }

    protected virtual void OnChildrenChanged()
    {
    }

    /// <summary>Logs why a node can't be drawn and leaves it out from now on; the rest of the picture goes on.</summary>
    protected void GiveUpDrawing(SKCanvas canvas, int saveCount, Exception error)
    {
        CannotDraw = true;
        canvas.RestoreToCount(saveCount);
        Log.Error(error, FullPath);
    }

    private int Depth
    {
        get
        {
            int depth = 0;
            for (var above = Parent; above != null; above = above.Parent)
            {
                depth++;
            }
            return depth;
        }
    }

    // A map has thousands of children, so nobody searches for one among them.
    private void CountChildren()
    {
        for (int i = 0; !m_IsCounted && i < m_Children.Count; i++)
        {
            m_Children[i].m_Index = i;
        }
        m_IsCounted = true;
    }

    private void RefreshActive()
    {
        bool active = m_ActiveSelf && !IsDestroyed && (IsRoot || Parent?.Active == true);
        if (active == Active)
        {
            return;
        }
        Active = active;
        Guard.Run((this, active), static change => change.Item1.TellActive(change.active), Name);
        for (int i = 0; i < m_Children.Count; i++)
        {
            m_Children[i].RefreshActive();
        }
    }

    private void TellActive(bool active)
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
