namespace Vantry.Engine;

/// <summary>The two trees of the running scene. Active nodes below them run and show.</summary>
public static class Roots
{
    /// <summary>The map and everything on it, in world units.</summary>
    public static Node World { get; private set; } = NewWorld();

    /// <summary>Forms and what is drawn above them, in design pixels with the origin in the middle of the screen.</summary>
    public static UINode UI { get; private set; } = NewUI();

    /// <summary>Destroys both trees and creates new ones.</summary>
    public static void Clear()
    {
        World.Destroy();
        Camera.Main.DestroyChildren();
        WorldRenderer.Filter.Reset();
        UI.Destroy();
        World = NewWorld();
        UI = NewUI();
    }

    private static Node NewWorld() => new("World") { IsRoot = true };

    private static UINode NewUI() => new("UI") { IsRoot = true, SizeDelta = Screen.UISize };
}
