/*
 * Registers what three pages of the fair must do that need no occasion: the power event, the
 * adverts and the chests. Without a call to During the occasion stays null, so the page arguments
 * are made here as static fields. The setup begins the chests and leaves one advert to see; the
 * checks then change the server's data and read the outcome from the client's activities, through
 * the properties below.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>What is always on the fair.</summary>
internal sealed class FairPromises : Promises
{
    private const int c_Elf = 100503;

    private static readonly ActivityBaseViewParam s_Power = new(GameFunctionType.PowerGetEvent);
    private static readonly ActivityBaseViewParam s_Adverts = new(GameFunctionType.AdsActivity);
    private static readonly ActivityBaseViewParam s_Chests = new(GameFunctionType.AFKChest);

    private static AFKChestActivityInfo Chests => ActivityMgr.Instance.Get<AFKChestActivity>().ActivityInfo!;
    private static AdsActivityInfo Adverts => ActivityMgr.Instance.Get<AdsActivity>().ActivityInfo!;
    private static HashSet<int> Steps => ActivityMgr.Instance.Get<PowerGetActivity>().ActivityInfo!.powerGetRewardList;

    public FairPromises()
    {
        AddSetup(static player =>
        {
            var chests = player.Get<TideChestsData>();
            var adverts = player.Get<WatchAndWinData>();
            chests.HasBegun = true;
            chests.StartAt = World.Now - 9000;
            // The last is still to be seen.
            adverts.Day = 1;
            adverts.Date = World.Today;
            // One below the day's count: if that is 5, four are seen, and the form update further
            // down brings the fifth.
            adverts.Seen = World.Tables.DTGlobalConstant.Data.AdsActivityCount - 1;
        });
        ExpectFormUpdate(UIFormId.ActivityRegularContainerForm, static (player, gains) => player.Give(c_Elf, 1, gains), s_Power);
        // Counts up before it sends, so that what the server keeps and what the push says are the
        // same number.
        ExpectFormUpdate(
            UIFormId.ActivityRegularContainerForm,
            static (player, _) =>
                player.Pushes.Add(new Activity.S_ACTIVITY_AD_INFO { Id = 1, Count = ++player.Get<WatchAndWinData>().Seen }),
            s_Adverts
        );
        ExpectFormUpdate(UIFormId.ActivityRegularContainerForm, BringChest, s_Chests);
        ExpectRetryWorks(
            UIFormId.ActivityRegularContainerForm,
            "getRewardBtn",
            static () => Chests.TodayCount,
            s_Chests,
            isNextShown: true
        );
        ExpectRetryWorks(UIFormId.ActivityRegularContainerForm, "m_BtnReceive", static () => Adverts.IsReceived, s_Adverts);
        ExpectRetryWorks(UIFormId.ActivityRegularContainerForm, "m_BtnReceive", static () => Steps.Count, s_Power);
        ExpectStateKept("chests of the tide", static () => (int[])[Chests.Count, Chests.TodayCount]);
        // The state must be something to enumerate, so the single object is wrapped in an array.
        ExpectStateKept("adverts", static () => (object[])[Adverts]);
        ExpectStateKept("what brave elves bring", static () => Steps);
    }

    // When the page has heard how long it takes, the tide brings it without another word from the server.
    private static void BringChest(Player player, CommonMap.RESOURCE gains)
    {
        var chests = player.Get<TideChestsData>();
        // Goes round from 1 to 4: 0 becomes 1, 3 becomes 4, and 4 becomes 1 again.
        chests.Count = chests.Count % 4 + 1;
        // Puts the start so far back that the waiting time ends just after now. At 10000 with a
        // wait of 3600 the start is 6401, and 6401 + 3600 is 10001.
        chests.StartAt = World.Now + 1 - World.Tables.DTGlobalConstant.Data.AFKChestTime;
        MainThread.Post(static () => ActivityMgr.Instance.Get<AFKChestActivity>().Refresh());
    }
}
