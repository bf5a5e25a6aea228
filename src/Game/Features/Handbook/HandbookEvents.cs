namespace Vantry.Game;

/// <summary>The handbook has a new entry.</summary>
public sealed class IllustratedCollectedEventArgs : ValueEvent<IllustratedCollectedEventArgs, int>
{
    public int configId => Value;
}

public sealed class CheckHandBookRedTipEventArgs : PlainEvent<CheckHandBookRedTipEventArgs>;
