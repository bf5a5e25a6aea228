using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

internal static partial class Gallery
{
    [Sample(UIFormId.TravelDestinationExtractionForm)]
    private static object? Departure()
    {
        TravelMgr.Instance.DestinationId = 101;
        return new TravelDestinationExtractionFormParam([.. ElfMgr.Instance.AllElfDic.Values.Take(3)]);
    }

    [Sample(UIFormId.TravelingPKForm)]
    private static object Duel() => new TravelingPKFormParm(5001, false);

    [Sample(UIFormId.TravelingEventForm)]
    private static object? Choice()
    {
        TravelMgr.Instance.EventId = 2003;
        return null;
    }

    [Sample(UIFormId.TravelTurntableForm)]
    private static object WaysideWheel()
    {
        TravelMgr.Instance.EventId = 9001;
        return 3;
    }
}
