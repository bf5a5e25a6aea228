using CommonMap;

namespace Vantry.Game;

/// <param name="Parent">Where the view takes all the room.</param>
/// <param name="shareModel">What lies ready to be sent.</param>
internal sealed record ChatUISubViewParam(UINode Parent, ShareModel shareModel);

/// <summary>One chat: what was said there, and the line to say something. All three kinds share this.</summary>
public abstract class ChatView : UISubViewLogic
{
    private const int c_TooSoon = 610001, c_UnwantedWord = 901001, c_StampAfter = 300, c_LongestText = 100;
    private const string c_Invitation = "<color=#FF8976>屿社-{0}</color>  ", c_InvitationBegins = "<color=#FF8976>", c_InvitationEnds = "</color>  ";

    private readonly List<ChatModel> chatList = [];
    private readonly ListView chatAdapter;
    private readonly InputField chatInput;
    private readonly EmojiPanel emojiPanel;
    private readonly UINode callHelpObj;
    private string clubInvideStr = "", clubInvideStr_old = "";
    private int chatStartTime;

    protected ChatView()
    {
        chatInput = new InputField(Texts.Say("说点什么...")) ;
        chatInput.Changed += ChatInputOnValueChange;
        chatInput.Submitted += _ => SendBtnOnClick();
        chatInput.Tapped += () => emojiPanel!.ActiveSelf = false;
        callHelpObj = new RoundButton("Friends/Gift/1", "", Theme.Calm, 62).OnClicked(ShowItemHelpForm).Named("callHelpObj");
        Tools = Ui.Row(callHelpObj, chatInput.Named("chatInput").Growing(), new RoundButton("Chat/EmojiGroup/Faces", "", Theme.Buy, 62).OnClicked(OpenChooseEmojiPage)
            .Named("BtnEmoji").Marked(0, 0, ChatManager.Instance.ChatStartNode, "Emoji"), Ui.Button(Texts.Say("发送"), Theme.Go, SendBtnOnClick).Named("BtnSend").Sized(130, 60)).Sized(0, 70);
        chatAdapter = new ListView(static () => new ChatHolder(), (cell, index) => ((ChatHolder)cell).UpdateFromModel(chatList[index]))
        {
            HeightOf = index => chatList[index].Height, Gap = 0
        };
        Content = Ui.Column(Head, Ui.Text(Texts.Say("这里的邻居和社员都是游戏里的角色。"), Role.Tiny, 0.5f).Sized(0, 26), chatAdapter.Named("chatAdapter").Growing(), Tools);
        Content.Gap = 4;
        emojiPanel = new EmojiPanel(ChooseEmoji).Sized(690, 300).At(0.5f, 0, 0, 80).Hidden();
        this.With(Content.Over(), emojiPanel);
    }

    /// <summary>Above the lines.</summary>
    protected LinearBox Head { get; } = Ui.Column();
    protected LinearBox Tools { get; }
    protected LinearBox Content { get; }
    protected abstract ChatType Type { get; }

    /// <summary>The newest first.</summary>
    protected abstract IEnumerable<CHAT_MESSAGE> Messages { get; }

    /// <summary>When the player may speak again, by the server's clock.</summary>
    protected abstract long NextTime { get; }

    /// <summary>The player's words come back when they were no good for an invitation.</summary>
    protected virtual bool KeepsRefused => false;

    protected static ChatManager Chats => ChatManager.Instance;

    /// <summary>How an invitation begins is the game's; the rest is somebody's, and plain.</summary>
    public static string ShowInvitation(string text)
    {
        int end = text.IndexOf(c_InvitationEnds, StringComparison.Ordinal);
        bool isWhole = end > 0 && text.StartsWith(c_InvitationBegins, StringComparison.Ordinal) && !text[c_InvitationBegins.Length..end].Contains('<', StringComparison.Ordinal);
        int start = isWhole ? end + c_InvitationEnds.Length : 0;
        return text[..start] + Markup.Escape(text[start..]);
    }

