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
    public Action<UIFoundationTextEntity>? OnShow { get; set; }
}

/// <summary>The name of a building site. It fades when the camera moves away.</summary>
public sealed class UIFoundationTextEntity : EntityUI
{
    private const float c_FadeStartRatio = 0.2f;
    private const float c_FadeEndRatio = 0.7f;

    private UINode m_CanvasGroup = null!;

    internal static UINode Build() =>
        EntityUITemplates.DesignWidget(Ui.Stack(Ui.Text("", Role.Label, 0.5f).Named("Text").AtAnchor(0.5f, 0.5f)).Named("CanvasGroup"));

    protected override void OnInit(object? userData)
    {
        base.OnInit(userData);
        m_CanvasGroup = Find<UINode>("CanvasGroup");
    }

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        var data = (UIFoundationTextEntityData)userData!;
        Find<Text>("CanvasGroup/Text").Value = data.Text;
        data.OnShow?.Invoke(this);
        UpdateUISize();
    }

    protected override void UpdateUISize()
    {
        Rescale(2);
        float z = ZoomRatio;
        m_CanvasGroup.Alpha =
            z >= c_FadeEndRatio ? 0
            : z <= c_FadeStartRatio ? 1
            : Math.Clamp(1 - ((z - c_FadeStartRatio) / c_FadeEndRatio - c_FadeStartRatio), 0, 1);
    }
}
