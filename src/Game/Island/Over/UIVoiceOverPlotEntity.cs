namespace Vantry.Game;

public sealed class UIVoiceOverEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public required int StoryId { get; init; }
}

/// <summary>A text about an item on the map.</summary>
public sealed class UIVoiceOverPlotEntity : UIStoryEntity
{
    internal static UINode Build() => Sheet(170);

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        StartStory(((UIVoiceOverEntityData)userData!).StoryId);
    }
}
