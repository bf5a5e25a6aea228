using System.Runtime.CompilerServices;
using Vantry.Config;

namespace Vantry.Tests;

/// <summary>What goes on in the game, and what its neighbours do, depends on the day: each test begins on one and the same.</summary>
internal static class TestTime
{
    /// <summary>The morning of a Wednesday, in the first of the eight weeks after which events come again.</summary>
    private static readonly DateTime s_Morning = new(2026, 8, 12, 9, 0, 0);

    // Neighbours are up by the clock on the wall, and throw their dice by the hour: in every time zone the same.
    [ModuleInitializer]
    internal static void Initialize()
    {
        SetTimeZone("UTC");
        Reset();
    }

    public static void SetTimeZone(string zone) => WallClock.Zone = Find(zone);

    // Without ICU, Windows knows only its own names.
    private static TimeZoneInfo Find(string zone) =>
        TimeZoneInfo.FindSystemTimeZoneById(
            !OperatingSystem.IsWindows()
                ? zone
                : zone switch
                {
                    "Asia/Shanghai" => "China Standard Time",
                    "Europe/Berlin" => "W. Europe Standard Time",
                    _ => zone,
                }
        );

    public static void Reset()
    {
        // It still stands if an earlier test has failed at its beginning.
        WallClock.Resume();
        WallClock.Set(s_Morning);
        World.ClockOffset = 0;
    }
}
