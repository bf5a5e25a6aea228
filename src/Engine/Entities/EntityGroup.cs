namespace Vantry.Engine;

/// <summary>Entities below one node that share their settings.</summary>
public sealed class EntityGroup
{
    internal readonly ObjectPool<(string, Type), EntityLogic> Pool = new(static entity => entity.Node.Destroy())
    {
        Capacity = 256,
        ExpireTime = 60,
    };

    internal EntityGroup(string name)
    {
        Name = name;
        Node = Roots.World.Add(new Node(name));
    }

    public string Name { get; }
    public Node Node { get; }
}
