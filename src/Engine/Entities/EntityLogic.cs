namespace Vantry.Engine;

/// <summary>
/// Makes a node of the map an entity. Instances are kept and shown again, so each type undoes in <see cref="OnHide"/>
/// what it did in <see cref="OnShow"/>.
/// </summary>
public abstract class EntityLogic : Behaviour
{
    private readonly List<EntityLogic> m_Children = [];

    public int EntityId { get; internal set; }
    public string AssetName { get; internal set; } = "";
    public EntityGroup EntityGroup { get; internal set; } = null!;
    public EntityLogic? ParentEntity { get; internal set; }
    public IReadOnlyList<EntityLogic> ChildEntities => m_Children;

    /// <summary>Whether the entity is shown.</summary>
    public bool Available { get; private set; }

    /// <summary>A scope that ends when the entity is hidden.</summary>
    public Scope WhileShown { get; } = new();

    public string Name
    {
        get => Node.Name;
        set => Node.Name = value;
    }

    protected internal virtual void OnInit(object? userData) { }

    protected internal virtual void OnRecycle() { }

    protected internal virtual void OnShow(object? userData) { }

    protected internal virtual void OnHide(bool isShutdown, object? userData) { }

    protected internal virtual void OnAttached(EntityLogic childEntity, Node parentNode, object? userData) { }

    protected internal virtual void OnDetached(EntityLogic childEntity, object? userData) { }

    protected internal virtual void OnAttachTo(EntityLogic parentEntity, Node parentNode, object? userData) { }

    protected internal virtual void OnDetachFrom(EntityLogic parentEntity, object? userData) { }

    /// <summary>Called in every frame while the entity is shown, but only for types that override it.</summary>
    protected internal virtual void OnUpdate(float elapseSeconds, float realElapseSeconds) { }

    internal void Show(object? userData)
    {
        WhileShown.Restart();
        Available = true;
        Node.ActiveSelf = true;
        Guard.Run((this, userData), static show => show.Item1.OnShow(show.userData), Name);
    }

    internal void Hide(bool isShutdown, object? userData)
    {
        Guard.Run((this, isShutdown, userData), static hide => hide.Item1.OnHide(hide.isShutdown, hide.userData), Name);
        WhileShown.End();
        Available = false;
        Node.ActiveSelf = false;
    }

    internal void Attach(EntityLogic child, Node parentNode, object? userData)
    {
        child.ParentEntity = this;
        m_Children.Add(child);
        child.Node.SetParent(parentNode);
        child.OnAttachTo(this, parentNode, userData);
        OnAttached(child, parentNode, userData);
    }

    internal void Detach(EntityLogic child, object? userData)
    {
        child.ParentEntity = null;
        m_Children.Remove(child);
        child.Node.SetParent(child.EntityGroup.Node);
        child.OnDetachFrom(this, userData);
        OnDetached(child, userData);
    }
}
