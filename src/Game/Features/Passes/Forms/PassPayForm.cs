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

    protected abstract (int Show, IEnumerable<string> Rights) PaidOffer { get; }
    protected abstract (int Show, IEnumerable<string> Rights, List<CommonRewardInfo>? Extras) LuxuryOffer { get; }
    protected abstract long EndAt { get; }

    private bool IsExpired => EndAt - TimeUtility.GetClientEpochTimestamp() < 1;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/BattlePass"), Scenery.Parlour) { Close = Close };
        page.Scene.With(
            new BPPayItem(Theme.Calm, PayHandle).As(out payItem).FromTopLeft(24, 122),
            new BPPayItem(Theme.Buy, PayHandle).As(out payItemUpgrade).FromTopLeft(24, 726)
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var rewards = RewardInfoManager.Merge(Rewards);
        payItem.Init(Products.Paid, PaidOffer.Show, rewards, PaidOffer.Rights, Tier > PassRules.Free);
        payItemUpgrade.Init(
            Tier == PassRules.Paid ? Products.PriceDiff : Products.Luxury,
            LuxuryOffer.Show,
            rewards,
            LuxuryOffer.Rights,
            Tier == PassRules.Luxury,
            LuxuryOffer.Extras
        );
        WhileOpen.Subscribe<BattlePassUnlockEventArgs>(e => UnlockHandle(e.ProductId));
        Follow<BattlePassUpdateEventArgs>(ShowOffers);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ =>
        {
            if (IsExpired)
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
        if (!IsExpired)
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
