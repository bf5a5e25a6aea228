namespace Vantry.Game;

/// <summary>An item on the merge map. With time its taps recharge, it produces others around it, and it may disappear.</summary>
public class MergeItemCtrl(ItemInfo info) : ItemCtrl(info)
{
    /// <summary>Whether the server was asked for something that uses the item up, such as a sale, and hasn't answered yet.</summary>
    public bool IsAboutToDie { get; set; }

    /// <summary>Null while the item isn't shown.</summary>
    public MergeItemEntity? MergeItemEntity => Entity as MergeItemEntity;

    public override Type GetEntityType() =>
        Info.DefCustomFunction switch
        {
            Categories.ElfHouse => typeof(ElfHouseEntity),
            Categories.ConstructionSite => typeof(ConstructionSiteEntity),
            Categories.CaiJiJi or Categories.ZhouWeiJi or Categories.DianJiJi or Categories.TianQiJi => typeof(AutoMachineEntity),
            Categories.TianQiZhaoHuan => typeof(WeatherSummonEntity),
            Categories.AdChest or Categories.JadeChest or Categories.OptionalChest => typeof(TreasureChestEntity),
            Categories.SubscribeCard => typeof(SubscribeCardEntity),
            Categories.GlassPot => typeof(GlassPotEntity),
            Categories.StageKey => typeof(StageKeyEntity),
            Categories.MiniGame => typeof(MiniGameEntity),
            Categories.ZhenZhu_Overflow or Categories.SongMu_Overflow => typeof(CurrencyOverflowEntity),
            _ => typeof(MergeItemEntity),
        };

    public override void Update(int now)
    {
        // Items that aren't shown or take part in a merge aren't updated.
        if (MergeItemEntity is not { } entity || IsMerging)
        {
            return;
        }

        int readyTime = entity.m_NextAddClickNumTime;
        if (readyTime > 0 && now >= readyTime)
        {
            entity.m_NextAddClickNumTime = 0;
            entity.AddClickableNum(now - readyTime);
        }

        if (entity.m_NextNearbyGenerationTime > 0 && now >= entity.m_NextNearbyGenerationTime)
        {
            entity.TryNearbyGeneration();
        }

        if (Info.TimeToDie > 0 && now >= Info.TimeToDie)
        {
            DebtOfNature();
        }
    }

    /// <summary>Removes the item, because its time is over.</summary>
    public void DebtOfNature()
    {
        if (!MapMgr.Instance.isFriendMap && TryUseUp())
        {
            ItemMgr.Instance.AddItemDieTimeInfo(Info.ItemId);
        }
    }

    /// <summary>Reserves the item for a request that uses it up. Returns false if there is such a request already.</summary>
    internal bool TryUseUp()
    {
        bool isLeft = !IsAboutToDie;
        IsAboutToDie = true;
        return isLeft;
    }

    public override void ResetPending()
    {
        IsAboutToDie = false;
        MergeItemEntity?.IsClickGenerating = false;
        base.ResetPending();
    }

    public override void NotifyServerItemMove(MetaTile? newMetaTile)
    {
        if (!IsAboutToDie)
        {
            base.NotifyServerItemMove(newMetaTile);
        }
    }

    // An item that is about to be used up returns to its place.
    public override bool TryOccupyMetaTileByPushingOccupants(MetaTile? metaTile) =>
        !IsAboutToDie && base.TryOccupyMetaTileByPushingOccupants(metaTile);

    public override bool TryClaimForMerge(BoardItem? requestor) =>
        !IsAboutToDie && MergeItemEntity?.IsClickGenerating != true && base.TryClaimForMerge(requestor);

    protected override bool PlaysWonEffect(bool isInit) => !isInit || Info.CreateGameActionType == GameActionType.BackpackTackOut;

    protected override void OnSeen(BoardItemEntity entity, bool isInit)
    {
        if (!isInit)
        {
            ((MergeItemEntity)entity).UIPromptAfterCreationOrUnlocking();
        }

        base.OnSeen(entity, isInit);
    }

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        NeedUpdate = true;
    }

    protected override void Clear()
    {
        IsAboutToDie = false;
        base.Clear();
    }
}
