/*
 * Shows the club's home page: a sign with its figures, a grid of buttons to other forms, a notice
 * and a chat preview, under a scene that presents the top donors in turn. Build makes the lasting
 * nodes, and OnOpen fills them and follows the events. Two paths then run side by side:
 * RefreshForm redraws the club's data after club events, and ShowRankRole ticks each second to
 * change the presented player. The second path keeps its state in ShowRoleIndex, RoleCountDown and
 * lastShowUserId, which OnOpen resets.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>The main form of the player's club, which leads to all its functions.</summary>
public sealed class SocialClubMainForm : UGuiForm
{
    /// <summary>
    /// Counted in calls of ShowRankRole, which OnOpen repeats every second.
    /// </summary>
    private const int c_SecondsPerPlayer = 5;
    private const string c_TitlePrefix = "UI/Guild/ClubStar/";

    /// <summary>
    /// Text keys for the first three places, in the order of the ranking list.
    /// </summary>
    private static readonly string[] s_Titles = [c_TitlePrefix + "First", c_TitlePrefix + "Second", c_TitlePrefix + "Third"];

    private readonly ClubCompeteRankItem CompeteEnter = new();
    private readonly UIEntityAnchoring m_RankEpithetParent = new();
    private ScenePage m_Page = null!;
    private UINode m_Scenery = null!;
    private UINode m_Sign = null!;
    private UINode RankRoleObj = null!;
    private UINode m_RoleParent = null!;
    private UINode EmptyObj = null!;
    private UINode NoticePopObj = null!;
    private UINode ChatPreviewInfoObj = null!;
    private Text RankText = null!;
    private Text RankName = null!;
    private Text ChatPreviewInfoText = null!;
    private Text NoticeTxt = null!;
    private Text clubDecs = null!;
    private Button upgradeEnterObj = null!;
    private Button ShareBtnObj = null!;
    /// <summary>
    /// Index into the manager's ranking list, from 0.
    /// </summary>
    private int ShowRoleIndex;
    /// <summary>
    /// Counts up, not down: the seconds for which the current player has been shown.
    /// </summary>
    private int RoleCountDown;
    /// <summary>
    /// The player whose figure is drawn now, or 0 if none has been drawn since opening. It saves
    /// building the same figure twice.
    /// </summary>
    private int lastShowUserId;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    protected override UINode Build()
    {
        m_Scenery = new UINode("Scenery").Stretched(0, 570);
        m_Page = new ScenePage(" ", m_Scenery, 640) { Close = Close };
        m_Page.Scene.With(
            Ui.Box(
                    420,
                    438,
                    Ui.Ribbon("", 330, 26).AtAnchor(0.5f, 1),
                    Ui.Plinth(250, 3).AtAnchor(0.5f, 0, 0, -42),
                    new UINode("m_RoleParent", 300, 300).As(out m_RoleParent).AtAnchor(0.5f, 0),
                    Ui.OutlinedText("", 26, Theme.Ink).As(out RankName).Sized(330, 36).AtAnchor(0.5f, 1, 0, -60),
                    m_RankEpithetParent.Sized(190, 40).AtAnchor(0.5f, 1, 0, -98)
                )
                .As(out RankRoleObj)
                .StandingAt(376, 694),
            new ElfView(Species.Ladlekin, ElfBody.Cute, 300).As(out EmptyObj).StandingAt(376, 700),
            new Surface("Slip", PageSurfaces.Slip, 24)
                .FromTopLeft(24, 112, 250, 140)
                .With(Ui.Paragraph("", Role.Note, 0.5f).As(out clubDecs).Stretched(18, 20, 18, 20))
        );
        // Finds the ribbon's text by searching the box. This relies on the ribbon being the first
        // child; a text placed before it would be taken instead.
        RankText = RankRoleObj.GetInChildren<Text>()!;
        m_Page
            .Overlay.Add(Ui.Card().As(out ChatPreviewInfoObj).FromTopLeft(196, 640, 520, 46))
            .Add(Ui.Text().As(out ChatPreviewInfoText).Stretched(16, 4, 16, 2));
        // Eight rooms fit in two rows: four cells and three gaps of 11 take 4 × 160 + 33 = 673 of
        // the 674 in width, and two rows take 291 of the 300 in height. A ninth room needs more
        // space.
        var rooms = Ui.Grid(160, 140).FromTopLeft(34, 316, 674, 300);
        rooms.Gap = 11;
        // Adds a tile to the grid and returns it, so that callers can attach a red dot or keep it.
        // The order of the calls is the order in the grid.
        Button Room(string picture, string name, Action open) =>
            rooms.Add(
                new Button(name)
                    .OnClicked(open)
                    .Sized(160, 140)
                    .With(
                        Ui.Card().Stretched(),
                        Ui.Picture(picture, 76).AtAnchor(0.5f, 1, 0, -12),
                        Ui.Text(name, Role.Note, 0.5f).Sized(146, 30).AtAnchor(0.5f, 0, 0, 12)
                    )
            );
        Room("Friends/Gift/1", Texts.Get("UI/Guild/Give"), OpenDevoteForm);
        Room(UIExtension.GetUIEntityAssetName((int)CurrencyType.DonateCoin), Texts.Get("UI/Guild/Shop"), OpenExchangeForm);
        Room("MainUI/Function/WorldChat", Texts.Get("UI/Chat/Title"), OpenChatForm)
            .WithRedDot(0, 0, ChatManager.Instance.ChatStartNode, "SocialClub");
        Room("MainUI/Function/Friends", Texts.Get("UI/Guild/Members"), OpenClubListForm).WithRedDot(0, 0, Clubs.StartNode, "Apply");
        Room("UserInfo/edit", Texts.Get("UI/Guild/Rules"), OpenEditorForm);
        Room("UserInfo/help", Texts.Get("Common/RuleExplain"), static () => GameEntry.UI.OpenUIForm(UIFormId.GameplayDetailsForm, "Guild"));
        // This button and the next are kept in fields because RefreshForm hides them according to
        // the player's position.
        upgradeEnterObj = Room("HUD/star", Texts.Get("Common/Btn/Raise"), OpenUpgradeForm).WithRedDot(0, 0, Clubs.StartNode, "LevelUp");
        ShareBtnObj = Room("HUD/letter", Texts.Get("UI/Guild/Invite"), OpenShareForm);
        m_Page.Sheet.With(new UINode("Sign", 750, 110).As(out m_Sign).FromTopLeft(0, 16), CompeteEnter.FromTopLeft(38, 130), rooms);
        // Both dots sit on the same spot, so a reward and a task look like one mark.
        CompeteEnter.WithRedDot(-6, -2, Clubs.StartNode, "ClubCompeteScoreReward").WithRedDot(-6, -2, Clubs.StartNode, "ClubCompeteTask");
        // The notice is itself a button over the whole page, so a tap anywhere or Escape puts it
        // away.
        m_Page.Add(
            new Button()
                .OnClicked(HideNoticePop)
                .OnEscape()
                .As(out NoticePopObj)
                .Stretched()
                .With(
                    new Surface(
                        "Veil",
                        static (canvas, rect, _) => canvas.DrawRect(rect, Pen.Fill(Theme.Veil.Fade(0.6f))),
                        0
                    ).StretchedOverWindow(),
                    new Surface("Letter", SocialSurfaces.Letter, 24)
                        .Sized(520, 360)
                        .AtAnchor(0.5f, 0.5f)
                        .With(
                            Ui.Text(Texts.Get("UI/Guild/Board"), Role.Heading, 0.5f).Sized(400, 44).AtAnchor(0.5f, 1, 0, -40),
                            Ui.Paragraph("", Role.Body, 0.5f).As(out NoticeTxt).Stretched(40, 60, 40, 100),
                            Ui.Text(Texts.Get("Common/ClickContinue"), Role.Tiny, 0.5f).Sized(440, 28).AtAnchor(0.5f, 0, 0, 20)
                        )
                )
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        // If the opener passed a SocialClubMainFormParam, its callback runs next, before anything
        // is drawn. SocialClubStartForm uses it to close itself once this form is there.
        base.OnOpen(userData);
        (userData as SocialClubMainFormParam)?.onFormOpen();
        RefreshForm();
        Follow<ClubRemoveEventArgs>(RefreshForm);
        Follow<ClubAuthApplyEventArgs>(RefreshForm);
        // A refresh may change the donations, so the ranking is requested too.
        Follow<ClubRefreshEventArgs>(() =>
        {
            RefreshForm();
            ReadContributionRanking();
        });
        Follow<ClubPositionEventArgs>(RefreshForm);
        Follow<ClubCompeteTaskRefreshEventArgs>(RefreshForm);
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ =>
        {
            // If the form is in view, the player is led back to the map instead of to whatever
            // lies beneath the form.
            if (ActiveSelf)
            {
                ChannelListManager.Instance.JumpUIForm(Way.BackToMap, 0, 0);
            }
            else
            {
                // The form closes when the player visits another island.
                Close();
            }
        });
        WhileOpen.Subscribe<ClubChatEventArgs>(e => OnClubChat(e.message));
        // OnClubChat drops messages while the preview is active, so it has to start hidden.
        ChatPreviewInfoObj.ActiveSelf = false;
        string words = Clubs.SelfClubInfo?.Announcement ?? "";
        NoticePopObj.ActiveSelf = words != "" && SettingManager.SocialClubNoticePop == "";
        if (NoticePopObj.ActiveSelf)
        {
            // The announcement is free text, so it is escaped to keep its characters from being
            // read as markup.
            NoticeTxt.Value = Markup.Escape(words);
            // Remembers that the notice was shown. The check above finds the setting filled at the
            // next opening and leaves the notice hidden.
            SettingManager.SocialClubNoticePop = words;
        }

        ShowRoleIndex = 0;
        RoleCountDown = 0;
        // OnClose clears the epithet. Without this reset, a player who was also shown last would
        // count as drawn, and the epithet would stay missing.
        lastShowUserId = 0;
        // Decided once per opening: with an empty ranking the elf stands in the scene and no timer
        // is started.
        bool hasStars = Clubs.RankingList.Count > 0;
        RankRoleObj.ActiveSelf = hasStars;
        EmptyObj.ActiveSelf = !hasStars;
        if (hasStars)
        {
            RefreshPlayerRole();
            // Counts the first second at once. RoleCountDown is then 1, reaches 5 after four more
            // ticks, and the fifth tick changes the player, so the first one gets five seconds
            // like the others.
            ShowRankRole();
            WhileOpen.Repeat(1, ShowRankRole);
        }

        GameEntry.UI.CloseUIForm(UIFormId.ChatForm);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        m_RankEpithetParent.Clear();
        base.OnClose(isShutdown, userData);
    }

    private static void OpenEditorForm() => GameEntry.UI.OpenUIForm(UIFormId.SocialClubEditorForm);

    private static void OpenClubListForm() => GameEntry.UI.OpenUIForm(UIFormId.SocialClubListForm);

    private static void OpenUpgradeForm() => GameEntry.UI.OpenUIForm(UIFormId.SocialClubUpgradeForm);

    /// <summary>
    /// The form needs the list of gifts as its data, so it opens from the reply.
    /// </summary>
    private static void OpenDevoteForm() =>
        Clubs.C_CLUB_DONATE_LIST(static gifts => GameEntry.UI.OpenUIForm(UIFormId.SocialClubDevoteForm, gifts));

    private static void OpenChatForm() => GameEntry.UI.OpenUIForm(UIFormId.ChatForm, new ChatFormParam(ChatType.Club));

    private static void OpenExchangeForm() =>
        ExchangeMgr.Instance.C_GET_STORE_SHOP(StoreId.Club, static () => GameEntry.UI.OpenUIForm(UIFormId.SocialClubExchangeForm));

    private void OpenShareForm()
    {
        // The form that has led to the founding of this club may still be open.
        GameEntry.UI.CloseUIForm(UIFormId.ShareToChatForm);
        // Once the invitation is shared, the callback closes this form as well.
        GameEntry.UI.OpenUIForm(UIFormId.ShareToChatForm, new ShareToChatParam(ShareModel.ClubInvite) { Callback = _ => Close() });
    }

    private void HideNoticePop() => NoticePopObj.ActiveSelf = false;

    private void RefreshForm()
    {
        if (Clubs.SelfClubInfo is not { } club)
        {
            return;
        }

        var row = GameEntry.ConfigTable.Tables.DTGuildLevel.GetOrDefault(club.Level);
        // A level without a row gives 0, which the bar below treats as the highest level: full,
        // with the matching caption. With 30 of 120 it is a quarter full. The member limit falls
        // back to the current count, such as 12/12.
        int exp = row?.Exp ?? 0;
        m_Page.Sign.SetTitle(Markup.Escape(club.Name));
        // The scenery and the sign are built anew at each refresh. Without removing the old
        // children, copies would pile up.
        m_Scenery.DestroyChildren();
        m_Scenery.Add(SocialPlaces.Boathouse(SocialClubIcon.ColorOf(club.BadgeId)).Stretched());
        m_Sign.DestroyChildren();
        m_Sign.With(
            new SocialClubIcon(146, club.BadgeId).FromTopLeft(34, -62),
            new SocialClubLevel(62, club.Level).FromTopLeft(76, 54),
            new Bar(Theme.Go)
            {
                FillAmount = exp < 1 ? 1 : Math.Clamp((float)club.LevelExp / exp, 0, 1),
                Caption = exp < 1 ? Texts.Get("Common/LevelMax") : $"{club.LevelExp}/{exp}",
            }.FromTopLeft(188, 14, 250, 30),
            Ui.Pill("MainUI/Function/Friends", $"{club.UserCount}/{row?.MemberLimit ?? club.UserCount}", 38).FromTopLeft(454, 10),
            Ui.Pill("HUD/star", GameUtility.ConversionUnitOfQuantity(club.Popularity, 3), 38).FromTopLeft(602, 10),
            new SocialClubTag(club.TagId, 160).FromTopLeft(188, 58),
            new Button("BtnCopyUID")
                .OnClicked(OnBtnCopyUID)
                .Sized(150, 40)
                .FromTopLeft(454, 56)
                .With(Ui.Pill("UserInfo/copy", $"{club.ClubId}", 36).AtAnchor(0, 0.5f))
        );
        clubDecs.Value = Markup.Escape(club.Announcement);
        // The parent is the paper slip, which would stay behind empty if just the text were
        // hidden.
        clubDecs.Parent!.ActiveSelf = club.Announcement != "";
        // Raising the level is for the president, while inviting is open to each position above
        // member.
        upgradeEnterObj.ActiveSelf = club.Position == ClubRules.President;
        ShareBtnObj.ActiveSelf = club.Position > ClubRules.Member;
        CompeteEnter.InitItem(club);
    }

    private void OnBtnCopyUID() =>
        CommonUtility.SetClipboardData(
            $"{Clubs.SelfClubInfo?.ClubId}",
            static () => TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/IDCopy"))
        );

    // Updates the ranking after donations and departures. The change is visible when the next player is shown.
    private static void ReadContributionRanking()
    {
        if (Clubs.SelfClubInfo != null)
        {
            // The reply needs no handling here, because RefreshPlayerRole reads the manager's
            // ranking anew.
            Clubs.C_CLUB_CONTRIBUTION_RANKING(static () => { });
        }
    }

    private void ShowRankRole()
    {
        if (RoleCountDown == c_SecondsPerPlayer && Clubs.RankingList.Count > 0)
        {
            // The remainder wraps around and also keeps the index valid if the ranking has become
            // shorter: from index 7 with 3 players left, 8 % 3 gives 2.
            ShowRoleIndex = (ShowRoleIndex + 1) % Clubs.RankingList.Count;
            RoleCountDown = 0;
            RefreshPlayerRole();
        }

        RoleCountDown++;
    }

    private void RefreshPlayerRole()
    {
        // The index must be within the ranking. OnOpen sets it to 0 after checking for players,
        // and ShowRankRole wraps it before calling.
        USER_LIST_PROFILE_INFO star = Clubs.RankingList[ShowRoleIndex];
        RankText.Value = ShowRoleIndex < s_Titles.Length ? Texts.Get(s_Titles[ShowRoleIndex]) : RankText.Value;
        // With a single player in the ranking, each change leads back to the same one, and the
        // figure is left standing.
        if (star.UserId == lastShowUserId)
        {
            return;
        }

        lastShowUserId = star.UserId;
        RankName.Value = Markup.Escape(star.NickName);
        m_RankEpithetParent.Show(star.EpithetId);
        m_RoleParent.DestroyChildren();
        m_RoleParent.Add(new FigureView(AvatarBody.Create(star.DressIds.Select(static id => (int)id))).Sized(280, 280).AtAnchor(0.5f, 0));
    }

    private void OnClubChat(CHAT_MESSAGE message)
    {
        // Besides muted, blocked and special messages, those that arrive during a preview are
        // dropped, not queued.
        if (
            SettingManager.ClubChatSetting
            || ChatManager.Instance.isBlocked(message.UserId)
            || message.Type != (int)ClubMessageType.Normal
            || ChatPreviewInfoObj.ActiveSelf
        )
        {
            return;
        }

        ChatPreviewInfoText.Value = ChatPreview.LineOf(ChatType.Club, message);
        ChatPreviewInfoObj.ActiveSelf = true;
        // No other message can take over the preview meanwhile, so this timer hides the message it
        // was started for.
        WhileOpen.Delay(GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.SpeakDisplayTime, () => ChatPreviewInfoObj.ActiveSelf = false);
    }
}
