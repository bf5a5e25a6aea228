namespace Vantry.Game;

/// <summary>Where an order comes from.</summary>
public enum PaySource
{
    /// <summary>Already paid, but not delivered yet.</summary>
    SupplyOrder = 99,
    Pay = 100,
    Cheat = 101,
}

public enum EPAYMENT_CHANNEL
{
    PC,
    WxMiniGame,
    DYMiniGame,
    Android,
}

/// <summary>A purchase that the player wants to make.</summary>
public sealed record OrderCreateInfo(int productId, PaySource source)
{
    public EPAYMENT_CHANNEL channel { get; set; }
}

/// <summary>The server's order for a purchase. The amount is in yuan.</summary>
public sealed record OrderPayInfo(OrderCreateInfo orderCreateInfo)
{
    public string orderId { get; set; } = "";
    public int payAmount { get; set; }
}

/// <summary>An order in the shop of another operating system.</summary>
public sealed record IOSOrderInfo(string env, string orderNo, string productName);
