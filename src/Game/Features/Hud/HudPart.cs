namespace Vantry.Game;

/// <summary>Something around the map that belongs to a feature. Each frame has its own.</summary>
public abstract class HudPart
{
    /// <summary>What frames the map.</summary>
    protected MainForm Hud { get; private set; } = null!;

    /// <summary>Ends when the frame closes.</summary>
    protected Scope WhileOpen => Hud.WhileFramed;

    internal void Build(MainForm hud)
    {
        Hud = hud;
        OnBuild();
    }

    /// <summary>Puts its nodes around the map; once for each frame.</summary>
    protected virtual void OnBuild()
    {
    }

    protected internal virtual void OnOpen()
    {
    }

    /// <summary>What is selected on the map takes the place of the entrances, or gives it back.</summary>
    protected internal virtual void OnFold(bool isFolded)
    {
    }

    /// <summary>The whole frame makes room for a form.</summary>
    protected internal virtual void OnLeave()
    {
    }
}
