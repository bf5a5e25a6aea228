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

/// <summary>Stars, finds or fog of the stage have changed, and with them what is next to do.</summary>
public sealed class SetStageTaskInfoStateEventArgs : GameEvent<SetStageTaskInfoStateEventArgs>
{
    /// <summary>The chain of something that was found, or 0.</summary>
    public int KeyChain { get; private set; }

    public static SetStageTaskInfoStateEventArgs Create(int keyChain)
    {
        var e = Take();
        e.KeyChain = keyChain;
        return e;
    }
}

/// <summary>The shop or the bag of the stage has changed.</summary>
public sealed class StageStoreUpdateEventArgs : GameEvent<StageStoreUpdateEventArgs>
{
    public static StageStoreUpdateEventArgs Create() => Take();
}
