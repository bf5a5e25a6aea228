namespace Vantry.Game;

/// <summary>Shows how many keys to the stages the player has, until the door is open.</summary>
public sealed class StageUnlockEnter : HudPart
{
    private readonly RoundButton m_Enter = new("MainUI/Function/Stage", "", Theme.Buy) { Name = "StageUnlockEnter", ActiveSelf = false };

    protected override void OnBuild() =>
        Hud.Bottom.Add(m_Enter.OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.GameLevelUnlockForm)).AtAnchor(0, 0, 10, 440));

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

    private void RefreshEnter()
    {
        var stages = StageChapterMgr.Instance;
        // The form stays open during a visit, so it doesn't matter which map is up.
        m_Enter.ActiveSelf = stages is { IsUnlocked: true, IsItemStageUnlock: false } && Hud is MergeMainForm;
        m_Enter.Label.Value = $"{stages.ItemStageGetConfigIds.Count}/{StageRules.Keys.Length}";
    }

    private void HideEnter() => m_Enter.ActiveSelf = false;
}
