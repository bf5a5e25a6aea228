namespace Vantry.Game;

public sealed class PlayCloseAnimEventArgs : GameEvent<PlayCloseAnimEventArgs>
{
    public static PlayCloseAnimEventArgs Create() => Take();
}

public sealed class PlayOpenAnimEventArgs : GameEvent<PlayOpenAnimEventArgs>
{
    public static PlayOpenAnimEventArgs Create() => Take();
}

public sealed class QuickInitOverEventArgs : GameEvent<QuickInitOverEventArgs>
{
    public static QuickInitOverEventArgs Create() => Take();
}

public sealed class ReStartSocketEventArgs : GameEvent<ReStartSocketEventArgs>
{
    public static ReStartSocketEventArgs Create() => Take();
}

public sealed class ToGFShutDownEventArgs : GameEvent<ToGFShutDownEventArgs>
{
    public static ToGFShutDownEventArgs Create() => Take();
}

/// <summary>The server's day has begun, and its daily limits count anew.</summary>
public sealed class GameTimerNewDayEventArgs : GameEvent<GameTimerNewDayEventArgs>
{
    public static GameTimerNewDayEventArgs Create() => Take();
}

public sealed class GameTimerTickingEventArgs : GameEvent<GameTimerTickingEventArgs>
{
    public static GameTimerTickingEventArgs Create() => Take();
}

public sealed class PlayerInfoInitCompleteEventArgs : GameEvent<PlayerInfoInitCompleteEventArgs>
{
    public static PlayerInfoInitCompleteEventArgs Create() => Take();
}

public sealed class WebSocketConnectSuccessEventArgs : GameEvent<WebSocketConnectSuccessEventArgs>
{
    public static WebSocketConnectSuccessEventArgs Create() => Take();
}

public sealed class GameTimeUpdateEventArgs : GameEvent<GameTimeUpdateEventArgs>
{
    /// <summary>The hour of the island's clock.</summary>
    public int Time { get; private set; }

    public static GameTimeUpdateEventArgs Create(int time)
    {
        var e = Take();
        e.Time = time;
        return e;
    }

    public override void Clear() => Time = -1;
}

public sealed class LoadingShowUserIDEventArgs : GameEvent<LoadingShowUserIDEventArgs>
{
    public int userID { get; private set; }

    public static LoadingShowUserIDEventArgs Create(int id)
    {
        var e = Take();
        e.userID = id;
        return e;
    }
}

public sealed class ToNotNetWorkEventArgs : GameEvent<ToNotNetWorkEventArgs>
{
    public string ErrorMessage { get; private set; } = "";

    public static ToNotNetWorkEventArgs Create(string errorMessage)
    {
        var e = Take();
        e.ErrorMessage = errorMessage;
        return e;
    }
}

/// <summary>The weather on the map has changed.</summary>
public sealed class WeatherUpdateEventArgs : GameEvent<WeatherUpdateEventArgs>
{
    public int ConfigId { get; private set; }

    /// <summary>1 if night has begun with it, 2 if day has, otherwise 0.</summary>
    public int DiurnalStatus { get; private set; }

    public static WeatherUpdateEventArgs Create(int configId, int diurnalStatus)
    {
        var e = Take();
        (e.ConfigId, e.DiurnalStatus) = (configId, diurnalStatus);
        return e;
    }
}
