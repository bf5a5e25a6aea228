namespace Vantry.Game;

/// <summary>
/// Reports a player's registration and purchases to the platform through which the player came. Only Android devices have such a platform,
/// so this program reports nothing.
/// </summary>
public sealed class AttributionBridge : FrameworkComponent
{
    public void ReportRegisterAttribution(string registerChannel) { }

    /// <summary>The amount is in yuan.</summary>
    public void ReportPurchaseAttribution(string payChannel, int amountYuan, string goodsId) { }

    public void ReportAdAttribution(string adType, string adUnitId, string eventType) { }
}
