/*
 * Drives the client through whole market rounds against a test server and checks both sides' view
 * of sales, guests, shares and levels. Time comes from a wall clock that SkipTo moves to a chosen
 * second of the round, so a test sets the hour first, then enters the island with a player
 * prepared on the server by EnterIslandAfter. From there it acts as a player would through Hand,
 * or sends requests through Trade, and waits for the client's state to follow. Other players'
 * moves are played by ActOnServer, which feeds their requests straight to the server's feature
 * code.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Tests.Server;

namespace Vantry.Tests.Game;

/// <summary>The raft lands, buys and leaves, on the player's island and on those of friends, whatever form is open meanwhile.</summary>
public sealed class TradeTest : PlayTest
{
    /// <summary>
    /// The friend whose stall is visited. The id after it, 900002, serves as the second guest on
    /// the player's own stall.
    /// </summary>
    private const int c_Neighbour = 900001;
    /// <summary>
    /// Seconds from the start of a round until the preview ends and selling begins.
    /// </summary>
    private const int c_Preview = 5400;
    /// <summary>
    /// Seconds from one round's start to the next. SkipTo reduces its argument modulo this, so a
    /// negative value means the end of a round: at second 100, SkipTo(-30) moves on by 35870 to
    /// second 35970. The clock only goes forward, and by less than one round.
    /// </summary>
    private const int c_Length = 36000;

    private static SocialTradeMgr Trade => SocialTradeMgr.Instance;
    /// <summary>
    /// The client's own count of the currency that sales pay in. A wait on it therefore proves that
    /// the server's answer has arrived, not just that the server has booked it.
    /// </summary>
    private static int Seals => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.YuanBao);

    [Fact]
    public void A_market_looks_buys_and_leaves_while_its_forms_are_open()
    {
        // Half a minute before it comes.
        SkipTo(-30);
        // Supply also raises the level to the one that opens the feature, which is why the next
        // line can expect it unlocked while the merchant is still absent.
        EnterIslandAfter(Supply);
        Assert.True(Trade is { IsUnlocked: true, isOpen: false, SelfInfo: null } && RoleMgr.Instance.MerchantRole == null);
        Hand.WaitFor("the raft", static () => RoleMgr.Instance.MerchantRole is { Available: true });
        Assert.True(Trade.isInPreview && ActivityMgr.Instance.GetActivity(GameFunctionType.SocialTrade) != null);
        TapMerchant();
        Hand.WaitForNode("SocialTradePreviewForm");
        Assert.Equal(4, Trade.SelfInfo!.ProductList.Count);

        // It wakes up, and closes what only told of it.
        SkipTo(c_Preview - 5);
        // The form isn't closed by the test here: five seconds are left of the preview, and it has
        // to go by itself when they are over.
        Hand.WaitFor("the end of the preview", static () => !GameEntry.UI.HasUIForm(UIFormId.SocialTradePreviewForm) && !Trade.isInPreview);
        TapMerchant();
        Hand.WaitForNode("SocialTradeForm");
        Hand.Wait(1);
        var wish = Trade.SelfInfo!.ProductList[^1];
        int have = wish.HaveCount;
        // The later checks subtract from this number, and Supply put at least three of a wanted
        // item into the bag.
        Assert.True(have > 2);
        Hand.Tap("sellObj");
        Hand.WaitForNode("ItemInterfaceForm");
        Hand.Wait(1);
        Hand.Tap("BtnSell");
        Hand.WaitFor("the price", () => Seals == wish.Price);
        // One piece sold moves three numbers at once: the wish counts it, the bag loses it, and
        // the stall's own total of sales goes up from nothing.
        Assert.Equal((1, have - 1, 1), (wish.Count, wish.HaveCount, Trade.SelfInfo.SellCount));
        Assert.Equal(wish.Price, UserDataManager.Instance.GetCurrencyCumulativeValue(CurrencyType.YuanBao));
        Hand.Wait(2.5f);
        Hand.Tap("0.5,0.9");

        // It leaves with both tables, and tells what there was.
        Hand.Tap("Exchange");
        Hand.Wait(1);
        // The merchant goes 1800 seconds before the round is over, at second 34200. This stops at
        // 34195, so that he leaves while the form is still open.
        SkipTo(c_Length - 1800 - 5);
        Hand.WaitFor(
            "the empty place",
            static () => !GameEntry.UI.HasUIForm(UIFormId.SocialTradeForm) && RoleMgr.Instance.MerchantRole is not { Available: true }
        );
        Hand.WaitFor("the settlement", static () => GameEntry.UI.HasUIForm(UIFormId.SocialTradeSettleForm));
        Assert.False(Trade.isOpen);
        Assert.Null(ActivityMgr.Instance.GetActivity(GameFunctionType.SocialTrade));
        // The form can be there before its click area is active, and only then is the tap worth
        // making.
        Hand.WaitFor("the last coin", static () => Hand.Find("clickTagObj") is { ActiveSelf: true });
        Hand.Tap("clickTagObj");

        // And comes again.
        SkipTo(-5);
        Hand.WaitFor("the next raft", static () => RoleMgr.Instance.MerchantRole is { Available: true });
        Assert.True(Trade is { isInPreview: true, SelfInfo.SellCount: 0 });
        // What the last one has brought was told, and isn't when the next form closes.
        TapMerchant();
        Hand.WaitForNode("SocialTradePreviewForm");
        GameEntry.UI.CloseUIForm(UIFormId.SocialTradePreviewForm);
        // Something that must not appear can't be waited for, so the form gets four seconds in
        // which it could have come.
        Hand.Wait(4);
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.SocialTradeSettleForm));
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_friends_stall_buys_other_things_and_a_lost_answer_sells_nothing_twice()
    {
        SkipTo(c_Preview + 60);
        EnterIslandAfter(static player =>
        {
            Supply(player);
            // The tie is written on both sides, the player's and the neighbour's, since each keeps
            // an own record of it.
            Friends.TieOf(player, c_Neighbour).Since = Friends.TieOf(player.People[c_Neighbour], player.UserId).Since = 1;
        });
        // LoseAnswer further down needs the connection to run through this proxy, which is
        // disposed at the end of the test.
        using var proxy = ConnectThroughProxy();
        Hand.WaitFor("the market", static () => Trade.isOpen);
        // The own stall waits meanwhile.
        TapMerchant();
        // Kept to compare later: this very form must be hidden while the friend's stall is open,
        // and be the one that shows again at home.
        var own = Hand.WaitForNode("SocialTradeForm");
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        Hand.WaitFor(
            "the other island",
            static () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
                && RoleMgr.Instance.MerchantRole is { Available: true }
        );
        TapMerchant();
        Hand.WaitForNode("SocialTradeForm");
        var stall = Trade.CurFriendInfo!;
        Assert.True(stall is { IsVisitUser: true, MerchantUserId: c_Neighbour } && Hand.Find("UpgradeBtn") == null);
        // Compares the order as well as the contents.
        Assert.Equal(Neighbours.RowOf(c_Neighbour).Buys, stall.ProductList.Select(static wish => wish.ProductId));
        // Two pieces get sold and one must be left, so the wish needs three in the bag.
        var wish = stall.ProductList.First(static wish => wish.HaveCount > 2);
        // Sends the request without the form, so that the identical sale can be made once normally
        // and once with its answer lost.
        void Sell() => Trade.C_ACTIVITY_SOCIAL_MERCHANT_SELL(c_Neighbour, wish.ProductId, 1, static () => { });
        Sell();
        Hand.WaitFor("the price", () => Seals == wish.Price);
        Assert.Equal((1, 1), (Trade.SelfInfo!.VisitCount, stall.ServeCount));
        Hand.Wait(2.5f);
        Hand.Tap("0.5,0.9");

        LoseAnswer(proxy, Sell);
        // Exactly two prices: one would mean that the sale with the lost answer was dropped, three
        // that it was booked again after reconnecting.
        Hand.WaitFor("the price of what was sold meanwhile", () => Seals == 2 * wish.Price);
        // Looks the wish up anew instead of using the one read before the connection broke. From
        // three pieces, two sales leave Count 2 and HaveCount 1.
        Hand.WaitFor(
            "the stall",
            () => Trade.CurFriendInfo!.ProductList.First(each => each.ProductId == wish.ProductId) is { Count: 2, HaveCount: 1 }
        );
        // The second sale to the same stall raises neither number: a guest counts once, however
        // much he sells there.
        Assert.Equal((1, 1), (Trade.CurFriendInfo!.VisitCount, Trade.CurFriendInfo.ServeCount));
        Assert.False(own.ActiveSelf);
        ((SocialTradeForm)Hand.WaitForNode("SocialTradeForm")).Close();
        Hand.Wait(1);
        Hand.Tap("BackSelfMap");
        Hand.WaitFor(
            "the way home",
            static () => MapMgr.Instance is { isFriendMap: false, MapDataLoadComplete: true } && !FriendManager.Instance.isFriendVisiting
        );
        // The bag at home agrees with what the friend's stall showed: three less two.
        Assert.Equal(1, GameResourceMgr.GetResourceNum(wish.ItemId));
        Assert.Same(own, Hand.WaitForNode("SocialTradeForm"));
        Assert.NotNull(Hand.Find("UpgradeBtn"));
    }

    [Fact]
    public void Nobody_leaves_while_the_merchant_comes_and_whoever_is_too_late_reads_that_his_stall_is_full()
    {
        SkipTo(c_Preview + 60);
        EnterIslandAfter(static player =>
        {
            Supply(player);
            Friends.TieOf(player, c_Neighbour).Since = Friends.TieOf(player.People[c_Neighbour], player.UserId).Since = 1;
        });
        Hand.WaitFor("the market", static () => Trade.isOpen);
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        Hand.WaitFor(
            "the other island",
            static () =>
                MapMgr.Instance is { isFriendMap: true, MapDataLoadComplete: true }
                && !GameEntry.UI.HasUIForm(UIFormId.ChangeTransitionForm)
                && GameEntry.UI.GetUIForm(UIFormId.FriendMapForm) is { ActiveSelf: true }
                && RoleMgr.Instance.MerchantRole is { Available: true }
        );
        // Clicks the role directly instead of through TapMerchant, because the mask has to be seen
        // right after the click, before any waiting lets the form come up.
        RoleMgr.Instance.MerchantRole!.OnClick();
        Assert.NotNull(Hand.Find("clickMask"));
        Hand.WaitForNode("SocialTradeForm");
        Hand.Wait(1);
        Assert.Null(Hand.Find("clickMask"));

        ActOnServer(static player =>
        {
            int wish = Neighbours.RowOf(c_Neighbour).Buys[0];
            foreach (
                var guest in Neighbours
                    .Ids.Where(static id => id != c_Neighbour)
                    .Select(id => player.People[id])
                    .Where(static guest => Conditions.IsOpen(guest, GameFunctionType.SocialTrade))
                    .Take(Trade.ReceiveCount - Trade.CurFriendInfo!.ServeCount)
            )
            {
                Friends.TieOf(player.People[c_Neighbour], guest.UserId).Since = Friends.TieOf(guest, c_Neighbour).Since = 1;
                // The server takes the sold thing from the guest's bag, so one is put there first,
                // with an id of its own.
                guest
                    .Get<BagData>()
                    .Things.Add(
                        new PackedData
                        {
                            Item = new ITEM { ItemId = guest.NewId(), ConfigId = (uint)World.Tables.DTSocialProduct[wish].ItemID },
                        }
                    );
                // Goes the way of a real request, serialized message included, so the guest's sale
                // passes the server's own rules.
                Vantry.Server.Feature.Answer(
                    guest,
                    Vantry.Protocol.ProtoDef.ACTIVITY_SOCIAL_MERCHANT_SELL,
                    Google.Protobuf.MessageExtensions.ToByteArray(
                        new Activity.C_ACTIVITY_SOCIAL_MERCHANT_SELL
                        {
                            MerchantUserId = c_Neighbour,
                            ProductId = wish,
                            Count = 1,
                        }
                    )
                );
            }
        });
        // The client still holds its picture from before the guests came, and so offers a sale
        // that the server must refuse.
        Trade.C_ACTIVITY_SOCIAL_MERCHANT_SELL(
            c_Neighbour,
            Trade.CurFriendInfo!.ProductList.First(static wish => wish.HaveCount > 0).ProductId,
            1,
            static () => { }
        );
        Hand.WaitForNode("Somebody was quicker, and the stall is full. Try the next one.");
        Hand.WaitFor(
            "the full stall",
            static () =>
                Trade.CurFriendInfo is { IsVisitUser: false } stall
                && stall.ServeCount == Trade.ReceiveCount
                && Hand.Find("sellObj") == null
        );
    }

    [Fact]
    public void Guests_leave_a_share_seals_buy_things_and_the_stall_grows()
    {
        SkipTo(c_Preview + 60);
        EnterIslandAfter(static player =>
        {
            Supply(player);
            // Close enough below what the next level asks that the first share taken lights the
            // LevelUp mark, and not before.
            player.Get<StallData>().Gained = 499;
            foreach (var part in PurseRules.PriceOf(World.Tables, World.Tables.DTSocialLevel[1].ConsumedItem))
            {
                // Starts from what the bag already holds and adds only the difference: with three
                // there and five needed, two are added, and with enough there, none.
                for (int i = player.Get<BagData>().Things.Count(thing => thing.Item.ConfigId == part.ID); i < part.Num; i++)
                {
                    player
                        .Get<BagData>()
                        .Things.Add(
                            new PackedData
                            {
                                Item = new ITEM { ItemId = player.NewId(), ConfigId = (uint)part.ID },
                            }
                        );
                }
            }
        });
        Hand.WaitFor("the market", static () => Trade.isOpen);
        TapMerchant();
        var diary = new DaySnapshot("Trade", () => Hand);
        diary.RecordForm("The stall", UIFormId.SocialTradeForm);
        ActOnServer(static player =>
        {
            // Three sales by two guests: the second one sells twice. That gives three log entries,
            // while the form has a share per guest.
            foreach (var (id, place) in ((int, int)[])[(c_Neighbour, 0), (c_Neighbour + 1, 0), (c_Neighbour + 1, 1)])
            {
                var friend = player.People[id];
                int wish = player.Get<MarketData>().Wishes[place];
                Friends.TieOf(player, id).Since = Friends.TieOf(friend, player.UserId).Since = 1;
                friend
                    .Get<BagData>()
                    .Things.Add(
                        new PackedData
                        {
                            Item = new ITEM { ItemId = friend.NewId(), ConfigId = (uint)World.Tables.DTSocialProduct[wish].ItemID },
                        }
                    );
                Vantry.Server.Feature.Answer(
                    friend,
                    Vantry.Protocol.ProtoDef.ACTIVITY_SOCIAL_MERCHANT_SELL,
                    Google.Protobuf.MessageExtensions.ToByteArray(
                        new Activity.C_ACTIVITY_SOCIAL_MERCHANT_SELL
                        {
                            MerchantUserId = player.UserId,
                            ProductId = wish,
                            Count = 1,
                        }
                    )
                );
            }
        });
        Hand.WaitFor("two guests", static () => Trade.LogList.Count == 3);
        Assert.Equal((1, 0), (Mark("Visitor"), Mark("LevelUp")));
        diary.RecordForm("Two guests", UIFormId.SocialTradeForm);
        Hand.Tap("VisitorBtn");
        diary.RecordForm("Their shares", UIFormId.SocialTradeVisitorForm);
        // Read before the share is taken, and enough to compare with, as the purse is empty until
        // then.
        int share = Trade.LogList[0].SocialMerchantServeBonus;
        TapInRow("SocialTradeVisitorForm", 0, "Receive");
        Hand.WaitFor("one share", () => Seals == share);
        // That was the seal that the stall waited for.
        Assert.Equal((1, 1), (Mark("Visitor"), Mark("LevelUp")));
        Hand.Wait(2);
        // The reward form would otherwise lie over the one that is recorded next.
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("One share taken", UIFormId.SocialTradeVisitorForm);
        Hand.Tap("receiveBtnObj");
        Hand.WaitFor("both", static () => Mark("Visitor") == 0);
        Hand.Wait(2);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("Both taken", UIFormId.SocialTradeVisitorForm);
        GameEntry.UI.CloseUIForm(UIFormId.SocialTradeVisitorForm);

        Hand.Tap("UpgradeBtn");
        diary.RecordForm("What it takes to grow", UIFormId.SocialTradeLevelForm);
        Hand.Tap("BtnLevelUp");
        Hand.WaitFor("the next level", static () => Trade.Level == 2);
        // The mark goes out again, as the gains that sufficed for the second level don't for the
        // third.
        Assert.Equal(0, Mark("LevelUp"));
        diary.RecordForm("What it takes now", UIFormId.SocialTradeLevelForm);
        GameEntry.UI.CloseUIForm(UIFormId.SocialTradeLevelForm);
        diary.RecordForm("A better stall", UIFormId.SocialTradeForm);

        ActOnServer(static player =>
        {
            var gains = new RESOURCE();
            // Gives the difference to 70, whatever the shares have brought. The gains are then
            // pushed, or the client would go on showing the old sum.
            player.Give((int)CurrencyType.YuanBao, 70 - player[CurrencyType.YuanBao], gains);
            player.Pushes.Add(new User.S_PUSH_RESOURCE { Resource = gains });
        });
        Hand.Tap("Exchange");
        diary.RecordForm("What seals buy", UIFormId.SocialTradeForm);
        TapInRow("SocialTradeForm", 0, "BtnBuy");
        Hand.WaitForNode("ItemInterfaceForm");
        Hand.Wait(0.5f);
        // Raises the amount from one to two, so that a single purchase empties the row.
        Hand.Tap("+");
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitForNode("RewardInfoForm");
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        diary.RecordForm("Both gone", UIFormId.SocialTradeForm);
        // Going to the other table and back has the goods drawn again, which must still show them
        // sold out.
        Hand.Tap("Sell");
        Hand.Tap("Exchange");
        diary.RecordForm("Looked at again", UIFormId.SocialTradeForm);
        diary.AssertSame();
        Assert.Empty(Errors);

        static int Mark(string mark) => GameEntry.RedDot.GetValue(mark, Trade.StartNode);
    }

    // The next time that a market is so old.
    private static void SkipTo(int seconds) =>
        WallClock.Skip(TimeSpan.FromSeconds(((seconds - World.Now) % c_Length + c_Length) % c_Length));

    // Some of everything that could be wanted lies in the bag.
    private static void Supply(Player player)
    {
        // The lowest level at which the feature opens, without which no merchant would come.
        player.Data.Level = Levels.Of(GameFunctionType.SocialTrade);
        foreach (
            int thing in World
                .Tables.DTSocialProduct.DataList.Select(static row => row.ItemID)
                .Where(static id => World.Tables.GetConfigIdType(id) == ConfigIdType.ItemId)
        )
        {
            // Three entries with separate ids per row of the table, since the tests sell up to two
            // and want one left over.
            for (int i = 0; i < 3; i++)
            {
                player
                    .Get<BagData>()
                    .Things.Add(
                        new PackedData
                        {
                            Item = new ITEM { ItemId = player.NewId(), ConfigId = (uint)thing },
                        }
                    );
            }
        }
    }

    private void TapMerchant()
    {
        // Callers must have waited for the merchant: the mark only silences the compiler, and a
        // missing one fails here.
        var merchant = RoleMgr.Instance.MerchantRole!;
        Hand.Wait(1);
        // Brings him into view first, as a tap can only hit what is on the screen. The half second
        // lets the camera settle before the position is converted.
        GameEntry.CameraManager.SetCamera(merchant.Node.Position.ToVector2());
        Hand.Wait(0.5f);
        // Aims two units above his feet: standing at (10, 5), he is tapped at (10, 7).
        Hand.TapAt(Camera.Main.WorldToScreen(merchant.Node.Position.ToVector2() + new System.Numerics.Vector2(0, 2)));
    }
}
