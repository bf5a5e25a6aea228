using CommonMap;

namespace Vantry.Game;

// Clothes of the player's figure and of the elves.
public partial class UserDataManager
{
    /// <summary>What the player's figure wears, by the kind of cloth.</summary>
    public Dictionary<int, int> UserCurrentPartTypeIdDicts { get; } = [];

    /// <summary>The clothes that the player has for the elves of each chain.</summary>
    public Dictionary<int, List<int>> DicChainInfo { get; } = [];

    /// <summary>What each elf wears, by its id.</summary>
    public Dictionary<string, int> DicInfo { get; } = [];

    public void AddUserDress(DRESS_INFO dress)
    {
    }

    public void AddServer_ElfDress(ELF_DRESS_INFO dress)
    {
    }

    /// <summary>The red dots of clothes that the player hasn't looked at.</summary>
    public void UpdateRedTip()
    {
    }

    /// <summary>There is an elf now whom clothes fit that nobody has looked at.</summary>
    public void RefreshElfReadTip(int chainid)
    {
    }

    /// <summary>What the player's figure offers is counted anew every day.</summary>
    public void TimeZeroRefreshUserRoleEvent()
    {
    }

    public void NotifyGET_USER_PROTAGONIST_EVENT_INFO()
    {
    }
}
