/*
 * Connects the market to the rest of the game: its loading at login, its activity, its trade and
 * level providers, and the opener of the stall form. OpenStall checks the market first, then picks
 * the preview or asks the server for the stall.
 */
namespace Vantry.Game;

internal sealed class TradeFeature : Feature
{
    public TradeFeature()
    {
        OnLogin(nameof(SocialTradeMgr), static done => SocialTradeMgr.Instance.Initialization(done));
        AddActivity(static () => new SocialTradeActivity());
        RoleMgr.GetTrade = static () => SocialTradeMgr.Instance;
        // Reports level 0 while the manager doesn't exist.
        AnalyticsSuperProperties.SocialLevel = static () => SocialTradeMgr.HasInstance ? SocialTradeMgr.Instance.Level : 0;
        AddFormOpener(UIFormId.SocialTradeForm, OpenStall);
    }

    // Opens the stall of the current island's owner. Before the market begins, the preview opens instead.
    private static bool OpenStall(object? data, Action<UIFormId, object?> open)
    {
        var trade = SocialTradeMgr.Instance;
        int owner = FriendManager.Instance.curFriendID;
        // An owner of 0 means the player. A friend's stall also requires that the friend is
        // entitled to one.
        if (owner == 0 ? !trade.isOpen : !trade.isShowSocialTradeNPC)
        {
            TipsForm.ShowMessage(Texts.Get("UI/SocialTrade/HasLeft"));
            return false;
        }

        if (trade.isInPreview)
        {
            open(UIFormId.SocialTradePreviewForm, null);
            return true;
        }

        trade.C_ACTIVITY_SOCIAL_MERCHANT_INFO(
            owner,
            () =>
            {
                // Checked again on the answer, since the market may have ended meanwhile or the
                // stored stall may belong to another friend.
                if (trade.HasGoodsOf(owner))
                {
                    open(UIFormId.SocialTradeForm, data);
                }
            }
        );
        if (owner == 0)
        {
            trade.C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(static () => { });
        }

        return true;
    }
}
