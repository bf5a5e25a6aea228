namespace Vantry.Game;

public sealed record SocialTradeActivityInfo(int StartTime, int EndTime) : ActivityInfoBase(StartTime, EndTime);

/// <summary>The market as an activity. Its times come from the trade's own messages.</summary>
public sealed class SocialTradeActivity() : ActivityBase(GameFunctionType.SocialTrade)
{
    public override ActivityInfoBase? Info =>
        SocialTradeMgr.Instance.SelfInfo is { } own ? new SocialTradeActivityInfo(own.StartTime, own.MerchantEndTime) : null;

    /// <summary>The raft has an entrance of its own, so this one is that of all activities.</summary>
    public override GameFunctionType EntranceId => GameFunctionType.RegularActivity;

    public override void Refresh(Action? then = null)
    {
        SetRunning(SocialTradeMgr.Instance.isOpen);
        then?.Invoke();
    }
}
