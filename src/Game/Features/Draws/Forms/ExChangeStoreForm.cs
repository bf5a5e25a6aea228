namespace Vantry.Game;

/// <summary>The shops for the currencies that draws give. The asked one is shown, or that of the open pool.</summary>
public sealed class ExChangeStoreForm : CoinStoreForm
{
    protected override int Type => StoreId.Draws;

    protected override void OnOpen(object? userData)
    {
        int? shop = userData as int? ?? DrawCardManager.GetPool(DrawCardManager.Instance.CurrentPoolId)?.ShopID;
        SelectedIndex = Math.Max(0, Stores.ToList().FindIndex(store => store.Id == shop));
        base.OnOpen(userData);
        WhileOpen.Subscribe<DrawCardTimeUpdateEntityEventArgs>(_ => ReadStores());
    }
}
