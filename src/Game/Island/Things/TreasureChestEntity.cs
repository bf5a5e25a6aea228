namespace Vantry.Game;

/// <summary>What the form is told that shows an advert for something.</summary>
/// <param name="CloseFormAction">Hears whether the advert was watched.</param>
public readonly record struct AdChestFormParam(TreasureChestEntity? TreasureChestEntity, FlotageEntity? FlotageEntity = null, Action<bool>? CloseFormAction = null);

/// <summary>A chest that is opened for diamonds, an advert, or with a choice.</summary>
public sealed class TreasureChestEntity : MergeItemEntity
{
    private static readonly Vector3 s_StartScale = new(0.3f);

    // Its request is on its way.
    private bool m_IsOpening;

    public override void CheckClickInteractiveShowUI()
    {
        base.CheckClickInteractiveShowUI();
        if (!MapMgr.Instance.isFriendMap && ItemDef.TapDouble)
        {
            ShowButton("Common/Btn/Use", OffsetAbove(1.2f), static data => data.IsShowClickToUseInteractiveUI = true);
        }
    }

    public override void UseItem()
    {
        if (m_IsOpening)
        {
            return;
        }
        if (ItemDef.IsAdChest)
        {
            GameEntry.UI.OpenUIForm(UIFormId.AdChestForm, new AdChestFormParam(this));
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.TreasureChestForm, this);
        }
    }

    /// <summary>Asks for these of its rewards; new things come out of it.</summary>
    public void NotifyServerOpenChest(IEnumerable<int> rewards)
    {
        ItemMgr.Instance.SetChestRewardForm();
        m_IsOpening = true;
        ItemMgr.Instance.OpenChest(ItemId, rewards, new OperationResourceParams
        {
            ItemStartPos = Node.LocalPosition, ItemStartScale = s_StartScale, UnoccupiedItemSearchAnchor = Ctrl?.MetaTile
        }, () => m_IsOpening = false);
        GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(2));
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_IsOpening = false;
        base.OnHide(isShutdown, userData);
    }
}
