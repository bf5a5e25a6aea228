namespace Vantry.Game;

/// <summary>Something was bought from a shelf of a stall: the shelf, and how many of its goods the player has had now.</summary>
public sealed class StoreUpdatePureEventArgs : GameEvent<StoreUpdatePureEventArgs>
{
    public int m_Field { get; private set; }
    public int m_CurrentStoreGoodsIdPure { get; private set; }

    public static StoreUpdatePureEventArgs Create(int field, int currentStoreGoodsIdPure)
    {
        var e = Take();
        (e.m_Field, e.m_CurrentStoreGoodsIdPure) = (field, currentStoreGoodsIdPure);
        return e;
    }
}

/// <summary>Shelves have opened, or have other goods.</summary>
public sealed class StoreUpdateLoopScrollEventArgs : GameEvent<StoreUpdateLoopScrollEventArgs>
{
    public static StoreUpdateLoopScrollEventArgs Create() => Take();
}
