/*
 * Serves the requests for a stage's missions, shop, bag and sales, each from a handler registered
 * in the constructor. A handler gets the player's stage from StageLevel.Of, tests the request
 * before changing anything, then updates the stage's data or board and lists the effects in the
 * reply's RESOURCE. The shop's two sold counters are shared: they set the price of the next unit,
 * and RefillShopIfDue clears them, so it has to run before they are read. The bag is the list
 * Data.Packed, which purchases and stored board items fill and TakeOut empties.
 */
using Stage;

namespace Vantry.Server;

/// <summary>The shop, the bag, the handbook and the stories of stages.</summary>
internal sealed class StageServices : Feature
{
    /// <summary>
    /// Buy and PutIn both test the bag against this limit, and the client gets the same number as
    /// StagePackItemCountMax.
    /// </summary>
    private const int c_BagSize = 20;
    /// <summary>
    /// Bounds the loop in Buy, which prices and pays for each unit separately.
    /// </summary>
    private const int c_MaxAtOnce = 99;

    public StageServices()
    {
        OnQuery<C_STAGE_GET_HANDBOOK_INFO, S_STAGE_GET_HANDBOOK_INFO>(
            static (player, _) => new S_STAGE_GET_HANDBOOK_INFO { Collect = { StageLevel.Of(player).Data.Found.Keys } }
        );
        OnCommand<C_STAGE_TASK_FINISH, S_STAGE_TASK_FINISH>(FinishMission);
        OnQuery<C_STAGE_SHOP_INFO, S_STAGE_SHOP_INFO>(DescribeShop);
        OnCommand<C_STAGE_SHOP_BUY, S_STAGE_SHOP_BUY>(Buy);
        OnQuery<C_STAGE_PACK_ITEM_LIST, S_STAGE_PACK_ITEM_LIST>(
            static (player, _) =>
                new S_STAGE_PACK_ITEM_LIST { StagePackItemList = { StageLevel.Of(player).Data.Packed }, StagePackItemCountMax = c_BagSize }
        );
        OnCommand<C_STAGE_MAP_ITEM_ADD_PACK, S_STAGE_MAP_ITEM_ADD_PACK>(PutIn);
        OnCommand<C_STAGE_PACK_TACK_OUT, S_STAGE_PACK_TACK_OUT>(TakeOut);
        OnCommand<C_STAGE_ITEM_SELL, S_STAGE_ITEM_SELL>(Sell);
    }

    private static S_STAGE_TASK_FINISH FinishMission(Player player, C_STAGE_TASK_FINISH request)
    {
        var stage = StageLevel.Of(player);
        var condition = World.Tables.DTStageMission.GetOrDefault(request.TaskId)?.TaskCondition;
        int asked = condition?.GetConditionParamA ?? 0;
        // The mission must belong to this stage, and its condition must be one of the two kinds
        // below, with parameter A as the ID to look for. Other kinds count as not done.
        Refused.Unless(
            stage.Row.MissionList.Contains(request.TaskId)
                && condition!.Condition switch
                {
                    Condition.StageGet => stage.Data.Found.ContainsKey(asked),
                    Condition.StageLandUnlock => stage.Data.LiftedAreas.Contains(asked),
                    _ => false,
                },
            Refusal.Condition,
            $"Mission {request.TaskId} isn't done."
        );
        // A repeated request passes the check above again, so this keeps the ID in the list once.
        // The reply is the same either way.
        if (!stage.Data.Missions.Contains(request.TaskId))
        {
            stage.Data.Missions.Add(request.TaskId);
        }

        return new S_STAGE_TASK_FINISH { TaskId = request.TaskId };
    }

