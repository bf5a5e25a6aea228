using System.Globalization;
using Activity;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures the ball game with balls up to the line while all of them roll. No two equal ones touch, so that none merge.</summary>
internal static class BallsBench
{
    private const int c_Level = 24;
    private const int c_LineY = 250;
    private const int c_FloorY = -370;
    private const int c_HalfWidth = 285;
    private const int c_Kinds = 3;

    public static void Run(long _)
    {
        Log.Level = LogLevel.Error;
        Server.World.OnNewPlayer = static player => player.Data.Level = c_Level;
        using var window = BenchCommand.OpenWindow(720, 1280);
        using var stage = GameSession.OpenIsland(window);
        var game = ActivityMgr.Instance.Get<MatchSuperElevenActivity>();
        // Moves the clock to the beginning of the event.
        WallClock.Skip(TimeSpan.FromSeconds(game.ActivityInfo!.StartTime + 3600 - TimeUtility.GetClientEpochTimestamp()));
        stage.Hand.WaitFor("the game", () => game.IsPlayable);
        GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
        var full = new MERGE_WATERMELON_ARCHIVE_LIST { MultiplierId = 1 };
        full.CoordList.AddRange(CreateBalls());
        game.Archives[1] = full;
        GameEntry.UI.OpenUIForm(UIFormId.SyntheticBigWatermelonForm);
        stage.Hand.WaitForNode(nameof(SyntheticBigWatermelonForm));
        BenchCommand.PrintFrame(
            $"the ball game with {full.CoordList.Count} sleepers",
            BenchCommand.MeasurePanning(stage.Hand, window, GameEntry.CameraManager.Position2D, 0)
        );
    }

    private static IEnumerable<MERGE_WATERMELON_COORD_LIST> CreateBalls()
    {
        int number = 0;
        float widest = GameEntry.ConfigTable.Tables.DTElevenBall.DataList.Take(c_Kinds).Max(static ball => ball.Radius);
        for (float y = c_FloorY + widest; y + widest < c_LineY; y += widest * 2)
        {
            for (float x = widest - c_HalfWidth; x + widest <= c_HalfWidth; x += widest * 2)
            {
                yield return new MERGE_WATERMELON_COORD_LIST
                {
                    Id = 1 + number++ % c_Kinds,
                    Coord = string.Create(CultureInfo.InvariantCulture, $"{x:0.##},{y:0.##}"),
                };
            }

            // Equal balls must not lie on each other, because they would merge.
            number += 2;
        }
    }
}
