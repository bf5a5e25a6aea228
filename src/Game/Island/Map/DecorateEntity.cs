namespace Vantry.Game;

/// <summary>A decoration on a tile, such as a fence, a stone or the edge of the land.</summary>
public sealed class DecorateEntity : Entity
{
    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        if (Node.Get<SortingGroup>() == null)
        {
            Node.Attach(new SortingGroup());
        }
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var group = Node.Get<SortingGroup>()!;
        group.Layer = SortingLayers.ItemAndElf;
        group.Order = 0;
        (userData as DecorateEntityData)?.OnShow?.Invoke(this);
    }
}

public sealed class DecorateEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public Action<DecorateEntity>? OnShow { get; init; }
}
