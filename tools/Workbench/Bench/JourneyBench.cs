/*
 * Opens the island in a 720 by 1280 window, sets a journey with up to three elves and prints the
 * frames measured while panning. The journey is set before its form opens, and measuring waits
 * until the form's node exists and a further pause is over.
 */
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Measures a journey while its country scrolls by and three elves walk.</summary>
internal static class JourneyBench
{
    private const int c_Travellers = 3;
    private const int c_Place = 101;

    public static void Run(long _)
    {
        Log.Level = LogLevel.Warning;
        using var window = BenchCommand.OpenWindow(720, 1280);
        using var stage = GameSession.OpenIsland(window);
        TravelMgr.Instance.SetJourney(
            new S_USER_TRAVEL_INFO
            {
                DestinationId = c_Place,
                ActionTicketQuantity = 1,
                ElfIds = { ElfMgr.Instance.AllElfDic.Keys.Take(c_Travellers) },
            }
        );
        GameEntry.UI.OpenUIForm(UIFormId.TravelingForm);
        stage.Hand.WaitForNode(nameof(TravelingForm));
        stage.Hand.Wait(2);
        BenchCommand.PrintFrame("a journey", BenchCommand.MeasurePanning(stage.Hand, window, GameEntry.CameraManager.Position2D, 0));
    }
}
