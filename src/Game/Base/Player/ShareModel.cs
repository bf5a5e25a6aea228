namespace Vantry.Game;

/// <summary>What can be shown to others in a chat.</summary>
public enum ShareModel
{
    HomeTrain = 1,
    SocialTrade = 2,
    FriendTree = 3,
    ClubInvite = 4
}

/// <summary>Where something is said.</summary>
public enum ChatType
{
    None,
    World,
    Club,
    Friend
}
