namespace Vantry.Game;

/// <summary>What the form needs that opens something for an advert.</summary>
/// <param name="CloseFormAction">Called when the form closes, with whether the advert was watched.</param>
public readonly record struct AdChestFormParam(
    TreasureChestEntity? TreasureChestEntity,
    FlotageEntity? FlotageEntity = null,
    Action<bool>? CloseFormAction = null
);

/// <summary>A chest that is opened for diamonds or an advert, or whose rewards the player can choose.</summary>
public sealed class TreasureChestEntity : MergeItemEntity
{
    private static readonly Vector3 s_StartScale = new(0.3f);

    // Whether the server hasn't answered the request yet.
    private bool m_IsOpening;

    public override void CheckClickInteractiveShowUI()
    {
        base.CheckClickInteractiveShowUI();
        if (ItemDef.TapDouble)
        {
            ShowButton("Common/Btn/Use", OffsetAbove(1.2f), static data => data.IsShowClickToUseInteractiveUI = true);
        }
    }

    public override void UseItem()
    {
        if (m_IsOpening || !EnsureCanUseUp())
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

    /// <summary>Asks the server for some of the rewards. New items appear from the chest.</summary>
    public void NotifyServerOpenChest(IEnumerable<int> rewards)
    {
        m_IsOpening = true;
        ItemMgr.Instance.OpenChest(
            ItemId,
            rewards,
            new OperationResourceParams
            {
                ItemStartPos = Node.LocalPosition,
                ItemStartScale = s_StartScale,
                UnoccupiedItemSearchAnchor = Ctrl?.MetaTile,
            },
            () => m_IsOpening = false,
            ItemDef.TreasureChestInfo is { Price: > 0 } ? ProtoCheckType.None : ProtoCheckType.Retry
        );

        GameEntry.Event.Fire(this, SetInfoBarPanelStateEventArgs.Create(InfoBarState.Hidden));
    }

    protected override void OnHide(bool isShutdown, object? userData)
    {
        m_IsOpening = false;
        base.OnHide(isShutdown, userData);
    }
}
