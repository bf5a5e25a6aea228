using CommonMap;
using GameExpand;

namespace Vantry.Game;

/// <summary>The player's friends, and the tree that grows with them.</summary>
public sealed class FriendManager : SingLeton<FriendManager>
{
    public int friendTreeLevel => 0;
    public int waterTimes => 0;

    /// <summary>Whose island the player visits, and how the tree there does.</summary>
    public USER_LIST_PROFILE_INFO? FriendUserData => null;
    public bool isFriendVisiting { get; set; }
    public FRIEND_FESTIVE_INFO? FriendFestiveInfo => null;

    public void C_FRIEND_LIST(Action onReply) => onReply();
    public void C_FRIEND_FESTIVE_INFO(Action<S_FRIEND_FESTIVE_INFO> onReply) => onReply(new S_FRIEND_FESTIVE_INFO());

    /// <summary>Who is being visited.</summary>
    public int curFriendID { get; set; }

    /// <summary>How much the player has caught of what drifts by there.</summary>
    public int CurFriendFlotageCount { get; private set; }

    public void SetCurFriendFlotageCount(int count) => CurFriendFlotageCount = count;

    /// <summary>Points at the tree that grows with friends.</summary>
    public void ShowGuideUI()
    {
    }
}
