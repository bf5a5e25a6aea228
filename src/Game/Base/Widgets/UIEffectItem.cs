namespace Vantry.Game;

/// <summary>How an effect is shown in a form.</summary>
public sealed class UIEffectItemParam
{
    public UINode? parent;
    public Vector2 LocPos;

    /// <summary>Degrees.</summary>
    public Vector3 RotationVec;
    public float Scale = 1;
    public Action<UIEffectItem>? OnOpen;

    /// <summary>It has played, and closes itself.</summary>
    public Action<UIEffectItem>? OnEffectPlayDoneFunc;

    /// <summary>Ends it after so many seconds, whatever it still shows; 0 lets it play.</summary>
    public float TimeDestroy;

    /// <summary>Called then, before it closes.</summary>
    public Action<UIEffectItem>? DestroyEffect;
}

/// <summary>An effect in a form, by the name of its particles.</summary>
public sealed class UIEffectItem(string effect) : UIEntityLogic
{
    private EffectView? m_View;

    /// <summary>Where its particles fly to.</summary>
    public Particles? Particles => m_View?.Particles;

    /// <summary>The figure that it is, if it isn't particles. Whoever opened it plays and closes it.</summary>
    public Figure? Figure { get; private set; }

    protected internal override void OnOpen(object? userData)
    {
        var param = (UIEffectItemParam)userData!;
        PlaceIn(param.parent!);
        AnchoredPosition = param.LocPos;
        LocalEulerAngles = param.RotationVec;
        LocalScale = new Vector3(param.Scale, param.Scale, 1);
        if (EffectFigures.Create(effect) is { } figure)
        {
            this.Over();
            Figure = Add(figure.Over()).Figure;
            param.OnOpen?.Invoke(this);
            return;
        }
        int serialId = SerialId;
        m_View = Effects.PlayInForm(effect, this, default, () => End(param.OnEffectPlayDoneFunc));
        param.OnOpen?.Invoke(this);
        if (param.TimeDestroy > 0)
        {
            WhileOpen.Delay(param.TimeDestroy, () => End(param.DestroyEffect));
        }

        void End(Action<UIEffectItem>? tell)
        {
            tell?.Invoke(this);
            GameEntry.UIEntity.TryCloseUIEntity(serialId);
        }
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        DestroyChildren();
        (m_View, Figure) = (null, null);
    }
}
