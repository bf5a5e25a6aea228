namespace Vantry.Game;

/// <summary>
/// Tells the platform that brought a player here what became of him. Only Android devices have one; everywhere else, and so in this program,
/// every report is skipped without a trace.
/// </summary>
public sealed class AttributionBridge : FrameworkComponent
{
    public void ReportRegisterAttribution(string registerChannel)
    {
    }

    /// <summary>The amount is in yuan.</summary>
    public void ReportPurchaseAttribution(string payChannel, int amountYuan, string goodsId)
    {
    }

    public void ReportAdAttribution(string adType, string adUnitId, string eventType)
    {
    }
}
