namespace Vantry.Game;

/// <summary>An object on the map that opens a function of the game.</summary>
public sealed class EntranceEntity : Entity
{
    public GameFunctionType GameFunctionType { get; private set; }
    public EntranceEntityInteractive InteractiveComponent { get; private set; } = null!;

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        InteractiveComponent = Node.Get<EntranceEntityInteractive>() ?? Node.Attach(new EntranceEntityInteractive());
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (EntranceEntityData)userData!;
        GameFunctionType = data.GameFunctionType;
        InteractiveComponent.Init(this);
        if (Node.Find("AnimTarget")?.GetBelow<FigureNode>() == null)
        {
            Log.Error($"{Name} doesn't move: it has no figure.");
        }
        data.OnShow?.Invoke(this);
    }
}

public sealed class EntranceEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    public GameFunctionType GameFunctionType { get; init; }
    public Action<EntranceEntity>? OnShow { get; init; }
}
