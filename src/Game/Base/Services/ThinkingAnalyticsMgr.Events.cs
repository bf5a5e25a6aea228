namespace Vantry.Game;

// Events for actions of the player. Their names are those in the service's reports.
public static partial class ThinkingAnalyticsMgr
{
    public static void MainMap() => Track("MainMap");

    public static void Guide(GuideID guideID, int step) => Track("Guide", new() { ["GuideID"] = $"{guideID}", ["StepIndex"] = step });

    public static void UnlockFog(int fogID) => Track("UnlockFog", new() { ["FogID"] = fogID });

    public static void LevelUp() => Track("LevelUp");

    public static void Handbook_LevelUp(int level) => Track("Handbook_LevelUp", new() { ["Handbook_Level"] = level });

    public static void Task_Complete(int TaskID, Condition TaskType) =>
        Track("Task_Complete", new() { ["TaskID"] = TaskID, ["TaskType"] = $"{TaskType}" });

    public static void BuyShopGoods(string ShopType, int ItemID, int BuyNum, string CostCurrency, int Cost) =>
        Track(
            "BuyShopGoods",
            new()
            {
                ["ShopType"] = ShopType,
                ["ItemID"] = ItemID,
                ["BuyNum"] = BuyNum,
                ["CostCurrency"] = CostCurrency,
                ["Cost"] = Cost,
            }
        );

    public static void OpenGlassPot(int ItemID, int Cost) => Track("OpenGlassPot", new() { ["ItemID"] = ItemID, ["Cost"] = Cost });

    public static void MiniGame(int MiniGameID, string MiniGameResult) =>
        Track("MiniGame", new() { ["MiniGameID"] = MiniGameID, ["MiniGameResult"] = MiniGameResult });

    public static void DrawCard(int PoolID, List<int> PrizeList, string SingleOrTen, bool IsGuarantee) =>
        Track(
            "DrawCard",
            new()
            {
                ["PoolID"] = PoolID,
                ["PrizeList"] = PrizeList,
                ["SingleOrTen"] = SingleOrTen,
                ["IsGuarantee"] = IsGuarantee,
            }
        );

    public static void Travel_Levelup(int Travel_Level) => Track("Travel_Levelup", new() { ["Travel_Level"] = Travel_Level });

    public static void TravelProcess(
        List<int> ChooseElf,
        string Destination,
        bool IsDirectional,
        List<int> EventList,
        int Knowledge,
        int Specialty,
        int Temperament
    ) =>
        Track(
            "TravelProcess",
            new()
            {
                ["ChooseElf"] = ChooseElf,
                ["Destination"] = Destination,
                ["IsDirectional"] = IsDirectional,
                ["EventList"] = EventList,
                ["Knowledge"] = Knowledge,
                ["Specialty"] = Specialty,
                ["Temperament"] = Temperament,
            }
        );

    public static void FriendResult(string FriendQuestType, int FriendID) =>
        Track("FriendResult", new() { ["FriendQuestType"] = FriendQuestType, ["FriendID"] = FriendID });

    public static void SocialTradeSell(int SellPlayerID, int SellItemID, int SellCount, float ItemPriceRate) =>
        Track(
            "SocialTradeSell",
            new()
            {
                ["SellPlayerID"] = SellPlayerID,
                ["SellItemID"] = SellItemID,
                ["SellCount"] = SellCount,
                ["ItemPriceRate"] = ItemPriceRate,
            }
        );

    public static void SocialTradeBuy(int BuyItemID, int BuyItemCount, int CostCoin) =>
        Track(
            "SocialTradeBuy",
            new()
            {
                ["BuyItemID"] = BuyItemID,
                ["BuyItemCount"] = BuyItemCount,
                ["CostCoin"] = CostCoin,
            }
        );

    public static void SocialTradeResult(int LocalCoin, int VisitCoin, int EntertainCoin) =>
        Track(
            "SocialTradeResult",
            new()
            {
                ["LocalCoin"] = LocalCoin,
                ["VisitCoin"] = VisitCoin,
                ["EntertainCoin"] = EntertainCoin,
            }
        );

    public static void BPRewardResult(int BPType, int BPLevel) =>
        Track("BPRewardResult", new() { ["BPType"] = BPType, ["BPLevel"] = BPLevel });

    public static void LotteryResult(int LotteryID, int LotteryReward, int CumulativeDays, bool IfRetroactive) =>
        Track(
            "LotteryResult",
            new()
            {
                ["LotteryID"] = LotteryID,
                ["LotteryReward"] = LotteryReward,
                ["CumulativeDays"] = CumulativeDays,
                ["IfRetroactive"] = IfRetroactive,
            }
        );

