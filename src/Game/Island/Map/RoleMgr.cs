namespace Vantry.Game;

/// <summary>The players who walk about on a map.</summary>
public sealed class RoleMgr : SingLeton<RoleMgr>
{
    /// <summary>The player's own figure on the map; none yet.</summary>
    public PlayerRoleEntity? Player => null;

    /// <summary>The whole map is there to walk on.</summary>
    public void LoadMapCompleteRoleInit()
    {
    }

    /// <summary>Dresses the player's figure in a form. It has the face that the player wears.</summary>
    public void UpdateUIPlayerRole(UIEntityItem role, IReadOnlyCollection<int> parts, bool isBaseIncluded)
    {
        const string body = "Body";
        role.Find(body)?.Destroy();
        if (GameEntry.ConfigTable.Tables.DTUserPersonality.GetOrDefault(UserDataManager.Instance.GetHeadId()) is { Prefab: ['E', 'l', 'f', '/', .. var species] })
        {
            role.Add(new FigureView(ElfBody.Create(species)).Named(body).Over());
        }
    }

    public void RemoveAll()
    {
    }
}
