namespace Vantry.Game;

/// <summary>Shows a small sparkle where the player touches the screen.</summary>
public sealed class SpecialEffectForm : UGuiForm
{
    private readonly List<int> m_clickEffectIds = [];
    private UINode m_ClickEffectParent = null!;

    /// <param name="pos">The place on the screen.</param>
    public void ShowClickEff(Vector2 pos) =>
        m_clickEffectIds.Add(
            GameEntry.UIEntity.OpenUIEffect(
                "Effect/Common/ClickEff",
                new UIEffectItemParam
                {
                    parent = m_ClickEffectParent,
                    LocPos = Screen.ToUI(pos),
                    OnEffectPlayDoneFunc = effect => m_clickEffectIds.Remove(effect.SerialId),
                }
            )
        );

    protected override UINode Build() => new UINode().As(out m_ClickEffectParent).Stretched();

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        GameEntry.InputManager.SetInputSpecialEffectForm(this);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            m_clickEffectIds.ForEach(static id => GameEntry.UIEntity.TryCloseUIEntity(id));
        }

        m_clickEffectIds.Clear();
        GameEntry.InputManager.SetInputSpecialEffectForm(null);
        base.OnClose(isShutdown, userData);
    }
}
