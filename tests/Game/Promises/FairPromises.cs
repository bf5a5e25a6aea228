using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>What is always on the fair.</summary>
internal sealed class FairPromises : Promises
{
    private const int c_Elf = 100503;

    private static readonly ActivityBaseViewParam s_Power = new(GameFunctionType.PowerGetEvent), s_Adverts = new(GameFunctionType.AdsActivity),
        s_Chests = new(GameFunctionType.AFKChest);

    private static AFKChestActivityInfo Chests => ActivityMgr.Instance.Get<AFKChestActivity>().ActivityInfo!;
    private static AdsActivityInfo Adverts => ActivityMgr.Instance.Get<AdsActivity>().ActivityInfo!;
    private static HashSet<int> Steps => ActivityMgr.Instance.Get<PowerGetActivity>().ActivityInfo!.powerGetRewardList;

    public FairPromises()
    {
        Begins(static player =>
        {
            var (chests, adverts) = (player.Of<TideChestsData>(), player.Of<WatchAndWinData>());
            (chests.HasBegun, chests.StartAt) = (true, World.Now - 9000);
            // The last is still to be seen.
            (adverts.Day, adverts.Date, adverts.Seen) = (1, World.Today, World.Tables.DTGlobalConstant.Data.AdsActivityCount - 1);
        });
        Follows(UIFormId.ActivityRegularContainerForm, static (player, gains) => player.Give(c_Elf, 1, gains), s_Power);
        Follows(UIFormId.ActivityRegularContainerForm, static (player, _) => player.Pushes.Add(
            new Activity.S_ACTIVITY_AD_INFO { Id = 1, Count = ++player.Of<WatchAndWinData>().Seen }), s_Adverts);
        Follows(UIFormId.ActivityRegularContainerForm, BringChest, s_Chests);
        Retries(UIFormId.ActivityRegularContainerForm, "getRewardBtn", static () => Chests.TodayCount, s_Chests, isNextShown: true);
        Retries(UIFormId.ActivityRegularContainerForm, "m_BtnReceive", static () => Adverts.IsReceived, s_Adverts);
        Retries(UIFormId.ActivityRegularContainerForm, "m_BtnReceive", static () => Steps.Count, s_Power);
        Keeps("chests of the tide", static () => (int[])[Chests.Count, Chests.TodayCount]);
        Keeps("adverts", static () => (object[])[Adverts]);
        Keeps("what brave elves bring", static () => Steps);
    }

    // When the page has heard how long it takes, the tide brings it without another word from the server.
    private static void BringChest(Player player, CommonMap.RESOURCE gains)
    {
        var chests = player.Of<TideChestsData>();
        (chests.Count, chests.StartAt) = (chests.Count % 4 + 1, World.Now + 1 - World.Tables.DTGlobalConstant.Data.AFKChestTime);
        MainThread.Post(static () => ActivityMgr.Instance.Get<AFKChestActivity>().Refresh());
    }
}
