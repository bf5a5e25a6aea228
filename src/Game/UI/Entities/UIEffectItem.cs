namespace Vantry.Game;

/// <summary>How an effect is shown in a form.</summary>
public sealed class UIEffectItemParam
{
    public UINode? parent;
    public Vector2 LocPos;
    public float Scale = 1;
    public Action<UIEffectItem>? OnOpen;

    /// <summary>It has played, and closes itself.</summary>
    public Action<UIEffectItem>? OnEffectPlayDoneFunc;
}

/// <summary>An effect in a form, by the name of its particles.</summary>
public sealed class UIEffectItem(string effect) : UIEntityLogic
{
    private EffectView? m_View;

    /// <summary>Where its particles fly to.</summary>
    public Particles? Particles => m_View?.Particles;

    protected internal override void OnOpen(object? userData)
    {
        var param = (UIEffectItemParam)userData!;
        PlaceIn(param.parent!);
        AnchoredPosition = param.LocPos;
        LocalScale = new Vector3(param.Scale, param.Scale, 1);
        int serialId = SerialId;
        m_View = Effects.PlayInForm(effect, this, default, () =>
        {
            param.OnEffectPlayDoneFunc?.Invoke(this);
            GameEntry.UIEntity.TryCloseUIEntity(serialId);
        });
        param.OnOpen?.Invoke(this);
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        DestroyChildren();
        m_View = null;
    }
}
