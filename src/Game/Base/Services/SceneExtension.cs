namespace Vantry.Game;

public static class SceneExtension
{
    /// <summary>Goes to another scene, and to the program's phase for it.</summary>
    public static void ChangeScene(this SceneComponent scene, int sceneId) =>
        GameEntry.Procedure.GetCurrentProcedure()?.ChangeScene(sceneId);
}
