/*
 * Runs the queue of a building that makes goods: it starts, collects and speeds up batches and
 * marks them finished as time passes. Starting and collecting check what can be checked locally
 * and then send a request. BuildingMgr applies the answer to ProductInfo and calls back here, and
 * the controller fires events for the forms. IsReaping on a batch and m_IsReapingAll on the
 * building keep a second collection from going out while one is under way.
 */
using HomeBuild;

namespace Vantry.Game;

/// <summary>A building that makes goods, one batch after the other.</summary>
public sealed class ProductBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    /// <summary>
    /// Held from the request until OnReapAllProduct, since a collection of all batches has no
    /// single batch to keep the callback.
    /// </summary>
    private Action<List<CommonRewardInfo>, int>? m_OnReapAll;
    private bool m_IsReapingAll;

    public ProductBuildingInfo ProductInfo => (ProductBuildingInfo)BuildInfo;
    public ProductBuildItemEntity? ProductEntity => BuildEntity as ProductBuildItemEntity;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.ProductForm, this);

    public override void SetBuildInfo(BuildingInfo info)
    {
        base.SetBuildInfo(info);
        // The new record brings its own batches, so the lock of an earlier collection must not
        // stay on.
        m_IsReapingAll = false;
        OnChanged(ProductBuildUpdateEventArgs.Retimed);
        UpdateBuildWorkStatus();
        ProductEntity?.RefreshProductBubbleUI();
    }

    /// <summary>Starts a batch.</summary>
    public void Production(int formulaConfigId, Action? onFailure = null)
    {
        if (!ProductInfo.Formulas.ContainsKey(formulaConfigId))
        {
            Log.Error($"ProductBuildCtrl.Production方法报错， 产物{formulaConfigId}未解锁配方");
            return;
        }

        // Two things must meet: no place left and at least one finished batch. With 3 places and 3
        // batches, one finished batch is enough for the message.
        if (
            ProductInfo.ProductQueue.Count >= ProductInfo.ProductQueueCount
            && ProductInfo.ProductQueue.Values.Any(static batch => batch.IsComplete)
        )
        {
            // All places hold finished batches, so waiting won't free one.
            TipsForm.ShowMessage(Texts.Get("UI/Overview/TakeFirst"));
            onFailure?.Invoke();
            return;
        }

        BuildingMgr.Instance.Claim<S_HOME_BUILD_PRODUCT>(
            new C_HOME_BUILD_PRODUCT { BuildItemId = Info.ItemId, MakeConfigId = formulaConfigId },
            BuildingMgr.Instance.OnHOME_BUILD_PRODUCT,
            onFailure
        );
    }

    /// <summary>Collects one finished batch.</summary>
    public void ReapProduct(int key, Action<List<CommonRewardInfo>>? onReap)
    {
        if (!ProductInfo.ProductQueue.TryGetValue(key, out var batch))
        {
            Log.Error($"ProductBuildCtrl.ReapProduct方法报错， 不存在key为{key}的生产队列");
        }
        else if (batch.IsReaping || m_IsReapingAll)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/BeingPicked"));
        }
        else if (HasSpaceFor(batch))
        {
            // Stored before the request goes out, so it is there when OnReapProduct runs. The
            // result of the claim becomes the lock and a failure lifts it; after a success the
            // batch leaves the queue.
            batch.OnReap = onReap;
            batch.IsReaping = ClaimProducts(key, () => batch.IsReaping = false);
        }
    }

    /// <summary>Collects all finished batches.</summary>
    public void ReapAllProduct(Action<List<CommonRewardInfo>, int>? onReapAll)
    {
        // Batches with a request of their own under way are left out, so they don't count towards
        // the space needed.
        ProductQueueItem[] done =
        [
            .. ProductInfo.ProductQueue.Values.Where(static batch => batch is { IsComplete: true, IsReaping: false }),
        ];
        if (m_IsReapingAll)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/BeingPicked"));
        }
        else if (done.Sum(static batch => batch.ProductNum) <= 0)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NothingReady"));
        }
        else if (HasSpaceFor(done))
        {
            m_OnReapAll = onReapAll;
            // Key 0 asks for all finished batches instead of a single one.
            m_IsReapingAll = ClaimProducts(0, () => m_IsReapingAll = false);
        }
    }

    /// <summary>Buys one more place for a batch.</summary>
    public void UnlockProductQueue(Action? onFailure = null) =>
        BuildingMgr.Instance.Claim<S_HOME_UNLOCK_PRODUCT_QUEUE>(
            new C_HOME_UNLOCK_PRODUCT_QUEUE { BuildItemId = Info.ItemId },
            BuildingMgr.Instance.OnHOME_UNLOCK_PRODUCT_QUEUE,
            onFailure
        );

    /// <summary>Lets the player choose by how much a batch is sped up. The first time, a guide shows it and it is free.</summary>
    public void SpeedUp(int key)
    {
        if (!ProductInfo.ProductQueue.TryGetValue(key, out var batch))
        {
            Log.Error($"ProductBuildCtrl.SpeedUp()报错，{Info}不存在key为{key}的生产队列");
            return;
        }

        if (batch.IsComplete)
        {
            Log.Error($"key为{key}的生产队列已经生成完成，不需要加速");
            return;
        }

        // Holds only for this one house and while its guide step applies. The form then gets a
        // guide callback, and the speed-up is sent with the flag.
        bool isGuide = BuildDef.BuildID == HouseId.Patch && GuideManager.Instance.JustCheckGuide(GuideID.BuildGuide_HuaPu8) != GuideID.None;
        GameEntry.UI.OpenUIForm(
            UIFormId.SpeedUpTimeUsageForm,
            new SpeedUpTimeUsageFormParam(
                batch.EndTime,
                isGuide ? static () => GuideManager.Instance.CheckGuideAfterCurrent(GuideID.BuildGuide_HuaPu8) : null,
                seconds => OperateMgr.UseSpeedUp_Product(seconds, Info.ItemId, key, isGuide)
            )
        );
    }

    // These handle the server's answers. The building's record is already updated.
    public void OnProduction()
    {
        OnChanged(ProductBuildUpdateEventArgs.Started);
        UpdateBuildWorkStatus();
    }

    /// <param name="batch">The collected batch; null if it was already gone.</param>
    public void OnReapProduct(ProductQueueItem? batch, List<CommonRewardInfo> products)
    {
        // The callback runs before the events. If the batch was already gone there is no callback,
        // but the events still go out, so the forms redraw.
        batch?.OnReap?.Invoke(products);
        OnReaped(ProductBuildUpdateEventArgs.Reaped, products);
    }

    /// <param name="count">How many items an activity dropped as well.</param>
    public void OnReapAllProduct(List<CommonRewardInfo> products, int count)
    {
        // Lock and callback are cleared before the callback runs, so it may start another
        // collection without its new callback being wiped afterwards.
        m_IsReapingAll = false;
        var onReapAll = m_OnReapAll;
        m_OnReapAll = null;
        onReapAll?.Invoke(products, count);
        OnReaped(ProductBuildUpdateEventArgs.ReapedAll, products);
    }

    public void OnUnlockProductQueue() => OnChanged(ProductBuildUpdateEventArgs.Enlarged);

    /// <summary>Called when the duration of the batches has changed.</summary>
    public void UpdateProductQueue() => OnChanged(ProductBuildUpdateEventArgs.Retimed);

    public override void OnBuildLevelUp(int level)
    {
        base.OnBuildLevelUp(level);
        ProductInfo.RefreshFormula();
    }

    /// <summary>Sets whether the building works, which it does while anything is being made.</summary>
    public void UpdateBuildWorkStatus()
    {
        // The red dot is refreshed at each call, the entity only when the state turns over. With
        // two batches, the end of the first leaves the building working and the end of the second
        // stops it.
        RefreshWorkInBuildElfRedDot();
        bool isWorking = ProductInfo.ProductQueue.Values.Any(static batch => !batch.IsComplete);
        if (isWorking != IsBuildWorking)
        {
            IsBuildWorking = isWorking;
            ProductEntity?.UpdateWorkStatus();
        }
    }

    protected override void Init(bool notNew)
    {
        base.Init(notNew);
        NeedUpdate = true;
        UpdateBuildWorkStatus();
    }

    protected override void Clear()
    {
        // Drops what a pending collection left behind, so its callback isn't kept beyond this
        // building's use.
        m_IsReapingAll = false;
        m_OnReapAll = null;
        base.Clear();
    }

    protected override void BuildUpdate(int now)
    {
        foreach (var batch in ProductInfo.ProductQueue.Values)
        {
            // The flag turns true at the first update with now at or past EndTime, so the event is
            // fired once for a batch. It is set before the calls below because
            // UpdateBuildWorkStatus reads it. Handlers run inside this loop, so they must not add
            // batches to the queue.
            if (!batch.IsComplete && batch.EndTime <= now)
            {
                batch.IsComplete = true;
                ProductEntity?.RefreshProductBubbleUI();
                GameEntry.Event.Fire(this, ProductBuildProductionCompletionEventArgs.Create(this, batch));
                UpdateBuildWorkStatus();
            }
        }
    }

    private static bool HasSpaceFor(params ReadOnlySpan<ProductQueueItem> batches)
    {
        int count = 0;
        foreach (var batch in batches)
        {
            // Only a known item with TakeUpSpace false counts as 0; an unknown one takes up room.
            // Batches of 3 and 2, the second of such an item, need 3, which still fits a surplus
            // of 3. Without a warehouse the surplus is 0.
            count += GameEntry.ConfigTable.Tables.DTHomeItemDef.GetOrDefault(batch.ConfigId) is { TakeUpSpace: false }
                ? 0
                : batch.ProductNum;
        }

        if (count > (BuildingMgr.Instance.WarehouseInfo?.SurplusCapacity ?? 0))
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.WarehouseFull);
            return false;
        }

        return true;
    }

    /// <summary>
    /// The callers store the result as their lock, so it must be true only when a request is under
    /// way.
    /// </summary>
    private bool ClaimProducts(int key, Action onFailure) =>
        BuildingMgr.Instance.Claim<S_HOME_GET_PRODUCT>(
            new C_HOME_GET_PRODUCT { BuildItemId = Info.ItemId, Key = key },
            BuildingMgr.Instance.OnHOME_GET_PRODUCT,
            onFailure
        );

    private void OnReaped(int action, List<CommonRewardInfo> products)
    {
        OnChanged(action);
        GameEntry.Event.Fire(this, ProductBuildReapEventArgs.Create(this, products));
        ProductEntity?.RefreshProductBubbleUI();
    }

    /// <summary>
    /// The action tells listeners what happened, such as Started or Reaped. The unfolded recipe
    /// list in the overview redraws on any of them.
    /// </summary>
    private void OnChanged(int action) => GameEntry.Event.Fire(this, ProductBuildUpdateEventArgs.Create(this, action));
}
