namespace Vantry.Game;

/// <summary>The travelling merchant: when it is here, and whose goods it has.</summary>
public sealed class SocialTradeMgr : SingLeton<SocialTradeMgr>, IMerchantTrade
{
    public bool isInPreview => false;
    public bool isOpen => false;
    public bool isShowSocialTradeNPC => false;

    public void C_ACTIVITY_SOCIAL_MERCHANT_INFO(int userID, Action onReply)
    {
    }

    public void C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(Action onReply)
    {
    }
}
