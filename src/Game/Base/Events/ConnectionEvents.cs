namespace Vantry.Game;

public sealed class PlayCloseAnimEventArgs : PlainEvent<PlayCloseAnimEventArgs>;

public sealed class PlayOpenAnimEventArgs : PlainEvent<PlayOpenAnimEventArgs>;

public sealed class QuickInitOverEventArgs : PlainEvent<QuickInitOverEventArgs>;

public sealed class ReStartSocketEventArgs : PlainEvent<ReStartSocketEventArgs>;

public sealed class ToGFShutDownEventArgs : PlainEvent<ToGFShutDownEventArgs>;

/// <summary>The server's day has begun, and its daily limits count anew.</summary>
public sealed class GameTimerNewDayEventArgs : PlainEvent<GameTimerNewDayEventArgs>;

public sealed class GameTimerTickingEventArgs : PlainEvent<GameTimerTickingEventArgs>;

public sealed class PlayerInfoInitCompleteEventArgs : PlainEvent<PlayerInfoInitCompleteEventArgs>;

public sealed class WebSocketConnectSuccessEventArgs : PlainEvent<WebSocketConnectSuccessEventArgs>;

public sealed class GameTimeUpdateEventArgs : ValueEvent<GameTimeUpdateEventArgs, int>
{
    /// <summary>The hour of the island's clock.</summary>
    public int Time => Value;
}

public sealed class LoadingShowUserIDEventArgs : ValueEvent<LoadingShowUserIDEventArgs, int>
{
    public int userID => Value;
}

public sealed class ToNotNetWorkEventArgs : ValueEvent<ToNotNetWorkEventArgs, string>
{
    public string ErrorMessage => Value;
}

/// <summary>The weather on the map has changed.</summary>
public sealed class WeatherUpdateEventArgs : GameEvent<WeatherUpdateEventArgs>
{
    public int ConfigId { get; private set; }

    /// <summary>1 if night has begun with it, 2 if day has, otherwise 0.</summary>
    public int DiurnalStatus { get; private set; }

    public static WeatherUpdateEventArgs Create(int configId, int diurnalStatus)
    {
        var e = Acquire();
        e.ConfigId = configId;
        e.DiurnalStatus = diurnalStatus;
        return e;
    }
}
