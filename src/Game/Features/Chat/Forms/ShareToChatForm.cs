using CommonMap;

namespace Vantry.Game;

/// <summary>Posts a request or an invitation to the club, to the world chat, or to a friend.</summary>
public sealed class ShareToChatForm : UGuiForm
{
    private const float c_RowHeight = 118;

    private readonly List<(ChatType Type, USER_LIST_PROFILE_INFO? Friend)> m_Targets = [];
    private ListView ShareAdapter = null!;
    private Text Title = null!;
    private Text Desc = null!;
    private UINode emptyObj = null!;
    private ShareToChatParam Param = new(default);
    private string shareStr = "";

    private static ChatManager Chats => ChatManager.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Chat/ShareWith"), SocialPlaces.Jetty.Stretched(0, 776), 846)
        {
            MinHeight = 330,
            Close = Close,
        };
        page.Scene.With(
            new ElfView(Species.Finnikin, ElfBody.Cute, 236).StandingAt(252, 440),
            new ElfView(Species.Petalpip, ElfBody.Gather, 250).StandingAt(500, 450)
        );
        page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Heading, 0.5f).As(out Title).Sized(0, 42),
                Ui.Text("", Role.Soft, 0.5f).As(out Desc).Sized(0, 32),
                new ListView(static () => new UINode("ShareItem"), Bind)
                {
                    CellSize = new Vector2(0, c_RowHeight),
                    ContentPadding = new Padding(0, 6),
                }
                    .As(out ShareAdapter)
                    .Flexible(),
                Ui.Text(Texts.Get("UI/Friends/NoFriends"), Role.Soft, 0.5f).As(out emptyObj).Sized(0, 40)
            )
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Param = (ShareToChatParam)userData!;
        var (title, word) = Param.ShareModel switch
        {
            ShareModel.HomeTrain => ("ItemHelp", "Help"),
            ShareModel.SocialTrade => ("TradeHelp", "Share"),
            ShareModel.FriendTree => ("WaterHelp", "Help"),
            _ => ("ClubShare", "Share"),
        };
        Title.Value = Texts.Get("UI/Chat/" + title);
        Desc.Value = Texts.Get($"UI/Chat/{title}Desc");
        shareStr = Texts.Get("UI/Chat/" + word);
        m_Targets.Clear();
        if (Param.ShareModel == ShareModel.ClubInvite)
        {
            m_Targets.Add((ChatType.World, null));
        }
        else if (FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.SocialClub))
        {
            m_Targets.Add((ChatType.Club, null));
        }

        USER_LIST_PROFILE_INFO[] friends = [.. FriendManager.Instance.FriendsList.Where(static friend => !Chats.isBlocked(friend.UserId))];
        m_Targets.AddRange(friends.Select(static friend => (ChatType.Friend, (USER_LIST_PROFILE_INFO?)friend)));
        emptyObj.ActiveSelf = friends.Length == 0;
        ShareAdapter.SetCount(m_Targets.Count);
    }

    // The player may have joined or founded a club.
    protected override void OnReveal()
    {
        base.OnReveal();
        ShareAdapter.Rebind();
    }

    private void Bind(UINode cell, int index)
    {
        var (type, friend) = m_Targets[index];
        cell.DestroyChildren();
        var card = cell.Add(Ui.CardRow(c_RowHeight).Stretched());
        var row = (LinearBox)card.Children[0];
        if (friend != null)
        {
            var head = new PlayerHead(84).Show(friend.HeadId, friend.HeadFrameId, friend.Level);
            head.Clicked += () => FriendManager.Instance.ShowCard(friend.UserId);
            row.With(head, Ui.Row(Ui.Text(Markup.Escape(friend.NickName), Role.Body), new VipBadge().Show(friend.VipLevel)).Flexible());
        }
        else if (type == ChatType.World)
        {
            row.With(Ui.Picture("MainUI/Function/MainMap", 80), Ui.Text(Texts.Get("UI/Chat/World"), Role.Body).Flexible());
        }
        else if (SocialClubMgr.Instance.SelfClubInfo is { } club)
        {
            string president = club.UserList.FirstOrDefault(static member => member.Position == ClubRules.President)?.NickName ?? "";
            row.With(
                Ui.Box(92, 92, new SocialClubIcon(84, club.BadgeId).AtAnchor(0, 1), new SocialClubLevel(44, club.Level).AtAnchor(1, 0)),
                Ui.Column(Ui.Text(Markup.Escape(club.Name), Role.Body), Ui.Text(Markup.Escape(president), Role.Soft)).Flexible(),
                Ui.Pill(
                    "MainUI/Function/Friends",
                    $"{club.UserCount}/{GameEntry.ConfigTable.Tables.DTGuildLevel.GetOrDefault(club.Level)?.MemberLimit}",
                    40
                )
            );
        }
        else
        {
            row.With(
                Ui.Text(Texts.Get("UI/Chat/NoClub"), Role.Soft).Flexible(),
                Ui.Button(
                        Texts.Get("UI/Guild/FindOne"),
                        Theme.Calm,
                        static () =>
                            FormOpeners.Open(UIFormId.SocialClubStartForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data))
                    )
                    .Sized(160, 60)
            );
            return;
        }

        row.Add<UINode>(
            SettingManager.GetShareState(Param.ShareModel, type, friend?.UserId ?? 0)
                ? Ui.Text(Texts.Get(shareStr == Texts.Get("UI/Chat/Help") ? "UI/Chat/Asked" : "UI/Chat/Shared"), Role.Soft, 0.5f)
                    .Sized(150, 40)
                : Ui.Button(shareStr, Theme.Go, () => ShareOnClick(type, friend)).Named($"Share{type}").Sized(150, 60)
        );
    }

    private void ShareOnClick(ChatType type, USER_LIST_PROFILE_INFO? friend)
    {
        int id = friend?.UserId ?? 0;
        switch (Param.ShareModel)
        {
            case ShareModel.HomeTrain or ShareModel.FriendTree:
                Chats.C_CHAT_HELP(
                    (int)Param.ShareModel,
                    Param.ItemId,
                    Param.BuildItemId,
                    Param.OrderId,
                    Param.ProdId,
                    type,
                    id,
                    key => OnShared(type, friend, key)
                );
                break;
            case ShareModel.SocialTrade:
                Chats.C_SHARE_ACTIVITY_SOCIAL_MERCHANT(type, id, () => OnShared(type, friend, ""));
                break;
            default:
                // Other cards are sent from the chat itself, where the player can write a text first.
                OnShared(type, friend, "");
                break;
        }
    }

    private void OnShared(ChatType type, USER_LIST_PROFILE_INFO? friend, string key)
    {
        // An invitation still has to be sent in the chat.
        if (Param.ShareModel != ShareModel.ClubInvite)
        {
            SettingManager.SetShareState(Param.ShareModel, type, friend?.UserId ?? 0);
        }

        Param.Callback?.Invoke(key);
        if (!Available)
        {
            return;
        }

        GameEntry.UI.CloseUIForm(this);
        var chat = new ChatFormParam(type) { shareModel = Param.ShareModel == ShareModel.ClubInvite ? ShareModel.ClubInvite : default };
        if (friend != null)
        {
            Chats.Call_Friend_Chat(friend, chat);
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.ChatForm, chat);
        }
    }
}
