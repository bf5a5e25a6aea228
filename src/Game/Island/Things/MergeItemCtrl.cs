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

    public override void ShowEntity(bool isInit, Action<ItemEntity>? onComplete = null)
    {
        if (EntityId != 0)
        {
            return;
        }
        EntityId = GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowItemEntity(GetEntityType(),
            new MergeItemEntityData(EntityId, isInit && MetaTile != null ? MetaTile.Center : Info.Pos)
            {
                Scale = Info.Scale, ItemCtrl = this,
                IsAfterInitPlayGetAnim = !isInit || Info.CreateGameActionType == GameActionType.BackpackTackOut,
                OnShow = entity =>
                {
                    Arrive((MergeItemEntity)entity, isInit);
                    onComplete?.Invoke(entity);
                }
            });
    }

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
        if (!IsAboutToDie && !MapMgr.Instance.isFriendMap)
        {
            IsAboutToDie = true;
            ItemMgr.Instance.AddItemDieTimeInfo(Info.ItemId);
        }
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

    public override bool TryClaimForMerge(ItemCtrl? requestor) =>
        !IsAboutToDie && MergeItemEntity?.IsClickGenerating != true && base.TryClaimForMerge(requestor);

    // It shines when it is there, or when it has reached its tiles.
    private void Arrive(MergeItemEntity entity, bool isInit)
    {
        if (!isInit)
        {
            entity.UIPromptAfterCreationOrUnlocking();
        }
        if (MetaTile is not { } place || Vector3.DistanceSquared(entity.Node.LocalPosition, place.Center) < 1e-10f)
        {
            entity.IsAfterInitPlayAppearAnim = !isInit;
            entity.Node.LocalScale = Vector3.One;
            return;
        }
        entity.IsAfterInitPlayAppearAnim = false;
        entity.IsAfterSwoopingToTilePlayAppearAnim = true;
        entity.IsAfterSwoopingToTilePlayGetAnim = entity.IsAfterInitPlayGetAnim && !isInit && !place.Dead;
        entity.IsAfterInitPlayGetAnim = false;
        if (entity.Node.LocalScale != Vector3.One)
        {
            entity.Node.ScaleTo(1, 0.2f).SetEase(Eases.OutBack);
        }
        entity.BackToMetaTile();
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
