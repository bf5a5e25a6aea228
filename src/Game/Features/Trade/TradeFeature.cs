namespace Vantry.Game;

internal sealed class TradeFeature : Feature
{
    public TradeFeature()
    {
        AtLogin(nameof(SocialTradeMgr), static done => SocialTradeMgr.Instance.Initialization(done));
        Runs(static () => new SocialTradeActivity());
        RoleMgr.Trade = static () => SocialTradeMgr.Instance;
        Opens(UIFormId.SocialTradeForm, OpenStall);
    }

    // Before it buys, it only looks.
    private static bool OpenStall(object? data, Action<UIFormId, object?> open)
    {
        var trade = SocialTradeMgr.Instance;
        if (!trade.isOpen)
        {
            TipsForm.ShowMessage(Texts.Say("集市收摊了"));
            return false;
        }
        if (trade.isInPreview)
        {
            open(UIFormId.SocialTradePreviewForm, null);
            return true;
        }
        trade.C_ACTIVITY_SOCIAL_MERCHANT_INFO(0, () =>
        {
            open(UIFormId.SocialTradeForm, data);
            trade.C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(static () => { });
        });
        return true;
    }
}
