namespace Vantry.Engine;

/// <summary>The two trees of the running scene. What hangs below them runs and shows.</summary>
public static class Roots
{
    /// <summary>The map and all that stands on it, in world units.</summary>
    public static Node World { get; private set; } = NewWorld();

    /// <summary>Forms and whatever floats above them, in design pixels; the origin is the middle of the screen.</summary>
    public static UINode UI { get; private set; } = NewUI();

    /// <summary>Destroys everything and begins anew.</summary>
    public static void Clear()
    {
        World.Destroy();
        Camera.Main.DestroyChildren();
        WorldRenderer.Filter.Reset();
        UI.Destroy();
        (World, UI) = (NewWorld(), NewUI());
    }

    private static Node NewWorld() => new("World") { IsRoot = true };

    private static UINode NewUI() => new("UI") { IsRoot = true, SizeDelta = Screen.UISize };
}
