namespace Vantry.Game;

/// <summary>The shops for the currencies that draws give. The shop of the open pool comes first.</summary>
public sealed class ExChangeStoreForm : CoinStoreForm
{
    /// <summary>The type that these shops have in the tables.</summary>
    public const int StoreType = 1;

    protected override int Type => StoreType;

    protected override void OnOpen(object? userData)
    {
        Chosen = Math.Max(0, Stores.ToList().FindIndex(static store => store.Id == DrawCardManager.GetPool(DrawCardManager.Instance.CurrentPoolId)?.ShopID));
        base.OnOpen(userData);
        WhileOpen.Subscribe<DrawCardTimeUpdateEntityEventArgs>(_ => Renew());
    }
}
