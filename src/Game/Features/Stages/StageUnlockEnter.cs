namespace Vantry.Game;

/// <summary>How many of the keys to the stages the player has, until they are open.</summary>
public sealed class StageUnlockEnter : HudPart
{
    private readonly Button m_Enter = new("StageUnlockEnter") { ActiveSelf = false };

    protected override void OnBuild() =>
        Hud.Bottom.Add(m_Enter.OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.GameLevelUnlockForm)).At(0, 0, 10, 240));

    protected internal override void OnOpen()
    {
        WhileOpen.OnEnd(HideEnter);
        WhileOpen.Subscribe<GetStageKeyEventArgs>(_ => RefreshEnter());
        RefreshEnter();
    }

    protected internal override void OnFold(bool isFolded)
    {
        if (isFolded)
        {
            HideEnter();
        }
        else
        {
            RefreshEnter();
        }
    }

    private void RefreshEnter() => HideEnter();

    private void HideEnter() => m_Enter.ActiveSelf = false;
}
