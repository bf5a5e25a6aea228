namespace Vantry.Game;

public sealed record MaskParam(UGuiForm m_CurrentForm, DRUIForm DRUIForm);

/// <summary>The dark veil behind a form. A tap on it closes the form.</summary>
public sealed class MaskInstance : UISubViewLogic
{
    private MaskParam? m_MaskParam;

    public MaskInstance()
        : base() => IsPressTarget = true;

    protected override bool HandlesClick => true;

    protected internal override void OnOpen(object? userData)
    {
        m_MaskParam = (MaskParam)userData!;
        AttachToParent(m_MaskParam.m_CurrentForm);
        SiblingIndex = 0;
        Stretch();
        Alpha = 0;
        WhileOpen.Tween(0, 1, 0.2f, value => Alpha = value).RunInRealTime();
    }

    protected internal override void OnClose(bool isShutdown, object? userData) => m_MaskParam = null;

    protected override void OnClick(PointerEvent e)
    {
        // A tap closes the form only when the veil is fully visible, because an earlier one was meant for something else, and so was one right after a price has
        // refused another. A drag doesn't close it.
        if (
            m_MaskParam is { DRUIForm.MaskCloseUnble: false } mask
            && Alpha == 1
            && !e.HasMoved
            && !Framework.Get<Pointers>().HasJustRefusedTap
        )
        {
            mask.m_CurrentForm.UIMaskClose();
        }
    }

    // The veil covers the whole window, even beside the interface.
    protected override bool HitTest(Vector2 local) => true;

    protected override void OnDraw(SKCanvas canvas, float alpha)
    {
        canvas.DrawRect(Screen.WidenToWindow(Rect), Pen.Fill(Theme.Veil.Fade(0.62f * alpha)));
    }
}
