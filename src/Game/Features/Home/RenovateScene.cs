namespace Vantry.Game;

/// <summary>The rooms of the hut lie on clouds, in the same sky as the street.</summary>
public sealed class RenovateScene : Node
{
    // All three rooms, with a little air around them.
    private static readonly SKRect s_Rooms = new(-27, -25, 27, 7.5f);

    public RenovateScene() : base("Scene")
    {
        MapMgr.Instance.SetSceneBackMapBounds(s_Rooms);
        Attach(new StreetSky());
        Scope.EachFrame(KeepInSight);
    }

    // Who sees more than the rooms has them in the middle.
    private static void KeepInSight()
    {
        var view = Camera.Main.View;
        float width = MathF.Max(s_Rooms.Width, view.Width + 0.01f), height = MathF.Max(s_Rooms.Height, view.Height + 0.01f);
        GameEntry.CameraManager.SetBounds(SKRect.Create(s_Rooms.MidX - width / 2, s_Rooms.MidY - height / 2, width, height));
    }
}
