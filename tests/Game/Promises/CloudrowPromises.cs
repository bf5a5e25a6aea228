/*
 * Prepares a player whose houses have something ready to collect, then registers what forms must
 * show, which buttons must survive a retry and which state a new login must bring back. The setup
 * works on the server's data, while the checks read the game's managers. The constructor only
 * hands over functions, which read the houses when they are called and not while it runs. Each
 * player action stands just before the state it is meant to change.
 */
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

internal sealed class CloudrowPromises : Promises
{
    private const int c_Kitchen = 600004;
    private const int c_Cupboard = 600006;
    private const int c_School = 600007;
    /// <summary>
    /// The study that the setup puts into the school with its time already over.
    /// </summary>
    private const int c_Straight = 1101;
    /// <summary>
    /// The study a player action begins, a different one from that in the setup.
    /// </summary>
    private const int c_Shelves = 1201;
    private const int c_Bakery = 600012;
    private const int c_Tree = 600011;
    /// <summary>
    /// A recipe the player must know, since its stars are read without a check for null.
    /// </summary>
    private const int c_Soup = 721001;
    private const int c_Room = 5000;

    public CloudrowPromises()
    {
        // A book is read to its end, and recipes fill another.
        AddSetup(static player =>
        {
            var school = player.Get<SchoolData>();
            // Started 9 seconds ago and lasting 1, the study ended 8 seconds ago, so nothing has
            // to wait for it.
            school.OpenId = c_Straight;
            school.StartedAt = World.Now - 9;
            school.Seconds = 1;
            player.Get<KitchensData>().HandbookPoints = 15;
            // Hundreds of goods arrive below.
            player.RaiseAttributes([(AttributeId.CupboardRoom, c_Room)]);
            // What is mastered is cooked without a game.
            player
                .Get<KitchensData>()
                .Recipes.ToList()
                .ForEach(static known => known.Value.Experience = World.Tables.DTCookbook.GetByCookbookID(known.Key)!.ProficiencyNeeded);
            // Just the goal of the first row, so the "Stage1" reward in the RestaurantForm can be
            // claimed without serving anybody first.
            Restaurant.Of(player).ServedToday = World.Tables.DTDailyOrder[1].TaskCondition;
            // Once a full tree was shaken, its next coin is there at once, and doesn't grow between a look and a tap.
            player.Get<MoneyTreeData>().Since = World.Now - World.Day;
            // One train is back, and another one waits, where there is a street.
            if (House.Find(player, HouseId.Halt) is { } halt)
            {
                // Order 1 has to exist, as order 2 is built from it. Afterwards 1 is the train
                // still to be loaded and 2 the one to be claimed, and the player actions below use
                // these numbers.
                halt.Data.Level = 3;
                var trains = Trains.Of(player).Orders;
                trains[2] = new(trains[1])
                {
                    OrderId = 2,
                    DepartInfo = new()
                    {
                        DeliveryTime = World.Now - 9,
                        WaitTime = 1,
                        RewardDoubleStatus = 1,
                    },
                };
                // Fills each carriage to its full quantity, so that the train which is back had
                // nothing left to load.
                trains[2].ItemList.ToList().ForEach(static carriage => carriage.InstalledNum = carriage.Quantity);
            }
        });
        // These forms all show goods or depend on them, so one kind of update serves them all;
        // only the house to open them with differs.
        Shows(UIFormId.WarehouseForm, c_Cupboard);
        Shows(UIFormId.KitchenForm, c_Kitchen);
        Shows(UIFormId.ProductForm, c_Bakery);
        Shows(UIFormId.TrainForm, HouseId.Halt);
        Shows(UIFormId.FeastForm, HouseId.Restaurant);
        Shows(UIFormId.BuildLevelUpForm, c_Bakery);
        ExpectRetryWorks(
            UIFormId.BuildLevelUpForm,
            "BtnLevelUp",
            static () => BuildingMgr.Instance.GetBuild(c_Bakery)!.BuildInfo.Level,
            static () => BuildingMgr.Instance.GetBuild(c_Bakery),
            isOnCloudrow: true,
            price: static () =>
            {
                // Read from the row of the house's present level, which is why the price is a
                // function and not a fixed pair: after a level-up the same call gives the price of
                // the next level.
                var price = GameEntry
                    .ConfigTable.Tables.DTBuildLevel.Get(c_Bakery, BuildingMgr.Instance.GetBuild(c_Bakery)!.BuildInfo.Level)!
                    .ConsumedCurrency!;
                return (price.ID, price.Num);
            }
        );
        // The number of batches in the queue tells whether the tap has worked, whatever the form
        // chose to make.
        ExpectRetryWorks(
            UIFormId.ProductForm,
            "BtnProduction",
            static () => BuildingMgr.Instance.GetBuild<ProductBuildItemCtrl>(c_Bakery)!.ProductInfo.ProductQueue.Count,
            static () => BuildingMgr.Instance.GetBuild(c_Bakery),
            isOnCloudrow: true
        );
        // The tree goes on growing.
        ExpectRetryWorks(
            UIFormId.YaoQianShuForm,
            "m_BtnYaoQian",
            static () => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.CopperCoin),
            static () => BuildingMgr.Instance.GetBuild(c_Tree),
            isOnCloudrow: true,
            isNextShown: true
        );
        // Sums the experience of all recipes, so the check holds whichever dish the form has
        // selected.
        ExpectRetryWorks(
            UIFormId.KitchenForm,
            "m_BtnCooking",
            static () => CookingMgr.Instance.Cookbooks.Values.Sum(static known => known.Exp),
            static () => BuildingMgr.Instance.GetBuild(c_Kitchen),
            isOnCloudrow: true
        );
        ExpectRetryWorks(
            UIFormId.CookbookStarUpForm,
            "BtnStarUp",
            static () => CookingMgr.Instance.GetCookbook(c_Soup)!.Star,
            static () => CookingMgr.Instance.GetCookbook(c_Soup),
            isOnCloudrow: true
        );
        // Reads the level of tech 11, the one that the tapped button is named after, and not the
        // state of a single study.
        ExpectRetryWorks(
            UIFormId.TechTreeForm,
            "Tech11",
            static () => Of<TechTreeBuildItemCtrl>(c_School).TechTreeInfo.GetTechLevel(11),
            static () => BuildingMgr.Instance.GetBuild(c_School),
            isOnCloudrow: true
        );
        // This form is opened without a house, and its progress is one level for the whole
        // handbook.
        ExpectRetryWorks(
            UIFormId.CookbookIllustratedForm,
            "m_BtnReward",
            static () => CookingMgr.Instance.IllustratedLevel,
            isOnCloudrow: true
        );
        ExpectRetryWorks(
            UIFormId.RestaurantForm,
            "Stage1",
            static () => Of<RestaurantBuildItemCtrl>(HouseId.Restaurant).RestaurantInfo.DailyTaskRewardLv,
            static () => BuildingMgr.Instance.GetBuild(HouseId.Restaurant),
            isOnCloudrow: true
        );
        // Goes through the table of goods and not through what the player holds. A good that is
        // lost then shows as a change of its number, for example from 3 to 0, next to its id.
        ExpectStateKept(
            "the cupboard",
            static () =>
                GameEntry.ConfigTable.Tables.DTHomeItemDef.DataList.Select(static row => (row.ID, GameResourceMgr.GetResourceNum(row.ID)))
        );
        ExpectStateKept(
            "the houses",
            static () =>
                BuildingMgr.Instance.BuildInfos.Values.Select(static house => (house.BuildDef.BuildID, house.Level, house.WorkInBuildElfId))
        );
        // Changes ProductQueueCount, which is part of the text below, so the login has to bring
        // back the added place too.
        AddPlayerAction(static () => Of<ProductBuildItemCtrl>(c_Bakery).UnlockProductQueue());
        // Uses the end time of each batch. The time left would differ between two looks even if
        // nothing had changed.
        ExpectStateKept(
            "what houses make",
            static () =>
                BuildingMgr
                    .Instance.BuildInfos.Values.OfType<ProductBuildingInfo>()
                    .Select(static house =>
                        $"{house.BuildDef.BuildID} {house.ProductQueueCount} "
                        + string.Join(
                            ", ",
                            house.ProductQueue.Values.Select(static batch => $"{batch.ConfigId} x{batch.ProductNum} until {batch.EndTime}")
                        )
                    )
        );
        // Replaces a guest's order, so that the login must show the new one and not the one
        // before.
        AddPlayerAction(static () => Of<RestaurantBuildItemCtrl>(HouseId.Restaurant).RefreshOrder(1));
        // Of the rewards only the number is kept, so a reward that turns into another one is not
        // noticed here, while a change in the wishes is.
        ExpectStateKept(
            "the guests",
            static () =>
                Of<RestaurantBuildItemCtrl>(HouseId.Restaurant)
                    .RestaurantInfo.Orders.Values.Select(static order =>
                        $"{order.OrderId} {order.ElfConfigId} {order.OrderDialog} {order.RewardInfo.Count} {Wishes(order.OrderItemInfos)}"
                    )
        );
        // Works on another order number than the action for the guests, and on the separate list
        // of feasts.
        AddPlayerAction(static () => Of<RestaurantBuildItemCtrl>(HouseId.Restaurant).RefreshFeastOrder(2));
        ExpectStateKept(
            "the feasts",
            static () =>
                Of<RestaurantBuildItemCtrl>(HouseId.Restaurant)
                    .RestaurantInfo.FeastOrders.Values.Select(static order =>
                        $"{order.OrderId} {order.ElfConfigId} {order.OrderName} {order.WaitEndTime} {string.Join(' ', order.OrderItemInfos.Select(static dish => $"{dish.DRCookbook.CookbookID} x{dish.NeedNum}"))}"
                    )
        );
        // Loads the train that still waits, so its wishes below have a count above the one it came
        // with.
        AddPlayerAction(static () => Of<TrainBuildItemCtrl>(HouseId.Halt).Lading(1, 1, 0, isUseCoupon: false, null));
        // Claims the order which the setup made complete and let come back. It exists only where
        // the player has the halt.
        AddPlayerAction(static () => Of<TrainBuildItemCtrl>(HouseId.Halt).ClaimOrderReward(2));
        ExpectStateKept(
            "the trains",
            static () =>
                Of<TrainBuildItemCtrl>(HouseId.Halt)
                    .TrainInfo.Orders.Select(static order =>
                        $"{order.Id} {order.EndTime} {order.IsDoubleReward} {Wishes(order.OrderItemInfos)}: {string.Join(' ', order.RewardInfos.Select(static present => $"{present.configId} x{present.Count}"))}"
                    )
        );
        // Gives StudyEndTime below a running study to keep, besides the one whose time is over.
        AddPlayerAction(static () => Of<TechTreeBuildItemCtrl>(c_School).Study(c_Shelves));
        ExpectStateKept(
            "the studies",
            static () =>
                Of<TechTreeBuildItemCtrl>(c_School)
                    .TechTreeInfo.TechTreeNodes.Values.Select(static study => (study.TechDef.TechID, study.Level, study.StudyEndTime))
        );
        // Returns three entries instead of one, so a difference names the group that moved. The
        // setup has let the tree fill for a whole day, which keeps its growth from changing these
        // numbers in between.
        ExpectStateKept(
            "the money tree",
            static () =>
            {
                var tree = Of<YaoQianShuBuildItemCtrl>(c_Tree).YaoQianShuInfo;
                return new object[]
                {
                    (tree.LastStorage, tree.LastUpdateTime),
                    (tree.Output, tree.StorageLimit),
                    tree.CopperCoinCumulativeValue,
                };
            }
        );
        ExpectStateKept(
            "the recipes",
            static () => CookingMgr.Instance.Cookbooks.Select(static book => (book.Key, book.Value.Star, book.Value.Exp))
        );
    }

    /// <summary>
    /// The house must exist and be of type T. Where GetBuild gives null, the mark only silences the
    /// compiler and the caller fails at its first use; within a promised state, Belongings.Capture
    /// catches that and notes an empty state.
    /// </summary>
    private static T Of<T>(int house)
        where T : BuildItemCtrl => BuildingMgr.Instance.GetBuild<T>(house)!;

    /// <summary>
    /// An item with id 7 of which 1 out of 3 is there becomes "7 1/3". The order of the items is
    /// part of the text, so the same wishes in another order count as a change.
    /// </summary>
    private static string Wishes(IEnumerable<OrderItemInfo> items) =>
        string.Join(' ', items.Select(static item => $"{item.ConfigId} {item.InstalledNum}/{item.NeedNum}"));

    // Goods arrive while somebody looks.
    private void Shows(UIFormId form, int house) =>
        ExpectFormUpdate(
            form,
            static (player, gains) =>
            {
                // The keys are copied first, because Give may change the very map that is being
                // walked through, which would end the loop with an exception. Only goods the
                // player already has an entry for are raised, by one each; without any, nothing
                // arrives.
                foreach (int good in player.Get<HomeData>().Goods.Keys.ToArray())
                {
                    player.Give(good, 1, gains);
                }
            },
            () => BuildingMgr.Instance.GetBuild(house),
            isOnCloudrow: true
        );
}
