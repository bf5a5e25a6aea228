namespace Vantry.Game;

/// <summary>The handbook of everything that the player has met.</summary>
public sealed class IllustratedManager : SingLeton<IllustratedManager>
{
    public bool m_FunctionIsUnlocked => false;

    /// <summary>All that was ever met.</summary>
    public List<int> m_HandbookCollectedConfigIds { get; } = [];
}
