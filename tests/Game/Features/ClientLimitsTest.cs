/*
 * Checks limits at their edge: the action that uses up the last one has to work, and the next has
 * to be stopped by the client. The seeding leaves the bag, the presents for an elf, the calls for
 * help and the coupons one short of their limits. Reach then performs each action twice, compares
 * the client's count and listens for refusals by the server. What goes wrong is gathered in
 * m_Faults and reported at the end.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>The client knows each limit as well as the server does: the player gets the last one, and reads why there is no other before the server is asked.</summary>
public sealed class ClientLimitsTest : PlayTest
{
    private const int c_Elf = 100503;

    /// <summary>
    /// Faults are gathered instead of thrown, so that one run names all the limits that don't hold.
    /// </summary>
    private readonly List<string> m_Faults = [];

    [Fact]
    public void The_last_one_is_had_and_the_next_isnt_asked_for()
    {
        EnterIslandAfter(static player =>
        {
            LateGame.PrepareStreet(player, 4);
            var limits = World.Tables.DTGlobalConstant.Data;
            var nobody = new CommonMap.RESOURCE();
            player.Get<HomeData>().Goods.Clear();
            player[CurrencyType.TrainTicket] = limits.DailyTrainTicketTimes;
            var trains = Trains.Of(player);
            trains.CouponsToday = limits.DailyTrainTicketTimes - 1;
            trains.HelpToday = limits.DailyOrderApplyTimes - 1;
            // The elf has to be given before its species is looked up in the next step, and the
            // count of its presents is set on that entry.
            player.Give(c_Elf, 1, nobody);
            var petalpip = player.Get<ElvesData>().Species[Chain.Petalpip];
            petalpip.RefreshDayAt = World.StartOf(World.Today + 1);
            petalpip.GiveGiftCount = limits.GiftTimesLimit - 1;
            // Things are packed until the server calls the bag full, and one is taken out again
            // below. That leaves exactly one free place, whatever the size of the bag.
            do
            {
                var present = player.Island.Create(ThingId.Bow);
                player.Island.Remove(present);
                Vantry.Server.Bag.Pack(player, present);
            } while (!Vantry.Server.Bag.IsFull(player));

            player.Get<BagData>().Things.RemoveAt(0);
        });
        Reach(
            "places in the bag",
            static () => BackpackMgr.Instance.TravellingBagDic.Count,
            static () =>
                ItemMgr.Instance.PutInTravellingBag(
                    ItemMgr
                        .Instance.ItemDic.Values.First(static item =>
                            item is { Info: { Dead: false, IsLock: false, ItemDef.CantStorage: false }, IsInADraggableState: true }
                        )
                        .ItemId,
                    showTips: true
                )
        );
        ElfListManager.Instance.CurrentKeyID = Chain.Petalpip;
        ElfListManager.Instance.OpenDetailForm();
        Hand.Tap("Favour");
        Reach("presents for an elf", static () => ElfListManager.Instance.CurrentInfo.GiveGiftCount, () => Tap("Slot", "BtnGive"));
        Hand.CloseForms();
        GameEntry.UI.OpenUIForm(UIFormId.FriendTreeForm, FriendManager.Instance.OwnTree);
        Reach("water for the own tree", static () => FriendManager.Instance.OwnTree!.WateredQuantity, () => Tap("waterObj"));
        Hand.CloseForms();
        Hand.GoTo(Map.Cloudrow);
        BuildingMgr.Instance.GetBuild(HouseId.Halt)!.OpenBuildForm();
        int train = 0;
        // Each call goes to the next train, Train1 and then Train2, because a button that has been
        // used may be gone, and its absence would pass for a limit.
        Reach(
            "calls for help",
            static () => UserDataManager.Instance.TodayApplyOrderHelpCount,
            () => Tap($"Train{++train}/Rails/Carriage1", "BtnSeekHelp")
        );
        int carriage = 1;
        // Counting starts at Carriage2, since Carriage1 of this train was used for the calls for
        // help.
        Reach(
            "tickets for carriages",
            static () => UserDataManager.Instance.TrainLadingCouponPropCount,
            () => Tap($"Train2/Rails/Carriage{++carriage}", "BtnUseCoupon", "BtnConfirm")
        );
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
        Assert.Empty(Errors);
    }

    // What isn't there any more can't be tapped.
    private void Tap(params ReadOnlySpan<string> buttons)
    {
        foreach (string button in buttons)
        {
            Hand.Wait(1);
            if (Hand.Find(button) != null)
            {
                Hand.Tap(button);
            }
        }
    }

    /// <summary>
    /// Both rounds expect before + 1: with 4 of 5 used, the first makes it 5, and the second must
    /// leave it at 5. A refusal counts as a fault in either round, since the client should have
    /// known without asking.
    /// </summary>
    private void Reach(string limit, Func<int> count, Action take)
    {
        int refused = 0;
        int before = count();
        void Listen() => refused++;
        GameEntry.WebSocket.Refused += Listen;
        for (int time = 0; time < 2; time++)
        {
            take();
            WaitForAnswers();
            if (count() != before + 1 || refused > 0)
            {
                m_Faults.Add(
                    $"{(time == 0 ? "The last" : "One too many")} of the {limit}: {before} have become {count()}, and the server has refused {refused}"
                );
            }
        }

        // The listener goes with its limit, so that a later refusal isn't counted for this one.
        GameEntry.WebSocket.Refused -= Listen;
    }
}
