using MergeItem;
using COORD = CommonMap.COORD;

namespace Vantry.Game;

// Requests about what elves do at items, and about charging items.
public partial class ItemMgr
{
    public void NotifyServerELF_INTERACT(string elfId, string itemId) =>
        SendOptimistic(new C_ELF_INTERACT { ElfId = elfId, ItemId = itemId });

    public void NotifyServerELF_INTERACT_CANCEL(string itemId) => SendOptimistic(new C_ELF_INTERACT_CANCEL { ItemId = itemId });

    public void NotifyServerITEM_CULTIVATE(string elfId, string itemId) =>
        SendOptimistic(new C_ITEM_CULTIVATE { ElfId = elfId, ItemId = itemId });

    public void NotifyServerELF_INTERACT_GET_ITEM(string itemId) => SendOptimistic(new C_ELF_INTERACT_GET_ITEM { ItemId = itemId });

    public void NotifyServerGET_CHARGE_REWARD(string itemId) => SendOptimisticOnce(new C_GET_CHARGE_REWARD { ItemId = itemId });

    public void NotifyServerUSE_ITEM_CHARGE(string itemId, IEnumerable<string> consumeItemIds) =>
        SendOptimistic(new C_USE_ITEM_CHARGE { ItemId = itemId, ConsumeItemIds = { consumeItemIds } });

    /// <summary>Takes the copy out of a glass pot.</summary>
    /// <param name="type">1 for diamonds, 2 for an advert.</param>
    internal void UnlockCopyItem(MergeItemCtrl pot, DRItemDef content, int type)
    {
        // The pot may have disappeared while the advert was running.
        if (pot.IsAboutToDie || GetItem(pot.Info.ItemId) != pot)
        {
            return;
        }

        // The copy may take the place of the pot.
        var land = pot.MetaTile!;
        land.Vacate(pot);
        var place = TileMgr.Instance.GetNearbyEmptyMetaTile(land, -1, content.W, content.H);
        land.OccupyTile(pot);
        pot.IsAboutToDie = true;
        place?.SubscribeMetaTile();
        var hints = new OperationResourceParams { SubscribeMetaTiles = place == null ? [] : [place], ItemStartPos = land.Center };
        m_Listeners.Ask<S_UNLOCK_COPY_ITEM>(
            new C_UNLOCK_COPY_ITEM
            {
                Type = type,
                BeforeCoord = new COORD { X = land.CoordXLowerLeft, Y = land.CoordYLowerLeft },
                AfterCoord = place == null ? null : new COORD { X = place.CoordXLowerLeft, Y = place.CoordYLowerLeft },
            },
            reply => OnUNLOCK_COPY_ITEM(reply, hints),
            () =>
            {
                place?.UnsubscribeMetaTile();
                pot.IsAboutToDie = false;
            },
            type == GlassPotPayment.Advert ? AdMgr.RetryCheck : ProtoCheckType.None
        );
    }

    /// <summary>Charges an item with others that it needs, as far as they are on the board.</summary>
    public void ChargeItem(MergeItemEntity entity)
    {
        var tables = GameEntry.ConfigTable.Tables;
        if (
            tables.DTRewardGroup.GetOrDefault(entity.ItemDef.ChargingRequire)?.RewardList is not [[var required, ..], ..]
            || tables.DTItemDef.GetOrDefault(required.ID) is not { } row
        )
        {
            return;
        }

        int missing = required.Num - entity.Info.ChargedValue;
        if (missing < 1)
        {
            return;
        }

        MergeItemCtrl[] used =
        [
            .. (GetItems(row) ?? [])
                .OfType<MergeItemCtrl>()
                .Where(static item => item is { Entity: not null, IsAboutToDie: false, Info.CanActiveInteractive: true })
                .Take(missing),
        ];
        if (used.Length == 0)
        {
            TipsForm.ShowMessage(Texts.Get("UITips/1202008"));
            return;
        }

        // Counted at once, so that a second tap doesn't give them again.
        Array.ForEach(used, static item => item.TryUseUp());
        entity.Info.ChargedValue += used.Length;
        NotifyServerUSE_ITEM_CHARGE(entity.ItemId, used.Select(static item => item.ItemId));
    }
}
