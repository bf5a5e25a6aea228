namespace Vantry.Game;

/// <summary>Celebrates a new level of the handbook of items and elves.</summary>
public sealed class IllustratedUpgradeForm() : HandbookLevelForm(Scenery.Study with { HorizonHeight = 250 })
{
    protected override void SetOverrideInfo(ParamReward param)
    {
        int level = IllustratedManager.Instance.UserHandbookLevel;
        int last = LevelBefore(param, level);
        var before = HandbookBonus.Of(last);
        var now = HandbookBonus.Of(level);
        Show(
            level,
            Texts.Get("UI/Illustrated/LevelUp", level),
            OpenBook.Create(Theme.Title, "Item/210405", "Item/210203", "Item/210104", "Item/210102"),
            Species.OldStarlace,
            [
                .. Step("MainUI/Function/Illustrated", "", last, level),
                .. Step("EntityUI/Power", "+", before.Power, now.Power),
                .. Step("MainUI/Function/Backpack", "+", before.Places, now.Places),
            ]
        );
    }

    // Returns nothing if the level doesn't have this effect, as some have only rewards.
    private static IEnumerable<UINode> Step(string picture, string sign, int before, int now) =>
        now > Math.Max(before, 0) ? [Ui.ValueChange(picture, $"{sign}{before}", $"{sign}{now}")] : [];
}
