namespace Vantry.Game;

/// <summary>A thing of the merge board. It has its time: taps recharge, others come up around it, and some end.</summary>
public partial class MergeItemCtrl(ItemInfo info) : ItemCtrl(info)
{
    /// <summary>The server knows that its time is over, or that it is sold; only the answer is missing.</summary>
    public bool IsAboutToDie { get; set; }

    /// <summary>A tap is under way.</summary>
    public bool IsClickGenerating { get; set; }

    public override bool IsInASelectableState => !IsAboutToDie && base.IsInASelectableState;
    public override bool IsInADraggableState => !IsAboutToDie && !IsClickGenerating && base.IsInADraggableState;

    public override void ShowEntity(bool isInit, Action<ItemEntity>? onComplete = null)
    {
        if (Entity != null)
        {
            return;
        }
        SetEntity(MapMgr.Instance.Root.Add(new ItemEntity(this)));
        if (isInit)
        {
            Entity!.LocalPosition = MetaTile?.Center ?? Info.Pos;
        }
        else
        {
            Entity!.AppearFrom(Info.Pos);
        }
        onComplete?.Invoke(Entity);
        OnEntityShow?.Invoke();
    }

    /// <summary>Its time is over.</summary>
    public void DebtOfNature()
    {
        if (!IsAboutToDie && !MapMgr.Instance.isFriendMap)
        {
            IsAboutToDie = true;
            ItemMgr.Instance.AddItemDieTimeInfo(Info.ItemId);
        }
    }

    public override void Forget()
    {
        (IsAboutToDie, IsClickGenerating) = (false, false);
        base.Forget();
    }

    public override void NotifyServerItemMove(MetaTile? newMetaTile)
    {
        if (!IsAboutToDie)
        {
            base.NotifyServerItemMove(newMetaTile);
        }
    }

    /// <summary>Moves there if what stands there makes room.</summary>
    public override bool TryOccupyMetaTileByPushingOccupants(MetaTile? metaTile)
    {
        // What is about to end goes back to its place.
        if (IsAboutToDie || !base.TryOccupyMetaTileByPushingOccupants(metaTile))
        {
            return false;
        }
        NotifyServerItemMove(metaTile);
        return true;
    }

    public override bool TryClaimForMerge(ItemCtrl? requestor) => !IsAboutToDie && !IsClickGenerating && base.TryClaimForMerge(requestor);

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        NeedUpdate = true;
    }

    protected override void Clear()
    {
        (IsAboutToDie, IsClickGenerating) = (false, false);
        base.Clear();
    }
}
