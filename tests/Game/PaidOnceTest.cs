using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>However the connection breaks: what an advert pays for comes once, and what costs coins or diamonds is never asked for twice.</summary>
public sealed class PaidOnceTest : PlayTest
{
    private const int c_Club = 1001;
    private const int c_ClubCoins = 25;
    private const int c_Ticket = 13;
    private const int c_DrawPoints = 10;
    private const int c_FreeShelf = 501;
    private const int c_EggShelf = 201;
    private const int c_ChestForAdvert = 230503;
    private const int c_ChestForDiamonds = 230502;

    private static readonly (int Thing, int X, int Y)[] s_Things =
    [
        (ThingId.ElfHouse, -14, 12),
        (ThingId.CopyJar, -14, 10),
        (ThingId.CopyJar, -12, 10),
        (c_ChestForAdvert, -15, 10),
        (c_ChestForDiamonds, -11, 10),
    ];

    // What can be had, how often the player has got it, and how it is asked for after an advert and for coins or diamonds.
    private static readonly (string Name, Func<Player, int> Count, Action ForAdvert, Action? ForCoins)[] s_Goods =
    [
        (
            "a copy",
            static player => player.Island.Items.Count(static item => item.ConfigId == ThingId.Oyster),
            static () => ((GlassPotEntity)ItemAt(-14, 10)!.Entity!).UnlockCopy(isBought: false),
            static () => ((GlassPotEntity)ItemAt(-12, 10)!.Entity!).UnlockCopy(isBought: true)
        ),
        (
            "an elf awake",
            static player => -player.Island.Items.First(static item => item.ConfigId == ThingId.ElfHouse).SleepElfCount,
            static () => Wake(ElfWaking.ForAdvert),
            static () => Wake(ElfWaking.ForDiamonds)
        ),
        (
            "a chest",
            static player => -player.Island.Items.Count(static item => item.ConfigId is c_ChestForAdvert or c_ChestForDiamonds),
            static () => ((TreasureChestEntity)ItemAt(-15, 10)!.Entity!).NotifyServerOpenChest([0]),
            static () => ((TreasureChestEntity)ItemAt(-11, 10)!.Entity!).NotifyServerOpenChest([0, 1])
        ),
        (
            "goods of a stall",
            static player => player.Get<StallsData>().Shelves[c_FreeShelf].Bought + player.Get<StallsData>().Shelves[c_EggShelf].Bought,
            static () => TakeFrom(c_FreeShelf),
            static () => TakeFrom(c_EggShelf)
        ),
        (
            "a gift to the club",
            static player => player[(CurrencyType)c_ClubCoins] / 10,
            static () => SocialClubMgr.Instance.C_CLUB_DONATE(3, static (_, _) => { }),
            static () => SocialClubMgr.Instance.C_CLUB_DONATE(1, static (_, _) => { })
        ),
        (
            "a parcel",
            static player => BoughtOf(player, 20001, 20002),
            static () => ShopManager.Instance.C_ACTIVITY_MALL_BUY_PRODUCT(20001, 0, 1),
            static () => ShopManager.Instance.C_ACTIVITY_MALL_BUY_PRODUCT(20002, 0, 1)
        ),
        (
            "a pack",
            static player => BoughtOf(player, 20011, 20012),
            static () => ShopManager.Instance.C_PRODUCT_BUY(CurrencyShopType.Weather, 20011, 1),
            static () => ShopManager.Instance.C_PRODUCT_BUY(CurrencyShopType.Weather, 20012, 1)
        ),
        (
            "a ticket",
            static player => player[(CurrencyType)c_Ticket],
            static () => GameEntry.AdMgr.NotifyGET_ADV_REWARD(AdvertPurpose.Journeys),
            null
        ),
        (
            "points for draws",
            static player => player[(CurrencyType)c_DrawPoints] / 3,
            static () => GameEntry.AdMgr.NotifyGET_ADV_REWARD(AdvertPurpose.Draws),
            null
        ),
        (
            "a pin",
            static player => player[CurrencyType.MatchSuperElevenEliminateItem],
            static () => ActivityMgr.Instance.Get<MatchSuperElevenActivity>().WatchAd(CurrencyType.MatchSuperElevenEliminateItem),
            null
        ),
    ];

    protected override bool HasElves => true;

