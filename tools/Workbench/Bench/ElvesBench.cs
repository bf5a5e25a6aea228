using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures more elves than the game allows at once, walking and working on the island.</summary>
internal static class ElvesBench
{
    private const int c_Elves = 30;

    public static void Run(long _)
    {
        Log.Level = LogLevel.Warning;
        Server.World.OnNewPlayer = static player =>
        {
            foreach (
                var item in player
                    .Island.Items.Where(static item => item.Location == ItemLocation.OnLand && item.ConfigId != ThingId.ElfHouse)
                    .Take(c_Elves)
                    .ToArray()
            )
            {
                player.Island.Remove(item);
                player.Island.Create(ThingId.Shell, item.Coord);
            }

            player.Give(Elf.Petalpip, c_Elves, new CommonMap.RESOURCE());
        };
        using var window = BenchCommand.OpenWindow(720, 1280);
        using var stage = GameSession.OpenIsland(window);
        var elves = ElfMgr.Instance;
        foreach (var elf in elves.AllElfDic.Values.Where(elf => elves.GetElfEntity(elf.ElfServerId) == null).Take(c_Elves))
        {
            elf.Pos = TileMgr.Instance.GetRandomWalkablePos();
            elves.CreateElfByHome(elf, static _ => { });
        }

        stage.Hand.Wait(3);
        int count = elves.AllElfDic.Keys.Count(id => elves.GetElfEntity(id) != null);
        var (frame, busy) = BenchCommand.MeasurePanning(stage.Hand, window, GameEntry.CameraManager.Position2D, 5);
        BenchCommand.Print($"frame with {count} elves at work", $"{frame:0.0} ms, {busy:0.0} of it on the main thread, budget 16.7 and 2");
    }
}
