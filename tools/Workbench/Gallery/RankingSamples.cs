using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    private static readonly int[] s_Suits = [8408, 8407, 8409, 8401, 8402, 8403, 8404];

    private static List<RankInfo> CreateRanking(int count) =>
        [
            .. Neighbours
                .Take(count)
                .Select(
                    static (neighbour, i) =>
                        new RankInfo
                        {
                            Ranking = i + 1,
                            UID = 900001 + i,
                            EpithetId = 803001 + i,
                            NickName = neighbour,
                            HeadId = 801001 + i,
                            HeadFrameId = 802001 + i % 3,
                            CurrencyCount = 152300 - i * 21000,
                            VipLevel = i % 4,
                            DressIds = [.. Enumerable.Range(1, 6).Select(piece => s_Suits[i % s_Suits.Length] * 100 + piece)],
                        }
                ),
        ];

    [Sample(UIFormId.RankForm)]
    private static object Ranks() =>
        new RankFormParam
        {
            SelfRanking = 7,
            CurrencyType = CurrencyType.Gold,
            RankInfos = CreateRanking(7),
            RankRewardInfos = RankRewardInfo.Of(1),
            Max = 20,
            IsConversionUnit = true,
            CountingEnd = (int)TimeUtility.GetClientEpochTimestamp() + 200000,
            EndTime = (int)TimeUtility.GetClientEpochTimestamp() + 300000,
            Desc = Texts.Get("UI/MatchSuperEleven/RankDetails"),
            TitlePath = "gg_pm_bg_2",
        };

    [Sample(UIFormId.RankRewardForm)]
    private static object Prizes() => new RankRewardFormParam(RankRewardInfo.Of(1), 7);

    [Sample(UIFormId.GeneralActivityStartForm)]
    private static object RankingBegins() =>
        new GeneralActivityStartFormParam(Texts.Get("Event/Rank/1"), Texts.Get("Event/Rank/1/Tips"), "ZarIrIzezaZov/week1")
        {
            Condition = Texts.Get(
                "UI/RankActivity/Condition",
                Texts.Get(GameEntry.ConfigTable.Tables.DTConditionDef[Condition.Match].KeyDesc, 12, 30)
            ),
            FirstPrize = RewardInfoManager.GetRewardInfoByRewardGroupId(RankRewardInfo.Of(1)[0].DRRewardGroup!.ID),
        };

    [Sample(UIFormId.GeneralTopAwardingForm)]
    private static object Winners() =>
        new GeneralTopAwardingFormParam(
            "Activity/RankList/Small/rvst_zzpm_bg_1",
            Texts.Get("UI/RankActivity/Top3", Texts.Get("Event/Rank/1")),
            "Activity/RankList/Big/rvst_zzpm_bg_2",
            CreateRanking(2)
        );
}
