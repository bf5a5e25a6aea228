/*
 * Keeps a row of conversations and the messages of the open one in step. The base class reads the
 * open friend through Friend, Messages, Send and SetSeenUntil, so curFriendUserId must be set
 * before Refresh runs. Events rebuild the row through ShowFriends, which selects its first item
 * and passes it to ChooseCallback. That method changes the open friend, updates the name line and
 * reloads the messages only if the friend is a different one.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The player's conversations with friends, one of which is open.</summary>
public sealed class FriendChatView : ChatView
{
    private readonly ScrollView friendsContent;
    private readonly UINode emptyObj;
    private readonly TitleSlot epithetParent;
    private readonly Text firendName;
    private readonly Badge m_Mark = LastSeen.CreateNeighbourBadge(0);
    private readonly List<FriendChat_FriendItem> itemList = [];
    private ToggleGroup m_Friends = new();
    /// <summary>
    /// Is 0 until a conversation is chosen. Messages then finds no entry and returns an empty list.
    /// </summary>
    private int curFriendUserId;

    public FriendChatView()
    {
        friendsContent = new ScrollView(false).Sized(0, 124);
        ((LinearBox)friendsContent.Content).Padding = new Padding(6, 4);
        var name = Ui.Row(
                new TitleSlot(30).As(out epithetParent),
                Ui.Text("", Role.Body).As(out firendName).Flexible(),
                m_Mark,
                Ui.Button(Texts.Get("Function/Friends"), Theme.Calm, OpenFriendForm).Named("BtnFriends").Sized(130, 48)
            )
            .Sized(0, 50);
        Head.With(friendsContent, name);
        Add(
            Ui.EmptyState(
                    new ElfView(Species.Petalpip, ElfBody.Idle, 260),
                    Texts.Get("UI/Chat/NothingSaid"),
                    Ui.Button(Texts.Get("Function/Friends"), Theme.Go, OpenFriendForm)
                )
                .As(out emptyObj)
                .Stretched()
        );
    }

    protected override ChatType Type => ChatType.Friend;
    protected override int Friend => curFriendUserId;
    protected override IEnumerable<CHAT_MESSAGE> Messages =>
        Chats.ChatMessageList_Friend.GetValueOrDefault(curFriendUserId)?.MessageList ?? [];
    protected override long NextMessageAt =>
        Chats.lastFriendChatTime + GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FriendSpeakInterval;

    protected override void OnOpen(object? userData)
    {
        // The base empties the message list when the view closes. Starting from 0 makes
        // ChooseCallback treat the first choice as a new friend, so that it loads the messages
        // even if the same friend was open before.
        curFriendUserId = 0;
        base.OnOpen(userData);
        ShowFriends(Chats.curChatFriend);
        WhileOpen.Subscribe<FriendChatEventArgs>(OnFriendChat);
        // The friend who has sent the latest message comes first.
        WhileOpen.Follow<FriendChatEventArgs>(ShowFriends);
        WhileOpen.Follow<BlockEventArgs>(ShowFriends);
        WhileOpen.Follow<RefreshFriendChatInfoEventArgs>(ShowFriends);
        // If the open conversation is removed, 0 matches nobody and the one with the latest
        // message opens instead. If another is removed, the open one stays.
        WhileOpen.Subscribe<RemoveFriendChatEventArgs>(e => ShowFriends(e.friendId == curFriendUserId ? 0 : curFriendUserId));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        curFriendUserId = Chats.curChatFriend = 0;
        friendsContent.Content.DestroyChildren();
    }

    protected override void Send(string text, Action onFailed) => Chats.C_FRIEND_CHAT(curFriendUserId, text, onFailed);

    protected override void SetSeenUntil(int time)
    {
        // Each friend has a separate time and a separate red dot, such as Friends.42 for the user
        // 42. The time never moves back.
        SettingManager.SetFriendChatRedTip(curFriendUserId, Math.Max(time, SettingManager.GetFriendChatRedTip(curFriendUserId)));
        GameEntry.RedDot.ChangeValue($"{nameof(GameFunctionType.Friends)}.{curFriendUserId}", 0, Chats.ChatStartNode);
    }

    // Whoever is looking for somebody in the row goes on from there.
    private void ShowFriends()
    {
        // The overload below scrolls to the start, so the position is saved before it and restored
        // afterwards.
        float place = friendsContent.Offset;
        ShowFriends(curFriendUserId);
        friendsContent.Offset = place;
    }

    // The open conversation comes first, then the others by their latest message.
    private void ShowFriends(int first)
    {
        friendsContent.Content.DestroyChildren();
        friendsContent.Offset = 0;
        itemList.Clear();
        m_Friends = new ToggleGroup();
        // Conversations without messages are left out, except the one that was asked for. The
        // final sort is stable, so it only moves that one to the front: 5, 8, 3 with 3 as first
        // becomes 3, 5, 8.
        foreach (
            var chat in ChatManager
                .SortByLastMessageTime_NoLinq(Chats.ChatMessageList_Friend)
                .Where(chat => chat.MessageList.Count > 0 || chat.FriendUserId == first)
                .OrderByDescending(chat => chat.FriendUserId == first)
        )
        {
            itemList.Add(friendsContent.Content.Add(new FriendChat_FriendItem(chat, m_Friends, ChooseCallback, Chats.RemoveFriendChat)));
        }

        Content.ActiveSelf = itemList.Count > 0;
        emptyObj.ActiveSelf = itemList.Count == 0;
        if (itemList.Count > 0)
        {
            itemList[0].SetSilently(true);
            // Called directly, since the silent selection isn't meant to trigger it. It also
            // updates the name line when the friend stays the same.
            ChooseCallback(itemList[0].UserID);
        }
    }

    private void ChooseCallback(int userId)
    {
        // The user must have an entry in the friend chats, or the lookup throws.
        var friend = Chats.ChatMessageList_Friend[userId].FriendUserInfo;
        bool isOther = curFriendUserId != userId;
        // The conversation may have ended while the player was writing.
        if (isOther && curFriendUserId != 0 && !Chats.ChatMessageList_Friend.ContainsKey(curFriendUserId))
        {
            ClearInput();
        }

        curFriendUserId = Chats.curChatFriend = userId;
        firendName.Value = Markup.Escape(friend.NickName);
        epithetParent.Show(friend.EpithetId);
        m_Mark.ActiveSelf = FriendRules.IsNeighbour(userId);
        // The row is rebuilt for each friend message. Reloading only on a change of friend keeps
        // those rebuilds from scrolling the messages to the end.
        if (isOther)
        {
            Refresh();
        }
    }

    private void OnFriendChat(FriendChatEventArgs e)
    {
        // Messages from other friends only affect the row. They are read from ChatManager when
        // their conversation is chosen.
        if (e.friendId == curFriendUserId)
        {
            OnChatGetNew(e.message);
        }
    }

    private static void OpenFriendForm()
    {
        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
        FormOpeners.Open(UIFormId.FriendsForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
    }
}
