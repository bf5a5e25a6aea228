namespace Vantry.Game;

/// <summary>The scene with the rooms of the hut, which lie on clouds in the same sky as the street.</summary>
public sealed class RenovateScene : Node
{
    // The bounds of all three rooms, with a margin.
    private static readonly SKRect s_ViewBounds = new(-27, -25, 27, 7.5f);

    public RenovateScene()
        : base("Scene")
    {
        MapMgr.Instance.SetSceneBackMapBounds(s_ViewBounds);
        GameEntry.CameraManager.SetBounds(s_ViewBounds);
        // The light stays on in the rooms.
        Attach(new StreetSky { GetNight = static () => GameTimeMgr.Instance.IsDay ? 0 : 1 });
    }
}
