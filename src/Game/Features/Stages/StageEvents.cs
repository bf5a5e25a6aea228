namespace Vantry.Game;

/// <summary>The fog over this key should show it.</summary>
public sealed class ShowStageKeyUIEventArgs : GameEvent<ShowStageKeyUIEventArgs>
{
    public int itemId { get; private set; }

    public static ShowStageKeyUIEventArgs Create(int id)
    {
        var e = Take();
        e.itemId = id;
        return e;
    }
}
