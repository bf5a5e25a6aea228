using Activity;
using CommonMap;
using Pack;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Sample data for packs of every kind.</summary>
internal static partial class Gallery
{
    private static int InTwoDays => (int)TimeUtility.GetClientEpochTimestamp() + 160_000;

    [Sample(UIFormId.LandparcelGiftForm)]
    private static object? LandPack()
    {
        var land = LandparcelGiftManager.Instance;
        var tables = GameEntry.ConfigTable.Tables;
        land.COMMON_PACK_GROUPS.Clear();
        land.COMMON_PACK_GROUPS.Add(
            new COMMON_PACK_GROUP
            {
                Type = (int)ProductType.GroundPack,
                PackList =
                {
                    tables.DTGroundPack.DataList.Select(row => new COMMON_PACK_INFO
                    {
                        Product = new PRODUCT
                        {
                            ProductId = row.ID,
                            Price = tables.DTProduct[row.ID].Count,
                            LimitCount = 1,
                        },
                    }),
                },
            }
        );
        foreach (int area in Enumerable.Range(1, 9))
        {
            FogMgr.Instance.AddUnlockedFogAreaId(area);
        }

        // A player who has come to this area has already opened the ones before.
        FogMgr.Instance.CreateFogArea(10);
        UserDataManager.Instance.SetElfPower(5000);
        return 50003;
    }

    [Sample(UIFormId.MonthCardForm)]
    private static object MonthCard() =>
        new SUBSCRIBE_CARD
        {
            Type = Card.Month,
            EndAt = InTwoDays,
            IsCanGetDailyReward = true,
            IsValid = true,
        };

    [Sample(UIFormId.MonthCardExpirationForm)]
    private static object PastCard() => new MonthCardExpirationFormParam(IsLose: true, Card.WindowSeat, IsShowAdBtn: false, null);

    [Sample(UIFormId.FirstTimeTopUpForm)]
    private static object? FirstPurchases()
    {
        FirstTimeTopUpMgr.Instance.PackDic[40001] = FirstPack(40001, 6, 1, 1, 3);
        FirstTimeTopUpMgr.Instance.PackDic[40002] = FirstPack(40002, 30);
        return null;
    }

    [Sample(UIFormId.MockFirstChargePackForm)]
    private static object? FirstOfCloudrow()
    {
        typeof(FirstTimeTopUpMgr)
            .GetProperty(nameof(FirstTimeTopUpMgr.MockPack))!
            .SetValue(FirstTimeTopUpMgr.Instance, FirstPack(41001, 6));
        return null;
    }

    [Sample(UIFormId.TimeLimitPackForm)]
    private static object WeekendOffer()
    {
        TimeLimitPackMgr.Instance.TimeLimitPackInfos.Add(
            new TIME_LIMIT_PACK_INFO
            {
                ActivityId = 1,
                TimeLimitPackType = 1,
                EndAt = InTwoDays,
                TlpPackText = Texts.Get("Pack/Offer/1"),
                TlpPackImage = "Picnic",
                TlpPackList =
                {
                    new TIME_LIMIT_PACK_LIST { Id = 53001, Content = "3,60;270304,3;53,1800" },
                    new TIME_LIMIT_PACK_LIST { Id = 53002, Content = "3,180;270304,9;44,5" },
                },
            }
        );
        return new TimeLimitPackFormParam(1, 1);
    }

    [Sample(UIFormId.TriggerPackForm)]
    private static object TriggeredPack()
    {
        var tables = GameEntry.ConfigTable.Tables;
        TriggerPackMgr.Instance.TriggerPackInfos.AddRange(
            tables.DTTriggerPack.DataList.Select(row => new TriggerPackInfo(row, InTwoDays, tables.DTProduct[row.ID].Count))
        );
        return 1;
    }

    [Sample(UIFormId.UnlimitPackForm)]
    private static object? EndlessPack()
    {
        var tables = GameEntry.ConfigTable.Tables;
        foreach (var row in tables.DTUnlimitPackList.DataList)
        {
            UnlimitPackMgr.Instance.unlimitInfoDic[row.ID] = new ACTIVITY_UNLIMIT
            {
                PackId = row.ID,
                Source = 2,
                EndAt = InTwoDays + row.ID,
            };
            UnlimitPackMgr.Instance.allUnlimitPackReward[row.ID] =
            [
                .. tables
                    .DTUnlimitPackReward.DataList.Where(step => step.ListID == row.ID)
                    .Select(
                        static (step, i) =>
                            new ACTIVITY_UNLIMIT_REWARD
                            {
                                RewardId = step.ID,
                                ProductId = step.ProductID,
                                IsGetReward = i < 2,
                                RewardConfigList =
                                {
                                    new ACTIVITY_UNLIMIT_REWARD_CONFIG { ConfigId = step.Reward, Quantity = 1 },
                                },
                            }
                    ),
            ];
        }

        return null;
    }

    [Sample(UIFormId.PiggyBankForm)]
    private static object? FullPig()
    {
        PiggyBankManager.Instance.BankList.Clear();
        PiggyBankManager.Instance.BankList.Add(
            new PIGGY_BANK_ACTIVITY_LIST
            {
                Points = 218,
                ActivityId = 61001,
                GearPackId = 61002,
                EndAt = InTwoDays,
                StopUpshiftAt = InTwoDays,
            }
        );
        return null;
    }

    private static SIGN_PACK FirstPack(int product, float price, params int[] days) =>
        new()
        {
            ProductId = product,
            Product = new PRODUCT { ProductId = product, Price = price },
            IsBuy = days.Length > 0,
            SignList =
            {
                GameEntry
                    .ConfigTable.Tables.DTDaysSignIn.DataList.Where(day => day.SignInID == product)
                    .Select(
                        (day, i) =>
                            new SIGN
                            {
                                Day = day.DayNum,
                                Status = days.ElementAtOrDefault(i),
                                RewardItem = { day.RewardItem },
                            }
                    ),
            },
        };
}
