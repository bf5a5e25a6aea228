namespace Vantry.Game;

/// <summary>The player's own hut.</summary>
public sealed class PlayerHutBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.PlayerHutForm, this);

    public override void RefreshLevelUpRedDot()
    {
        base.RefreshLevelUpRedDot();
        BuildEntity?.RefreshBuildEntityUI();
    }
}
