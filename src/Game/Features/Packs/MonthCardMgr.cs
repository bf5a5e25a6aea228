namespace Vantry.Game;

/// <summary>The player's subscription cards.</summary>
public sealed class MonthCardMgr : SingLeton<MonthCardMgr>
{
    /// <summary>Asks which cards are valid, and for how long.</summary>
    public void GET_SUBSCRIBE_CARD_INFO()
    {
    }
}
