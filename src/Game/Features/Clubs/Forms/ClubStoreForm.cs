namespace Vantry.Game;

/// <summary>A stall that takes what members earn in their club. What is sold out stands last.</summary>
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

/// <summary>The club's stall, for ribbons.</summary>
public sealed class SocialClubExchangeForm() : ClubStoreForm(2);

/// <summary>The contest's stall, for its coins.</summary>
public sealed class ClubCompeteExchangeForm() : ClubStoreForm(3);
