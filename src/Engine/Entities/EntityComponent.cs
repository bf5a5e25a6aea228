using System.Reflection;

namespace Vantry.Engine;

/// <summary>
/// Shows and hides the map's entities by ids that the caller chooses. An entity whose template was built before shows within the call, a new one
/// in a later frame. If an id is hidden while it loads, it never shows. Hiding takes effect at once, also for attached entities.
/// </summary>
public sealed class EntityComponent(TemplateComponent templates) : FrameworkComponent
{
    private readonly Dictionary<string, EntityGroup> m_Groups = [];
    private readonly Dictionary<int, EntityLogic> m_Shown = [];
    private readonly Dictionary<int, Owned> m_Loading = [];
    private readonly Dictionary<Type, bool> m_Updates = [];
    private readonly List<EntityLogic> m_Updating = [];
    private readonly List<EntityLogic> m_Hidden = [];
    private bool m_IsShutdown;

    /// <summary>Raised when an entity can't be shown, because its template is missing or can't be built.</summary>
    public event Action<int, object?>? ShowFailed;

    public override FrameStep Step => FrameStep.Entities;

    /// <summary>Units of the interface per world unit, for interface on the map.</summary>
    public float UIInstanceRatio => 80;

    public IReadOnlyCollection<EntityLogic> All => m_Shown.Values;

    /// <summary>Whether a requested entity isn't there yet.</summary>
    public bool IsLoading => m_Loading.Count > 0;

    public EntityGroup AddEntityGroup(string name)
    {
        var group = new EntityGroup(name);
        m_Groups.Add(name, group);
        return group;
    }

    public EntityGroup? GetEntityGroup(string name) => m_Groups.GetValueOrDefault(name);

    public bool HasEntity(int entityId) => m_Shown.ContainsKey(entityId);

    public bool IsLoadingEntity(int entityId) => m_Loading.ContainsKey(entityId);

    public EntityLogic? GetEntity(int entityId) => m_Shown.GetValueOrDefault(entityId);

    public void ShowEntity<T>(int entityId, string assetName, string groupName, int priority = 0, object? userData = null)
        where T : EntityLogic => ShowEntity(entityId, typeof(T), assetName, groupName, priority, userData);

    public void ShowEntity(int entityId, Type logicType, string assetName, string groupName, int priority = 0, object? userData = null)
    {
        if (HasEntity(entityId) || IsLoadingEntity(entityId))
        {
            throw new ArgumentException($"The entity {entityId} is shown already.");
        }

        var group = GetEntityGroup(groupName) ?? throw new ArgumentException($"There is no entity group '{groupName}'.");
        if (group.Pool.Spawn((assetName, logicType)) is { } entity)
        {
            Show(entity, entityId, userData);
            return;
        }

        var request = templates.Load(
            assetName,
            priority,
            node =>
            {
                m_Loading.Remove(entityId);
                Show(Create(node, logicType, assetName, group, userData), entityId, userData);
            },
            message =>
            {
                m_Loading.Remove(entityId);
                Log.Warning($"Show entity failure, entity id '{entityId}', asset name '{assetName}', error message '{message}'.");
                ShowFailed?.Invoke(entityId, userData);
            }
        );
        m_Loading.Add(entityId, request);
    }

    public void HideEntity(int entityId, object? userData = null)
    {
        if (m_Loading.Remove(entityId, out var request))
        {
            request.End();
        }
        else if (m_Shown.TryGetValue(entityId, out var entity))
        {
            HideEntity(entity, userData);
        }
    }

    public void HideEntity(EntityLogic entity, object? userData = null)
    {
        // The entity is removed first, so that nothing happens if its own hooks hide it again.
        if (!m_Shown.TryGetValue(entity.EntityId, out var shown) || shown != entity)
        {
            return;
        }

        m_Shown.Remove(entity.EntityId);
        while (entity.ChildEntities.Count > 0)
        {
            var child = entity.ChildEntities[^1];
            HideEntity(child, userData);
            if (child.ParentEntity == entity)
            {
                entity.Detach(child, userData);
            }
        }

        entity.ParentEntity?.Detach(entity, userData);
        entity.Hide(m_IsShutdown, userData);
        m_Updating.Remove(entity);
        m_Hidden.Add(entity);
    }

