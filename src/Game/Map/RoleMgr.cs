namespace Vantry.Game;

/// <summary>The players who walk about on a map.</summary>
public sealed class RoleMgr : SingLeton<RoleMgr>
{
    /// <summary>The whole map is there to walk on.</summary>
    public void LoadMapCompleteRoleInit()
    {
    }

    public void RemoveAll()
    {
    }
}
