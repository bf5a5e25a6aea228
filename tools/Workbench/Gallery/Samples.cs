using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.DialogForm)]
    private static object Dialog() => new DialogParams { Mode = 2, ContentMode = 1, Title = Texts.Get("Common/Tips"), Message = Texts.Say("请重启游戏!") };

    [Sample(UIFormId.GameplayDetailsForm)]
    private static object Gameplay() => "Merge";

    [Sample(UIFormId.RewardInfoForm)]
    private static object Reward() => new ParamReward([new CommonRewardInfo(1, 120), new CommonRewardInfo(2, 30), new CommonRewardInfo(3, 5)]);
}
