namespace Vantry.Game;

/// <summary>The buttons around the map have to slide out of the screen.</summary>
public sealed class PlayCloseAnimEventArgs : PlainEvent<PlayCloseAnimEventArgs>;

/// <summary>The buttons around the map have to come back.</summary>
public sealed class PlayOpenAnimEventArgs : PlainEvent<PlayOpenAnimEventArgs>;

public sealed class QuickInitOverEventArgs : PlainEvent<QuickInitOverEventArgs>;

/// <summary>The client tries to connect again.</summary>
public sealed class ReStartSocketEventArgs : PlainEvent<ReStartSocketEventArgs>;

/// <summary>The connection to the server is lost, and has to be restored.</summary>
public sealed class ToGFShutDownEventArgs : PlainEvent<ToGFShutDownEventArgs>;

/// <summary>A new day has begun, and daily limits count anew.</summary>
public sealed class GameTimerNewDayEventArgs : PlainEvent<GameTimerNewDayEventArgs>;

/// <summary>A second has passed.</summary>
public sealed class GameTimerTickingEventArgs : PlainEvent<GameTimerTickingEventArgs>;

/// <summary>Everything that the login waits for has been loaded.</summary>
public sealed class PlayerInfoInitCompleteEventArgs : PlainEvent<PlayerInfoInitCompleteEventArgs>;

/// <summary>
/// Everything has to be read anew: there is a new connection, or the clock was set back.
/// </summary>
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

/// <summary>An HTTP request has failed.</summary>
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
