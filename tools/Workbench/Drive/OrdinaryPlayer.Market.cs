/*
 * Trades through the game's forms by taps, with waits so that each form can appear before the next
 * tap. BuyEggs, BuildHome and SellItem don't call each other; they return true if they acted and
 * false if the caller may try something else. The main task steers all three: it changes what is
 * bought, asks for a home, or protects an item from sale. Eggs need at least c_MinFreeTiles free
 * tiles and selling needs fewer, so the two exclude each other at a given count.
 */
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Buys eggs with gold, and sells items that aren't needed.
public sealed partial class OrdinaryPlayer
{
    private const float c_MarketPause = 60;
    private const int c_Eggs = 3;
    /// <summary>
    /// A task that asks for a purchase lowers this to a tenth, 60.
    /// </summary>
    private const int c_MinGold = 600;

    // Buys three eggs of the cheapest kind, or what the task asks for.
    private bool BuyEggs()
    {
        // Null unless an open task asks to buy something or to spend a currency. It lowers the
        // gold limit, shortens the pause and may name the item.
        var asked = MainTaskMgr.Instance.GetTaskInfo()
            is { TaskCompleteCheck: false, TaskDef.TaskCondition: { Condition: Condition.Buy or Condition.UseCurrency } task }
            ? task
            : null;
        if (
            !FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.ItemShop)
            || !CanTry("market")
            || TileMgr.Instance.EmptyLivingTiles.Count < c_MinFreeTiles
            || UserDataManager.Instance.GetGold() < (asked == null ? c_MinGold : c_MinGold / 10)
        )
        {
            return false;
        }

        PostponeRetry("market", asked == null ? c_MarketPause : c_LookSeconds);
        ChannelListManager.Instance.JumpUIForm(UIFormId.StoreForm);
        hand.Wait(c_LookSeconds);
        // Shelves beyond the player's gold drop out, and the cheapest match wins. A task to buy a
        // certain item accepts that id alone; otherwise it has to be an egg. No match and a
        // missing shop both end as 0.
        var goods =
            StoreManager
                .Instance.Dic_ShopField.GetValueOrDefault(TukStoreType.Quibbit)
                ?.Where(static shelf => shelf.GoodsId > 0)
                .OrderBy(static shelf => shelf.Price)
                .Where(static shelf => shelf.Price <= UserDataManager.Instance.GetGold())
                .Select(static shelf => Rows.DTStoreGoods[shelf.GoodsId].ItemID)
                .FirstOrDefault(id =>
                    asked is { Condition: Condition.Buy, A: > 0 } ? id == asked.A : Rows.DTItemDef.GetOrDefault(id)?.IsEgg == true
                )
            ?? 0;
        if (goods == 0 || !TryTap(GameResourceMgr.GetResourceName(goods)))
        {
            GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
            PostponeRetry("market", c_MarketPause);
            return false;
        }

        hand.Wait(c_LookSeconds);
        // Counting starts at 1 for the piece already chosen, so three eggs take two taps. If there
        // is no plus to tap, the number stays as it is.
        for (int i = 1; i < c_Eggs && Hand.Find("+") != null; i++)
        {
            hand.Tap("+");
        }

        TryTap("BtnExchangeBuy");
        hand.Wait(c_LookSeconds);
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        return true;
    }

    // Sends an elf to build the home that the task asks for, and buys one if none is there.
    private bool BuildHome()
    {
        // Goes on for a task to build, or for one whose item is an elf house.
        if (
            MainTaskMgr.Instance.GetTaskInfo() is not { TaskCompleteCheck: false, TaskDef.TaskCondition: { } asked }
            || asked.Condition != Condition.Build && Rows.DTItemDef.GetOrDefault(asked.A ?? 0)?.IsElfHouse != true
            || !CanTry("home")
        )
        {
            return false;
        }

        PostponeRetry("home", c_MarketPause);
        // A site that can take a worker comes first, whatever the kind of task; the shop is used
        // only if there is none and the task is to build.
        if (
            ItemMgr.Instance.ConstructionSiteItemDic.Values.FirstOrDefault(static site =>
                site.Entity is { Available: true, CanAddWorker: true }
            ) is
            { } site
        )
        {
            return TapTwice(GameUtility.GetTileV2PosByCoord(site.X, site.Y));
        }

        if (asked.Condition != Condition.Build)
        {
            return false;
        }

        TryTap("m_Bottom_MainTaskButton_Jump");
        hand.Wait(c_LookSeconds);
        // A lesson about homes lies over the shop at first.
        if (Guide.Follow())
        {
            hand.Wait(c_LookSeconds);
        }

        // The result depends on whether the home was found in the shop. The forms are closed in
        // both cases, so that none covers the map.
        bool isThere = TryTap(GameResourceMgr.GetResourceName(ThingId.ElfHouse));
        hand.Wait(c_LookSeconds);
        TryTap("BtnExchangeBuy");
        hand.Wait(c_LookSeconds);
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
        return isThere;
    }

    // If hardly a tile is free, taps items that give currencies, and sells the cheapest of those that can't merge.
    private bool SellItem()
    {
        if (TileMgr.Instance.EmptyLivingTiles.Count >= c_MinFreeTiles || !CanTry("room"))
        {
            return false;
        }

        var asked = MainTaskMgr.Instance.GetTaskInfo()?.TaskDef.TaskCondition;
        // Three of a kind could merge, so only kinds with one or two reachable items are offered.
        // Elf houses and the item of the task are kept.
        if (
            ReachableItems()
                .GroupBy(static item => item.Info.ItemDef)
                .Where(kind => kind.Key is { CouldSell: true, IsElfHouse: false } && kind.Key.ID != asked?.A && kind.Count() < 3)
                .SelectMany(static kind => kind)
                .Where(item => CanTry(item.Info.ItemId))
                .MinBy(static item => item.Info.ItemDef.SellValue)
            is not { } spare
        )
        {
            PostponeRetry("room");
            return false;
        }

        // Pauses this one item before the tap, so if it shows neither button, the next call moves
        // on to the next cheapest.
        PostponeRetry(spare.Info.ItemId, c_LongPause);
        TapMap(GameUtility.GetTileV2PosByCoord(spare.X, spare.Y));
        hand.Wait(c_LookSeconds / 2);
        if (!TryTap("m_InfoBarPanel_SoldFeaturesBtn_Obj") && !TryTap("m_InfoBarPanel_DeleteFeaturesBtn_Obj"))
        {
            return false;
        }

        hand.Wait(c_LookSeconds / 2);
        TryTap("BtnConfirm");
        return true;
    }
}
