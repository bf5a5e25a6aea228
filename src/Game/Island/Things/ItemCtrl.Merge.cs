/*
 * Finds the items that would merge with a held one, reserves them, and turns them into a plan for
 * the server. CheckForMergePartners fills the partner list for the target tile, or for the current
 * tile if there is no target. Partners stay reserved until they are removed, the list is cleared
 * or the merge is planned. NotifyServerItemMergePrepare then has PlanMerge work out the first step
 * and any chain, marks the inputs as merging, and hands the plan to ItemMgr.
 */
namespace Vantry.Game;

// Who would merge with it where it is held, and the plan of that merge.
public abstract partial class ItemCtrl
{
    /// <summary>
    /// Its members are reserved, so whoever takes one out also has to call ReleaseMergeReservation
    /// on it.
    /// </summary>
    private readonly List<ItemCtrl> m_MergePartners = [];

    // Who has claimed it as a partner.
    private ItemCtrl? m_MergeRequestor;

    public IReadOnlyList<ItemCtrl> MergePartners => m_MergePartners;
    public bool IsReservedForMerge { get; private set; }

    /// <summary>Part of a merge that the server hasn't answered.</summary>
    public bool IsMerging { get; private set; }

    public void SetIsMerging(bool isMerging) => IsMerging = isMerging;
    public void SetMergeRequestor(ItemCtrl? requestor) => m_MergeRequestor = requestor;

    public void CheckForMergePartners()
    {
        if (info.ItemDefMergable && !info.IsLock)
        {
            // Released before the new search, because TryClaimForMerge refuses an item that is
            // still reserved, even for the same requestor.
            ClearMergePartners(false);
            CheckForMergePartners_TileBased();
        }
    }

    /// <summary>With the setting on, things merge only where they are put onto their like.</summary>
    protected virtual void CheckForMergePartners_TileBased()
    {
        // Occupied is checked first, since TrueForAll is also true for an empty list.
        if ((TargetMetaTile ?? MetaTile) is { } target && (!SettingManager.Instance.Cover_MergerSetting
            || target.Occupied && target.GetOccupants().TrueForAll(item => item != this && item.Info.DefId == info.DefId)))
        {
            FindMergePartners(target, info.DefId);
        }
    }

    protected void FindMergePartners(MetaTile target, int itemTypeId) =>
        target.RecursiveFindMergePartners(itemTypeId, m_MergePartners, this);

    /// <summary>Those that would merge lean towards the place.</summary>
    public virtual void AddVisualsToPotentialMergePartners()
    {
        if ((TargetMetaTile ?? MetaTile) is { } target)
        {
            m_MergePartners.ForEach(partner => partner.Entity?.AddVisualsAsAMergePartner(this, target));
        }
        // The item itself counts too: two partners show 3.
        Entity?.ShowMergerNumberUI(m_MergePartners.Count + 1);
    }

    public virtual bool EnoughMergePartners() => IsEnough(m_MergePartners.Count);

    public virtual bool TryClaimForMerge(ItemCtrl? requestor)
    {
        // A missing entity doesn't block the claim; one that is there may refuse it. The requestor
        // is null when a chain is planned.
        if (requestor == this || info.IsLock || IsMerging || IsReservedForMerge || Entity?.TryClaimForMerge(requestor) == false)
        {
            return false;
        }
        m_MergeRequestor = requestor;
        IsReservedForMerge = true;
        return true;
    }

    public void ReleaseMergeReservation()
    {
        if (!IsReservedForMerge)
        {
            Log.Error($" {info} 未被预定");
            return;
        }
        Entity?.AnimComponent.ReformedAnim(0.1f);
        (IsReservedForMerge, m_MergeRequestor) = (false, null);
    }

    /// <summary>One of them is gone; those that are left may be too few.</summary>
    public void RemoveMergePartner(ItemCtrl partner)
    {
        if (m_MergePartners.Remove(partner))
        {
            partner.ReleaseMergeReservation();
        }
        // In merges of three, losing one of two partners leaves one, which is too few, so that one
        // is released as well.
        if (EnoughMergePartners())
        {
            Entity?.ShowMergerNumberUI(m_MergePartners.Count + 1);
        }
        else
        {
            ClearMergePartners(false);
        }
    }

    public void ClearMergePartners(bool isHideHighlight)
    {
        if (m_MergePartners.Count == 0)
        {
            return;
        }
        foreach (var partner in m_MergePartners)
        {
            partner.ReleaseMergeReservation();
            if (isHideHighlight)
            {
                partner.Entity?.HideHighlight(false);
            }
        }
        m_MergePartners.Clear();
        Entity?.AnimComponent.ReformedAnim(0.1f);
        Entity?.HideMergerNumberUI();
    }

    /// <summary>Merges it with its partners: plans everything, shows the start of it, and asks the server.</summary>
    public virtual void NotifyServerItemMergePrepare()
    {
        if (m_MergePartners.Count > 0 && (TargetMetaTile ?? MetaTile) is { } target)
        {
            var plan = PlanMerge(target);
            foreach (var input in plan.Inputs)
            {
                // PlanMerge has given up the reservations, so from here on it is IsMerging that
                // makes TryClaimForMerge refuse these items.
                input.Item.SetIsMerging(true);
            }
            ItemMgr.Instance.PlayItemMergeStartAnim(plan);
            ItemMgr.Instance.NotificationServerPreParams(plan);
        }
    }

    /// <summary>
    /// The item that merges isn't among the partners: 2 of them make a merge of three, 4 a merge of
    /// five.
    /// </summary>
    private static bool IsEnough(int partners) => partners >= (SettingManager.Instance.Five_MergerSetting ? 4 : 2);

    private ItemMergeInfo PlanMerge(MetaTile target)
    {
        var step = new ItemMergeProcessInfo(m_MergePartners[0].Info.ItemDef, m_MergePartners, true);
        var plan = new ItemMergeInfo(target, new ItemMergePartnerInfo(this, step.IsAllUsed)) { MergeProcess = { step } };
        if (SettingManager.Instance.Continuous_MergerSetting && step.Products is [var product, ..]
            && GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(product.ConfigId) is { Mergable: true } row)
        {
            RecursiveFindChainMerge(plan, 0, target, row);
        }
        // The first step is built from this list, so it can't be emptied earlier.
        ClearMergePartners(false);
        return plan;
    }

    // The first product merges on with its like around the place, as long as there are enough.
    private static void RecursiveFindChainMerge(ItemMergeInfo plan, int lastProcessIndex, MetaTile target, DRItemDef row)
    {
        List<ItemCtrl> more = [];
        // Claims what it finds, without a requestor. The product of the step before isn't on the
        // map yet and plays the part of the held item, so the same minimum applies.
        target.RecursiveFindMergePartners(row.ID, more, null);
        if (IsEnough(more.Count))
        {
            // The product is used up by the step added next: with lastProcessIndex 0, the first
            // step's product goes into step 1.
            plan.MergeProcess[lastProcessIndex].Products[0].IsParticipateChainMerge = true;
            plan.MergeProcess.Add(new ItemMergeProcessInfo(row, more, false));
            if (GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(row.CombosObj1) is { HasCombosObj1: true } next)
            {
                RecursiveFindChainMerge(plan, lastProcessIndex + 1, target, next);
            }
        }
        // Runs whether or not there were enough, and after the deeper steps are planned, so the
        // claims don't outlast the planning.
        more.ForEach(static item => item.ReleaseMergeReservation());
    }
}
