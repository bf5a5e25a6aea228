/*
 * Hosts the three chats as sub views below a row of tabs, with one sub view open at a time. Build
 * creates the tabs, their locks and the container, and OnOpen refreshes the locks and picks the
 * first chat. Tab changes, opening and the loss of the club all go through OpenSubView, which
 * closes the old sub view before it opens the next. The open chat is tracked by its type and by
 * the serial id of its sub view, and both must change together.
 */
namespace Vantry.Game;

/// <summary>The chat, with tabs for the world, the club and friends.</summary>
public sealed class ChatForm : UGuiForm
{
    /// <summary>
    /// The order must match the tabs in Build, because a tab's index is used directly as an index
    /// into this array, m_Tabs and m_Locks.
    /// </summary>
    private static readonly (ChatType Type, UISubViewId View, GameFunctionType Function, string Lock, string Closed)[] s_Views =
    [
        (ChatType.World, UISubViewId.WorldChatView, GameFunctionType.WorldChat, "worldLockBtn", "UI/Chat/WorldUnlock"),
        (ChatType.Club, UISubViewId.ClubChatView, GameFunctionType.SocialClub, "clubLockBtn", "UI/Chat/ClubUnlock"),
        (ChatType.Friend, UISubViewId.FriendChatView, GameFunctionType.Friends, "friendLockBtn", "UI/Chat/FriendUnlock"),
    ];

    private readonly UINode[] m_Locks = new UINode[s_Views.Length];
    private UINode viewContainer = null!;
    private UINode worldToogleRefreshTag = null!;
    private Toggle[] m_Tabs = [];
    private ChatType curType;
    /// <summary>
    /// Identifies the open sub view, and is 0 after CloseSubView.
    /// </summary>
    private int m_UISubViewSerialId;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Chat/Title"), SocialPlaces.Bay.Stretched(0, 1060), 1130) { Close = Close };
        var tabs = page.AddTabs(
            0,
            index => OpenSubView(s_Views[index].Type),
            ("MainUI/Function/MainMap", Texts.Get("UI/Chat/World")),
            ("SocialClub/st_sttx_1", Texts.Get("Function/SocialClub")),
            ("MainUI/Function/Friends", Texts.Get("Function/Friends"))
        );
        m_Tabs = [.. tabs.Children.OfType<Toggle>()];
        for (int i = 0; i < m_Tabs.Length; i++)
        {
            var (_, _, function, name, closed) = s_Views[i];
            m_Tabs[i].WithRedDot(0, 4, ChatManager.Instance.ChatStartNode, $"{function}");
            // The lock is a button stretched over the whole tab, so a tap on a locked tab shows
            // the reason instead of changing the chat. OnOpen shows or hides it.
            m_Locks[i] = m_Tabs[i]
                .Add(
                    new Button(name)
                        .OnClicked(() => TipsForm.ShowMessage(Texts.Get(closed)))
                        .Stretched()
                        .With(Ui.Padlock(34).AtAnchor(1, 1, -8, -8))
                );
        }

        m_Tabs[0].WithoutDoubleClick().Clicked += OnWorldTab;
        m_Tabs[0].Add(new Badge("↻", Theme.Calm).As(out worldToogleRefreshTag).Sized(40, 34).AtAnchor(0, 1, -4, 4));
        page.Overlay.Add(
            new RoundButton("HUD/setting", "", Theme.Calm, 60)
                .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.ChatSettingForm))
                .Named("BtnSetting")
                .FromTopLeft(664, 124)
        );
        page.SetContent(new UINode("viewContainer").As(out viewContainer));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        var param = userData as ChatFormParam;
        for (int i = 0; i < m_Tabs.Length; i++)
        {
            bool isOpen = FunctionUnlockMgr.Instance.IsMeetUnlockCondition(s_Views[i].Function);
            m_Tabs[i].IsPressTarget = isOpen;
            m_Locks[i].ActiveSelf = !isOpen;
        }

        // Resets the type from the last time the form was open. Otherwise OpenSubView would return
        // early for the same chat and leave the container empty.
        curType = ChatType.None;
        // A missing parameter or any type other than Club and Friend leads to the world chat.
        OpenSubView(param?.chatType is ChatType.Club or ChatType.Friend ? param.chatType : ChatType.World, param?.shareModel ?? default);
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ => OpenSubView(ChatType.World));
        // The form closes after a reconnect, since all lists are loaded again.
        WhileOpen.Subscribe<WebSocketConnectSuccessEventArgs>(_ => Close());
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CloseSubView();
        base.OnClose(isShutdown, userData);
    }

    private void OpenSubView(ChatType type) => OpenSubView(type, default);

    private void OpenSubView(ChatType type, ShareModel shareModel)
    {
        // A repeated request for the open chat does nothing, so its sub view is not rebuilt.
        if (curType == type)
        {
            return;
        }

        CloseSubView();
        curType = type;
        // The type must be listed in s_Views. ChatType.None, for example, would give -1 and fail
        // at the next line.
        int index = Array.FindIndex(s_Views, view => view.Type == type);
        // The change may come from code and not from a tap, as when the club is deleted, so the
        // tab has to be marked here as well.
        m_Tabs[index].SetSilently(true);
        worldToogleRefreshTag.ActiveSelf = type == ChatType.World;
        m_UISubViewSerialId = GameEntry.UISubView.OpenUISubView(s_Views[index].View, new ChatUISubViewParam(viewContainer, shareModel));
    }

    private void CloseSubView()
    {
        GameEntry.UISubView.TryCloseUISubView(m_UISubViewSerialId);
        m_UISubViewSerialId = 0;
    }

    // The first tap opens the world chat. Another tap on the open tab offers to change the channel.
    private void OnWorldTab()
    {
        // The type check also fails to match when no sub view is found for the id, and then the
        // tap has no effect here.
        if (curType == ChatType.World && GameEntry.UISubView.GetUISubView(m_UISubViewSerialId) is WorldChatView view)
        {
            GameEntry.UI.OpenDialog(
                new DialogParams
                {
                    Mode = DialogButtons.CancelConfirm,
                    Title = Texts.Get("Common/Tips"),
                    Message = Texts.Get("UI/Chat/AskChannel"),
                    OnClickConfirm = _ =>
                        ChatManager.Instance.C_WORLD_CHAT_CHANNEL_REFRESH(() =>
                        {
                            // The answer comes later, when the player may have left this chat, so
                            // the captured view is checked before it is refreshed.
                            if (view.Available)
                            {
                                view.Refresh();
                            }
                        }),
                }
            );
        }
    }
}
