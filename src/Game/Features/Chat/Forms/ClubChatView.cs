/*
 * Adds a title line and an empty state to the shared chat, and feeds it with the club's messages.
 * OnOpen lets the base prepare the input field first, then Show displays either the chat or the
 * empty state, depending on whether the club ID is above 0. After that, new messages are appended
 * singly, a club refresh rewrites only the title, and ClubMainFormCheckEventArgs repeats the whole
 * choice and reloads the messages.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The chat of the player's club.</summary>
public sealed class ClubChatView : ChatView
{
    private readonly Text titleTxt;
    private readonly UINode EmptyObj;

    public ClubChatView()
    {
        Head.Add(Ui.Text("", Role.Heading, 0.5f).As(out titleTxt).Sized(0, 40));
        Add(
            Ui.EmptyState(
                    new ElfView(Species.Finnikin, ElfBody.Idle, 260),
                    Texts.Get("UI/Chat/NoClub"),
                    Ui.Button(Texts.Get("UI/Guild/FindOne"), Theme.Go, FindClub)
                )
                .As(out EmptyObj)
                .Stretched()
        );
    }

    protected override ChatType Type => ChatType.Club;
    protected override IEnumerable<CHAT_MESSAGE> Messages => Chats.ChatMessageList_Club;
    /// <summary>
    /// The base refuses to send before this time: a last message at 1000 and an interval of 10
    /// allow the next one from 1010.
    /// </summary>
    protected override long NextMessageAt =>
        Chats.lastClubChatTime + GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.SocialSpeakInterval;

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Show();
        WhileOpen.Subscribe<ClubChatEventArgs>(e => OnChatGetNew(e.message));
        WhileOpen.Subscribe<ClubRefreshEventArgs>(_ => ShowTitle());
        WhileOpen.Subscribe<ClubMainFormCheckEventArgs>(_ => Show());
    }

    protected override void Send(string text, Action onFailed) => Chats.C_CLUB_CHAT(text, onFailed);

    protected override void SetSeenUntil(int time)
    {
        // The larger time wins, so an older message can't move the mark back: 400 after a stored
        // 500 leaves 500.
        SettingManager.SocialClubChatRedTip = Math.Max(time, SettingManager.SocialClubChatRedTip);
        GameEntry.RedDot.ChangeValue(nameof(GameFunctionType.SocialClub), 0, Chats.ChatStartNode);
    }

    private void Show()
    {
        bool hasClub = UserDataManager.Instance.GetSocialClubID() > 0;
        Content.ActiveSelf = hasClub;
        EmptyObj.ActiveSelf = !hasClub;
        if (hasClub)
        {
            ShowTitle();
            Refresh();
        }
    }

    private void ShowTitle() =>
        titleTxt.Value = SocialClubMgr.Instance.SelfClubInfo is { } club ? $"{Markup.Escape(club.Name)} ({club.UserCount})" : "";

    private static void FindClub() =>
        FormOpeners.Open(UIFormId.SocialClubStartForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
}
