using Home;
using HomeBuild;

namespace Vantry.Game;

/// <summary>A house where things are made, one batch after the other.</summary>
public sealed class ProductBuildItemCtrl(ItemInfo info) : BuildItemCtrl(info)
{
    public ProductBuildingInfo ProductInfo => (ProductBuildingInfo)BuildInfo;
    public ProductBuildItemEntity? ProductEntity => BuildEntity as ProductBuildItemEntity;

    public override void OpenBuildForm() => GameEntry.UI.OpenUIForm(UIFormId.ProductForm, this);

    /// <summary>Begins a batch.</summary>
    public void Production(int configId, Action? onFailure = null)
    {
    }

    /// <summary>Takes one batch that is done.</summary>
    public void ReapProduct(int key, Action<List<CommonRewardInfo>>? onReap)
    {
    }

    public void ReapAllProduct(Action<List<CommonRewardInfo>, int>? onReapAll)
    {
    }

    public void UnlockProductQueue(Action? onFailure = null)
    {
    }

    public void SpeedUp(int key, bool isGuide)
    {
    }

    // What the server answered. The record knows it already.
    public void OnProduction(HOME_ITEM_PRODUCT_QUEUE server) => Tell(ProductBuildUpdateEventArgs.Started);

    public void OnReapProduct(ProductQueueItem? batch, List<CommonRewardInfo> products) => Tell(ProductBuildUpdateEventArgs.Reaped);

    /// <param name="count">What an activity dropped beside them.</param>
    public void OnReapAllProduct(IReadOnlyList<int> keys, List<CommonRewardInfo> products, int count) => Tell(ProductBuildUpdateEventArgs.ReapedAll);

    public void OnUnlockProductQueue(int count) => Tell(ProductBuildUpdateEventArgs.Enlarged);

    /// <summary>Batches take another time than before.</summary>
    public void UpdateProductQueue(IEnumerable<HOME_ITEM_PRODUCT_QUEUE> servers) => Tell(ProductBuildUpdateEventArgs.Retimed);

    public void OnSpeedUp(int key, IEnumerable<HOME_ITEM_PRODUCT_QUEUE> servers) => UpdateProductQueue(servers);

    public override void OnChangeWorkElf(S_HOME_BUILD_SET_ELF reply)
    {
        base.OnChangeWorkElf(reply);
        UpdateProductQueue(reply.ProductQueue);
    }

    public override void OnBuildLevelUp(int level)
    {
        base.OnBuildLevelUp(level);
        ProductInfo.RefreshFormula();
    }

    private void Tell(int action) => GameEntry.Event.Fire(this, ProductBuildUpdateEventArgs.Create(this, action));
}
