namespace Vantry.Game;

/// <summary>A pass or its upgrade was bought.</summary>
public sealed class BattlePassUnlockEventArgs : GameEvent<BattlePassUnlockEventArgs>
{
    public int ProductId { get; private set; }

    public static BattlePassUnlockEventArgs Create(int productId)
    {
        var e = Take();
        e.ProductId = productId;
        return e;
    }
}

/// <summary>A pass has changed: its progress, its claimed rewards, or the server's description.</summary>
public sealed class BattlePassUpdateEventArgs : GameEvent<BattlePassUpdateEventArgs>
{
    /// <summary>Whether the rewards of the levels have changed, too.</summary>
    public bool NeedRefreshModel { get; private set; }

    public static BattlePassUpdateEventArgs Create(bool needRefreshModel)
    {
        var e = Take();
        e.NeedRefreshModel = needRefreshModel;
        return e;
    }
}

/// <summary>A new day has begun, with new daily tasks.</summary>
public sealed class BattlePassCrossDayEventArgs : GameEvent<BattlePassCrossDayEventArgs>
{
    public static BattlePassCrossDayEventArgs Create() => Take();
}

/// <summary>Something was bought with coins of the pass.</summary>
public sealed class BPExchangeStoreUpdatePureEventArgs : GameEvent<BPExchangeStoreUpdatePureEventArgs>
{
    public int m_CurrentStoreGoodsId { get; private set; }

    /// <summary>The number of purchases that were added.</summary>
    public int m_CurrentStoreGoodsIdPure { get; private set; }

    public static BPExchangeStoreUpdatePureEventArgs Create(int goodsId, int quantity)
    {
        var e = Take();
        (e.m_CurrentStoreGoodsId, e.m_CurrentStoreGoodsIdPure) = (goodsId, quantity);
        return e;
    }
}
