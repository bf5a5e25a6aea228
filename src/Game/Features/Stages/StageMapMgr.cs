namespace Vantry.Game;

/// <summary>The map of the stage that is being played.</summary>
public sealed class StageMapMgr : SingLeton<StageMapMgr>
{
    /// <summary>Loads it, and tells when what is in sight is there, and when all is.</summary>
    public void LoadMap(DRStageList stage, Action onLoadedVisualMap, Action onLoadedMap)
    {
        onLoadedVisualMap();
        onLoadedMap();
    }
}
