/*
 * Makes login run the mini game manager's initialization, which receives the callback for its
 * completion.
 */
namespace Vantry.Game;

internal sealed class MiniGamesFeature : Feature
{
    public MiniGamesFeature() => OnLogin(nameof(MiniGameMgr), static done => MiniGameMgr.Instance.Initialization(done));
}