    public void HideAllLoadingEntities()
    {
        foreach (var request in m_Loading.Values)
        {
            request.End();
        }

        m_Loading.Clear();
    }

    public void HideAllLoadedEntities()
    {
        while (m_Shown.Count > 0)
        {
            HideEntity(m_Shown.Values.First());
        }
    }

    /// <summary>Puts an entity below a node of another one, by default its main node. Its place in the world stays the same until a hook changes it.</summary>
    public void AttachEntity(EntityLogic child, EntityLogic parent, Node? parentNode = null, object? userData = null)
    {
        child.ParentEntity?.Detach(child, userData);
        parent.Attach(child, parentNode ?? parent.Node, userData);
    }

    public void AttachEntity(EntityLogic child, int parentId, string parentPath = "", object? userData = null)
    {
        if (GetEntity(parentId) is not { } parent)
        {
            Log.Warning($"{child.Name} can't be attached: the entity {parentId} is not shown.");
            return;
        }

        var node = parent.Node.Find(parentPath);
        if (node == null)
        {
            Log.Warning($"{parent.Name} has no node '{parentPath}'.");
        }

        AttachEntity(child, parent, node, userData);
    }

    public void DetachEntity(EntityLogic child) => child.ParentEntity?.Detach(child, null);

    protected internal override void OnUpdate(float elapseSeconds, float realElapseSeconds)
    {
        Recycle();
        foreach (var group in m_Groups.Values)
        {
            group.Pool.Update();
        }

        for (int i = m_Updating.Count - 1; i >= 0; i--)
        {
            // The update of an entity may hide others.
            if (i >= m_Updating.Count)
            {
                continue;
            }

            var entity = m_Updating[i];
            try
            {
                entity.OnUpdate(elapseSeconds, realElapseSeconds);
            }
            catch (Exception error)
            {
                Log.Error(error, entity.Name);
            }
        }
    }

    protected internal override void OnShutdown()
    {
        m_IsShutdown = true;
        HideAllLoadingEntities();
        HideAllLoadedEntities();
        Recycle();
        foreach (var group in m_Groups.Values)
        {
            group.Pool.Clear();
            group.Node.Destroy();
        }

        m_Groups.Clear();
    }

    private static EntityLogic Create(Node node, Type logicType, string assetName, EntityGroup group, object? userData)
    {
        var entity = (EntityLogic)Activator.CreateInstance(logicType)!;
        entity.AssetName = assetName;
        entity.EntityGroup = group;
        node.ActiveSelf = false;
        node.SetParent(group.Node, keepWorldPose: false);
        node.Attach(entity);
        Guard.Run((entity, userData), static call => call.entity.OnInit(call.userData), node.Name);
        return entity;
    }

    private void Show(EntityLogic entity, int entityId, object? userData)
    {
        entity.EntityId = entityId;
        m_Shown.Add(entityId, entity);
        if (HasUpdate(entity.GetType()))
        {
            m_Updating.Add(entity);
        }

        entity.Show(userData);
    }

    // Thousands of entities stand still, so only types that override the update are called each frame.
    private bool HasUpdate(Type type)
    {
        if (!m_Updates.TryGetValue(type, out bool updates))
        {
            const BindingFlags any = BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public;
            var method = type.GetMethod(nameof(EntityLogic.OnUpdate), any, [typeof(float), typeof(float)]);
            updates = method!.DeclaringType != typeof(EntityLogic);
            m_Updates.Add(type, updates);
        }

        return updates;
    }

    private void Recycle()
    {
        for (int i = 0; i < m_Hidden.Count; i++)
        {
            var entity = m_Hidden[i];
            Guard.Run(entity, static hidden => hidden.OnRecycle(), entity.Name);
            entity.EntityGroup.Pool.Unspawn((entity.AssetName, entity.GetType()), entity);
        }

        m_Hidden.Clear();
    }
}
