namespace Vantry.Config;

/// <summary>Chests drift ashore by the clock, until the jetty is full.</summary>
public static class ChestRules
{
    /// <param name="startAt">Since when the next one is on its way; 0 when none is.</param>
    public static (int Count, int StartAt) At(Tables tables, int count, int startAt, int now)
    {
        var constants = tables.DTGlobalConstant.Data;
        int come = startAt == 0 ? 0 : Math.Max(0, (now - startAt) / constants.AFKChestTime);
        return count + come >= constants.AFKChestMax ? (constants.AFKChestMax, 0) : (count + come, startAt + come * constants.AFKChestTime);
    }
}
