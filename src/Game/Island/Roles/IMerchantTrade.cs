namespace Vantry.Game;

/// <summary>What the merchant's figure on the map has to know of its trade.</summary>
public interface IMerchantTrade
{
    /// <summary>It is here, but has nothing to sell yet.</summary>
    bool isInPreview { get; }
    bool isOpen { get; }

    /// <summary>It may be seen on the map that is up.</summary>
    bool isShowSocialTradeNPC { get; }

    /// <summary>It is known what the merchant there buys; 0 for the player's own.</summary>
    bool HasGoodsOf(int userID);

    /// <param name="userID">Whose merchant; 0 for the player's own.</param>
    /// <param name="onReply">Its goods are known, if it is still there.</param>
    void C_ACTIVITY_SOCIAL_MERCHANT_INFO(int userID, Action onReply);

    void C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(Action onReply);
}
