/*
 * Draws a plate over the tiles of an item, tinted one way for buildings and another for the rest,
 * with an optional name label. The label is an entity of its own, so the two are placed and hidden
 * separately. OnShow sets up the plate from the data, asks for the label and then hands itself to
 * the data's callback, through which the requester gets the reference it needs to call UpdatePos
 * later.
 */
namespace Vantry.Game;

public sealed class FoundationEntityData(int entityId, Vector3 position, Quaternion? rotation = null)
    : EntityData(entityId, position, rotation)
{
    /// <summary>The label; "" for none.</summary>
    public string Name { get; set; } = "";
    public bool IsBuilding { get; set; }

    /// <summary>The width and the height that the label can have without lying upon that of a neighbour.</summary>
    public Vector2 Room { get; set; }
    public Action<FoundationEntity>? OnShow { get; set; }
}

/// <summary>Shows the tiles that an item covers, with its name, instead of the item.</summary>
public sealed class FoundationEntity : Entity
{
    private static readonly SKColor s_House = Theme.Buy.Lighten(0.2f);
    private static readonly SKColor s_Thing = Theme.Go.Lighten(0.3f);

    private readonly EntityWidget<UIFoundationTextEntity> m_Text = new();

    public void UpdatePos(Vector3 pos)
    {
        Node.LocalPosition = pos;
        // The label does not follow the plate by itself; before its entity exists there is nothing
        // to move.
        m_Text.Entity?.UpdatePos(pos);
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (FoundationEntityData)userData!;
        var plate = Node.GetInChildren<SpriteNode>(true)!;
        plate.Layer = SortingLayers.ItemAndElf;
        plate.Order = 0;
        plate.Color = data.IsBuilding ? s_House : s_Thing;
        if (data.Name != "")
        {
            var above = new Vector2(0, GameUtility.GetTileYMargins() * 0.7f);
            m_Text.Show(
                "EntityUI/UIFoundationText",
                id => new UIFoundationTextEntityData(id, Node.LocalPosition, above, SortingLayers.ItemAndElf, 1)
                {
                    Text = data.Name,
                    Room = data.Room,
                }
            );
        }

        // Runs last, so the callback finds the plate coloured and the label requested.
        data.OnShow?.Invoke(this);
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Text.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }
}
