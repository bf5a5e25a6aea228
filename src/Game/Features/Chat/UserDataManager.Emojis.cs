namespace Vantry.Game;

// The stickers that the player can use in chats.
public partial class UserDataManager
{
    public void UnlockedEmoji(int configId)
    {
        if (Data.EmojiList.Contains(configId))
        {
            return;
        }

        Data.EmojiList.Add(configId);
        if (!isWaitUnlockEmoji(configId) && GameEntry.ConfigTable.Tables.DTEmoji.GetOrDefault(configId) is { } row)
        {
            SettingManager.SetRedDotValue(RedDotKeyOf(configId, row.EmojiType), 1);
            MarkAsNew(row);
        }
    }

    /// <summary>Marks the stickers that the player hasn't looked at as new.</summary>
    public void MarkNewEmojis()
    {
        foreach (
            var row in GameEntry.ConfigTable.Tables.DTEmoji.DataList.Where(row =>
                !isWaitUnlockEmoji(row.ID) && SettingManager.GetRedDotValue(RedDotKeyOf(row.ID, row.EmojiType), 0) > 0
            )
        )
        {
            MarkAsNew(row);
        }
    }

    public bool isUnlockEmoji(int configId) =>
        GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.DefaultUserEmoji.Contains(configId) || Data.EmojiList.Contains(configId);

    public bool isWaitUnlockEmoji(int configId) => ChatManager.Instance.waitUnlockEmojiList.Contains(configId);

    /// <summary>Marks a new sticker as seen.</summary>
    public void RemoveWaitUnlockEmoji(int configId, int type)
    {
        if (ChatManager.Instance.waitUnlockEmojiList.Remove(configId))
        {
            SettingManager.SetRedDotValue(RedDotKeyOf(configId, type), 0);
            GameEntry.RedDot.ChangeValue(RedDotKeyOf(configId, type), 0, ChatManager.Instance.ChatStartNode);
        }
    }

    private static void MarkAsNew(DREmoji row)
    {
        ChatManager.Instance.waitUnlockEmojiList.Add(row.ID);
        GameEntry.RedDot.GetOrAddNode(RedDotKeyOf(row.ID, row.EmojiType), ChatManager.Instance.ChatStartNode).ChangeValue(1);
    }

    private static string RedDotKeyOf(int emoji, int type) => $"Emoji.{type}.{emoji}";
}
