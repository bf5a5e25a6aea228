namespace Vantry.Game;

/// <summary>What players can share in a chat.</summary>
public enum ShareModel
{
    HomeTrain = 1,
    SocialTrade = 2,
    FriendTree = 3,
    ClubInvite = 4,
}

/// <summary>The kinds of chats.</summary>
public enum ChatType
{
    None,
    World,
    Club,
    Friend,
}
