namespace Vantry.Config;

/// <summary>Now and then somebody on the island wants to talk to the player.</summary>
public static class RoleEventRules
{
    private const int c_Usual = 3600;

    /// <summary>The seconds until the next talk; the more there were today, the longer.</summary>
    public static int WaitAfter(Tables tables, int received) =>
        tables.DTGlobalConstant.Data.UserEventRefreshTime is { Count: > 0 } waits ? waits[Math.Clamp(received, 0, waits.Count - 1)] : c_Usual;
}
