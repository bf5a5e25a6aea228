namespace Vantry.Game;

/// <summary>The touch input of a button on a widget over the map.</summary>
public sealed class UIButtonEntityInteractive : EntityInteractive
{
    private EntityUI? m_Owner;

    /// <summary>What the button does; null if the widget itself handles the tap, because it has only one.</summary>
    public Action? Clicked { get; init; }

    public override bool IsInADraggableState => false;
    public override bool IsCanShowSelectedState => false;

    public override void Init(Entity owner) => m_Owner = owner as EntityUI;

    protected override void OnDisable()
    {
        ShowPressed(isPressed: false);
        base.OnDisable();
    }

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) => ShowPressed(isPressed: true);

    protected override void OnSelectStartFinish() => ShowPressed(isPressed: false);

    protected override void OnSelectOver(float selectTime)
    {
        OnSelectStartFinish();
        if (Clicked != null)
        {
            Clicked();
        }
        else
        {
            m_Owner?.OnClick();
        }
    }

    private void ShowPressed(bool isPressed)
    {
        if (Node is Button button)
        {
            button.SetPressed(isPressed);
        }
        else
        {
            (Node as UINode)?.ShowPressLight(isPressed);
        }
    }
}

/// <summary>
/// The background of a widget over the map. It catches taps, so that they don't reach the map and don't end the selection.
/// </summary>
public sealed class UIButtonMaskEntityInteractive : EntityInteractive
{
    public override bool IsInADraggableState => false;
    public override bool IsCanShowSelectedState => false;
}
