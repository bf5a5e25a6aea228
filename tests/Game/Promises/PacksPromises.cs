/*
 * Registers what must hold for packs, cards and the piggy bank. The setup delivers three products,
 * starts the endless pack and fills the pig, so that there is something to take in each form.
 * Retries then tap the buttons, while a server change buys the card again and reports draws before
 * the new login. What the client's managers say about cards, packs, offers and the pig must be the
 * same after it.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>Packs, as somebody has them who bought some yesterday.</summary>
internal sealed class PacksPromises : Promises
{
    private const int c_Card = 30001;
    private const int c_First = 40001;
    private const int c_Street = 41001;
    private const int c_Luck = 51007;
    private const int c_Endless = 1;
    private const int c_Pig = 61001;

    private static UnlimitPackMgr Endless => UnlimitPackMgr.Instance;

    public PacksPromises()
    {
        AddSetup(static player =>
        {
            foreach (int product in new[] { c_Card, c_First, c_Street })
            {
                // The gains go into a message that is dropped, since this belongs to the past; the
                // server change below passes on the real one.
                Buy(player, product, new RESOURCE());
            }

            Offers.StartIfPossible(player, Offers.PackOf(World.Tables.DTUnlimitPackList[c_Endless]));
            // Merges into the data the player already has, so fields not named here keep their
            // values. The times reach nine days ahead, which keeps the pig from ending or being
            // looked at anew within the test.
            player
                .Get<PiggyBankData>()
                .MergeFrom(
                    new PiggyBankData
                    {
                        Start = World.Now,
                        End = World.Now + World.Day * 9,
                        LastFollowsUntil = World.Now + World.Day * 9,
                        NextLook = World.Now + World.Day * 9,
                        Pack = c_Pig,
                        PackSince = World.Now,
                        Deeds = 700,
                    }
                );
        });
        ExpectFormUpdate(UIFormId.PiggyBankForm, static (player, _) => player.ReportDeed(Condition.Match, 0, 50));
        ExpectRetryWorks(
            UIFormId.FirstTimeTopUpForm,
            "m_BtnReceiveAward",
            static () => FirstTimeTopUpMgr.Instance.PackDic[c_First].SignList[0].Status
        );
        ExpectRetryWorks(
            UIFormId.MockFirstChargePackForm,
            "m_BtnReceiveAward",
            static () => FirstTimeTopUpMgr.Instance.MockPack!.SignList[0].Status
        );
        ExpectRetryWorks(UIFormId.UnlimitPackForm, "m_BtnTake", static () => Endless.CurUnlimitIndex(c_Endless));
        // Gives null when there is no pack, so a purchase that takes the pack away counts as
        // another outcome.
        ExpectRetryWorks(UIFormId.PiggyBankForm, "PuchaseBtn", static () => PiggyBankManager.Instance.Pack?.ID);
        AddServerChange(
            static (player, gains) =>
            {
                Buy(player, c_Card, gains);
                player.ReportDeed(Condition.DrawCard, 0, 30);
            }
        );
        ExpectStateKept("month cards", static () => new[] { MonthCardMgr.Instance.GetSubscribeEndTime(Card.Month) });
        ExpectStateKept(
            "first purchases",
            static () => FirstTimeTopUpMgr.Instance.PackDic[c_First].SignList.Select(static day => (day.Day, day.Status))
        );
        // When the endless pack isn't open, the steps of 0 are asked for instead.
        ExpectStateKept(
            "packs that go on",
            static () =>
                Endless.StepsOf(Endless.PackIsOpen(c_Endless) ? c_Endless : 0).Select(static step => (step.RewardId, step.IsGetReward))
        );
        ExpectStateKept(
            "offers of the moment",
            static () => TriggerPackMgr.Instance.TriggerPackInfos.Select(static pack => (pack.DRTriggerPackInfo.ID, pack.CloseTime))
        );
        // Without a pig this gives two nulls and doesn't throw, so having none is a state that can
        // be compared too.
        ExpectStateKept(
            "the pig",
            static () =>
                new[] { PiggyBankManager.Instance.m_CurrentPiggy_Bank?.GearPackId, PiggyBankManager.Instance.m_CurrentPiggy_Bank?.Points }
        );
    }

    /// <summary>
    /// Delivers one of the product directly, without a purchase by the client. The product must be
    /// in the table.
    /// </summary>
    private static void Buy(Player player, int product, RESOURCE gains) =>
        Purchases.Deliver(player, World.Tables.DTProduct[product], 1, gains);
}