    public static void ClawMachineResult(int RewardID) => Track("ClawMachineResult", new() { ["RewardID"] = RewardID });

    public static void RechargeCardResult(int RewardID) => Track("RechargeCardResult", new() { ["RewardID"] = RewardID });

    public static void LimitTaskResult(int RewardID) => Track("LimitTaskResult", new() { ["RewardID"] = RewardID });

    public static void LanternResult(int LanternID) => Track("LanternResult", new() { ["LanternID"] = LanternID });

    public static void LanternPointResult(int LanternPointID) => Track("LanternPointResult", new() { ["LanternPointID"] = LanternPointID });

    public static void TriggerPackGet(int TriggerPackID) => Track("TriggerPackGet", new() { ["TriggerPackID"] = TriggerPackID });

    public static void FriendTreeWater(int PlayerID) => Track("FriendTreeWater", new() { ["PlayerID"] = PlayerID });

    public static void SocialClubChange(int BehaviorType, int ClubID) =>
        Track("SocialClubChange", new() { ["BehaviorType"] = BehaviorType, ["ClubID"] = ClubID });

    public static void ClothHandbook_LevelUp(int ClothHandbook_Level) =>
        Track("ClothHandbook_LevelUp", new() { ["ClothHandbook_Level"] = ClothHandbook_Level });

    public static void MainPlotResult(int MainPlotID) => Track("MainPlotResult", new() { ["MainPlotID"] = MainPlotID });

    public static void LimitWeatherResult(int ItemID) => Track("LimitWeatherResult", new() { ["ItemID"] = ItemID });

    public static void WeeklyNormalActivityBuyResult(List<int> RewardID, int Count) =>
        Track("WeeklyNormalActivityBuyResult", new() { ["RewardIDList"] = RewardID, ["Count"] = Count });

    public static void AFKChestResult(int Ways) => Track("AFKChestResult", new() { ["Ways"] = Ways });

    public static void AdsActivityResult(int AdsDay) => Track("AdsActivityResult", new() { ["AdsDay"] = AdsDay });

    public static void WeatherCallResult(int WeatherID) => Track("WeatherCallResult", new() { ["WeatherID"] = WeatherID });

    public static void UnlimitPackResult(int PackID, int RewardID) =>
        Track("UnlimitPackResult", new() { ["PackID"] = PackID, ["RewardID"] = RewardID });

    /// <summary>Reports the result of a payment. The time of the first successful one is also stored.</summary>
    public static void PayResult(string payMethod, OrderPayInfo info, string result)
    {
        int product = info.orderCreateInfo.productId;
        Track(
            "PayResult",
            new()
            {
                ["PayMethod"] = c_PayMethod,
                ["PayAmount"] = info.payAmount,
                ["ProductID"] = product,
                ["ProductName"] = Texts.Get(GameEntry.ConfigTable.Tables.DTProduct.GetOrDefault(product)?.KeyName),
                ["OrderID"] = info.orderId,
                ["Result"] = result,
            }
        );
        if (result == "Succss")
        {
            UserSet(new() { ["First_PayTime"] = Now }, isOnce: true);
        }
    }

    public static void PayResult_Fail(string payMethod, string result) =>
        Track("PayResult", new() { ["PayMethod"] = c_PayMethod, ["Result"] = result });

    /// <summary>Reports the result of a video with a reward: "succeed", "fail" or "skip".</summary>
    public static void AdsResult(string AdsID, string AdsResult)
    {
        Track("AdsResult", new() { ["AdsID"] = AdsID, ["AdsResult"] = AdsResult });
        if (AdsResult == "succeed")
        {
            s_Service.Write("user_add", "", new() { ["Total_AdNum"] = 1 });
        }
    }

    /// <summary>Reports the result of a video from an auction. These are counted separately.</summary>
    public static void PlayToBidAds(string id, int rewardId, bool isSuccessed)
    {
        Track(
            "AdsResult",
            new()
            {
                ["AdsID"] = id,
                ["RewardID"] = rewardId,
                ["AdsResult"] = isSuccessed ? "succeed" : "fail",
            }
        );
        if (isSuccessed)
        {
            s_Bids.Write("user_add", "", new() { ["Total_AdNum"] = 1 });
        }
    }

    /// <summary>Called by features after every video. It does nothing, because AdsResult reports the video.</summary>
    public static void PlayAds(string id, int rewardId, bool isSuccessed) { }
}
