namespace Vantry.Game;

/// <summary>A pack that is offered for a while.</summary>
/// <param name="CloseTime">When the offer ends; 0 for never.</param>
public sealed record TriggerPackInfo(DRTriggerPack DRTriggerPackInfo, int CloseTime);

/// <summary>Packs that are offered when something happens.</summary>
public sealed class TriggerPackMgr : SingLeton<TriggerPackMgr>
{
    /// <summary>The offers of each type, the one that ends first at the head.</summary>
    public Dictionary<int, List<TriggerPackInfo>> TriggerPackInfosTypeDics { get; } = [];
}
