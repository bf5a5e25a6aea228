namespace Vantry.Game;

/// <summary>The shops for the currencies that draws give. The shop of the open pool comes first.</summary>
public sealed class ExChangeStoreForm : CoinStoreForm
{
    protected override int Type => StoreId.Draws;

    protected override void OnOpen(object? userData)
    {
        Chosen = Math.Max(0, Stores.ToList().FindIndex(static store => store.Id == DrawCardManager.GetPool(DrawCardManager.Instance.CurrentPoolId)?.ShopID));
        base.OnOpen(userData);
        WhileOpen.Subscribe<DrawCardTimeUpdateEntityEventArgs>(_ => Renew());
    }
}
