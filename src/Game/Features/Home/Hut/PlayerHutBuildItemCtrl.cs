namespace Vantry.Game;

/// <summary>The player's own hut.</summary>
public sealed class PlayerHutBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    // The whole street waits for its levels.
    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.BuildLevelUpForm, this);
}
