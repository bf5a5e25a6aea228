namespace Vantry.Game;

/// <summary>A shop for the currencies that members earn in their club. Products that are sold out when it opens come last.</summary>
public abstract class ClubStoreForm(int shopType) : CoinStoreForm
{
    // What each store shows, by its id.
    private readonly Dictionary<int, List<ExchangeShopProductInfo>> m_Shown = [];

    protected override int Type => shopType;

    protected override IEnumerable<ExchangeShopInfo> Stores
    {
        get
        {
            foreach (var store in base.Stores)
            {
                var goods = store.ProductInfos.ToLookup(static product => product.CanBuyNum < 1);
                store.ProductInfos = goods[false]
                    .Concat(goods[true].Reverse())
                    .KeepPlaces(m_Shown.GetValueOrDefault(store.Id, []), static product => product.Id);
                m_Shown[store.Id] = store.ProductInfos;
                yield return store;
            }
        }
    }

    protected override void OnOpen(object? userData)
    {
        m_Shown.Clear();
        base.OnOpen(userData);
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ => Close());
    }
}

/// <summary>The club's shop, which takes ribbons.</summary>
public sealed class SocialClubExchangeForm() : ClubStoreForm(StoreId.Club);

/// <summary>The contest's shop, which takes the contest's coins.</summary>
public sealed class ClubCompeteExchangeForm() : ClubStoreForm(StoreId.Contest);
