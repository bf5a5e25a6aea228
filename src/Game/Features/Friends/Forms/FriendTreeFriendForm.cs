namespace Vantry.Game;

/// <summary>The tree of the player who is being visited.</summary>
public sealed class FriendTreeFriendForm : FriendTreeForm;