    // Refills the shop if it is time. Returns when that happens next.
    private static int RefillShopIfDue(StageData data)
    {
        int time = World.Tables.DTGlobalConstant.Data.StageStoreRefreshCD;
        data.ShopFilledAt = World.CapAtNow(data.ShopFilledAt);
        // With a refresh time of 100 and a last fill at 1000, a call at 1099 changes nothing and
        // returns 1100. A call at 1100 empties both counters and returns 1200. Empty counters also
        // bring prices back to those for the first unit.
        if (World.Now >= data.ShopFilledAt + time)
        {
            data.ShopFilledAt = World.Now;
            data.SoldThings.Clear();
            data.SoldPacked.Clear();
        }

        return data.ShopFilledAt + time;
    }

    private static S_STAGE_SHOP_INFO DescribeShop(Player player, C_STAGE_SHOP_INFO request)
    {
        var stage = StageLevel.Of(player);
        // Initializers run from top to bottom. RefreshAt has to stay above the two sold lists,
        // because its call may clear them. A product's status is 1 if its chain is in the stage's
        // ChainConfig, which Buy also demands for packed goods.
        return new S_STAGE_SHOP_INFO
        {
            RefreshAt = RefillShopIfDue(stage.Data),
            BuyItemData =
            {
                stage.Data.SoldThings.Select(static each => new STAGE_SHOP_BUY_DATA { ConfigId = each.Key, Quantity = each.Value }),
            },
            BuyPropData =
            {
                stage.Data.SoldPacked.Select(static each => new STAGE_SHOP_BUY_DATA { ConfigId = each.Key, Quantity = each.Value }),
            },
            ProductList =
            {
                World
                    .Tables.DTStageItemDef.DataList.FindAll(StageRules.IsSoldPacked)
                    .Select(row => new S_STAGE_SHOP_INFO_GOODS
                    {
                        ItemConfigId = row.ID,
                        Status = stage.Row.ChainConfig.Contains(row.KeyChain) ? 1 : 0,
                    }),
            },
        };
    }

    /// <summary>
    /// Buys the quantity unit by unit, because each unit sold can change the price of the next. The
    /// client names the price type it has seen, and that type must hold for the whole purchase.
    /// </summary>
    private static S_STAGE_SHOP_BUY Buy(Player player, C_STAGE_SHOP_BUY request)
    {
        var stage = StageLevel.Of(player);
        // Clears outdated counts first, so that the prices below start from the current filling of
        // the shop.
        RefillShopIfDue(stage.Data);
        var row =
            World.Tables.DTStageItemDef.GetOrDefault(request.ConfigId)
            ?? throw new Refused(Refusal.Mismatch, $"There is no stage item {request.ConfigId}.");
        // Things need room on the board, while packed goods need it in the bag: with 18 entries
        // there, 2 more fit and 3 are refused.
        bool isSold = request.Type switch
        {
            StageWareKind.Thing => stage.Row.StoreItemChain.Contains(row.KeyChain) && stage.Board.HasRoomFor(row),
            StageWareKind.Packed => StageRules.IsSoldPacked(row)
                && stage.Row.ChainConfig.Contains(row.KeyChain)
                && stage.Data.Packed.Count + request.Quantity <= c_BagSize,
            _ => false,
        };
        // The range check also refuses zero and negative quantities, which could pass the bag's
        // sum above. After it, the loop runs at least once.
        Refused.Unless(
            isSold && request.Quantity is > 0 and <= c_MaxAtOnce,
            Refusal.NotNow,
            $"{request.Quantity} of {row.ID} aren't sold in this stage, or there is no room for them."
        );
        var reply = new S_STAGE_SHOP_BUY
        {
            Type = request.Type,
            ConfigId = row.ID,
            PriceType = request.PriceType,
            Resource = new RESOURCE(),
        };
        // This refers to the stage's own counter, so writing to it below changes the saved data.
        var sold = request.Type == StageWareKind.Thing ? stage.Data.SoldThings : stage.Data.SoldPacked;
        for (int i = 0; i < request.Quantity; i++)
        {
            int count = sold.GetValueOrDefault(row.ID);
            // With a ValueACount of 3 and 2 already sold, the next unit is cheap and the one after
            // it isn't. Buying both as cheap is therefore refused at the second unit.
            bool isCheap = row.BuyValueA != null && count < row.ValueACount;
            var price = StageRules.PriceOf(row, count);
            Refused.Unless(
                price != null && isCheap == (request.PriceType == StagePrice.Cheap),
                Refusal.NotNow,
                $"The price of {row.ID} has changed since the client has shown it."
            );
            player.Pay(price!.Value.Type, price.Value.Price, reply.Resource);
            sold[row.ID] = count + 1;
            // A thing is created on the board without a place and reported as waiting for one. A
            // packed item never touches the board, so it needs an ID from the player here.
            if (request.Type == StageWareKind.Thing)
            {
                reply.Resource.WaitPlaceStageItems.Add(StageLevel.Describe(stage.Board.Create(row.ID)));
            }
            else
            {
                stage.Data.Packed.Add(
                    new PACK_ITEM
                    {
                        ItemId = player.NewId(),
                        ConfigId = row.ID,
                        CreatedAt = World.Now,
                    }
                );
            }
        }

        // This is the total since the last refill, not the quantity of this request.
        reply.AllBuyQuantity = sold[row.ID];
        return reply;
    }

