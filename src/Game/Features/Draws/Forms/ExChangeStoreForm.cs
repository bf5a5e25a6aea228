namespace Vantry.Game;

/// <summary>Stores for what draws leave behind: enough of it, and the player chooses. That of the open pool comes first.</summary>
public sealed class ExChangeStoreForm : CoinStoreForm
{
    /// <summary>Of these stores among all that exchange.</summary>
    public const int StoreType = 1;

    protected override int Type => StoreType;

    protected override void OnOpen(object? userData)
    {
        Chosen = Math.Max(0, Stores.ToList().FindIndex(static store => store.Id == DrawCardManager.GetPool(DrawCardManager.Instance.CurrentPoolId)?.ShopID));
        base.OnOpen(userData);
        WhileOpen.Subscribe<DrawCardTimeUpdateEntityEventArgs>(_ => Renew());
    }
}