    [Theory]
    [InlineData("while the advert runs")]
    [InlineData("before the server has heard of it")]
    [InlineData("before its answer")]
    public void What_an_advert_pays_for_comes_once_though_the_connection_breaks(string moment)
    {
        using var proxy = EnterFurnished();
        string[] refusals =
        [
            .. GameEntry
                .ConfigTable.Tables.DTServerErrorCode.DataList.Where(static row => row.IsShow)
                .Select(static row => Texts.Get(row.KeyDesc)),
        ];
        List<string> faults = [];
        foreach (var (name, count, ask, _) in s_Goods)
        {
            int before = CountOnServer(count);
            GameEntry.AdMgr.ShowRewardedVideo(
                name,
                isSeen =>
                {
                    Assert.True(isSeen);
                    ask();
                }
            );
            Hand.WaitForNode("m_BtnBack");
            if (moment.StartsWith("while", StringComparison.Ordinal))
            {
                Reconnect(proxy);
                WaitForConnection();
                Hand.Tap("m_BtnBack");
            }
            else
            {
                Lose(proxy, moment, () => Hand.Tap("m_BtnBack"));
            }

            WaitForConnection();
            faults.AddRange(CountOnServer(count) == before + 1 ? [] : [$"{name}: {CountOnServer(count) - before}"]);
            // Nobody is told that the server refuses to do again what it has done.
            faults.AddRange(refusals.Where(static refusal => Hand.Find(refusal) != null).Select(refusal => $"{name}: {refusal}"));
            Hand.CloseForms();
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
        AssertServerAgrees();
    }

    [Theory]
    [InlineData("before the server has heard of it", 0)]
    [InlineData("before its answer", 1)]
    public void What_costs_something_is_asked_for_once_though_the_connection_breaks(string moment, int bought)
    {
        using var proxy = EnterFurnished();
        List<string> faults = [];
        foreach (var (name, count, _, ask) in s_Goods.Where(static each => each.ForCoins != null))
        {
            int before = CountOnServer(count);
            List<int> sent = [];
            int request = 0;
            GameEntry.WebSocket.Sent += sent.Add;
            Lose(
                proxy,
                moment,
                () =>
                {
                    sent.Clear();
                    ask!();
                    request = sent.Single();
                }
            );
            WaitForConnection();
            GameEntry.WebSocket.Sent -= sent.Add;
            faults.AddRange(
                (CountOnServer(count) - before, sent.Count(id => id == request)) is var seen && seen == (bought, 1)
                    ? []
                    : [$"{name}: {seen}"]
            );
            Hand.CloseForms();
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
        AssertServerAgrees();
    }

    /// <summary>A second tap there would pay for the next sleeper. After a refusal it is the right thing to do.</summary>
    [Theory]
    [InlineData("m_BtnPurchase")]
    [InlineData("m_BtnAdFree")]
    public void A_page_that_has_woken_an_elf_closes_though_nobody_heard_of_it(string button)
    {
        using var proxy = EnterFurnished();
        ((ElfHouseEntity)ItemAt(-14, 12)!.Entity!).Event_Awaken();
        Hand.WaitForNode(button);
        Hand.Wait(1);
        if (button == "m_BtnPurchase")
        {
            proxy.GarblesNextRequest = true;
            Hand.Tap(button);
            Hand.WaitFor("the refusal", () => !proxy.GarblesNextRequest && !Request.IsAnyPending);
            GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
            Hand.Wait(1);
        }
        else
        {
            Hand.Tap(button);
            button = "m_BtnBack";
            Hand.WaitForNode(button);
        }

        LoseAnswer(proxy, () => Hand.Tap(button));
        WaitForConnection();
        Hand.Wait(1);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.ElfHouseSpeedForm));
        Assert.Equal(2, ItemAt(-14, 12)!.Info.ElfSleepCount);
        AssertServerAgrees();
    }

    private Proxy EnterFurnished()
    {
        EnterIsland();
        WallClock.Skip(TimeSpan.FromSeconds(Calendar.RunOf(GameFunctionType.MatchSuperEleven)!.Start + World.Hour - World.Now));
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            (player[CurrencyType.Diamond], player[CurrencyType.Gold], player[CurrencyType.Wood]) = (500, 500, 500);
            player.Data.Setting.IsAutoHarvest = 0;
            player.Get<ElvesData>().FreeWakes = ElfHomes.FreeWakes;
            player.Data.Elfs.ToList().ForEach(static elf => elf.Capacity = 0);
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            foreach (var (thing, x, y) in s_Things)
            {
                var item = player.Island.Create(thing, new CommonMap.COORD { X = x, Y = y });
                if (thing == ThingId.CopyJar)
                {
                    item.ItemConfigId = ThingId.Oyster;
                    item.ExpireTime = (uint)World.Now + World.Hour;
                }
            }
        });
        bool isMember = false;
        SocialClubMgr.Instance.C_CLUB_APPLY(c_Club, _ => isMember = true);
        StoreManager.Instance.C_USER_SHOP_INFO();
        Hand.WaitFor("the club and three sleepers", () => isMember && ItemAt(-14, 12)!.Info.ElfSleepCount == 3);
        Hand.CloseForms();
        return ConnectThroughProxy();
    }

    private void Lose(Proxy proxy, string moment, Action ask)
    {
        if (moment.EndsWith("answer", StringComparison.Ordinal))
        {
            LoseAnswer(proxy, ask);
            return;
        }

        proxy.SwallowsRequests = true;
        ask();
        Hand.Wait(1);
        Reconnect(proxy);
    }

    private void WaitForConnection()
    {
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        WaitForAnswers();
    }

    private int CountOnServer(Func<Player, int> count)
    {
        int found = 0;
        ActOnServer(player => found = count(player));
        return found;
    }

    private static int BoughtOf(Player player, params int[] products) =>
        products.Sum(id => player.Get<OrdersData>().Bought.GetValueOrDefault(id)?.Count ?? 0);

    private static void Wake(int payment) =>
        ElfMgr.Instance.NotifyELF_HOUSE_SPEED(ItemAt(-14, 12)!.ItemId, payment, static () => { }, static () => { });

    private static void TakeFrom(int shelf) =>
        StoreManager.Instance.C_USER_SHOP_BUY(
            StoreManager.Instance.Dic_ShopField.Values.SelectMany(static stall => stall).Single(each => each.FieldId == shelf),
            1
        );
}
