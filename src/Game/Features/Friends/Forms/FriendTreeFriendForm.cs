namespace Vantry.Game;

/// <summary>The tree of whoever is visited.</summary>
public sealed class FriendTreeFriendForm : FriendTreeForm;
