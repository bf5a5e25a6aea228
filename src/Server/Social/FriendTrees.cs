using GameExpand;

namespace Vantry.Server;

/// <summary>The trees that grow with friends.</summary>
internal sealed class FriendTrees : Feature
{
    /// <summary>How somebody's tree does, for the eyes of another.</summary>
    public static FRIEND_FESTIVE_INFO Describe(Player owner, Player to) => new()
    {
        Level = 1, FlowerOwnerUserId = owner.UserId, MessageData = new FRIEND_FESTIVE_MESSAGE_DATA()
    };
}
