namespace Vantry.Game;

/// <summary>A pass was bought, or made golden.</summary>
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

/// <summary>A pass has changed: steps were made, gifts taken, or the server has described it anew.</summary>
public sealed class BattlePassUpdateEventArgs : GameEvent<BattlePassUpdateEventArgs>
{
    /// <summary>The gifts along the road, too.</summary>
    public bool NeedRefreshModel { get; private set; }

    public static BattlePassUpdateEventArgs Create(bool needRefreshModel)
    {
        var e = Take();
        e.NeedRefreshModel = needRefreshModel;
        return e;
    }
}

/// <summary>A new day, with new daily tasks.</summary>
public sealed class BattlePassCrossDayEventArgs : GameEvent<BattlePassCrossDayEventArgs>
{
    public static BattlePassCrossDayEventArgs Create() => Take();
}

/// <summary>Coins of the pass were exchanged.</summary>
public sealed class BPExchangeStoreUpdatePureEventArgs : GameEvent<BPExchangeStoreUpdatePureEventArgs>
{
    public int m_CurrentStoreGoodsId { get; private set; }

    /// <summary>So many more.</summary>
    public int m_CurrentStoreGoodsIdPure { get; private set; }

    public static BPExchangeStoreUpdatePureEventArgs Create(int goodsId, int quantity)
    {
        var e = Take();
        (e.m_CurrentStoreGoodsId, e.m_CurrentStoreGoodsIdPure) = (goodsId, quantity);
        return e;
    }
}
