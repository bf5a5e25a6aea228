using GameExpand;

namespace Vantry.Game;

// The tree that grows with friends.
public sealed partial class FriendManager
{
    public int friendTreeLevel => 0;
    public int waterTimes => 0;

    /// <summary>How the tree does where the player visits.</summary>
    public FRIEND_FESTIVE_INFO? FriendFestiveInfo { get; private set; }

    public void C_FRIEND_FESTIVE_INFO(Action<S_FRIEND_FESTIVE_INFO> onReply) => onReply(new S_FRIEND_FESTIVE_INFO());

    private void UnlcokFriendTree() => C_FRIEND_FESTIVE_INFO(static _ => { });
}
