/*
 * Builds a player in the middle of a journey, with a full set of postcards, a half explored area
 * and the means for the next travel level. It then registers how the travel forms follow new
 * goods, how their reward and level buttons behave, and which travel data is kept. The setup
 * writes TravelData on the server, and the checks read TravelMgr, so both sides have to describe
 * the same area, set and card.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

internal sealed class TravelPromises : Promises
{
    private const int c_Area = 1;
    private const int c_Teacups = 101;
    private const int c_Set = 11;
    /// <summary>
    /// Becomes part of a button's name, "Find821104".
    /// </summary>
    private const int c_Card = 821104;
    private const int c_Feather = 259001;

    public TravelPromises()
    {
        AddSetup(static player =>
        {
            var data = player.Get<TravelData>();
            var tables = World.Tables;
            var nobody = new CommonMap.RESOURCE();
            // All cards of the one set, so that its reward can be claimed.
            int[] cards =
            [
                .. tables.DTPostcard.DataList.Where(static card => card.PostCardGroup == c_Set).Select(static card => card.CardID),
            ];
            var area = tables.DTTravelArea[c_Area];
            var price = tables.DTTravelLevel[1];
            data.Cards.AddRange(cards);
            // Joins the area's first group with the cards, drops duplicates and keeps half of the
            // total. The division cuts off, so a total of 25 keeps 12; if fewer ids exist, all of
            // them are taken.
            data.Areas.Add(
                new USER_TRAVEL_AREA
                {
                    AreaId = c_Area,
                    CollectRewards = { area.ExplorationRateGroup1ConfigIds.Union(cards).Take(area.TotalExplorationCount / 2) },
                }
            );
            // Meets the first condition of level 1 exactly. The gold and goods below cover the
            // rest of the price.
            data.Journeys = price.LvUpCondition[0].C;
            // Added to what the player has, so earlier gold is kept.
            player[CurrencyType.Gold] += price.ConsumedCoin;
            // ConsumedItem is the key of a reward group, whose nested lists are flattened into
            // single parts.
            foreach (var part in tables.DTRewardGroup[price.ConsumedItem].RewardList.SelectMany(static draw => draw))
            {
                player.Give(part.ID, part.Num, nobody);
            }

            // Has to be set before the loop below, which adds travellers to its ElfIds.
            data.Journey = new JourneyData
            {
                PlaceId = c_Teacups,
                Energy = 200,
                InitEnergy = 200,
            };
            // Takes the first two elves of level 2 that may travel. The journey stores the ElfId
            // of the elf that was added, not the id of its table row.
            foreach (var elf in tables.DTElfConfig.DataList.Where(static row => row is { TravelUnenable: false, Level: 2 }).Take(2))
            {
                var traveller = Elves.Add(player, elf.ID, nobody);
                traveller.Action = Travel.Travelling;
                data.Journey.ElfIds.Add(traveller.ElfId);
            }
        });
        ExpectFormUpdate(UIFormId.TravelForm, static (player, gains) => player.Give((int)CurrencyType.TravelTicket, 1, gains));
        ExpectFormUpdate(UIFormId.TravelLevelUpForm, static (player, gains) => player.Give(c_Feather, 1, gains));
        // One of each food in the table, so the form gets every kind it could offer from there.
        ExpectFormUpdate(
            UIFormId.SelectItemsCarryForm,
            static (player, gains) =>
                World.Tables.DTHomeItemDef.DataList.Where(TravelRules.IsFood).ToList().ForEach(food => player.Give(food.ID, 1, gains))
        );
        ExpectRetryWorks(
            UIFormId.TravelLevelUpForm,
            "m_BtnLevelUp",
            static () => TravelMgr.Instance.Level,
            price: static () => ((int)CurrencyType.Gold, TravelMgr.Instance.DRTravelLevel!.ConsumedCoin)
        );
        // The set is searched when the lambda is called, and Find gives null if the area lacks it.
        ExpectRetryWorks(
            UIFormId.PostCardRewardForm,
            "BtnOpenReward",
            static () => TravelMgr.Instance.CardGroupRewardIds.Count,
            static object? () => TravelMgr.Instance.ListTravelArea[c_Area].model.Find(static set => set.PostCardGroupID == c_Set)
        );
        ExpectRetryWorks(
            UIFormId.TravelPostCardAddressForm,
            "BtnReward1",
            static () => TravelMgr.Instance.TravelArea[c_Area].ProcessReward.Count,
            static object? () => GameEntry.ConfigTable.Tables.DTTravelArea[c_Area]
        );
        // Same form as above, but this button is measured by ItemUnlockReward instead of
        // ProcessReward.
        ExpectRetryWorks(
            UIFormId.TravelPostCardAddressForm,
            $"Find{c_Card}",
            static () => TravelMgr.Instance.TravelArea[c_Area].ItemUnlockReward.Count,
            static object? () => GameEntry.ConfigTable.Tables.DTTravelArea[c_Area]
        );
        AddPlayerAction(static () => TravelMgr.Instance.C_USER_TRAVEL_GO());
        ExpectStateKept(
            "the journey",
            static () =>
            {
                var travel = TravelMgr.Instance;
                // The lists are joined into strings, so they are compared by content and not as
                // list objects.
                return new object[]
                {
                    (travel.DestinationId, travel.Energy, travel.InitEnergy),
                    (travel.Knowledge, travel.Specialty, travel.Temperament),
                    string.Join(',', travel.TravelIngElfIds),
                    string.Join(',', travel.TravelLogList),
                };
            }
        );
        ExpectStateKept(
            "what journeys have left",
            static () =>
            {
                var travel = TravelMgr.Instance;
                // The areas go through their own ToString, so a change counts if it shows in that
                // text.
                return new object[]
                {
                    travel.Level,
                    travel.CurrentPostCardNum,
                    string.Join(',', travel.CardGroupRewardIds),
                    string.Join(',', travel.TravelArea.Values),
                };
            }
        );
    }
}
