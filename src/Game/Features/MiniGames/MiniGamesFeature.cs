namespace Vantry.Game;

internal sealed class MiniGamesFeature : Feature
{
    public MiniGamesFeature() => AtLogin(nameof(MiniGameMgr), static done => MiniGameMgr.Instance.Initialization(done));
}
