/*
 * Connects the main plot to login and activity drops, and registers the parcel animation as an
 * effect figure.
 */
namespace Vantry.Game;

internal sealed class StoryFeature : Feature
{
    public StoryFeature()
    {
        OnLogin(nameof(MainPlotMgr), static done => MainPlotMgr.Instance.Initialization(done));
        AddActivityDrop(ActivityDropType.MainPlot, GameFunctionType.MainPlot, static () => "PlotCoinFlyEff");
        AddEffectFigure(OpeningParcel.Effect, static _ => OpeningParcel.Create());
    }
}
