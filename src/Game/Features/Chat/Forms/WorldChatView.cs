using CommonMap;

namespace Vantry.Game;

/// <summary>The chat of all players.</summary>
public sealed class WorldChatView : ChatView
{
    protected override ChatType Type => ChatType.World;
    protected override IEnumerable<CHAT_MESSAGE> Messages => Chats.ChatMessageList_World;
    protected override long NextMessageAt => Chats.lastWorldChatTime + Constants.WorldSpeakInterval;
    protected override bool RestoresRefusedText => true;

    private static DRGlobalConstant Constants => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Refresh();
        WhileOpen.Subscribe<WorldChatEventArgs>(e => OnChatGetNew(e.message));
    }

    protected override bool MaySpeak()
    {
        if (UserDataManager.Instance.GetLevel() >= Constants.WorldSpeakLevel)
        {
            return true;
        }

        TipsForm.ShowMessage(Texts.Get("UITips/SpeakUnlock", Constants.WorldSpeakLevel));
        return false;
    }

    protected override void Send(string text, Action onFailed) => Chats.C_WORLD_CHAT(text, onFailed);

    protected override void SetSeenUntil(int time)
    {
        SettingManager.WorldChatRedTip = Math.Max(time, SettingManager.WorldChatRedTip);
        GameEntry.RedDot.ChangeValue(nameof(GameFunctionType.WorldChat), 0, Chats.ChatStartNode);
    }
}
