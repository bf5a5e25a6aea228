using CommonMap;

namespace Vantry.Game;

/// <param name="Parent">The node that the view fills.</param>
/// <param name="shareModel">The kind of card that is prepared for sending.</param>
internal sealed record ChatUISubViewParam(UINode Parent, ShareModel shareModel);

/// <summary>The base of the three chats: the messages, and the input field.</summary>
public abstract class ChatView : UISubViewLogic
{
    private const int c_SecondsBetweenTimestamps = 300;
    private const int c_MaxTextLength = 100;
    private const string c_Invitation = "UI/Chat/InvitationFrom";
    private const string c_InvitationBegins = "<color=#FF8976>";
    private const string c_InvitationEnds = "</color>  ";

    private readonly List<ChatModel> chatList = [];
    private readonly ListView chatAdapter;
    private readonly InputField chatInput;
    private readonly EmojiPanel emojiPanel;
    private readonly UINode callHelpObj;
    private readonly UINode m_Hint;
    private string clubInvideStr = "";
    private string clubInvideStr_old = "";
    private int chatStartTime;

    protected ChatView()
    {
        chatInput = new InputField(Texts.Get("UI/Chat/SaySomething"));
        chatInput.Changed += ChatInputOnValueChange;
        chatInput.Submitted += _ => SendBtnOnClick();
        chatInput.Tapped += () => emojiPanel!.ActiveSelf = false;
        callHelpObj = new RoundButton("Friends/Gift/1", "", Theme.Calm, 62).OnClicked(ShowItemHelpForm).Named("callHelpObj");
        Tools = Ui.Row(
                callHelpObj,
                chatInput.Named("chatInput").Flexible(),
                new RoundButton("Chat/EmojiGroup/Faces", "", Theme.Buy, 62)
                    .OnClicked(OpenChooseEmojiPage)
                    .Named("BtnEmoji")
                    .WithRedDot(0, 0, ChatManager.Instance.ChatStartNode, "Emoji"),
                Ui.Button(Texts.Get("Common/Btn/Send"), Theme.Go, SendBtnOnClick).Named("BtnSend").Sized(130, 60)
            )
            .Sized(0, 70);
        chatAdapter = new ListView(static () => new ChatHolder(), (cell, index) => ((ChatHolder)cell).UpdateFromModel(chatList[index]))
        {
            HeightOf = index => chatList[index].Height,
            Gap = 0,
        };
        m_Hint = Ui.Text(Texts.Get("UI/Friends/CharactersNote"), Role.Tiny, 0.5f).Sized(0, 26);
        Content = Ui.Column(Head, m_Hint, chatAdapter.Named("chatAdapter").Flexible(), Tools);
        Content.Gap = 4;
        emojiPanel = new EmojiPanel(ChooseEmoji)
            .Sized(690, 300)
            .AtAnchor(0.5f, 0, 0, 80)
            .OnEscape(() => emojiPanel!.ActiveSelf = false)
            .Hidden();
        this.With(Content.Stretched(), emojiPanel);
    }

    /// <summary>The nodes above the messages.</summary>
    protected LinearBox Head { get; } = Ui.Column();
    protected LinearBox Tools { get; }
    protected LinearBox Content { get; }
    protected abstract ChatType Type { get; }

    /// <summary>The messages, the newest first.</summary>
    protected abstract IEnumerable<CHAT_MESSAGE> Messages { get; }

    /// <summary>When the player can send the next message, by the server's clock.</summary>
    protected abstract long NextMessageAt { get; }

    /// <summary>Whether the text returns to the input field if the server has refused it for an invitation.</summary>
    protected virtual bool RestoresRefusedText => false;

    protected static ChatManager Chats => ChatManager.Instance;

    /// <summary>Formats an invitation. Only its beginning, which the game has written, may contain markup.</summary>
    public static string ShowInvitation(string text)
    {
        int end = text.IndexOf(c_InvitationEnds, StringComparison.Ordinal);
        bool isWhole =
            end > 0
            && text.StartsWith(c_InvitationBegins, StringComparison.Ordinal)
            && !text[c_InvitationBegins.Length..end].Contains('<', StringComparison.Ordinal);
        int start = isWhole ? end + c_InvitationEnds.Length : 0;
        return text[..start] + Markup.Escape(text[start..]);
    }

    /// <summary>Shows all messages, and scrolls to the last one.</summary>
    public void Refresh()
    {
        chatStartTime = 0;
        chatList.Clear();
        foreach (var message in Messages.Reverse())
        {
            Append(message);
        }

        chatAdapter.SetCount(chatList.Count);
        if (chatList.Count > 0)
        {
            // The list needs a moment to get its size.
            WhileOpen.Delay(0.02f, ShowEnd);
            SetSeenUntil(chatList[^1].message.Time);
        }
    }

    protected override void OnOpen(object? userData)
    {
        var param = (ChatUISubViewParam)userData!;
        AttachToParent(param.Parent);
        Stretch();
        // Players without a street can't ask for goods.
        callHelpObj.ActiveSelf =
            Type != ChatType.World
            && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.OperateMap)
            && BuildingMgr.Instance.PlayerHut is { BuildInfo.Level: > 0 };
        // Private conversations have a mark of their own for characters of the game.
        m_Hint.ActiveSelf = Type != ChatType.Friend;
        chatInput.Value = chatInput.Prefix = clubInvideStr = "";
        chatInput.CharacterLimit = c_MaxTextLength;
        if (param.shareModel == ShareModel.ClubInvite && SocialClubMgr.Instance.SelfClubInfo is { } club)
        {
            chatInput.Prefix = clubInvideStr = Texts.Get(c_Invitation, club.Name);
            chatInput.CharacterLimit += clubInvideStr.Length;
            chatInput.Value = clubInvideStr_old = clubInvideStr + Texts.Get("UI/Chat/InvitationWords");
        }

