/*
 * Buys in the stores through their forms and, where timing or stale data matters, through the
 * managers' requests directly. Each test sets level, purse and sometimes shelves on the server's
 * player before the island is entered, then compares balances, texts and shelves with sums worked
 * out from those amounts. Purchases end in a reward form that has to be closed before the store
 * beneath can be used again. Several tests move the wall clock or change a shelf behind the
 * client's back, to see that it catches up without being restarted.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>The market by hand: what is bought there stands on the island.</summary>
public sealed class StoreTest : PlayTest
{
    /// <summary>
    /// The purse of 160 is measured for two purchases: 160 - 60 = 100, then 100 - 90 = 10. The
    /// third egg costs 120, so the purchase leads to the access form and two eggs remain on the
    /// island.
    /// </summary>
    [Fact]
    public void Eggs_are_bought_grow_dearer_and_are_cheap_again_after_midnight_before_open_eyes()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Gold]) = (5, 160));
        Hand.Tap("Shop");
        Hand.Wait(1);
        Buy();
        Assert.Equal(100, UserDataManager.Instance.GetGold());
        Hand.WaitForNode("90");
        // Entering again shows that the raised price of 90 outlives the session.
        EnterIsland();
        Hand.Tap("Shop");
        Hand.Wait(1);
        Hand.WaitForNode("90");
        Buy();
        // Nobody has as much any more.
        Assert.Equal(10, UserDataManager.Instance.GetGold());
        Hand.Tap("Petalpip Egg");
        Hand.Wait(1);
        Hand.Tap("Buy");
        Hand.WaitForNode("ItemAccessForm");
        GameEntry.UI.CloseUIForm(UIFormId.ItemAccessForm);
        Hand.Wait(1);
        // The store stays open over the skipped day, so the price of 120 has to vanish from the
        // form without it being opened again.
        WallClock.Skip(TimeSpan.FromDays(1));
        Hand.WaitFor("today's price", static () => Hand.Find("120") == null);
        Assert.Equal(2, ItemMgr.Instance.ItemDic.Values.Count(static item => item.Info.DefId == ThingId.PetalpipEgg));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Follows one purse through the finds: 45 diamonds pay 20 for the fourth shelf, a ticket pays
    /// the first refresh, 20 more diamonds the second, and the last 5 are too few for a third.
    /// </summary>
    [Fact]
    public void Finds_are_bought_up_a_shelf_is_opened_and_others_come_for_a_price()
    {
        const int pieces = 270302;
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 14;
            player[CurrencyType.Gold] = 1000;
            player[CurrencyType.Diamond] = 45;
            player[CurrencyType.StoreRefreshTicket] = 1;
            // The filling time is set to now together with the goods below, so the test begins
            // with three known finds on shelves 401 to 403.
            player.Get<Vantry.Server.StallsData>().Filled[(int)TukStoreType.Special] = World.Now;
            foreach (var (shelf, goods) in ((int, int)[])[(401, 4001), (402, 4002), (403, 4018)])
            {
                player.Get<Vantry.Server.StallsData>().Shelves[shelf] = new Vantry.Server.ShelfData { Goods = goods };
            }
        });
        Hand.Tap("Shop");
        Hand.Tap(Texts.Get("UI/StoreType/Tab/Special"));
        var diary = new DaySnapshot("Finds", () => Hand);
        // Recorded before and after the purchase; AssertSame then judges both pictures together.
        diary.RecordForm("Three finds", UIFormId.StoreForm);
        Hand.Tap(GameResourceMgr.GetResourceName(pieces));
        Hand.WaitForNode("ItemInterfaceForm");
        Hand.Wait(0.5f);
        // They come in threes.
        Assert.Equal("3", ((Text)Hand.WaitForNode("TxtNum")).Value);
        Hand.Tap("+");
        Hand.Tap("+");
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("One bought up", UIFormId.StoreForm);
        diary.AssertSame();
        // Others might lie there by now.
        StoreManager.Instance.C_USER_SHOP_BUY(new GameExpand.SHOP_FIELD(Finds[0]) { GoodsId = 1 }, 1);
        // Goods 1 isn't what lies on that shelf, so the request is refused with 151002. Only the
        // copy was changed, and the client's own shelf still holds the true goods.
        Hand.WaitForNode(Texts.Get("Error/151002"));

        Hand.Tap(Texts.Get("UI/StoreNewUnlock"));
        Confirm(
            "a fourth",
            static () => Finds.Count(static shelf => shelf.GoodsId > 0) == 4 && UserDataManager.Instance.GetDiamond() == 25
        );
        // Opening the fourth shelf must leave the fifth one locked.
        Assert.Equal(StallRules.Locked, Finds[4].Status);
        WaitForSound(SoundId.Bought);
        // A ticket comes first, then diamonds, as long as there are some.
        foreach (var (tickets, diamonds) in ((int, int)[])[(0, 25), (0, 5)])
        {
            // The first round spends the ticket and leaves 25 diamonds, the second goes from 25 to
            // 5. The purchase count drops to 0 in the first round already, so in the second it is
            // the balance and the finished requests that tell when the refresh is done.
            Hand.Tap("BtnRefresh");
            Confirm(
                "others",
                () =>
                    (
                        UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StoreRefreshTicket),
                        UserDataManager.Instance.GetDiamond()
                    ) == (tickets, diamonds)
                    && !Request.IsAnyPending
                    && Finds.All(static shelf => shelf.BuyCount == 0)
            );
        }

        Hand.Tap("BtnRefresh");
        Confirm("too few", static () => Hand.Find(Texts.Get("Tips/YuBiInsufficient")) != null);
        // Nobody waits for the old time after the clock was set back.
        WallClock.Skip(TimeSpan.FromDays(-1));
        // If the refresh was due in 5 hours, it is 29 hours away once the clock is a day back.
        // Only a newly fetched time brings it under one day again.
        Hand.WaitFor(
            "the new time",
            static () => TimeUtility.GetFutureTimeFromNow(StoreManager.Instance.DiscountShopRefreshAt) < TimeSpan.FromDays(1)
        );
        Assert.Empty(Errors);

        // Waits for the dialog and gives it a second before the tap, then leaves half a second
        // after the result, so that the next tap doesn't meet a dialog still closing.
        void Confirm(string what, Func<bool> isDone)
        {
            Hand.WaitForNode("DialogForm");
            Hand.Wait(1);
            Hand.Tap("BtnConfirm");
            Hand.WaitFor(what, isDone);
            Hand.Wait(0.5f);
        }
    }

    /// <summary>
    /// Two purchases are sent from an outdated page. The shelf whose goods were exchanged must be
    /// refused, while the unchanged one is still sold for 60 gold, taking 160 to 100.
    /// </summary>
    [Fact]
    public void Whoever_buys_before_the_page_was_read_gets_what_he_sees()
    {
        const int egg = 201;
        const int other = 202;
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.Gold]) = (5, 160));
        Hand.Tap("Shop");
        Hand.Wait(1);
        // Opening the store once has filled the shelves in the manager; the form itself isn't
        // needed for the requests below.
        GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
        var seen = StoreManager.Instance.Dic_ShopField[TukStoreType.Quibbit].ToDictionary(static shelf => shelf.FieldId);
        // Changes the server's shelf only, so the field kept in `seen` now names other goods than
        // the shelf holds.
        ActOnServer(player => player.Get<Vantry.Server.StallsData>().Shelves[other].Goods = 2004);
        // None of the three requests is waited for, so both purchases leave with the old fields
        // before the new page can be read.
        StoreManager.Instance.C_USER_SHOP_INFO();
        StoreManager.Instance.C_USER_SHOP_BUY(seen[other], 1);
        StoreManager.Instance.C_USER_SHOP_BUY(seen[egg], 1);
        Hand.WaitForNode(Texts.Get("Error/151002"));
        Hand.WaitFor("the egg", static () => UserDataManager.Instance.GetGold() == 100);
        Assert.Empty(Errors);
    }

    [Fact]
    public void Buttons_and_entrances_open_the_stores_of_any_type_by_its_number()
    {
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.PrizeNormalPoints]) = (20, 40));
        // Only types that have at least one label are opened; the others are left out of the loop.
        foreach (
            var type in GameEntry.ConfigTable.Tables.DTStoreType.DataList.Where(static type =>
                GameEntry.ConfigTable.Tables.DTStoreLabel.DataList.Exists(label => label.Type == type.ID)
            )
        )
        {
            GameEntry.UI.OpenUIForm(UIFormId.ExchangeShopForm, type.ID);
            Hand.WaitForNode(Texts.Get(type.KeyWords));
            GameEntry.UI.CloseUIForm(UIFormId.ExchangeShopForm);
        }

        // Also the second time with its purse.
        Open(1);
        Hand.Wait(1);
        Assert.NotNull(Hand.WaitForNode(nameof(ExchangeShopForm)).GetInChildren<CommonCurrencyOrPropsColumn>());
        Hand.Tap(GameResourceMgr.GetResourceName((int)CurrencyType.PrizeNormalTickets));
        Hand.Wait(1);
        // One step raises the count from 1 to 2. That leaves 3 of 5 in the quota and costs 2 * 12
        // = 24 of the 40 points.
        Hand.Tap("+");
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitForNode(Texts.Get("Common/Quota", 3, 5));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        // There is enough for one more, and then for none.
        Assert.Equal(40 - 2 * 12, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.PrizeNormalPoints));
        Assert.Empty(Errors);

        // Takes the way over FormOpeners, whereas the loop above hands the number straight to the
        // form.
        static void Open(int type) =>
            FormOpeners.Open(UIFormId.ExchangeShopForm, type, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
    }

    /// <summary>
    /// The store's answer is built by hand so that one store holds two products with different
    /// coins. The purse must show a column for each coin, and the purchase must take the product's
    /// own one: special points fall from 12 to 0.
    /// </summary>
    [Fact]
    public void A_store_shows_and_takes_the_coin_of_each_product()
    {
        const int forPoints = 10103;
        const int forGoldenPoints = 10204;
        EnterIslandAfter(static player => (player.Data.Level, player[CurrencyType.PrizeSpecialPoints]) = (20, 12));
        var store = ExchangeShopInfo.Of(
            new GameExpand.S_GET_STORE_SHOP_INFO
            {
                ShopId = 101,
                GoodsList =
                {
                    new GameExpand.STORE_SHOP_GOODS { GoodsId = forPoints },
                    new GameExpand.STORE_SHOP_GOODS { GoodsId = forGoldenPoints },
                },
            }
        );
        GameEntry.UI.OpenUIForm(
            UIFormId.ExchangeShopForm,
            new ExchangeShopFormParam
            {
                StoreInfos = [store],
                OnBuy = static (id, count, _) => ExchangeMgr.Instance.C_GET_STORE_SHOP_BUY(id, count),
            }
        );
        Hand.Wait(1);
        List<CommonCurrencyOrPropsColumn> purse = [];
        Hand.WaitForNode(nameof(ExchangeShopForm)).GetAllInChildren(purse);
        Assert.Equal(2, purse.Count);
        Hand.Tap(GameResourceMgr.GetResourceName(GameEntry.ConfigTable.Tables.DTStoreProduct[forGoldenPoints].ItemID));
        Hand.Wait(1);
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitFor("its price", static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.PrizeSpecialPoints) == 0);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The purse is filled before the purchase, so the bought gold has no room in it. The same
    /// product is bought twice, and the message must name 600 first and then 1200, twice as much.
    /// </summary>
    [Fact]
    public void Whoever_buys_gold_with_a_full_purse_reads_where_it_went()
    {
        const int goldForDiamonds = 20002;
        EnterIslandAfter(static player =>
            (player.Data.Level, player[CurrencyType.Gold], player[CurrencyType.Diamond]) = (20, 900_000, 1000)
        );
        foreach (int pile in (int[])[600, 1200])
        {
            ShopManager.Instance.C_ACTIVITY_MALL_BUY_PRODUCT(goldForDiamonds, 0, 1);
            // The message waits until nothing covers the island.
            Hand.Wait(1);
            // The reward form covers the island, and the message can't appear until it is closed.
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            Hand.WaitFor(
                "where it went",
                () => Hand.Find(Texts.Get("Tips/Spilled", GameResourceMgr.GetResourceName((int)CurrencyType.Gold), pile)) != null
            );
        }
    }

    /// <summary>
    /// For each currency, the way from its access form over the tip must end in the store, where
    /// the item with the given id is on show by name.
    /// </summary>
    [Theory]
    [InlineData(CurrencyType.Gold, 220201)]
    [InlineData(CurrencyType.Wood, 220301)]
    public void Whoever_wants_room_in_a_purse_finds_what_makes_some(CurrencyType currency, int store)
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        GameEntry.UI.OpenItemAccessForm((int)currency);
        Hand.Wait(1);
        Hand.Tap("BtnTip");
        Hand.Wait(1);
        Hand.Tap("BtnJumpCurrencyMax");
        Hand.WaitForNode(nameof(StoreForm));
        Hand.WaitForNode(GameResourceMgr.GetResourceName(store));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// The owned count is read before each purchase and once after the last, giving 0, 1 and 2 on
    /// the street. The island must then show the same 2, without another purchase.
    /// </summary>
    [Fact]
    public void What_is_bought_on_the_street_counts_there_and_on_the_island()
    {
        const int decoration = 610101;
        EnterIslandAfter(static player =>
        {
            Vantry.Workbench.LateGame.PrepareStreet(player, 1);
            player[CurrencyType.CopperCoin] = 1000;
        });
        Hand.GoTo(Map.Cloudrow);
        foreach (int owned in (int[])[0, 1])
        {
            LookAt(owned);
            Hand.Tap("BtnExchangeBuy");
            Hand.WaitForNode("RewardInfoForm");
        }

        LookAt(2);
        Hand.CloseForms();
        Hand.GoTo(Map.Island);
        LookAt(2);
        Assert.Empty(Errors);

        // Opens the store afresh, so the count shown isn't left over from an earlier form. On the
        // island the decoration lies behind a tab that has to be tapped first. The item's form
        // stays open afterwards, and the purchase in the loop relies on that.
        void LookAt(int owned)
        {
            Hand.CloseForms();
            GameEntry.UI.OpenUIForm(UIFormId.StoreForm);
            Hand.Wait(1);
            if (MapMgr.Instance.MapId == Map.Island)
            {
                Hand.Tap(Texts.Get("Function/OperateMap"));
            }

            Hand.Tap(GameResourceMgr.GetResourceName(decoration));
            Hand.WaitForNode("ItemInterfaceForm");
            Hand.Wait(1);
            Hand.WaitForNode(Texts.Get("Common/HaveCount", owned));
        }
    }

    /// <summary>
    /// Looks the list up at each use, so a waiting condition sees the shelves of the latest answer
    /// and not a list kept from before.
    /// </summary>
    private static List<GameExpand.SHOP_FIELD> Finds => StoreManager.Instance.Dic_ShopField[TukStoreType.Special];

    /// <summary>
    /// Buys one egg and needs the store to be open already. It closes the reward form and waits, so
    /// the store can be tapped again when it returns.
    /// </summary>
    private void Buy()
    {
        Hand.Tap("Petalpip Egg");
        Hand.Wait(1);
        Hand.Tap("Buy");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.Wait(1);
    }
}
