/*
 * Runs what an item produces: TryClickGeneration spends taps, Recharge gives them back over time,
 * and TryNearbyGeneration starts new items on free tiles around it. Update drives the timed part,
 * in the order recharge, end of life, nearby generation, and stands still without an entity,
 * during a merge or while a tap is under way. They share the counters and timestamps in Info; a
 * tap changes these locally first and then tells the server.
 */
using MergeItem;

namespace Vantry.Game;

// What it gives: a tap spends one of its taps, and in its own time it makes others around it.
public partial class MergeItemCtrl
{
    private const int c_DewChain = 2004;
    private const string c_DewAsked = "DailyDeadTileCheckTime";

    public override void Update(int now)
    {
        if (Entity == null || IsMerging || IsClickGenerating)
        {
            return;
        }
        Recharge(now);
        // A TimeToDie of 0 means no end. This branch is taken on every update once the time is
        // reached; the IsAboutToDie check in DebtOfNature keeps the request from being repeated.
        if (Info.TimeToDie > 0 && now >= Info.TimeToDie)
        {
            DebtOfNature();
        }
        else
        {
            TryNearbyGeneration(now);
        }
    }

    /// <param name="isCanContinue">The player knows that it will be of no use.</param>
    public void TryClickGeneration(bool isDoubleClick, bool isCanContinue = false)
    {
        var row = Info.ItemDef;
        // HasRoomFor stands last because it shows a prompt when it refuses, and that should appear
        // only if nothing else forbids the tap. A TapMaxCount of 0 means no limit in total.
        if (!row.ClickableGeneration || row.TapDouble && !isDoubleClick || MergeItemEntity?.AvailableForGeneralUse != true
            || row.TapMaxCount > 0 && Info.RemainingClickNum < 1 || Info.ClickableNum < 1 || !HasRoomFor(row.TapCreate))
        {
            return;
        }
        // Asks at most until the player ticks the toggle and confirms, then again on a later day.
        // Confirming calls this method anew, so the checks above are repeated on the state of that
        // moment.
        if (!isCanContinue && row.KeyChain == c_DewChain && !TileMgr.Instance.DeadTiles.Exists(static tile => tile.Entity?.DeathComponent is { CurrHP: > 0 })
            && TimeUtility.IntervalDay(SettingManager.GetTime(c_DewAsked), TimeUtility.GetClientEpochTimestamp()) > 0)
        {
            AskForDew(() => TryClickGeneration(isDoubleClick, true));
            return;
        }
        IsClickGenerating = true;
        Info.ClickableNum--;
        Info.RemainingClickNum -= row.TapMaxCount > 0 ? 1 : 0;
        Entity!.AnimComponent.PlayClickAnim();
        Entity.UpdateInfo(false);
        GameEntry.Sound.PlayUISound(row.DoubleTapAudio);
        ItemMgr.Tell(ProtoDef.ITEM_CLICK_GENERATE, new C_ITEM_CLICK_GENERATE
        {
            Token = UserDataManager.Instance.GetToken(), X = X, Y = Y,
            OperationCode = GameEntry.Operation.Keep(new OperationResourceParams { ItemStartPos = MetaTile!.Center, UnoccupiedItemSearchAnchor = MetaTile })
        });
    }

    // No land needs it: it would be wasted.
    private static void AskForDew(Action onSure)
    {
        bool isLastTime = false;
        GameEntry.UI.OpenDialog(new DialogParams
        {
            Title = Texts.Get("Common/Tips"), Message = Texts.Get("UI/NoNeedHeal/Desc"), OnClickToggle = isOn => isLastTime = isOn,
            OnClickConfirm = _ =>
            {
                if (isLastTime)
                {
                    SettingManager.SetTime(c_DewAsked);
                }
                onSure();
            }
        });
    }

    private bool HasRoomFor(int product)
    {
        var tables = GameEntry.ConfigTable.Tables;
        switch (tables.GetConfigIdType(product))
        {
            // An item is refused only when there is neither a free spot nor room for another
            // bubble. An item id without a row falls through to the default and is allowed.
            case ConfigIdType.ItemId when tables.DTItemDef.GetOrDefault(product) is { } row
                && TileMgr.Instance.GetNearbyEmptyMetaTile(MetaTile, -1, row.W, row.H) == null && BubbleMgr.Instance.BubbleNumIsReachedLimit:
                GameEntry.SystemPrompt.ShowSystemPrompt(911003);
                return false;
            case ConfigIdType.CurrencyId when UserDataManager.Instance.CurrencyOrPropsCeiling(product):
                GameEntry.SystemPrompt.ShowSystemPrompt(230003, false, "", tables.GetItemName(product));
                return false;
            default:
                return true;
        }
    }

    // As the server counts: one tap for each full period, also for those that nobody saw pass.
    private void Recharge(int now)
    {
        var row = Info.ItemDef;
        int period = Math.Max(1, row.TapRechargeCDTime), ready = (now - Info.LastClickTime) / period;
        if (!row.ClickableGeneration || row.TapRechargeCD <= 0 || ready < 1)
        {
            return;
        }
        // Moves on by whole periods, not to now, so the started period isn't lost: with a period
        // of 60, a last time of 1000 and now 1150, two taps are ready and the time becomes 1120.
        // Periods that pass while the store is full are used up too.
        Info.LastClickTime += ready * period;
        // The store never fills beyond what may still be tapped in total: with room for 5 but 2
        // remaining, it stops at 2.
        int most = row.TapMaxCount > 0 ? Math.Min(row.TapStorageCount, Info.RemainingClickNum) : row.TapStorageCount;
        if (Info.ClickableNum < most)
        {
            Info.ClickableNum = Math.Min(most, Info.ClickableNum + ready);
            Entity!.UpdateInfo(false);
            GameEntry.Event.Fire(this, ItemUpdateEventArgs.Create(this));
        }
    }

    // Free land for all of them, or none; then it waits for another period, whatever comes of it.
    private void TryNearbyGeneration(int now)
    {
        var row = Info.ItemDef;
        if (!row.CanNearbyGeneration || row.NearbyMaxCount > 0 && Info.RemainingNearbyGenerationNum < 1
            || now < Info.LastNearbyGenerationTime + Math.Max(1, row.NearbyCreateCDTime))
        {
            return;
        }
        Info.LastNearbyGenerationTime = now;
        List<MetaTile> places = [];
        // Each place is subscribed before the next search, which has to pass over it, or the same
        // tile would be collected twice. A shortfall gives them all back below.
        while (places.Count < row.NearbyCreationNum && TileMgr.Instance.GetNearbyEmptyMetaTile(MetaTile, row.NearbyCreateRadius, 1, 1) is { } place)
        {
            place.SubscribeMetaTile();
            places.Add(place);
        }
        if (places.Count == row.NearbyCreationNum)
        {
            ItemMgr.Instance.AddItemNearbyCreateInfo(Info.ItemId, places);
        }
        else
        {
            places.ForEach(static place => place.UnsubscribeMetaTile());
        }
    }
}
