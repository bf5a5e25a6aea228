namespace Vantry.Server;

/// <summary>Something that happens to a player by itself.</summary>
/// <param name="Name">Its feature, and the line that registers it, because some features have several.</param>
/// <param name="When">The time; 0 for never. After the event it must return a later one.</param>
internal sealed record DueEvent(string Name, Func<Player, int> When, Action<Player> Happen)
{
    private const int c_PutOffSeconds = 600;

    public bool IsDue(Player player)
    {
        try
        {
            if (IsPutOff(player))
            {
                return false;
            }

            int at = When(player);
            return at > 0 && at <= World.Now;
        }
        catch (Exception)
        {
            // It fails again when it is run, and is logged and put off there.
            return true;
        }
    }

    /// <summary>Lets it happen as often as it was due, which may be several times if the player was away. Returns false if it wasn't due.</summary>
    public bool CatchUp(Player player)
    {
        if (IsPutOff(player))
        {
            return false;
        }

        int last = 0;
        for (int at = When(player); at > last && at <= World.Now; at = When(player))
        {
            Happen(player);
            last = at;
        }

        return last > 0;
    }

    private bool IsPutOff(Player player) =>
        player.PutOffEvents.TryGetValue(this, out int at) && World.Now - at is >= 0 and < c_PutOffSeconds;
}
