namespace Vantry.Game;

/// <summary>A part of the main form that belongs to a feature. Each main form has its own instance.</summary>
public abstract class HudPart
{
    /// <summary>The main form around the map.</summary>
    protected MainForm Hud { get; private set; } = null!;

    /// <summary>A scope that ends when the main form closes.</summary>
    protected Scope WhileOpen => Hud.WhileFramed;

    internal void Build(MainForm hud)
    {
        Hud = hud;
        OnBuild();
    }

    /// <summary>Adds the nodes of the part to the main form. Called once for each form.</summary>
    protected virtual void OnBuild() { }

    protected internal virtual void OnOpen() { }

    /// <summary>Called when the info bar of a selected item or elf covers the entrances along the bottom, and when it is hidden again.</summary>
    protected internal virtual void OnFold(bool isFolded) { }

    /// <summary>Called when the main form slides out because another form opens.</summary>
    protected internal virtual void OnLeave() { }
}
