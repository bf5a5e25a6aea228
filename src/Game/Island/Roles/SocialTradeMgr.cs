namespace Vantry.Game;

/// <summary>The travelling merchant: when it is here, and whose goods it has.</summary>
public sealed class SocialTradeMgr : SingLeton<SocialTradeMgr>
{
    /// <summary>It is here, but has nothing to sell yet.</summary>
    public bool isInPreview => false;
    public bool isOpen => false;

    /// <summary>It may be seen on the map that is up.</summary>
    public bool isShowSocialTradeNPC => false;

    /// <param name="userID">Whose merchant; 0 for the player's own.</param>
    /// <param name="onReply">When its goods are known.</param>
    public void C_ACTIVITY_SOCIAL_MERCHANT_INFO(int userID, Action onReply)
    {
    }

    public void C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(Action onReply)
    {
    }
}
