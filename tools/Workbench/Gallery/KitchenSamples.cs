using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private const int c_Curry = 721011;
    private const int c_Tea = 722002;
    private const int c_Bun = 723004;

    [Sample(UIFormId.CookbookDevelopmentForm)]
    private static object Guess() => 721012;

    [Sample(UIFormId.CookbookDevelopmentSuccessForm)]
    private static object FoundOut() => c_Curry;

    [Sample(UIFormId.CookbookDevelopmentFailureForm)]
    private static object Coal() => new CookbookDevelopmentFailureFormParam(c_Curry, 2);

    [Sample(UIFormId.CookingCompleteForm)]
    private static object Dinner() => new CookingCompleteFormParam(c_Curry, 2, 1) { IsEnoughExp = true };

    [Sample(UIFormId.CookingMiniGameForm)]
    private static object PotGame() => new CookingMiniGameFormParam(c_Curry, null);

    [Sample(UIFormId.TeaArtMiniGameForm)]
    private static object TeaGame() => new CookingMiniGameFormParam(c_Tea, null);

    [Sample(UIFormId.MakingPastriesMiniGameForm)]
    private static object DoughGame() => new CookingMiniGameFormParam(c_Bun, null);

    [Sample(UIFormId.CookbookStarUpForm)]
    private static object Recipe() => new CookbookCtrl(c_Curry, 2, 8, CookingMgr.Instance.RedDot);

    [Sample(UIFormId.CookbookCongratulationsStarUpForm)]
    private static object Star() => new CookbookCtrl(c_Curry, 3, 8, CookingMgr.Instance.RedDot);

    [Sample(UIFormId.CookbookIllustratedCongratulationsLevelUpForm)]
    private static object RecipeBook() => new ParamReward(RewardInfoManager.GetRewardInfoByRewardGroupId(2210041));

    [Sample(UIFormId.KitchenCookingCongratulationLevelUpForm)]
    private static object Skill() =>
        BuildingMgr.Instance.GetBuildingInfo<KitchenBuildingInfo>(BuildType.Kitchen)
        ?? ((KitchenBuildItemCtrl)HouseOf(UIFormId.KitchenForm)).KitchenInfo;
}
