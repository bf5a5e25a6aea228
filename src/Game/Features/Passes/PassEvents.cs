namespace Vantry.Game;

/// <summary>A pass or its upgrade was bought.</summary>
public sealed class BattlePassUnlockEventArgs : ValueEvent<BattlePassUnlockEventArgs, int>
{
    public int ProductId => Value;
}

/// <summary>A pass has changed: its progress, its claimed rewards, or the server's description.</summary>
public sealed class BattlePassUpdateEventArgs : ValueEvent<BattlePassUpdateEventArgs, bool>
{
    /// <summary>Whether the rewards of the levels have changed, too.</summary>
    public bool NeedRefreshModel => Value;
}

/// <summary>A new day has begun, with new daily tasks.</summary>
public sealed class BattlePassCrossDayEventArgs : PlainEvent<BattlePassCrossDayEventArgs>;

/// <summary>Something was bought with coins of the pass.</summary>
public sealed class BPExchangeStoreUpdatePureEventArgs : GameEvent<BPExchangeStoreUpdatePureEventArgs>
{
    public int m_CurrentStoreGoodsId { get; private set; }

    /// <summary>The number of purchases that were added.</summary>
    public int m_CurrentStoreGoodsIdPure { get; private set; }

    public static BPExchangeStoreUpdatePureEventArgs Create(int goodsId, int quantity)
    {
        var e = Acquire();
        e.m_CurrentStoreGoodsId = goodsId;
        e.m_CurrentStoreGoodsIdPure = quantity;
        return e;
    }
}
