namespace Vantry.Game;

/// <summary>Data for an effect in a form.</summary>
public sealed class UIEffectItemParam
{
    public UINode? parent;
    public Vector2 LocPos;

    /// <summary>The rotation in degrees.</summary>
    public Vector3 RotationVec;
    public float Scale = 1;
    public Action<UIEffectItem>? OnOpen;

    /// <summary>Called when the effect has ended and closes itself.</summary>
    public Action<UIEffectItem>? OnEffectPlayDoneFunc;

    /// <summary>The seconds after which the effect is closed in any case; 0 for no limit.</summary>
    public float TimeDestroy;

    /// <summary>Called after that time, before the effect is closed. Until then the effect stays, even if it has ended.</summary>
    public Action<UIEffectItem>? DestroyEffect;
}

/// <summary>An effect in a form, by its name.</summary>
public sealed class UIEffectItem(string effect) : UIEntityLogic
{
    private EffectView? m_View;

    /// <summary>The particles of the effect, for instance to set where they fly.</summary>
    public Particles? Particles => m_View?.Particles;

    /// <summary>The figure of an effect that has no particles. The caller plays its animation, and closes the effect.</summary>
    public Figure? Figure { get; private set; }

    protected internal override void OnOpen(object? userData)
    {
        var param = (UIEffectItemParam)userData!;
        AttachToParent(param.parent!);
        AnchoredPosition = param.LocPos;
        LocalEulerAngles = param.RotationVec;
        LocalScale = new Vector3(param.Scale, param.Scale, 1);
        if (EffectFigures.Create(effect) is { } figure)
        {
            this.Stretched();
            Figure = Add(figure.Stretched()).Figure;
            param.OnOpen?.Invoke(this);
            return;
        }

        int serialId = SerialId;
        m_View = Effects.PlayInForm(effect, this, default, param.DestroyEffect != null ? null : () => End(param.OnEffectPlayDoneFunc));
        param.OnOpen?.Invoke(this);
        if (param.TimeDestroy > 0)
        {
            WhileOpen.Delay(param.TimeDestroy, () => End(param.DestroyEffect));
        }

        void End(Action<UIEffectItem>? onEnd)
        {
            onEnd?.Invoke(this);
            GameEntry.UIEntity.TryCloseUIEntity(serialId);
        }
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        DestroyChildren();
        m_View = null;
        Figure = null;
    }
}
