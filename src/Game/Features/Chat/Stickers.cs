namespace Vantry.Game;

/// <summary>The stickers that the player can use in chats.</summary>
public static class Stickers
{
    public static void UnlockedEmoji(this UserDataManager player, int configId)
    {
        if (player.EmojiList.Contains(configId))
        {
            return;
        }

        player.EmojiList.Add(configId);
        if (!player.isWaitUnlockEmoji(configId) && GameEntry.ConfigTable.Tables.DTEmoji.GetOrDefault(configId) is { } row)
        {
            SettingManager.SetRedDotValue(RedDotKeyOf(configId, row.EmojiType), 1);
            MarkAsNew(row);
        }
    }

    /// <summary>Marks the stickers that the player hasn't looked at as new.</summary>
    public static void MarkNewEmojis(this UserDataManager player)
    {
        foreach (
            var row in GameEntry.ConfigTable.Tables.DTEmoji.DataList.Where(row =>
                !player.isWaitUnlockEmoji(row.ID) && SettingManager.GetRedDotValue(RedDotKeyOf(row.ID, row.EmojiType), 0) > 0
            )
        )
        {
            MarkAsNew(row);
        }
    }

    public static bool isWaitUnlockEmoji(this UserDataManager player, int configId) =>
        ChatManager.Instance.waitUnlockEmojiList.Contains(configId);

    /// <summary>Marks a new sticker as seen.</summary>
    public static void RemoveWaitUnlockEmoji(this UserDataManager player, int configId, int type)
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
