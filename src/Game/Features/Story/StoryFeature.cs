namespace Vantry.Game;

internal sealed class StoryFeature : Feature
{
    public StoryFeature()
    {
        AtLogin(nameof(MainPlotMgr), static done => MainPlotMgr.Instance.Initialization(done));
        Plays(OpeningParcel.Effect, static _ => OpeningParcel.Create());
    }
}
