/*
 * Shows a text over an area of the map and keeps its size and transparency in step with the
 * camera. OnInit looks up the nodes that Build named, and OnShow copies the text and the room out
 * of the data. UpdateUISize then works from those copies and from ZoomRatio.
 */
namespace Vantry.Game;

public sealed class UIFoundationTextEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public string Text { get; set; } = "";

    /// <summary>The part of the map that the text can take.</summary>
    public required Vector2 Room { get; init; }
    public Action<UIFoundationTextEntity>? OnShow { get; set; }
}

/// <summary>The name of a building site. It fades when the camera moves away.</summary>
public sealed class UIFoundationTextEntity : EntityUI
{
    private const float c_FadeStartRatio = 0.2f;
    private const float c_FadeEndRatio = 0.7f;

    private UINode m_CanvasGroup = null!;
    private Text m_Text = null!;
    private Vector2 m_Room;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(Ui.Stack(Ui.Text("", Role.Label, 0.5f).Named("Text").AtAnchor(0.5f, 0.5f)).Named("CanvasGroup"));

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_CanvasGroup = Find<UINode>("CanvasGroup");
        m_Text = Find<Text>("CanvasGroup/Text");
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIFoundationTextEntityData)userData!;
        m_Text.Value = data.Text;
        m_Room = data.Room;
        // The callback gets the entity with its text already set but before the text box is sized.
        data.OnShow?.Invoke(this);
        UpdateUISize();
    }

    protected override void UpdateUISize()
    {
        Rescale(2);
        // Moving one local unit along X gives the world width of that unit, so the division turns
        // Room into local units. If a unit is 0.01 wide, a room of 3 by 1 becomes 300 by 100.
        m_Text.Size = m_Room / (m_Text.ToWorld(Vector2.UnitX) - m_Text.ToWorld(Vector2.Zero)).X;
        float z = ZoomRatio;
        m_CanvasGroup.Alpha =
            z >= c_FadeEndRatio ? 0
            : z <= c_FadeStartRatio ? 1
            : Math.Clamp(1 - ((z - c_FadeStartRatio) / c_FadeEndRatio - c_FadeStartRatio), 0, 1);
    }
}
