namespace Vantry.Game;

/// <summary>A key to the stages. Used, it goes into their door.</summary>
public sealed class StageKeyEntity : MergeItemEntity
{
    /// <summary>Whoever keeps the door takes it, by its id.</summary>
    public static Action<string> HandIn { get; set; } = static _ => { };

    public override void UseItem() => HandIn(Ctrl.ItemId);
}
