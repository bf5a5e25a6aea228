namespace Vantry.Game;

/// <summary>A button of a widget over the map.</summary>
public sealed class UIButtonEntityInteractive : EntityInteractive
{
    private EntityUI? m_Owner;

    public override void Init(Entity owner) => m_Owner = owner as EntityUI;

    public override void SelectStart(Vector2 worldPos) => (Node as Button)?.Hold(true);
    public override void SelectStartFinish() => (Node as Button)?.Hold(false);
    public override void SelectOver(float selectTime) => m_Owner?.OnClick();
}

/// <summary>The plate of a widget over the map. It takes taps, so that they neither reach the map below nor end the selection.</summary>
public sealed class UIButtonMaskEntityInteractive : EntityInteractive;
