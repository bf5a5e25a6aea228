namespace Vantry.Game;

/// <summary>What the merchant's figure on the map needs to know about the trade.</summary>
public interface IMerchantTrade
{
    /// <summary>Whether the merchant is there, but has nothing to sell yet.</summary>
    bool isInPreview { get; }
    bool isOpen { get; }

    /// <summary>Whether the merchant is visible on the present map.</summary>
    bool isShowSocialTradeNPC { get; }

    /// <summary>Whether the goods of a player's merchant have been loaded; 0 for the player's own merchant.</summary>
    bool HasGoodsOf(int userID);

    /// <param name="userID">The player whose merchant is asked for; 0 for the player's own.</param>
    /// <param name="onReply">Called when the goods are loaded, if the merchant is still there.</param>
    void C_ACTIVITY_SOCIAL_MERCHANT_INFO(int userID, Action onReply);

    void C_ACTIVITY_SOCIAL_MERCHANT_VISIT_LOG(Action onReply);
}
