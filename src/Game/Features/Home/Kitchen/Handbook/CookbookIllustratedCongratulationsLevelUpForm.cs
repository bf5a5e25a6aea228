namespace Vantry.Game;

/// <summary>Celebrates a new level of the recipe handbook, which raises the comfort.</summary>
public sealed class CookbookIllustratedCongratulationsLevelUpForm() : HandbookLevelForm(Scenery.Parlour)
{
    protected override void SetOverrideInfo(ParamReward param)
    {
        int level = CookingMgr.Instance.IllustratedLevel;
        static string Comfort(int level) => $"{CookbookIllustratedLevelRewardForm.ComfortOf(level)}";
        Show(
            level,
            Texts.Get("UI/CookbookIllustratedLevelReward/IllustratedLevelRewardTitle", level),
            OpenBook.Create(Theme.Stop, "HomeItem/711001", "HomeItem/711002", "HomeItem/711003", "HomeItem/711004"),
            Species.Ladlekin,
            Ui.ValueChange("EntityUI/Comfort", Comfort(LevelBefore(param, level)), Comfort(level))
        );
    }
}
