namespace Vantry.Game;

/// <summary>A button of a widget over the map.</summary>
public sealed class UIButtonEntityInteractive : EntityInteractive
{
    private EntityUI? m_Owner;

    /// <summary>What it does, where its widget has several buttons.</summary>
    public Action? Clicked { get; init; }

    public override bool IsInADraggableState => false;
    public override bool IsCanShowSelectedState => false;

    public override void Init(Entity owner) => m_Owner = owner as EntityUI;

    protected override void OnSelectStart(Vector2 worldPos, bool previousCanShowInfoBarPanel) => (Node as Button)?.Hold(true);
    protected override void OnSelectStartFinish() => (Node as Button)?.Hold(false);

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
}

/// <summary>The plate of a widget over the map. It takes taps, so that they neither reach the map below nor end the selection.</summary>
public sealed class UIButtonMaskEntityInteractive : EntityInteractive
{
    public override bool IsInADraggableState => false;
    public override bool IsCanShowSelectedState => false;
}
