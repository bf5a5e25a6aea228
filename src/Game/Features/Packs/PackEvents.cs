using Activity;

namespace Vantry.Game;

/// <summary>A triggered pack was sold, or its time is over.</summary>
public sealed class TriggerPackTimeOutUpdateEventArgs : GameEvent<TriggerPackTimeOutUpdateEventArgs>
{
    public TriggerPackInfo? TriggerPackInfo { get; private set; }

    public static TriggerPackTimeOutUpdateEventArgs Create(TriggerPackInfo triggerPack)
    {
        var e = Take();
        e.TriggerPackInfo = triggerPack;
        return e;
    }

    public override void Clear() => TriggerPackInfo = null;
}

/// <summary>A pack of limited time was sold.</summary>
public sealed class TimeLimitPackTimeOutUpdateEventArgs : GameEvent<TimeLimitPackTimeOutUpdateEventArgs>
{
    public TIME_LIMIT_PACK_INFO? PackInfo { get; private set; }

    public static TimeLimitPackTimeOutUpdateEventArgs Create(TIME_LIMIT_PACK_INFO info)
    {
        var e = Take();
        e.PackInfo = info;
        return e;
    }

    public override void Clear() => PackInfo = null;
}

/// <summary>The server has sent a new description of the player's month cards.</summary>
public sealed class MonthCardUpdateEventArgs : GameEvent<MonthCardUpdateEventArgs>
{
    public static MonthCardUpdateEventArgs Create() => Take();
}

/// <summary>The player has got the daily reward of a card, but hasn't seen it yet.</summary>
public sealed class SubscribeCardReceiveDailyRewardEventArgs : GameEvent<SubscribeCardReceiveDailyRewardEventArgs>
{
    public int SubscribeId { get; private set; }
    public CommonMap.RESOURCE? Resource { get; private set; }

    public static SubscribeCardReceiveDailyRewardEventArgs Create(int subscribeId, CommonMap.RESOURCE resource)
    {
        var e = Take();
        (e.SubscribeId, e.Resource) = (subscribeId, resource);
        return e;
    }

    public override void Clear() => (SubscribeId, Resource) = (0, null);
}

/// <summary>The server has sent a new description of the first purchases.</summary>
public sealed class FirstTimeTopUpUpdateEventArgs : GameEvent<FirstTimeTopUpUpdateEventArgs>
{
    public static FirstTimeTopUpUpdateEventArgs Create() => Take();
}

/// <summary>The piggy bank has more in it, or was replaced by another one.</summary>
public sealed class PiggyUpdatePiggyEventArgs : GameEvent<PiggyUpdatePiggyEventArgs>
{
    public PIGGY_BANK_ACTIVITY_LIST? PIGGY_BANK { get; private set; }

    public static PiggyUpdatePiggyEventArgs Create(PIGGY_BANK_ACTIVITY_LIST itemCtrl)
    {
        var e = Take();
        e.PIGGY_BANK = itemCtrl;
        return e;
    }
}
