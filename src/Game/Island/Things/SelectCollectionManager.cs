using MergeItem;

namespace Vantry.Game;

/// <summary>The kind of item that elves harvest first. The player needs a right to choose one.</summary>
public sealed class SelectCollectionManager : MonoSingLeton<SelectCollectionManager>
{
    private static readonly (RightsType, int) s_Right = (RightsType.FocusHarvest, 0);

    /// <summary>The id of the kind; 0 for none.</summary>
    public int FOCUS_ConfigId { get; private set; }

    /// <summary>1 while elves harvest this kind first.</summary>
    public int FOCUS_Status { get; private set; }

    /// <summary>The items that are chosen in the open form.</summary>
    public List<ItemCtrl> CurrentSelectItemInfoLists { get; set; } = [];

    /// <summary>Whether elves should be sent to this kind now.</summary>
    public bool NeedDispatch => MapMgr.Instance is { isFriendMap: false, IsInGardenMap: true } && FOCUS_Status == 1 && FOCUS_ConfigId > 0;

    public static bool HasRight => UserDataManager.Instance.GetRightsInfoIsUnLock(s_Right);

    public override void Init()
    {
        Scope.Subscribe<RemoveItemDefEventArgs>(OnRemoveItem);
        Scope.Subscribe<RightsUpdateEventArgs>(OnRightsUpdate);
    }

    public void C_FOCUS_ITEM_GET_MASTER() =>
        Scope.Ask(
            new C_FOCUS_ITEM_GET_MASTER(),
            (S_FOCUS_ITEM_GET_MASTER reply) =>
            {
                FOCUS_ConfigId = reply.ConfigId;
                FOCUS_Status = reply.Status;
            }
        );

    public void C_FOCUS_ITEM_SET_MASTER(int id, int m_status) =>
        Scope.Ask(
            new C_FOCUS_ITEM_SET_MASTER { ConfigId = id, Status = m_status },
            (S_FOCUS_ITEM_SET_MASTER reply) =>
            {
                FOCUS_ConfigId = reply.ConfigId;
                FOCUS_Status = reply.Status;
                GameEntry.Event.Fire(this, FocusHarvestUpdateEeventArgs.Create());
                if (NeedDispatch)
                {
                    ElfMgr.Instance.TrySelectCollectionTargetToWorkByAllElf(false);
                }
                else
                {
                    ElfMgr.Instance.TryStopDispatchByAllElf();
                }
            }
        );

    private void OnRightsUpdate(RightsUpdateEventArgs e)
    {
        if (e.RightsType != RightsType.FocusHarvest)
        {
            return;
        }

        if (e.RightsInfo?.Status == 1)
        {
            C_FOCUS_ITEM_GET_MASTER();
        }
        else
        {
            FOCUS_Status = 0;
        }
    }

    // The choice ends with the last item of the kind.
    private void OnRemoveItem(RemoveItemDefEventArgs e)
    {
        if (e.ConfigId != FOCUS_ConfigId || FOCUS_ConfigId == 0 || !HasRight || MapMgr.Instance.isFriendMap)
        {
            return;
        }

        if (
            ItemMgr
                .Instance.GetItems(e.ConfigId)
                ?.Exists(item => item.ItemId != e.ItemId && item.Info is { CanHarvest: true, MapId: Map.Island }) != true
        )
        {
            C_FOCUS_ITEM_SET_MASTER(0, 0);
        }
    }
}
