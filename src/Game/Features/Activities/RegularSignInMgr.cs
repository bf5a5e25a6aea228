namespace Vantry.Game;

/// <summary>A lot for every day on which the player comes.</summary>
public sealed class RegularSignInMgr : SingLeton<RegularSignInMgr>
{
    public bool m_FunctionIsUnlocked => false;
}
