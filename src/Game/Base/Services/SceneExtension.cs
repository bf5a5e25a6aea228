namespace Vantry.Game;

public static class SceneExtension
{
    /// <summary>Leaves the phase that the program is in for another scene and the phase of that.</summary>
    public static void ChangeScene(this SceneComponent scene, int sceneId) =>
        GameEntry.Procedure.GetCurrentProcedure()?.ChangeScene(sceneId);
}
