using Activity;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.BattlePassForm)]
    private static object? SeasonPass() => OpenSeason(PassRules.Free);

    [Sample(UIFormId.BattlePassPayForm)]
    private static object? SeasonTickets() => OpenSeason(PassRules.Paid);

    [Sample(UIFormId.BattlePassShopForm)]
    private static object? SeasonShop() => OpenSeason(PassRules.Paid);

    [Sample(UIFormId.BattlePassExchangeForm)]
    private static object? SeasonExchange() => OpenSeason(PassRules.Luxury, 2);

    [Sample(UIFormId.NewBattlePassForm)]
    private static object? NewcomerPass() => OpenNewcomer(PassRules.Paid);

    [Sample(UIFormId.NewPlayerBPPayForm)]
    private static object? NewcomerTickets() => OpenNewcomer(PassRules.Free);

    // Sample data in place of the server's, because a form that is opened alone has no server.
    private static object? OpenSeason(int tier, int season = 1)
    {
        int now = (int)TimeUtility.GetClientEpochTimestamp();
        (string Free, string Paid)[] gifts =
        [
            ("35,10", "35,20"),
            ("3,10", "3,20"),
            ("44,1", "8,1"),
            ("270303,1", "44,3"),
            ("8,1", "230501,1"),
            ("230103,1", "400003,1"),
            ("12,1", "9,1"),
            ("1101601,1", "850004,1;42,5"),
        ];
        BattlePassMgr.Instance.Show(
            new ACTIVITY_BP1
            {
                Bp1ActText = $"{Texts.Get($"Pass/Season/{season}")}|{Texts.Get($"Pass/Season/{season}/Line")}",
                Bp1EntranceStyle = $"{season}",
                Bp1StartAt = now - 9000,
                Bp1EndAt = now + 2000000,
                Bp1ShowElf = "140201",
                Bp1ShowItem = "1101601;850004",
                Bp1ShowItem1Text = Texts.Get("Pass/Season/Free"),
                Bp1ShowItem2Text = Texts.Get("Pass/Season/Paid"),
                Bp1UpgradePackId = 62011,
                Bp1LuxuryPackId = 62012,
                Bp1PriceDiffPackId = 62013,
                Bp1UpgradePackShowReward = "850004",
                Bp1LuxuryPackShowReward = "140201",
                Bp1UpgradePackWelfareText = "Pass/Pack/Row|Pass/Season/Coins",
                Bp1LuxuryPackWelfare = "Pass/Pack/Row|Pass/Season/Coins|Pass/Season/1/Elf|Pass/Pack/Levels",
                Bp1Level = 5,
                Bp1Exp = 64,
                Bp1FreeRewardLevel = 3,
                Bp1PayType = tier,
                Bp1RewardList =
                {
                    gifts.Select(
                        static (gift, i) =>
                            new ACTIVITY_BP1_REWARD
                            {
                                Level = i + 1,
                                RewardFree = gift.Free,
                                RewardPay = gift.Paid,
                            }
                    ),
                },
                Bp1PackList =
                {
                    new[] { "Coins", "Walk", "Soles", "Legs" }.Select(
                        static (image, i) => new ACTIVITY_BP1_PACK { Id = 62101 + i, Image = image }
                    ),
                },
                Bp1ShopList =
                {
                    new[]
                    {
                        (1101201, 1, 160),
                        (850003, 1, 150),
                        (310104, 5, 17),
                        (230105, 5, 11),
                        (44, 10, 5),
                        (12, 10, 18),
                        (43, 10, 10),
                        (9, 5, 28),
                        (8, 10, 18),
                    }.Select(
                        static (ware, i) =>
                            new ACTIVITY_BP1_SHOP
                            {
                                Id = i + 1,
                                ConfigId = ware.Item1,
                                Quantity = 1,
                                Limit = ware.Item2,
                                PriceType = 35,
                                Price = ware.Item3,
                                BuyQuantity = i == 7 ? 5 : 0,
                            }
                    ),
                },
                DayTaskList = { TaskOf(370101, 60), TaskOf(370102, 41), TaskOf(370103, 3, 2) },
                ChallengeTaskList = { TaskOf(370111, 12), TaskOf(370113, 700) },
            }
        );
        return null;
    }

    private static object? OpenNewcomer(int tier)
    {
        BattlePassMgr.Instance.Show(
            new S_ACTIVITY_BP_NEW_INFO
            {
                BpNewLevel = 4,
                BpNewExp = 20,
                BpNewFreeRewardLevel = 4,
                BpNewPayRewardLevel = tier > PassRules.Free ? 3 : 0,
                BpNewPayType = tier,
                BpNewEndAt = (int)TimeUtility.GetClientEpochTimestamp() + 900000,
                ChallengeTaskList = { TaskOf(370001, 150), TaskOf(370004, 20) },
            }
        );
        return null;
    }

    private static ACTIVITY_BP_TASK TaskOf(int id, int completed, int status = 1) =>
        new()
        {
            TaskId = id,
            Completed = completed,
            Status = status,
        };
}