        WhileOpen.Subscribe<ChatChangeStateEventArgs>(e => OnChatRefresh(e.message));
        // All cards for the same request are updated, since each shows its progress.
        WhileOpen.Follow<ChatChangeStateEventArgs>(chatAdapter.Rebind);
        WhileOpen.Subscribe<BlockEventArgs>(_ => Refresh());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        emojiPanel.OnClose();
        chatList.Clear();
        chatAdapter.SetCount(0);
    }

    protected abstract void Send(string text, Action onFailed);

    /// <summary>Stores that the player has seen all messages up to this time.</summary>
    protected abstract void SetSeenUntil(int time);

    protected virtual bool MaySpeak() => true;

    /// <summary>The friend who receives the messages; 0 in chats with several players.</summary>
    protected virtual int Friend => 0;

    protected void OnChatGetNew(CHAT_MESSAGE message)
    {
        // The message may already be in the list, if the player has opened this chat because of it, or if all messages were loaded again
        // since then.
        bool isKept = Messages.Any(kept => ReferenceEquals(kept, message));
        if (
            !Chats.isBlocked(message.UserId)
            && !chatList.Exists(shown => isKept ? ReferenceEquals(shown.message, message) : shown.message.Equals(message))
        )
        {
            if (Append(message))
            {
                UGuiForm.PlayUISound(chatList[^1].IsMine ? SoundId.ChatSent : SoundId.Chat);
                chatAdapter.Insert(chatList.Count - 1, 1, holdsEnd: true);
                if (chatList[^1].IsMine)
                {
                    ShowEnd();
                }
            }

            SetSeenUntil(message.Time);
        }
    }

    /// <summary>Empties the input field, so that nobody reads what was meant for somebody else.</summary>
    protected void ClearInput()
    {
        EndInvitation("");
        chatInput.Clear();
    }

    private void ShowEnd() => chatAdapter.ScrollToRow(chatList.Count - 1, 1, 0);

    // Adds a message to the list. Stickers that aren't in this version's tables are left out.
    private bool Append(CHAT_MESSAGE message)
    {
        if (
            Chats.isBlocked(message.UserId)
            || ChatRules.IsSticker(message.Message)
                && GameEntry.ConfigTable.Tables.DTEmoji.GetOrDefault(ChatRules.StickerIdOf(message.Message)) == null
        )
        {
            return false;
        }

        bool isStamped = message.Time >= chatStartTime + c_SecondsBetweenTimestamps;
        chatStartTime = isStamped ? message.Time : chatStartTime;
        chatList.Add(new ChatModel(message, Type, isStamped));
        return true;
    }

    private void OnChatRefresh(CHAT_MESSAGE message)
    {
        if (chatList.Find(model => model.message.Type == message.Type && model.message.Message == message.Message) is { } changed)
        {
            changed.message = message;
        }
    }

    private void SendBtnOnClick()
    {
        string text = chatInput.Value;
        if (!MaySpeak())
        {
            return;
        }

        if (string.IsNullOrWhiteSpace(text))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/EmptyMessage"));
        }
        else if (IsTooSoon())
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TalksTooSoon);
        }
        else
        {
            int friend = Friend;
            bool isInvitation = clubInvideStr != "" && text.StartsWith(clubInvideStr, StringComparison.Ordinal);
            string words = isInvitation ? text[clubInvideStr.Length..] : text;
            EndInvitation("");
            if (SensitiveWords.check(words))
            {
                GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.UnwantedWord);
                chatInput.Value = isInvitation && RestoresRefusedText ? words : "";
            }
            else if (isInvitation)
            {
                Chats.C_CHAT_CLUB_RECRUITMENT(Type, Friend, text, () => RestoreInput(words, friend));
            }
            else
            {
                Send(text, () => RestoreInput(text, friend));
            }
        }
    }

    private void ShowItemHelpForm() => GameEntry.UI.OpenUIForm(UIFormId.ItemHelpForm, new ItemHelpParam(Type, Friend));

    // A message that wasn't sent returns to the input field, unless another conversation is open by now.
    private void RestoreInput(string text, int friend)
    {
        if (Available && Friend == friend && chatInput.Value == "")
        {
            chatInput.Value = text;
        }
    }

    private bool IsTooSoon() => Chats.IsSending(Type) || TimeUtility.GetClientEpochTimestamp() < NextMessageAt;

    // If the player changes the prepared beginning of an invitation, it is removed and only the player's own text stays.
    private void ChatInputOnValueChange(string text)
    {
        if (clubInvideStr == "")
        {
            return;
        }

        if (text.StartsWith(clubInvideStr, StringComparison.Ordinal))
        {
            clubInvideStr_old = text;
        }
        else
        {
            EndInvitation(clubInvideStr_old[clubInvideStr.Length..]);
        }
    }

    private void EndInvitation(string rest)
    {
        chatInput.Prefix = clubInvideStr = "";
        chatInput.CharacterLimit = c_MaxTextLength;
        chatInput.Value = rest;
    }

    private void OpenChooseEmojiPage()
    {
        emojiPanel.ActiveSelf = !emojiPanel.ActiveSelf;
        emojiPanel.InitPanel();
    }

    private void ChooseEmoji(int id)
    {
        emojiPanel.ActiveSelf = false;
        if (IsTooSoon())
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TalksTooSoon);
        }
        else
        {
            Send(ChatRules.StickerText(id), static () => { });
        }
    }
}
