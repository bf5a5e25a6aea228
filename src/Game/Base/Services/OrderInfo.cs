namespace Vantry.Game;

/// <summary>Where an order comes from.</summary>
public enum PaySource
{
    /// <summary>Paid, but not delivered yet, as the server tells.</summary>
    SupplyOrder = 99,
    Pay = 100,
    Cheat = 101
}

public enum EPAYMENT_CHANNEL
{
    PC,
    WxMiniGame,
    DYMiniGame,
    Android
}

/// <summary>A purchase that is asked for.</summary>
public sealed record OrderCreateInfo(int productId, PaySource source)
{
    public EPAYMENT_CHANNEL channel { get; set; }
}

/// <summary>An order that the server has made of it; its amount is in yuan.</summary>
public sealed record OrderPayInfo(OrderCreateInfo orderCreateInfo)
{
    public string orderId { get; set; } = "";
    public int payAmount { get; set; }
}

/// <summary>The same in a shop of another system.</summary>
public sealed record IOSOrderInfo(string env, string orderNo, string productName);
