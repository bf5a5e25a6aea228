namespace Vantry.Game;

/// <summary>The handbook of everything that the player has met.</summary>
public sealed class IllustratedManager : SingLeton<IllustratedManager>
{
    public bool m_FunctionIsUnlocked => false;
}
