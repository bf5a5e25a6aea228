using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// The player's work on Cloudrow through its forms, house by house, before returning to the island.
public sealed partial class OrdinaryPlayer
{
    private const float c_StreetPause = 240;

    private bool VisitStreet()
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.OperateMap) || !CanTry("street"))
        {
            return false;
        }

        hand.GoTo(Map.Cloudrow);
        return true;
    }

    private string ActOnStreet()
    {
        foreach (
            var house in BuildingMgr
                .Instance.BuildTypeDic.Values.SelectMany(static same => same)
                .Where(house => CanTry(house.Info.ItemId))
                .ToArray()
        )
        {
            string? deed = house.Info.IsBuildingToBeRepaired
                ? Repair(house)
                : house switch
                {
                    ProductBuildItemCtrl workshop => CollectProducts(workshop) ?? StartProduction(workshop),
                    RestaurantBuildItemCtrl restaurant => Serve(restaurant),
                    _ => null,
                } ?? LevelUp(house);
            if (deed != null)
            {
                return deed;
            }
        }

        PostponeRetry("street", c_StreetPause);
        hand.GoTo(c_Island);
        return "ways home";
    }

    private string? Repair(BuildItemCtrl house)
    {
        var row = house.BuildDef;
        if (
            !ConditionMgr.Instance.IsMeetCondition(row.UnlockCondition)
            || !GameResourceMgr.SatisfyResourceNum(row.ConsumedItem)
            || !GameResourceMgr.SatisfyResourceNum(row.ConsumedCurrency)
        )
        {
            return null;
        }

        return TapHouseButton(UIFormId.BuildingRestorationForm, house, "BtnRestoration") ? "houses repaired" : null;
    }

    private string? LevelUp(BuildItemCtrl house) =>
        house.CanLevelUp && TapHouseButton(UIFormId.BuildLevelUpForm, house, "BtnLevelUp") ? "houses raised" : null;

    // Harvests what the cupboard has room for, and first sells something from it if there is none.
    private string? CollectProducts(ProductBuildItemCtrl workshop)
    {
        var queue = workshop.ProductInfo.ProductQueue;
        if (!queue.Values.Any(static batch => batch.IsComplete))
        {
            return null;
        }

        if (!HasRipeBatch())
        {
            CountNeeds();
            return SellSurplusGoods();
        }

        int count = queue.Count;
        OpenHouse(workshop);
        foreach (var slot in Hand.Find("m_Slots")?.Children.OfType<UINode>().ToArray() ?? [])
        {
            if (HasRipeBatch())
            {
                hand.TapAt(Hand.ScreenPointOf(slot));
                hand.Wait(c_LookSeconds / 2);
            }
        }

        LeaveHouse(workshop);
        if (workshop.ProductInfo.ProductQueue.Count < count)
        {
            return "harvests";
        }

        PostponeRetry(workshop.Info.ItemId);
        return null;

        bool HasRipeBatch() =>
            workshop.ProductInfo.ProductQueue.Values.Any(static batch =>
                batch.IsComplete && batch.ProductNum <= BuildingMgr.Instance.WarehouseInfo?.SurplusCapacity
            );
    }

    // Produces what the task or guests ask for, or else the rarest goods.
    private string? StartProduction(ProductBuildItemCtrl workshop)
    {
        var info = workshop.ProductInfo;
        var tables = GameEntry.ConfigTable.Tables;
        int[] formulas = [.. info.Formulas.Keys];
        if (
            info.ProductQueue.Count >= info.ProductQueueCount
            || formulas.Where(id => GameResourceMgr.SatisfyResourceNum(tables.DTHomeItemDef[id].ProductNeeded)).ToArray()
                is not { Length: > 0 } possible
        )
        {
            return null;
        }

        var restaurant = BuildingMgr.Instance.GetBuild<RestaurantBuildItemCtrl>(BuildType.Restaurant);
        int best = possible
            .OrderByDescending(static id => id == MainTaskMgr.Instance.GetTaskInfo()?.TaskDef.TaskCondition?.A)
            .ThenByDescending(id => restaurant?.IsItemRequiredForOrder(id) == true)
            .ThenBy(GameResourceMgr.GetResourceNum)
            .First();
        OpenHouse(workshop);
        if (
            Hand.Find("m_Adapter") is ScrollView { Content: var cards }
            && cards.Children.ElementAtOrDefault(Array.IndexOf(formulas, best)) is UINode card
        )
        {
            hand.TapAt(Hand.ScreenPointOf(card));
            hand.Wait(c_LookSeconds / 2);
        }

        TryTap("BtnProduction");
        hand.Wait(c_LookSeconds / 2);
        LeaveHouse(workshop);
        return "batches begun";
    }

    private string? Serve(RestaurantBuildItemCtrl restaurant)
    {
        if (
            restaurant.RestaurantInfo.Orders.Values.FirstOrDefault(static order => order is { WaitRefreshing: false, IsMeet: true })
            is not { } order
        )
        {
            return null;
        }

        OpenHouse(restaurant);
        restaurant.RestaurantForm?.OpenOrder(order, playAnim: false);
        hand.Wait(c_LookSeconds);
        bool isServed = TryTap("BtnSubmit");
        hand.Wait(3 * c_LookSeconds);
        LeaveHouse(restaurant);
        return isServed ? "guests served" : null;
    }

    private void OpenHouse(BuildItemCtrl house)
    {
        house.OpenBuildForm();
        hand.Wait(1.5f * c_LookSeconds);
    }

    // The other houses come first next time.
    private void LeaveHouse(BuildItemCtrl house)
    {
        PostponeRetry(house.Info.ItemId, c_LookSeconds);
        GameEntry.UI.CloseUIForm(UIGroupId.Default);
        hand.Wait(c_LookSeconds);
    }

    private bool TapHouseButton(UIFormId form, BuildItemCtrl house, string button)
    {
        GameEntry.UI.OpenUIForm(form, house);
        hand.Wait(1.5f * c_LookSeconds);
        bool isDone = TryTap(button);
        hand.Wait(c_LookSeconds);
        PostponeRetry(house.Info.ItemId, c_LookSeconds);
        return isDone;
    }
}
