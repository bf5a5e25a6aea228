/*
 * Shows a pot on the island whose copy of an item can be bought until ExpireTime. OnItemInit looks
 * up the content's row, hands it to GlassPotContent and, unless the map is a friend's, starts the
 * countdown; OnHide takes both down. A tap opens the form with this entity as its IGlassPot. From
 * there UnlockCopy, or CountdownEnd when the time is over, passes the outcome to ItemMgr.
 */
using MergeItem;

namespace Vantry.Game;

/// <summary>A glass pot on the island.</summary>
public sealed class GlassPotEntity : MergeItemEntity, IGlassPot
{
    private const int c_LifeSeconds = 3600;
    private const float c_ButtonHeight = 2.3f;

    private readonly GlassPotContent m_Content = new();

    public SKRect GlassPotBounds => GlassPotContent.RoomIn(this);
    public DRItemDef? ContentItemDef => GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(Info.GlassPotContentConfigId);
    IItemRow? IGlassPot.ContentItemDef => ContentItemDef;
    public int ExpireTime => Info.GlassPotExpireTime;
    /// <summary>
    /// The controller must also be the one that ItemMgr lists under ItemId, so a pot that was
    /// removed or replaced there counts as gone.
    /// </summary>
    public bool IsClosed => MergeItemCtrl is { IsAboutToDie: false } ctrl && ItemMgr.Instance.GetItem(ItemId) == ctrl;

    /// <summary>
    /// The start is counted back from the end: an ExpireTime of 10000 gives a start of 6400.
    /// </summary>
    public void ShowUITimer() => m_Content.ShowTimer(this, OffsetAbove(2), ExpireTime - c_LifeSeconds, ExpireTime, CountdownEnd);

    /// <summary>Removes the pot, because its time is over.</summary>
    public void CountdownEnd()
    {
        // If the player is just buying the copy, the server's reply decides.
        if (MergeItemCtrl is { IsAboutToDie: false } ctrl)
        {
            ItemMgr.SendOptimistic(new C_DELETE_COPY_ITEM { ItemId = ItemId });
            ItemMgr.Instance.RemoveItem(ctrl, GameActionType.None, isRelease: true);
        }
    }

    public void UnlockCopy(bool isBought)
    {
        if (MergeItemCtrl is { } pot && ContentItemDef is { } content)
        {
            ItemMgr.Instance.UnlockCopyItem(pot, content, isBought ? GlassPotPayment.Diamonds : GlassPotPayment.Advert);
        }
    }

    public override void SetLoaclPos(Vector3 pos)
    {
        base.SetLoaclPos(pos);
        // The copy is a child of the glass, but the timer is placed by position and has to be told
        // about the move.
        m_Content.Follow(pos);
    }

    public override void CheckClickInteractiveShowUI()
    {
        base.CheckClickInteractiveShowUI();
        if (!ItemDef.TapDouble || ContentItemDef is not { } content)
        {
            return;
        }

        // With CopyAds at 20, a cost of 20 shows the advert button and a cost of 21 the ordinary
        // one.
        bool isFree = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.CopyAds >= content.CopyCost;
        ShowButton(
            "Common/Btn/Unlock",
            new Vector2(0, c_ButtonHeight * GlassPotBounds.Height / 2),
            data =>
            {
                data.IsShowAdInteractiveUI = isFree;
                data.IsShowClickToUseInteractiveUI = !isFree;
            }
        );
    }

    public override void TryClickGeneration(bool isDoubleClick, bool isCanContinue)
    {
        EndClickInteractiveShowUI(false);
        // The kind of tap has to match the item's row: a double tap if TapDouble is set, otherwise
        // a single one.
        if (isDoubleClick == ItemDef.TapDouble && ContentItemDef != null)
        {
            GameEntry.UI.OpenUIForm(UIFormId.GlassPotForm, this);
        }
    }

    protected override void OnItemInit(ItemEntityData data)
    {
        base.OnItemInit(data);
        if (ContentItemDef is not { } content)
        {
            // The pot then stays without copy and timer, and taps don't open the form.
            Log.Error($"不存在配置id为 {Info.GlassPotContentConfigId} 的物品");
            return;
        }

        m_Content.Show(this, content);
        if (!MapMgr.Instance.isFriendMap)
        {
            ShowUITimer();
        }
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_Content.Hide(isShutdown);
        base.OnHide(isShutdown, userData);
    }
}