    private static S_STAGE_MAP_ITEM_ADD_PACK PutIn(Player player, C_STAGE_MAP_ITEM_ADD_PACK request)
    {
        var stage = StageLevel.Of(player);
        var item = stage.Board.Get(request.ItemId);
        Refused.Unless(
            item.Location == ItemLocation.OnLand
                && World.Tables.DTStageItemDef.Get((int)item.ConfigId).CanStorage
                && stage.Data.Packed.Count < c_BagSize,
            Refusal.NotNow,
            $"Item '{item.ItemId}' can't be put into the bag, or the bag is full."
        );
        stage.Board.Remove(item);
        // The entry keeps the item's ID, by which TakeOut finds it later, and its kind. Nothing
        // else of the item is stored.
        var packed = new PACK_ITEM
        {
            ItemId = item.ItemId,
            ConfigId = (int)item.ConfigId,
            CreatedAt = World.Now,
        };
        stage.Data.Packed.Add(packed);
        return new S_STAGE_MAP_ITEM_ADD_PACK
        {
            StagePackItem = packed,
            Resource = new RESOURCE { DeleteStageItemIds = { item.ItemId } },
        };
    }

    private static S_STAGE_PACK_TACK_OUT TakeOut(Player player, C_STAGE_PACK_TACK_OUT request)
    {
        var stage = StageLevel.Of(player);
        var packed =
            stage.Data.Packed.FirstOrDefault(each => each.ItemId == request.ItemId)
            ?? throw new Refused(Refusal.Mismatch, $"'{request.ItemId}' isn't in the bag.");
        stage.Data.Packed.Remove(packed);
        // The item is created anew from its kind alone, without a place, so the client must still
        // place it.
        return new S_STAGE_PACK_TACK_OUT
        {
            Resource = new RESOURCE { WaitPlaceStageItems = { StageLevel.Describe(stage.Board.Create(packed.ConfigId)) } },
        };
    }

    private static S_STAGE_ITEM_SELL Sell(Player player, C_STAGE_ITEM_SELL request)
    {
        var board = StageLevel.Of(player).Board;
        var item = board.Get(request.ItemId);
        var price = World.Tables.DTStageItemDef.Get((int)item.ConfigId).SellValue;
        // Kinds without a SellValue can't be sold. The check stands before the removal, so a
        // refused item stays on the board.
        Refused.Unless(price != null && item.Location == ItemLocation.OnLand, Refusal.NotNow, $"Item '{item.ItemId}' can't be sold.");
        board.Remove(item);
        var reply = new S_STAGE_ITEM_SELL { Resource = new RESOURCE { DeleteStageItemIds = { item.ItemId } } };
        player.Give(price!.ID, price.Num, reply.Resource);
        return reply;
    }
}
