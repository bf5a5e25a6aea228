using System.Diagnostics;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures the login of a player at level 40 with everything open, and frames of a full island.</summary>
internal static class FullBench
{
    private const int c_Level = 40;
    private const int c_QuietFrames = 200;
    private const string c_FolderVariable = "VANTRY_BENCH";

    public static void Run(long start)
    {
        Log.Level = LogLevel.Error;
        if (Environment.GetEnvironmentVariable(c_FolderVariable) is { } folder)
        {
            Play(folder, start);
            return;
        }

        // The measured process is started anew, so that its caches are as empty as a player's.
        folder = Directory.CreateTempSubdirectory("vantry-bench").FullName;
        Prepare(folder);
        Environment.SetEnvironmentVariable(c_FolderVariable, folder);
        BenchCommand.RunInProcess("full");
        Directory.Delete(folder, recursive: true);
    }

    private static void Prepare(string folder)
    {
        Server.World.OnNewPlayer = static player => LateGame.PrepareIsland(player, c_Level);
        using var stage = GameSession.OpenIsland(null, folder);
        _ = GMManager.Instance;
        GMManager.C_GM_UNLOCK_FOG();
        stage.Hand.Wait(5);
    }

    private static void Play(string folder, long start)
    {
        using var window = BenchCommand.OpenWindow(720, 1280);
        using var game = new LocalGame(folder, isSilent: true, isDebug: true) { IsGuided = false };
        var loop = game.Start();
        var hand = new Hand(loop, window);
        hand.WaitFor("the login", static () => GameEntry.Procedure?.CurrentProcedure is ProcedureLogin);
        long login = Stopwatch.GetTimestamp();
        var work = CpuTime.Now;
        hand.WaitForNode("ChangeTransitionForm");
        BenchCommand.Print(
            $"login at level {c_Level}",
            $"{Stopwatch.GetElapsedTime(login).TotalSeconds:0.00} s, {(CpuTime.Now - work).TotalSeconds:0.00} of it the main thread's work, budget 1"
        );
        BenchCommand.Print("from the start until then", $"{Stopwatch.GetElapsedTime(start).TotalSeconds:0.0} s, budget 2");
        hand.WaitForIsland();
        hand.Wait(3);
        // Forms that greet the player open one after another, and would be measured with the island, so they are closed first.
        do
        {
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
            hand.Wait(2);
        } while (!GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog));

        BenchCommand.PrintMemory(hand);
        foreach (var (width, height) in ((int, int)[])[(720, 1280), (1080, 1920)])
        {
            hand.Resize(width, height);
            BenchCommand.PrintFrame(
                $"panning it at {width} x {height}",
                BenchCommand.MeasurePanning(hand, window, GameEntry.CameraManager.Position2D, 20)
            );
        }

        BenchCommand.PrintAllocated("allocated there in a quiet frame", hand, c_QuietFrames);
        loop.End();
        Log.ToFile(null);
    }
}
