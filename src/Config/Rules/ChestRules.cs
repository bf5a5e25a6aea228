namespace Vantry.Config;

/// <summary>Chests come to the island one after another, until the jetty is full.</summary>
public static class ChestRules
{
    /// <param name="startAt">When the time for the next chest began; 0 if none comes.</param>
    public static (int Count, int StartAt) CountAt(Tables tables, int count, int startAt, int now)
    {
        var constants = tables.DTGlobalConstant.Data;
        int newChests = startAt == 0 ? 0 : Math.Max(0, (now - startAt) / constants.AFKChestTime);
        if (count + newChests >= constants.AFKChestMax)
        {
            return (constants.AFKChestMax, 0);
        }

        return (count + newChests, startAt + newChests * constants.AFKChestTime);
    }
}
