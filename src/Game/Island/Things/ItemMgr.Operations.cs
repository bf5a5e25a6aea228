/*
 * Sends requests for chests and cases, and applies the server's replies to these and other
 * operations on single items. AddOperationListener ties each reply type to its handler, while
 * OpenChest and OpenCase pass theirs along with the request. Nearly all handlers book the reply's
 * resources through AnalysisServerMgr and then refresh what depends on them. Where a handler needs
 * something that the booking may change or remove, it reads that first. Data stored when a request
 * was sent, such as start positions or charging plans, is found again by the reply's
 * OperationCode.
 */
using GameExpand;
using MergeItem;

namespace Vantry.Game;

// Other operations on single items, besides moves, merges and taps.
public partial class ItemMgr
{
    /// <summary>
    /// Holds for one chest only: SetChestRewardForm sets it and the next OpenChest uses it up, even
    /// if that chest is refused.
    /// </summary>
    private bool isShowRewardForm;

    /// <summary>Shows the content of the next chest in a form.</summary>
    public void SetChestRewardForm() => isShowRewardForm = true;

    /// <summary>Opens a chest.</summary>
    /// <param name="rewards">The indexes of the chosen rewards.</param>
    /// <param name="hints">The place from which the rewards come.</param>
    public void OpenChest(string itemId, IEnumerable<int> rewards, OperationResourceParams hints, Action onRefused, ProtoCheckType check)
    {
        // Copied before the reset, because the reply comes later and must see the value meant for
        // this chest. Resetting at once keeps the form from opening for another chest that is
        // asked for in between.
        bool isShown = isShowRewardForm;
        isShowRewardForm = false;
        m_Listeners.Ask(
            new C_ITEM_CHEST { ItemId = itemId, Index = { rewards } },
            (S_ITEM_CHEST reply) =>
            {
                // The hints give the rewards their start. They are captured here, so no
                // OperationCode is needed to find them.
                AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, hints);
                if (isShown)
                {
                    RewardInfoManager.OpenRewardInfo(reply.Resource);
                }
            },
            onRefused,
            check
        );
    }

    /// <summary>Opens a case with a game that was won.</summary>
    public void OpenCase(string itemId, int game, MiniGameRating rating) =>
        m_Listeners.AskOnce<S_MINI_GAME_REWARD>(
            new C_MINI_GAME_REWARD
            {
                ItemId = itemId,
                Id = game,
                Rank = rating.ToString(),
            },
            OnMINI_GAME_REWARD,
            MapMgr.Instance.ReloadMap,
            ProtoCheckType.Retry
        );

    /// <summary>
    /// Until this has run, replies of these types don't reach the handlers below. The replies to
    /// OpenChest and OpenCase aren't listed, as those bring their own handlers.
    /// </summary>
    private void AddOperationListener()
    {
        m_Listeners.Handle<S_AUTO_ITEM_SET_MASTER>(OnAUTO_ITEM_SET_MASTER);
        m_Listeners.Handle<S_AUTO_ITEM_GET_MASTER>(OnAUTO_ITEM_GET_MASTER);
        m_Listeners.Handle<S_AUTO_ITEM_ADD_MAX_COUNT>(OnAUTO_ITEM_ADD_MAX_COUNT);
        m_Listeners.Handle<S_AUTO_ITEM_ADD_WEATHER_BREED>(OnAUTO_ITEM_ADD_WEATHER_BREED);
        m_Listeners.Handle<S_USE_OVERFLOW_CURRENCY>(OnUSE_OVERFLOW_CURRENCY);
        m_Listeners.Handle<S_USE_TRIAL_SUBSCRIBE_ITEM>(OnUSE_TRIAL_SUBSCRIBE_ITEM);

        m_Listeners.Handle<S_USE_CHARGE>(OnUSE_CHARGE);
        // Both replies name one item and need the same two steps, so they share OnCharged.
        // S_USE_CHARGE can concern several items and has its own handler.
        m_Listeners.Handle<S_USE_ITEM_CHARGE>(reply => OnCharged(reply.Resource, reply.ItemId));
        m_Listeners.Handle<S_GET_CHARGE_REWARD>(reply => OnCharged(reply.Resource, reply.ItemId));

        m_Listeners.Handle<S_ITEM_CULTIVATE>(static reply => ApplyGains(reply.Resource));
        m_Listeners.Handle<S_ELF_INTERACT>(static reply => ApplyGains(reply.Resource));
        m_Listeners.Handle<S_ELF_INTERACT_CANCEL>(static reply => ApplyGains(reply.Resource));
        m_Listeners.Handle<S_ELF_INTERACT_GET_ITEM>(OnELF_INTERACT_GET_ITEM);
        // Passes the OperationCode on, because NotificationServerItemMagnetCheck stored the start
        // position under it.
        m_Listeners.Handle<S_MAGNETIC_ADSORPTION>(static reply =>
            AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, reply.OperationCode)
        );
    }

    /// <summary>
    /// For replies without a start position; those that have one call AnalysisServerMgr directly
    /// with hints or an OperationCode.
    /// </summary>
    private static void ApplyGains(CommonMap.RESOURCE? resource, GameActionType action = GameActionType.None) =>
        AnalysisServerMgr.SyncAnalysisServerResourceData(resource, action: action);

    // The item has left the board, because it is in the machine now.
    private void OnAUTO_ITEM_SET_MASTER(S_AUTO_ITEM_SET_MASTER reply)
    {
        RemoveItem(reply.MasterItemId, GameActionType.None);
        UpdateItem(reply.AutoItem);
    }

    private void OnAUTO_ITEM_GET_MASTER(S_AUTO_ITEM_GET_MASTER reply)
    {
        UpdateItem(reply.AutoItem);
        if (reply.MasterItem is { } master)
        {
            // Noted before the item is created, so that
            // TryRemoveNotNeedUIPromptAfterCreationOrUnlockingItem already finds the id if it is
            // asked during creation.
            m_NotNeedUIPromptAfterCreationOrUnlockingItem.Add(master.ItemId);
            DealwithOccupiedAddItem(master);
        }
    }

    private void OnAUTO_ITEM_ADD_MAX_COUNT(S_AUTO_ITEM_ADD_MAX_COUNT reply)
    {
        ApplyGains(reply.Resource);
        if (reply.TicketItem is { } ticket)
        {
            UserDataManager.Instance.SetProps(ticket);
        }

        // Fired last and with or without a ticket, so listeners read the limits after the gains
        // and the props are in.
        GameEntry.Event.Fire(this, BackpackTravellingBagUpperLimitUpdateEventArgs.Create());
    }

    private void OnAUTO_ITEM_ADD_WEATHER_BREED(S_AUTO_ITEM_ADD_WEATHER_BREED reply)
    {
        // The reply carries single values instead of a whole item, so they are written one by one.
        // UpdateInfo follows them in order to work with the new values. An unknown id is skipped.
        if (GetItem(reply.ItemId) is { } item)
        {
            item.Info.AutoMachineNextBreedConfigId = reply.NextBreedConfigId;
            item.Info.AutoMachineStartTime = reply.BreedLastAt;
            item.Info.AddAutoMachinePreviousSpawnConfigIds(reply.AddBreedConfigIds);
            item.UpdateInfo(null);
        }
    }

    private void OnELF_INTERACT_GET_ITEM(S_ELF_INTERACT_GET_ITEM reply)
    {
        // Only the first changed item is taken as the swing. Its count goes from 2 to 1, but 0
        // stays 0, so it can't become negative here. The gains are applied in either case.
        if (reply.Resource?.ChangeItems is [var swing, ..] && GetItem(swing.ItemId) is { Info: { PendingCollections: > 0 } info })
        {
            info.PendingCollections--;
        }

        ApplyGains(reply.Resource);
    }

    private static void OnMINI_GAME_REWARD(S_MINI_GAME_REWARD reply)
    {
        RewardInfoManager.OpenRewardInfo(reply.Resource);
        ApplyGains(reply.Resource);
    }

    private static void OnUSE_OVERFLOW_CURRENCY(S_USE_OVERFLOW_CURRENCY reply)
    {
        // Taken once and used twice, for the currency display and for the booking. Without hints
        // the display is left out, but the resources are still booked.
        var hints = GameEntry.Operation.Take<OperationResourceParams>(reply.OperationCode);
        if (hints != null)
        {
            ShowCurrencyFetchUI(reply.Resource, hints.ItemStartPos);
        }

        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource, hints);
    }

    private void OnUSE_TRIAL_SUBSCRIBE_ITEM(S_USE_TRIAL_SUBSCRIBE_ITEM reply)
    {
        // Has to run before ApplyGains: the reply lists this item as deleted, and the card needs
        // its position, SubscribeId and SubscribeDay. If the item or its entity is missing, only
        // the animation is left out.
        if (reply.Resource?.DeleteItemIds is [var id, ..] && GetItem(id) is { Entity: { } entity, Info: var info })
        {
            GameEntry.Entity.ShowEntity<UISubscribeCardFetchEntity>(
                "EntityUI/UISubscribeCardFetch",
                "ItemUI",
                90,
                new UISubscribeCardFetchEntityData(
                    GameEntry.Entity.GenerateSerialId(),
                    entity.Node.LocalPosition,
                    Vector2.Zero,
                    SortingLayers.ItemAndElf,
                    9
                )
                {
                    SubcsribeId = info.SubscribeId,
                    Day = info.SubscribeDay,
                }
            );
        }

        ApplyGains(reply.Resource);
    }

    private static void OnUSE_CHARGE(S_USE_CHARGE reply)
    {
        ApplyGains(reply.Resource);
        // Without a stored plan the gains are still booked, but no balls fly and no charge display
        // is refreshed here.
        if (GameEntry.Operation.Take<ChargingInfo>(reply.OperationCode) is { } plan)
        {
            // If an item was full already, the server has charged others with its power. No ball lands there, so they are updated now.
            var targets = plan.ChargingBallInfos.SelectMany(static ball => ball.All).Select(static ball => ball.Target.ItemId).ToHashSet();
            // If the balls aim at A and B and the reply changes A, B and C, only C is refreshed
            // now. A and B are left to the animation.
            foreach (var other in reply.Resource.ChangeItems.Where(item => !targets.Contains(item.ItemId)))
            {
                Instance.GetItem<MergeItemCtrl>(other.ItemId)?.MergeItemEntity?.UpdateCharge();
            }

            HealingMgr.PlayChargingItemAnim(plan.ChargingBallInfos);
        }
    }

    /// <summary>
    /// UpdateCharge is given no value, so the gains have to be applied before it. An item that is
    /// unknown, of another class or without an entity is passed over.
    /// </summary>
    private void OnCharged(CommonMap.RESOURCE? resource, string itemId)
    {
        ApplyGains(resource);
        GetItem<MergeItemCtrl>(itemId)?.MergeItemEntity?.UpdateCharge();
    }
}
