namespace Vantry.Config;

/// <summary>Chests come to the island one after another, until the jetty is full.</summary>
public static class ChestRules
{
    /// <param name="startAt">When the time for the next chest began; 0 if none comes.</param>
    public static (int Count, int StartAt) CountAt(Tables tables, int count, int startAt, int now)
    {
        var constants = tables.DTGlobalConstant.Data;
        int come = startAt == 0 ? 0 : Math.Max(0, (now - startAt) / constants.AFKChestTime);
        return count + come >= constants.AFKChestMax ? (constants.AFKChestMax, 0) : (count + come, startAt + come * constants.AFKChestTime);
    }
}
