namespace Vantry.Game;

/// <summary>The handbook of things has reached a level.</summary>
public sealed class IllustratedUpgradeForm() : HandbookLevelForm(Scenery.Study with { Depth = 250 })
{
    protected override void SetOverrideInfo(ParamReward param)
    {
        int level = IllustratedManager.Instance.UserHandbookLevel;
        var (before, now) = (HandbookBonus.Of(level - 1), HandbookBonus.Of(level));
        Show(level, Texts.Get("UI/Illustrated/LevelUp", level),
            OpenBook.Create(Theme.Title, "Item/210405", "Item/210203", "Item/210104", "Item/210102"), "1500",
            Ui.Becomes("MainUI/Function/Illustrated", $"{level - 1}", $"{level}"), Ui.Becomes("EntityUI/Power", $"+{before.Power}", $"+{now.Power}"),
            Ui.Becomes("MainUI/Function/Backpack", $"+{before.Places}", $"+{now.Places}"));
    }
}
