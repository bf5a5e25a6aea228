namespace Vantry.Config;

/// <summary>From time to time a character on the island wants to talk to the player.</summary>
public static class RoleEventRules
{
    private const int c_DefaultWaitSeconds = 3600;

    /// <summary>How many seconds it takes until the next talk. The time grows with the number of talks today.</summary>
    public static int WaitAfter(Tables tables, int received) =>
        tables.DTGlobalConstant.Data.UserEventRefreshTime is { Count: > 0 } waits
            ? waits[Math.Clamp(received, 0, waits.Count - 1)]
            : c_DefaultWaitSeconds;
}