    /// <summary>Shows everything anew, at its end.</summary>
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
            // The list has its size by then.
            WhileOpen.Delay(0.02f, ShowEnd);
            See(chatList[^1].message.Time);
        }
    }

    protected internal override void OnOpen(object? userData)
    {
        var param = (ChatUISubViewParam)userData!;
        PlaceIn(param.Parent);
        Stretch();
        // Whoever has no street has nothing to ask for.
        callHelpObj.ActiveSelf = Type != ChatType.World && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.OperateMap)
            && BuildingMgr.Instance.PlayerHut is { BuildInfo.Level: > 0 };
        chatInput.Value = chatInput.Prefix = clubInvideStr = "";
        chatInput.CharacterLimit = c_LongestText;
        if (param.shareModel == ShareModel.ClubInvite && SocialClubMgr.Instance.SelfClubInfo is { } club)
        {
            chatInput.Prefix = clubInvideStr = Texts.Say(c_Invitation, club.Name);
            chatInput.CharacterLimit += clubInvideStr.Length;
            chatInput.Value = clubInvideStr_old = clubInvideStr + Texts.Say("火热招新");
        }
        WhileOpen.Subscribe<ChatChangeStateEventArgs>(e => OnChatRefresh(e.message));
        WhileOpen.Subscribe<BlockEventArgs>(_ => Refresh());
    }

    protected internal override void OnClose(bool isShutdown, object? userData)
    {
        emojiPanel.OnClose();
        chatList.Clear();
        chatAdapter.SetCount(0);
    }

    protected abstract void Send(string text, Action onFailed);

    /// <summary>The player has seen everything until then.</summary>
    protected abstract void See(int time);

    protected virtual bool MaySpeak() => true;

    /// <summary>Who hears it, if not several.</summary>
    protected virtual int Friend => 0;

    protected void OnChatGetNew(CHAT_MESSAGE message)
    {
        // Whoever came here because of it has read it already.
        if (!Chats.isBlocked(message.UserId) && !chatList.Exists(shown => ReferenceEquals(shown.message, message)))
        {
            if (Append(message))
            {
                chatAdapter.Insert(chatList.Count - 1, 1, true);
                if (chatList[^1].IsMine)
                {
                    ShowEnd();
                }
            }
            See(message.Time);
        }
    }

    private void ShowEnd() => chatAdapter.ScrollToRow(chatList.Count - 1, 1, 0);

    // What only looks like a sticker isn't shown.
    private bool Append(CHAT_MESSAGE message)
    {
        if (Chats.isBlocked(message.UserId) || ChatRules.IsSticker(message.Message) && GameEntry.ConfigTable.Tables.DTEmoji.GetOrDefault(ChatRules.StickerOf(message.Message)) == null)
        {
            return false;
        }
        bool isStamped = message.Time >= chatStartTime + c_StampAfter;
        chatStartTime = isStamped ? message.Time : chatStartTime;
        chatList.Add(new ChatModel(message, Type, isStamped));
        return true;
    }

    // Also other cards for the same thing tell how much of it the player has.
    private void OnChatRefresh(CHAT_MESSAGE message)
    {
        if (chatList.Find(model => model.message.Type == message.Type && model.message.Message == message.Message) is { } changed)
        {
            changed.message = message;
        }
        chatAdapter.Rebind();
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
            TipsForm.ShowMessage(Texts.Say("请勿发送空字符串"));
        }
        else if (IsTooSoon())
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(c_TooSoon);
        }
        else
        {
            bool isInvitation = clubInvideStr != "" && text.StartsWith(clubInvideStr, StringComparison.Ordinal);
            string words = isInvitation ? text[clubInvideStr.Length..] : text;
            EndInvitation("");
            if (SensitiveWords.check(words))
            {
                GameEntry.SystemPrompt.ShowSystemPrompt(c_UnwantedWord);
                chatInput.Value = isInvitation && KeepsRefused ? words : "";
            }
            else if (isInvitation)
            {
                Chats.C_CHAT_CLUB_RECRUITMENT(Type, Friend, text, () => GiveBack(words));
            }
            else
            {
                Send(text, () => GiveBack(text));
            }
        }
    }

    private void ShowItemHelpForm() => GameEntry.UI.OpenUIForm(UIFormId.ItemHelpForm, new ItemHelpParam(Type, Friend));

    // It was never said, and needn't be typed again.
    private void GiveBack(string text)
    {
        if (Available && chatInput.Value == "")
        {
            chatInput.Value = text;
        }
    }

    private bool IsTooSoon() => TimeUtility.GetClientEpochTimestamp() < NextTime;

    // Whoever changes how an invitation begins has only his own words left.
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
        chatInput.CharacterLimit = c_LongestText;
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
            GameEntry.SystemPrompt.ShowSystemPrompt(c_TooSoon);
        }
        else
        {
            Send(ChatRules.Sticker(id), static () => { });
        }
    }
}
