using CommonMap;

namespace Vantry.Game;

// Clothes of the player's figure and of the elves.
public partial class UserDataManager
{
    public void AddUserDress(DRESS_INFO dress)
    {
    }

    public void AddServer_ElfDress(ELF_DRESS_INFO dress)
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
