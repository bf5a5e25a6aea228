namespace Vantry.Game;

public sealed record SocialTradeActivityInfo(int StartTime, int EndTime) : ActivityInfoBase(StartTime, EndTime);

/// <summary>The market has a booth on the fair, too. When it is here the trade itself knows.</summary>
public sealed class SocialTradeActivity() : ActivityBase(GameFunctionType.SocialTrade)
{
    public override ActivityInfoBase? Info => SocialTradeMgr.Instance.SelfInfo is { } own ? new SocialTradeActivityInfo(own.StartTime, own.MerchantEndTime) : null;

    /// <summary>The raft itself has another entrance.</summary>
    public override GameFunctionType EntranceId => GameFunctionType.RegularActivity;

    public override void Refresh(Action? then = null)
    {
        Take(SocialTradeMgr.Instance.isOpen);
        then?.Invoke();
    }
}
