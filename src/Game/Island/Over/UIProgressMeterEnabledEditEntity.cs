namespace Vantry.Game;

public sealed class UIProgressMeterEnabledEditEntityData(
    int entityId,
    Vector3 position,
    Vector2 offset,
    int sortingLayerID,
    int sortingOrder,
    Quaternion? rotation = null
) : UIEntityData(entityId, position, offset, sortingLayerID, sortingOrder, rotation, true)
{
    public Action<UIProgressMeterEnabledEditEntity>? OnShow { get; set; }
}

/// <summary>Shows how long the player must still press a building to move it.</summary>
public sealed class UIProgressMeterEnabledEditEntity : EntityUI
{
    internal static UINode Build() => EntityUITemplates.DesignWidget(Ui.Bar(Theme.Buy, 46, 14).Named("Progress").AtAnchor(0.5f, 0.5f));

    protected override void OnShow(object? userData)
    {
        base.OnShow(userData);
        ((UIProgressMeterEnabledEditEntityData)userData!).OnShow?.Invoke(this);
        UpdateUISize();
    }

    protected override void UpdateUISize() => Rescale(3);

    public void UpdateProgress(float progress) => Find<Bar>("Progress").FillAmount = progress;
}
