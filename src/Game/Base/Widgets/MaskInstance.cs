namespace Vantry.Game;

public sealed record MaskParam(UGuiForm m_CurrentForm, DRUIForm DRUIForm);

/// <summary>Dims what lies behind a form; a tap on it closes the form.</summary>
public sealed class MaskInstance : UISubViewLogic
{
    private MaskParam? m_MaskParam;

    public MaskInstance() : base() => IsTarget = true;

    protected override bool HandlesClick => true;

    protected internal override void OnOpen(object? userData)
    {
        m_MaskParam = (MaskParam)userData!;
        PlaceIn(m_MaskParam.m_CurrentForm);
        SiblingIndex = 0;
        Stretch();
        Alpha = 0;
        WhileOpen.Tween(0, 1, 0.2f, value => Alpha = value);
    }

    protected internal override void OnClose(bool isShutdown, object? userData) => m_MaskParam = null;

    protected override void OnClick(PointerEvent e)
    {
        // A form that comes up beneath a busy finger was not what it meant: neither what it was carrying, nor a tap before the form stands there.
        if (m_MaskParam is { DRUIForm.MaskCloseUnble: false } mask && Alpha == 1 && !e.HasMoved)
        {
            mask.m_CurrentForm.UIMaskClose();
        }
    }

    // Also what lies beside the interface in a wide window.
    protected override bool Hits(Vector2 local) => m_MaskParam is { m_CurrentForm.IsGlance: false };

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        if (m_MaskParam is { m_CurrentForm.IsGlance: false })
        {
            canvas.DrawRect(Screen.Widen(Rect), Pen.Fill(Theme.Veil.Fade(0.62f * alpha)));
        }
    }
}
