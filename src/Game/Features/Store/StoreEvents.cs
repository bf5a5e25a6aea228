namespace Vantry.Game;

/// <summary>A product of a stall was bought. Carries the shelf and the number of purchases.</summary>
public sealed class StoreUpdatePureEventArgs : GameEvent<StoreUpdatePureEventArgs>
{
    public int m_Field { get; private set; }
    public int m_CurrentStoreGoodsIdPure { get; private set; }

    public static StoreUpdatePureEventArgs Create(int field, int currentStoreGoodsIdPure)
    {
        var e = Acquire();
        e.m_Field = field;
        e.m_CurrentStoreGoodsIdPure = currentStoreGoodsIdPure;
        return e;
    }
}

/// <summary>Shelves were opened or have new goods.</summary>
public sealed class StoreUpdateLoopScrollEventArgs : PlainEvent<StoreUpdateLoopScrollEventArgs>;
