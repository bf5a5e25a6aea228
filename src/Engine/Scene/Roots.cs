namespace Vantry.Engine;

/// <summary>The two trees of the running scene. What hangs below them runs and shows.</summary>
public static class Roots
{
    /// <summary>The map and all that stands on it, in world units.</summary>
    public static Node World { get; private set; } = new("World") { IsRoot = true };

    /// <summary>Forms and whatever floats above them, in design pixels.</summary>
    public static UINode UI { get; private set; } = new("UI") { IsRoot = true };

    /// <summary>Destroys everything and begins anew.</summary>
    public static void Clear()
    {
        World.Destroy();
        UI.Destroy();
        World = new Node("World") { IsRoot = true };
        UI = new UINode("UI") { IsRoot = true };
    }
}
