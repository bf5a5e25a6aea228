namespace Vantry.Game;

// The stickers that the player may use in a chat.
public partial class UserDataManager
{
    public void UnlockedEmoji(int configId)
    {
        if (Data.EmojiList.Contains(configId))
        {
            return;
        }
        Data.EmojiList.Add(configId);
        var chat = ChatManager.Instance;
        if (!isWaitUnlockEmoji(configId))
        {
            chat.waitUnlockEmojiList.Add(configId);
            int type = GameEntry.ConfigTable.Tables.DTEmoji.GetOrDefault(configId)?.EmojiType ?? 0;
            GameEntry.RedDot.GetOrAddNode(MarkOf(configId, type), chat.ChatStartNode).ChangeValue(1);
        }
    }

    public bool isUnlockEmoji(int configId) =>
        GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultUserEmoji.Contains(configId) || Data.EmojiList.Contains(configId);
    public bool isWaitUnlockEmoji(int configId) => ChatManager.Instance.waitUnlockEmojiList.Contains(configId);

    /// <summary>The player has seen a new emoji.</summary>
    public void RemoveWaitUnlockEmoji(int configId, int type)
    {
        if (ChatManager.Instance.waitUnlockEmojiList.Remove(configId))
        {
            GameEntry.RedDot.ChangeValue(MarkOf(configId, type), 0, ChatManager.Instance.ChatStartNode);
        }
    }

    private static string MarkOf(int emoji, int type) => $"Emoji.{type}.{emoji}";
}
