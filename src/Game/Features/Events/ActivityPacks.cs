namespace Vantry.Game;

/// <summary>The packs that an activity sells. A pack that costs an advert has a red dot below "Shop" while it is available.</summary>
public sealed class ActivityPacks(ActivityBase activity, CurrencyShopType shop)
{
    public List<SeverShopData> packList { get; private set; } = [];

    public void Init(Scope scope) =>
        scope.Subscribe<RefreshShopItemEventArgs>(e =>
            Show([.. packList.Select(pack => pack.Id == e.ProductId ? pack with { BuyCount = e.BuyCount } : pack)])
        );

    /// <summary>Takes over the packs from the server, and fires an event for each one whose count has changed.</summary>
    public void UpdatePacks(IEnumerable<(int Id, int BuyCount)> packs)
    {
        var before = packList.ToDictionary(static pack => pack.Id, static pack => pack.BuyCount);
        packList = [.. packs.Select(static pack => new SeverShopData(pack.Id, pack.BuyCount))];
        foreach (var pack in packList.Where(pack => before.TryGetValue(pack.Id, out int count) && count != pack.BuyCount))
        {
            GameEntry.Event.Fire(this, RefreshShopItemEventArgs.Create(pack.Id, pack.BuyCount));
        }
    }

    public void CheckShopRedDot()
    {
        foreach (var pack in packList.Where(static pack => pack.IsForAdvert))
        {
            activity.RedDot?.GetOrAddChild("Shop").GetOrAddChild($"{pack.Id}").ChangeValue(pack.Left > 0 ? 1 : 0);
        }
    }

    public void ShopCallBuyPack(int productId, int quantity) => ShopManager.Instance.C_PRODUCT_BUY(shop, productId, quantity);

    private void Show(List<SeverShopData> packs)
    {
        packList = packs;
        CheckShopRedDot();
    }
}
