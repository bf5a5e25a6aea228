namespace Vantry.Game;

/// <summary>A machine that makes things by itself.</summary>
public sealed class AutoMachineEntity : MergeItemEntity
{
    /// <summary>The part of its present round that is over; all of it when it can hold no more.</summary>
    public float GetSpawnCDAmount() => 0;

    /// <summary>Gives one of the things that it has made.</summary>
    public void CreateRandomOne()
    {
    }
}
