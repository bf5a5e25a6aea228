namespace Vantry.Game;

/// <summary>Sells a pass, and below it the luxury version.</summary>
public abstract class PassPayForm : UGuiForm
{
    private BPPayItem payItem = null!;
    private BPPayItem payItemUpgrade = null!;

    /// <summary>The products: the pass, the luxury version, and the upgrade from one to the other.</summary>
    protected abstract (int Paid, int Luxury, int PriceDiff) Products { get; }

    /// <summary>Which version of the pass the player owns.</summary>
    protected abstract int Tier { get; }

    /// <summary>The rewards that the pass adds on all levels.</summary>
    protected abstract IEnumerable<CommonRewardInfo> Rewards { get; }

    protected abstract (int Show, IEnumerable<string> Rights) Paid { get; }
    protected abstract (int Show, IEnumerable<string> Rights, List<CommonRewardInfo>? Extras) Luxury { get; }
    protected abstract long EndAt { get; }

    private bool IsOver => EndAt - TimeUtility.GetClientEpochTimestamp() < 1;

    protected override UINode Build()
    {
        var place = new Place(Texts.Get("Function/BattlePass"), Scenery.Parlour) { Close = Close };
        place.Stage.With(new BPPayItem(Theme.Calm, PayHandle).As(out payItem).Put(24, 122), new BPPayItem(Theme.Buy, PayHandle).As(out payItemUpgrade).Put(24, 726));
        return place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var rewards = RewardInfoManager.Merge(Rewards);
        payItem.Init(Products.Paid, Paid.Show, rewards, Paid.Rights, Tier > PassRules.Free);
        payItemUpgrade.Init(Tier == PassRules.Paid ? Products.PriceDiff : Products.Luxury, Luxury.Show, rewards, Luxury.Rights, Tier == PassRules.Luxury, Luxury.Extras);
        WhileOpen.Subscribe<BattlePassUnlockEventArgs>(e => UnlockHandle(e.ProductId));
        Follow<BattlePassUpdateEventArgs>(ShowOffers);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ =>
        {
            if (IsOver)
            {
                Close();
            }
        });
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        payItem.OnClose();
        payItemUpgrade.OnClose();
        base.OnClose(isShutdown, userData);
    }

    private static void PayHandle(int productId) => PaymentManager.Instance.C_PACK_CREATE_ORDER(productId);

    private void ShowOffers()
    {
        if (!IsOver)
        {
            payItem.RefreshStateOrProduct(Products.Paid, Tier > PassRules.Free);
            payItemUpgrade.RefreshStateOrProduct(Tier == PassRules.Paid ? Products.PriceDiff : Products.Luxury, Tier == PassRules.Luxury);
        }
    }

    private void UnlockHandle(int productId)
    {
        var (paid, luxury, priceDiff) = Products;
        if (productId != paid && productId != luxury && productId != priceDiff)
        {
            return;
        }

        ShowOffers();
        // The seal is shown after the player has seen the rewards of the purchase.
        Owned? waiting = null;
        waiting = WhileOpen.EachFrame(() =>
        {
            if (!GameEntry.UI.IsOpenOrLoading(UIFormId.RewardInfoForm))
            {
                waiting!.End();
                (productId == paid ? payItem : payItemUpgrade).Celebrate();
            }
        });
    }
}
