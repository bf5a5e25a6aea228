namespace Vantry.Tests.Engine;

public sealed class SceneTest : EngineTest
{
    [Fact]
    public void A_scene_comes_and_goes_and_never_comes_when_it_is_taken_away_before()
    {
        Templates.Register("Sea", static () => new Node("Sea"));
        Templates.Register("Wood", static () => new Node("Wood"));
        var scenes = Framework.Register(new SceneComponent(Templates, Events));
        List<string> told = [];
        Events.Subscribe(
            LoadSceneEventArgs.EventId,
            (_, args) => told.Add($"{((LoadSceneEventArgs)args).What} {((LoadSceneEventArgs)args).SceneAssetName}")
        );
        scenes.LoadScene("Sea");
        scenes.LoadScene("Wood");
        scenes.LoadScene("None");
        scenes.UnloadScene("Wood");
        RunFrames(3);
        Assert.Equal(["Update Sea", "Update Wood", "Update None", "Success Sea", "Failure None"], told);
        Assert.Equal(["Sea"], scenes.LoadedSceneAssetNames);
        scenes.UnloadScene("Sea");
        Assert.Equal((0, 0), (scenes.LoadedSceneAssetNames.Length, Roots.World.ChildCount));
    }
}
