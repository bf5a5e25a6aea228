namespace Vantry.Engine;

/// <summary>Entities below one node that share their settings.</summary>
public sealed class EntityGroup
{
    internal readonly ObjectPool<(string, Type), EntityLogic> Pool = new(static entity => entity.Node.Destroy());

    internal EntityGroup(string name, Node root, int capacity, float expireTime)
    {
        Name = name;
        Node = root.Add(new Node(name));
        Pool.Capacity = capacity;
        Pool.ExpireTime = expireTime;
    }

    public string Name { get; }
    public Node Node { get; }
}
