namespace Vantry.Game;

/// <summary>A thing of the merge board. It has its time: taps recharge, others come up around it, and some end.</summary>
public class MergeItemCtrl(ItemInfo info) : ItemCtrl(info)
{
    /// <summary>The server knows that its time is over, or that it is sold; only the answer is missing.</summary>
    public bool IsAboutToDie { get; set; }

    /// <summary>None while it isn't seen.</summary>
    public MergeItemEntity? MergeItemEntity => Entity as MergeItemEntity;

    public override Type GetEntityType() => Info.DefCustomFunction switch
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
        _ => typeof(MergeItemEntity)
    };

    public override void Update(int now)
    {
        // What isn't seen has no time, and what merges has none left.
        if (MergeItemEntity is not { } entity || IsMerging)
        {
            return;
        }
        if (entity.m_NextAddClickNumTime is > 0 and var ready && now >= ready)
        {
            entity.m_NextAddClickNumTime = 0;
            entity.AddClickableNum(now - ready);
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

    /// <summary>Its time is over.</summary>
    public void DebtOfNature()
    {
        if (!MapMgr.Instance.isFriendMap && TryUseUp())
        {
            ItemMgr.Instance.AddItemDieTimeInfo(Info.ItemId);
        }
    }

    /// <summary>It ends with what the server is asked now. Until that has answered, nothing else can be done with it.</summary>
    public bool TryUseUp()
    {
        bool isLeft = !IsAboutToDie;
        IsAboutToDie = true;
        return isLeft;
    }

    public override void Forget()
    {
        IsAboutToDie = false;
        MergeItemEntity?.IsClickGenerating = false;
        base.Forget();
    }

    public override void NotifyServerItemMove(MetaTile? newMetaTile)
    {
        if (!IsAboutToDie)
        {
            base.NotifyServerItemMove(newMetaTile);
        }
    }

    // What is about to end goes back to its place.
    public override bool TryOccupyMetaTileByPushingOccupants(MetaTile? metaTile) =>
        !IsAboutToDie && base.TryOccupyMetaTileByPushingOccupants(metaTile);

    public override bool TryClaimForMerge(BoardItem? requestor) =>
        !IsAboutToDie && MergeItemEntity?.IsClickGenerating != true && base.TryClaimForMerge(requestor);

    protected override bool IsWon(bool isInit) => !isInit || Info.CreateGameActionType == GameActionType.BackpackTackOut;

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
