namespace Vantry.Server;

/// <summary>A part of the game that comes and goes by the calendar, and remembers something of each player while it runs.</summary>
internal abstract class Event<T> : Feature where T : class, IMessage<T>, new()
{
    private readonly GameFunctionType m_Kind;

    protected Event(GameFunctionType kind)
    {
        m_Kind = kind;
        // One that hasn't begun belongs to a clock that was ahead.
        Due(static player => player.PeriodOf<T>() is { } run ? run.Start > World.Now ? 1 : run.End % Run.Never : 0, End);
    }

    /// <summary>The run that goes on, or the next one, of which the client waits for the start.</summary>
    protected virtual Run? Run => Calendar.Of(m_Kind);

    /// <summary>The same for somebody to whom it is open.</summary>
    protected Run? RunFor(Player player) => Tasks.IsOpen(player, m_Kind) ? Run : null;

    protected bool IsOn(Player player) => Tasks.IsOpen(player, m_Kind) && Run is { IsOn: true };

    /// <summary>What is remembered of this run, or a refusal.</summary>
    protected T Of(Player player)
    {
        Refused.Unless(IsOn(player), Refused.NotNow, $"{m_Kind} isn't on.");
        if (player.PeriodOf<T>() is { } last && last.Start != Run!.Start)
        {
            End(player);
        }
        return player.Of<T>(Run!);
    }

    /// <summary>It is over for somebody who took part: what was earned and not taken goes out by letter.</summary>
    protected virtual void Settle(Player player, T data)
    {
    }

    private void End(Player player)
    {
        Settle(player, player.Of<T>());
        player.Forget<T>();
    }
}
