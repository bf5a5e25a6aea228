using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.TravelDestinationExtractionForm)]
    private static object? Departure()
    {
        TravelMgr.Instance.SetJourney(new S_USER_TRAVEL_INFO { DestinationId = 101 });
        return new TravelDestinationExtractionFormParam([.. ElfMgr.Instance.AllElfDic.Values.Take(3)]);
    }

    [Sample(UIFormId.SelectItemsCarryForm)]
    private static object? Packing()
    {
        TravelMgr.Instance.ClearTravellers();
        ElfMgr.Instance.AllElfDic.Values.Take(3).ToList().ForEach(TravelMgr.Instance.AddTraveller);
        return null;
    }

    [Sample(UIFormId.TravelingPKForm)]
    private static object Duel()
    {
        TravelMgr.Instance.TravelIngElfIds.Add(ElfMgr.Instance.AllElfDic.Keys.First());
        return new TravelingPKFormParm(5001, IsTravelSpecialChallenge: false);
    }

    [Sample(UIFormId.TravelingEventForm)]
    private static object? Choice()
    {
        TravelMgr.Instance.SetJourney(new S_USER_TRAVEL_INFO { DestinationId = 101, EventId = 2003 });
        return null;
    }

    [Sample(UIFormId.TravelTurntableForm)]
    private static object WaysideWheel()
    {
        TravelMgr.Instance.SetJourney(new S_USER_TRAVEL_INFO { DestinationId = 101, EventId = 9001 });
        return 3;
    }

    [Sample(UIFormId.PostCardRewardForm)]
    private static object Postcards() =>
        new PostCardBookItemGrideModel(
            11,
            [
                .. GameEntry
                    .ConfigTable.Tables.DTPostcard.DataList.Where(static card => card.PostCardGroup == 11)
                    .Select(static card => new PostcardBookItemData(card) { IsUnlock = card.Star < 3 }),
            ]
        );

    [Sample(UIFormId.PostCardPreViewForm)]
    private static object Postcard() => new PostcardBookItemData(GameEntry.ConfigTable.Tables.DTPostcard[821303]) { IsUnlock = true };

    [Sample(UIFormId.TravelPostCardAddressForm)]
    private static object Area() => GameEntry.ConfigTable.Tables.DTTravelArea[1];

    [Sample(UIFormId.TravelUnLockDataForm)]
    private static object ClosedArea() => GameEntry.ConfigTable.Tables.DTTravelArea[3];

    [Sample(UIFormId.TravelLevelUpForm)]
    private static object? TravelLevel()
    {
        TravelMgr.Instance.SetLevel(2);
        return null;
    }
}
