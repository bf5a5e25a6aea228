/*
 * Uses up a subscription card and reports it to the server, with a button for cards that need a
 * double tap.
 */
using MergeItem;

namespace Vantry.Game;

/// <summary>A card that grants a subscription's rights for some days.</summary>
public sealed class SubscribeCardEntity : MergeItemEntity
{
    public override void CheckClickInteractiveShowUI()
    {
        if (ItemDef.TapDouble)
        {
            ShowButton("Common/Btn/Use", OffsetAbove(0.8f), static data => data.IsShowClickToUseInteractiveUI = true);
        }
    }

    public override void UseItem()
    {
        // The order matters: the request is sent only after the card was really used up.
        if (EnsureCanUseUp() && MergeItemCtrl?.TryUseUp() == true)
        {
            ItemMgr.SendOptimistic(new C_USE_TRIAL_SUBSCRIBE_ITEM { ItemId = ItemId });
        }
    }
}
