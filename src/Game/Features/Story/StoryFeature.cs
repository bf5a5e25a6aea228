namespace Vantry.Game;

internal sealed class StoryFeature : Feature
{
    public StoryFeature()
    {
        AtLogin(nameof(MainPlotMgr), static done => MainPlotMgr.Instance.Initialization(done));
        Drops(ActivityDropType.MainPlot, GameFunctionType.MainPlot, static () => "PlotCoinFlyEff");
        Plays(OpeningParcel.Effect, static _ => OpeningParcel.Create());
    }
}
