namespace Vantry.Game;

public static class ReadingExtension
{
    // What is subscribed already. A login that was interrupted starts again, and must not subscribe everything twice.
    private static readonly HashSet<(Scope Scope, Delegate Read)> s_Subscribed = [];

    /// <summary>
    /// Reads something from the server now, or as soon as its function opens, and again after each reconnection, because answers may have been lost.
    /// </summary>
    /// <param name="isDaily">Whether it is also read when a new day begins.</param>
    public static void KeepUpToDate(
        this Scope scope,
        Action read,
        GameFunctionType function = GameFunctionType.None,
        bool isDaily = false
    ) => scope.KeepUpToDate(read, _ => read(), static () => { }, function, isDaily);

    /// <summary>The same for what the login waits for, if its function is open by then.</summary>
    /// <param name="read">Gets an action to call when it has finished, whether it has succeeded or not.</param>
    public static void KeepUpToDate(
        this Scope scope,
        Action<Action> read,
        Action onComplete,
        GameFunctionType function = GameFunctionType.None,
        bool isDaily = false
    ) => scope.KeepUpToDate(read, read, onComplete, function, isDaily);

    private static void KeepUpToDate(
        this Scope scope,
        Delegate id,
        Action<Action> read,
        Action onComplete,
        GameFunctionType function,
        bool isDaily
    )
    {
        if (function == GameFunctionType.None)
        {
            Begin(onComplete);
        }
        else
        {
            FunctionUnlockMgr.Instance.BeginWhenMet(function, Begin, onComplete);
        }

        void Begin(Action done)
        {
            read(done);
            if (s_Subscribed.Add((scope, id)))
            {
                scope.OnEnd(() => s_Subscribed.Remove((scope, id)));
                scope.Subscribe<WebSocketConnectSuccessEventArgs>(_ => ReadAgain());
                if (isDaily)
                {
                    scope.Subscribe<GameTimerNewDayEventArgs>(_ => ReadAgain());
                }
            }
        }

        void ReadAgain() => read(static () => { });
    }
}
