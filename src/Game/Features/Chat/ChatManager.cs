namespace Vantry.Game;

/// <summary>Where something is said.</summary>
public enum ChatType
{
    None,
    World,
    Club,
    Friend
}

/// <param name="chatType">The channel that is open at first.</param>
public sealed record ChatFormParam(ChatType chatType);

/// <summary>What players say to each other.</summary>
public sealed class ChatManager : SingLeton<ChatManager>
{
    /// <summary>The marks of all channels hang below it.</summary>
    public RedDotNode ChatStartNode { get; } = GameEntry.RedDot.GetOrAddNode("Chat");

    /// <summary>Emojis that the player hasn't seen yet.</summary>
    public List<int> waitUnlockEmojiList { get; } = [];

    /// <summary>The player doesn't want to hear from this one.</summary>
    public bool isBlocked(int userId) => false;
}
