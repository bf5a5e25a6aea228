using CommonMap;

namespace Vantry.Game;

/// <summary>The button that opens the chat, with the latest message.</summary>
public sealed class ChatPreview : HudPart
{
    private const float c_SecondsBetweenPreviews = 2;
    private const float c_MaxWidth = 550;
    private const int c_MaxNameLength = 5;
    private const int c_MaxTextLength = 8;
    private const int c_FirstWideRune = 0x1100;

    private UINode ChatRedPointParent = null!;
    private UINode ChatPreviewInfoObj = null!;
    private UINode m_LeftChatEnter = null!;
    private Text ChatPreviewInfoText = null!;
    private int ChatRedPoint_ID;
    private ChatType curChatShowModel;
    private bool canPopNew = true;
    private Owned? m_PreviewHide;

    private static bool IsChatOpen => FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.WorldChat);

    /// <summary>A message as one short line, with its author and its channel.</summary>
    public static string LineOf(ChatType type, CHAT_MESSAGE message)
    {
        bool isSticker = message.Message.StartsWith("<#Sprite>", StringComparison.Ordinal);
        string text = isSticker ? Texts.Get("UI/Chat/Short/Sticker") : Markup.Escape(Shorten(message.Message, c_MaxTextLength));
        string name = Markup.Escape(Shorten(message.NickName, c_MaxNameLength)) + ":";
        var (color, channel) = type switch
        {
            ChatType.World => ("94CA65", "UI/Chat/Short/World"),
            ChatType.Friend => ("E5A1D4", "UI/Chat/Short/Friend"),
            _ => ("FF8177", "UI/Chat/Short/Club"),
        };
        return $"<color=#{color}>{Texts.Get(channel)}</color><color=#957059>{name}</color><color=#947F72>{text}</color>";
    }

    /// <param name="longest">The length in Chinese characters, including one for the dots. Latin letters count a quarter.</param>
    public static string Shorten(string text, int longest)
    {
        int width = 0;
        int end = 0;
        foreach (var rune in text.EnumerateRunes())
        {
            width += rune.Value < c_FirstWideRune ? 1 : 4;
            end += width <= 4 * (longest - 1) ? rune.Utf16SequenceLength : 0;
        }

        return width > 4 * longest ? text[..end].TrimEnd() + "..." : text;
    }

    protected override void OnBuild()
    {
        Hud.Left.Add(
            new Button()
                .OnClicked(OpenSocialChatForm)
                .As(out m_LeftChatEnter)
                .Sized(72, 72)
                .AtAnchor(0, 0, 10, 232)
                .Hidden()
                .With(
                    Ui.Picture("MainUI/Function/WorldChat").Stretched(),
                    new UINode("", 26, 26).As(out ChatRedPointParent).AtAnchor(1, 1),
                    new Surface("ChatLine", PaintChatLine)
                        .As(out ChatPreviewInfoObj)
                        .Sized(c_MaxWidth, 40)
                        .AtAnchor(0, 0.5f, 78)
                        .With(Ui.Text("", Role.Note).As(out ChatPreviewInfoText).Stretched(18, 0, 18))
                )
        );
    }

    private static void PaintChatLine(SKCanvas canvas, SKRect rect, PaintCache.Key key) =>
        canvas.DrawPlate(rect, rect.Height / 2, Theme.Paper.Fade(0.94f), Theme.Paper.Fade(0.88f), Theme.PaperLine, 2);

    protected internal override void OnOpen()
    {
        WhileOpen.OnEnd(() => GameEntry.UISubView.TryCloseUISubView(ChatRedPoint_ID));
        WhileOpen.Subscribe<WorldChatEventArgs>(OnWorldChat);
        WhileOpen.Subscribe<ClubChatEventArgs>(OnClubChat);
        WhileOpen.Subscribe<FriendChatEventArgs>(OnFriendChat);
        if (IsChatOpen)
        {
            UnlcokChat();
            return;
        }

        m_LeftChatEnter.ActiveSelf = false;
        int listener = FunctionUnlockMgr.Instance.AddUnlockConditionMeetListener(GameFunctionType.WorldChat, UnlcokChat);
        WhileOpen.OnEnd(() => FunctionUnlockMgr.Instance.RemoveUnlockConditionMeetListener(listener));
    }

    protected internal override void OnFold(bool isFolded) => m_LeftChatEnter.ActiveSelf = !isFolded && IsChatOpen;

    protected internal override void OnLeave() => HideChatPreview();

    private void UnlcokChat()
    {
        LoadChatRedDot();
        m_LeftChatEnter.ActiveSelf = true;
        HideChatPreview();
    }

    private void LoadChatRedDot()
    {
        string[] channels = ["SocialClub", "WorldChat", "Friends", "Emoji"];
        ChatRedPoint_ID = GameEntry.UISubView.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(ChatRedPointParent, channels) { StartNode = ChatManager.Instance.ChatStartNode }
        );
    }

    private void OnWorldChat(WorldChatEventArgs e)
    {
        if (!SettingManager.WorldChatSetting)
        {
            ShowChatPreviewInfo(ChatType.World, e.message);
        }
    }

    private void OnClubChat(ClubChatEventArgs e)
    {
        if (!SettingManager.ClubChatSetting)
        {
            ShowChatPreviewInfo(ChatType.Club, e.message);
        }
    }

    private void OnFriendChat(FriendChatEventArgs e) => ShowChatPreviewInfo(ChatType.Friend, e.message);

    private void ShowChatPreviewInfo(ChatType type, CHAT_MESSAGE message)
    {
        bool isInSight = GameEntry.UIPopupMgr.CanPopup || Hud.IsMoving;
        if (!isInSight || ChatManager.Instance.isBlocked(message.UserId) || message.Type != (int)ClubMessageType.Normal || !canPopNew)
        {
            return;
        }

        curChatShowModel = type;
        ChatPreviewInfoText.Value = LineOf(type, message);
        ChatPreviewInfoObj.Sized(MathF.Min(ChatPreviewInfoText.PreferredSize.X + 37, c_MaxWidth), 40).ActiveSelf = true;
        m_PreviewHide?.End();
        m_PreviewHide = WhileOpen.Delay(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.SpeakDisplayTime, HideChatPreview);
        canPopNew = false;
        Scope.Program.Delay(c_SecondsBetweenPreviews, () => canPopNew = true);
    }

    private void HideChatPreview()
    {
        m_PreviewHide?.End();
        ChatPreviewInfoObj.ActiveSelf = false;
        curChatShowModel = ChatType.None;
    }

    private void OpenSocialChatForm() => GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(curChatShowModel));
}
