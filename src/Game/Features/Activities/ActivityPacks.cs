namespace Vantry.Game;

/// <summary>What an activity sells besides. Each pack for an advert has a mark below "Shop" while it can be had.</summary>
public sealed class ActivityPacks(ActivityBase activity, CurrencyShopType shop)
{
    // The server's day begins when its clock says so.
    private const float c_ClocksApart = 2;

    public List<SeverShopData> packList { get; private set; } = [];

    public void Init(Scope scope)
    {
        scope.Subscribe<RefreshShopItemEventArgs>(e => Show([.. packList.Select(pack => pack.Id == e.ProductId ? pack with { BuyCount = e.BuyCount } : pack)]));
        scope.Subscribe<GameTimerNewDayEventArgs>(_ => scope.Delay(c_ClocksApart, () =>
        {
            if (activity.IsUnlock)
            {
                activity.Refresh();
            }
        }));
    }

    /// <summary>As the server tells them. Whoever shows them hears what has changed.</summary>
    public void Read(IEnumerable<(int Id, int BuyCount)> packs)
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
            activity.RedDot?.GetOrAddChild("Shop").AsNews().GetOrAddChild($"{pack.Id}").ChangeValue(pack.Left > 0 ? 1 : 0);
        }
    }

    public void ShopCallBuyPack(int productId, int quantity) => ShopManager.Instance.C_PRODUCT_BUY(shop, productId, quantity);

    private void Show(List<SeverShopData> packs)
    {
        packList = packs;
        CheckShopRedDot();
    }
}
