namespace Vantry.Server;

/// <summary>A part of the game that runs by the calendar, and remembers something of each player during a run.</summary>
internal abstract class Event<T> : Feature
    where T : class, IMessage<T>, new()
{
    private readonly GameFunctionType m_Kind;

    protected Event(GameFunctionType kind)
    {
        m_Kind = kind;
        Schedule(
            static player =>
                player.PeriodOf<T>() switch
                {
                    null or { End: Run.Never } => 0,
                    // The run was begun while the clock was far ahead, and ends now.
                    { Start: var start } when start > World.Now && World.DayOf(start) > player.Today => 1,
                    { End: var end } => player.AdjustDueTime(end),
                },
            End
        );
    }

    /// <summary>The current run, or the next one: the client waits for its start.</summary>
    protected virtual Run? Run => Calendar.RunOf(m_Kind);

    /// <summary>The current or next run; null if the event isn't open to the player.</summary>
    protected Run? RunFor(Player player) => Conditions.IsOpen(player, m_Kind) && Run is { } run && !player.IsRunOver<T>(run) ? run : null;

    protected bool IsOn(Player player) => RunFor(player) is { IsOn: true };

    /// <summary>What is remembered of the player in the current run. Refuses if the event isn't on.</summary>
    protected T RequireData(Player player)
    {
        Refused.Unless(IsOn(player), Refusal.NotNow, $"The event {m_Kind} isn't on for the player.");
        if (player.PeriodOf<T>() != null && !player.HasDataFrom<T>(Run))
        {
            End(player);
        }

        return player.Get<T>(Run!);
    }

    /// <summary>What is remembered of the player in the current run, only to be read. It is empty if the player hasn't taken part.</summary>
    protected T PeekData(Player player) => player.HasDataFrom<T>(Run) ? player.Get<T>() : new T();

    /// <summary>Runs once after the end for each player who took part, and sends unclaimed rewards by letter.</summary>
    protected virtual void Settle(Player player, T data) { }

    private void End(Player player)
    {
        Settle(player, player.Get<T>());
        player.EndRun<T>();
    }
}
