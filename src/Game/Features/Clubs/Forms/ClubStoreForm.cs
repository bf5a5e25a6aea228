namespace Vantry.Game;

/// <summary>A shop for the currencies that members earn in their club. Sold-out products come last.</summary>
public abstract class ClubStoreForm(int shopType) : CoinStoreForm
{
    protected override int Type => shopType;

    protected override IEnumerable<ExchangeShopInfo> Stores
    {
        get
        {
            foreach (var store in base.Stores)
            {
                var goods = store.ProductInfos.ToLookup(static product => product.CanBuyNum < 1);
                store.ProductInfos = [.. goods[false], .. goods[true].Reverse()];
                yield return store;
            }
        }
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ => Close());
    }
}

/// <summary>The club's shop, which takes ribbons.</summary>
public sealed class SocialClubExchangeForm() : ClubStoreForm(StoreId.Club);

/// <summary>The contest's shop, which takes the contest's coins.</summary>
public sealed class ClubCompeteExchangeForm() : ClubStoreForm(StoreId.Contest);
