using Activity;

namespace Vantry.Game;

/// <summary>A triggered pack was sold, or its time is over.</summary>
public sealed class TriggerPackTimeOutUpdateEventArgs : ValueEvent<TriggerPackTimeOutUpdateEventArgs, TriggerPackInfo>
{
    public TriggerPackInfo? TriggerPackInfo => Value;
}

/// <summary>A pack of limited time was sold.</summary>
public sealed class TimeLimitPackTimeOutUpdateEventArgs : ValueEvent<TimeLimitPackTimeOutUpdateEventArgs, TIME_LIMIT_PACK_INFO>
{
    public TIME_LIMIT_PACK_INFO? PackInfo => Value;
}

/// <summary>The server has sent a new description of the player's month cards.</summary>
public sealed class MonthCardUpdateEventArgs : PlainEvent<MonthCardUpdateEventArgs>;

/// <summary>The player has got the daily reward of a card, but hasn't seen it yet.</summary>
public sealed class SubscribeCardReceiveDailyRewardEventArgs : GameEvent<SubscribeCardReceiveDailyRewardEventArgs>
{
    public int SubscribeId { get; private set; }
    public CommonMap.RESOURCE? Resource { get; private set; }

    public static SubscribeCardReceiveDailyRewardEventArgs Create(int subscribeId, CommonMap.RESOURCE resource)
    {
        var e = Acquire();
        e.SubscribeId = subscribeId;
        e.Resource = resource;
        return e;
    }

    public override void Clear()
    {
        SubscribeId = 0;
        Resource = null;
    }
}

/// <summary>The server has sent a new description of the first purchases.</summary>
public sealed class FirstTimeTopUpUpdateEventArgs : PlainEvent<FirstTimeTopUpUpdateEventArgs>;

/// <summary>The piggy bank has more in it, or was replaced by another one.</summary>
public sealed class PiggyUpdatePiggyEventArgs : ValueEvent<PiggyUpdatePiggyEventArgs, PIGGY_BANK_ACTIVITY_LIST>
{
    public PIGGY_BANK_ACTIVITY_LIST? PIGGY_BANK => Value;
}
