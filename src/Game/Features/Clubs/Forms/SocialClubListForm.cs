/*
 * Shows a page with two tabs, members and applicants, each a ListView with SocialClubMemberHolder
 * cells. The data lives in the SocialClubMgr singleton: requests and followed events end in
 * RefreshMemberList or RefreshApplyList, which redraw from the manager instead of patching rows.
 * Manage mode and week mode are flags on the manager too, read when cells are bound, so a change
 * of mode needs a refresh to be seen. Build fills the node fields, so it has to run before OnOpen
 * uses them.
 */
using CommonMap;

namespace Vantry.Game;

/// <summary>Lists the members of the player's club and the applicants.</summary>
public sealed class SocialClubListForm : UGuiForm
{
    /// <summary>
    /// Sorted copy of the club's members. BindMember looks rows up here by index, so its order is
    /// the order on screen.
    /// </summary>
    private readonly List<USER_LIST_PROFILE_INFO> memberList = [];
    private LinearBox m_Tabs = null!;
    private UINode memberListPage = null!;
    private UINode applyListPage = null!;
    private UINode emptyObj = null!;
    private UINode applyManageBtn = null!;
    private ListView listAdapter = null!;
    private ListView applyAdapter = null!;
    private TextButton memberManageBtn = null!;
    private TextButton m_WeekSwitchBtn = null!;
    private Text applyCountTxt = null!;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    protected override UINode Build()
    {
        var scenePage = new ScenePage(Texts.Get("UI/Guild/Members"), SocialPlaces.Jetty.Stretched(0, 790), 860)
        {
            MinHeight = 620,
            Close = Close,
        };
        scenePage.Scene.With(
            new ElfView(Species.Ladlekin, ElfBody.Cute, 230).StandingAt(240, 460),
            new ElfView(Species.Skeinlet, ElfBody.Idle, 230).StandingAt(390, 470),
            new ElfView(Species.Finnikin, ElfBody.Idle, 230).StandingAt(540, 460)
        );
        // The order of the tabs fixes the page numbers that ShowPage compares: 0 for members, 1
        // for requests. The red dot below is put on the second tab for the same reason.
        m_Tabs = scenePage.AddTabs(
            0,
            ShowPage,
            ("MainUI/Function/Friends", Texts.Get("UI/Guild/Members")),
            ("HUD/letter", Texts.Get("UI/Guild/Requests"))
        );
        ((UINode)m_Tabs.Children[1]).WithRedDot(0, 4, Clubs.StartNode, "Apply");
        memberListPage = Ui.Column(
            List(BindMember, out listAdapter),
            Ui.Row(
                    Ui.Button("", Theme.Calm, WeekSwitchBtnOnClick).As(out m_WeekSwitchBtn).Sized(300, 66),
                    Ui.Spacer(),
                    Ui.Button("", Theme.Go, ManageBtnOnClick).As(out memberManageBtn).Sized(200, 66)
                )
                .Sized(0, 72)
        );
        // The two buttons for all applicants pass 0 as the user id, because their answer types
        // aren't about one person.
        applyListPage = Ui.Column(
            Ui.Text("", Role.Soft).As(out applyCountTxt),
            List(BindApply, out applyAdapter),
            Ui.EmptyState(new ElfView(Species.Skeinlet, ElfBody.Idle, 220), Texts.Get("Common/NobodyAtDoor")).As(out emptyObj).Flexible(),
            Ui.Row(
                    Ui.Button(Texts.Get("Common/Btn/IgnoreAll"), Theme.Calm, () => Answer(0, ClubRules.IgnoreAll))
                        .Named("AllIgnore")
                        .Flexible(),
                    Ui.Button(Texts.Get("Common/Btn/LetAllIn"), Theme.Go, () => Answer(0, ClubRules.AcceptAll)).Named("AllPass").Flexible()
                )
                .As(out applyManageBtn)
                .Sized(0, 72)
        );
        scenePage.SetContent(Ui.Column(memberListPage.Flexible(), applyListPage.Flexible()));
        return scenePage;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Both flags outlive the form because the manager holds them. They are reset before the
        // first refresh, which reads them for sorting and labels.
        Clubs.isManageMode = false;
        Clubs.isWeekMode = false;
        ((Toggle)m_Tabs.Children[0]).SetSilently(true);
        RefreshMemberList();
        // The tab was set silently, so the page is switched by hand. This also asks for fresh club
        // info, while the refresh before it has already drawn what the manager holds.
        ShowPage(0);
        Follow<ClubRemoveEventArgs>(RefreshMemberList);
        Follow<ClubPositionEventArgs>(RefreshMemberList);
        // This event redraws both lists; the two above concern the members alone.
        Follow<ClubRefreshEventArgs>(() =>
        {
            RefreshMemberList();
            RefreshApplyList();
        });
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ => Close());
    }

    /// <summary>
    /// Both lists share the cell type, its height and the tap handler, and differ in how they bind.
    /// </summary>
    private static UINode List(Action<UINode, int> bind, out ListView list)
    {
        list = new ListView(static () => new SocialClubMemberHolder(ShowCard), bind)
        {
            CellSize = new Vector2(0, SocialClubMemberHolder.c_Height),
            ContentPadding = new Padding(0, 6, 12, 6),
            SizesToContent = true,
        };
        return list.Flexible();
    }

    /// <summary>
    /// Asks for the player's details and opens the card from the reply. If the tapped player's
    /// position is 0, selfPosition is passed as 0 as well, even when the viewer is the president.
    /// </summary>
    private static void ShowCard(USER_LIST_PROFILE_INFO who) =>
        FriendManager.Instance.C_USER_DETAIL_INFO(
            who.UserId,
            info =>
                GameEntry.UI.OpenUIForm(
                    UIFormId.FriendInfoForm,
                    new FriendInfoFormParam(info) { position = who.Position, selfPosition = who.Position > 0 ? Clubs.Position : 0 }
                )
        );

    private void ShowPage(int page)
    {
        memberListPage.ActiveSelf = page == 0;
        applyListPage.ActiveSelf = page == 1;
        if (page == 0)
        {
            // The member list keeps its rows until the reply redraws it.
            Clubs.C_CLUB_INFO(RefreshMemberList);
        }
        else
        {
            // Draws the applicants already known, then once more when the reply brings the current
            // ones.
            RefreshApplyList();
            Clubs.C_CLUB_APPLY_LIST(RefreshApplyList);
        }
    }

    private void RefreshMemberList()
    {
        // Replies can arrive when the form is no longer available, and the player may have no
        // club. In both cases the rows stay untouched.
        if (!Available || Clubs.SelfClubInfo is not { } club)
        {
            return;
        }

        memberList.Clear();
        memberList.AddRange(SocialClubMemberHolder.Sort(club.UserList, Clubs.isWeekMode));
        // The list must be filled before the count is set, since binding indexes into it.
        listAdapter.SetCount(memberList.Count, keepsPlace: true);
        memberManageBtn.ActiveSelf = club.Position > ClubRules.Member;
        memberManageBtn.Label = Texts.Get(Clubs.isManageMode ? "Common/Btn/Done" : "Common/Btn/Manage");
        // This label names the figure now shown, whereas the manage button names what a tap will
        // do.
        m_WeekSwitchBtn.Label = Texts.Get(
            Clubs.isWeekMode ? "UI/Guild/MemberList/WeekContribution" : "UI/Guild/MemberList/TotalContribution"
        );
    }

    private void BindMember(UINode cell, int index)
    {
        var member = memberList[index];
        int position = Clubs.Position;
        var given = SocialClubMemberHolder.CreateDonationLabel(member, Clubs.isWeekMode);
        // The player's own row gets no buttons even in manage mode, so nobody can appoint or expel
        // themselves here.
        if (!Clubs.isManageMode || member.UserId == UserDataManager.Instance.GetUserId())
        {
            ((SocialClubMemberHolder)cell).UpdateData(member, 0, given);
            return;
        }

        // Appointing depends on the viewer's position alone, expelling on both positions. A button
        // that isn't allowed is hidden, not left out.
        var actions = Ui.Column(
            Ui.Button(Texts.Get("UI/Guild/Appoint"), Theme.Calm, () => Appoint(member))
                .Named("StatusBtn")
                .Sized(136, 48)
                .Hidden(!ClubRules.CanAppoint(position)),
            Ui.Button(Texts.Get("UI/Guild/ShowOut"), Theme.Stop, () => Expel(member))
                .Named("RemoveBtn")
                .Sized(136, 48)
                .Hidden(!ClubRules.CanExpel(position, member.Position))
        );
        actions.Gap = 6;
        actions.MainAlign = Align.Center;
        ((SocialClubMemberHolder)cell).UpdateData(member, 0, given, actions);
    }

    private void ManageBtnOnClick()
    {
        Clubs.isManageMode = !Clubs.isManageMode;
        RefreshMemberList();
    }

    private void WeekSwitchBtnOnClick()
    {
        // The mode changes the order as well as the figures. With equal positions, a member with
        // 10 this week and 500 in total comes after one with 40 and 90 in week mode, and before
        // them otherwise.
        Clubs.isWeekMode = !Clubs.isWeekMode;
        RefreshMemberList();
    }

    /// <summary>
    /// Nothing is left for the callback to do: the followed ClubRemoveEventArgs redraws the list.
    /// </summary>
    private static void Expel(USER_LIST_PROFILE_INFO member) => ClubMembers.Expel(member.UserId, member.NickName, static () => { });

    private void Appoint(USER_LIST_PROFILE_INFO member) =>
        ClubMembers.Appoint(
            member.UserId,
            member.NickName,
            member.Position,
            position =>
            {
                // The new position is stored before the form closes. The list is sorted again at
                // the next opening.
                member.Position = position;
                Close();
            }
        );

    private void RefreshApplyList()
    {
        if (!Available)
        {
            return;
        }

        bool isEmpty = Clubs.ApplyList.Count == 0;
        emptyObj.ActiveSelf = isEmpty;
        applyAdapter.ActiveSelf = !isEmpty;
        applyCountTxt.ActiveSelf = !isEmpty;
        // The buttons for all need both somebody waiting and a position above member.
        applyManageBtn.ActiveSelf = !isEmpty && Clubs.Position > ClubRules.Member;
        applyCountTxt.Value =
            $"{Texts.Get("UI/Friends/FriendsQuestNum")}{Clubs.ApplyList.Count}/{GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.GuildApplyLimit}";
        applyAdapter.SetCount(Clubs.ApplyList.Count, keepsPlace: true);
    }

    private void BindApply(UINode cell, int index)
    {
        // Read straight from the manager without a copy, so the count set in RefreshApplyList has
        // to match this list.
        var who = Clubs.ApplyList[index];
        bool isCanHandle = Clubs.Position > ClubRules.Member;
        ((SocialClubMemberHolder)cell).UpdateData(
            who,
            0,
            Ui.Button(Texts.Get("Common/Btn/Ignore"), Theme.Calm, () => Answer(who.UserId, ClubRules.Ignore))
                .Named("ignore")
                .Sized(118, 60)
                .Hidden(!isCanHandle),
            Ui.Button(Texts.Get("Common/Btn/LetIn"), Theme.Go, () => Answer(who.UserId, ClubRules.Accept))
                .Named("pass")
                .Sized(118, 60)
                .Hidden(!isCanHandle)
        );
    }

    /// <summary>
    /// An answered applicant isn't removed locally. The list is requested again after the answer,
    /// and its reply redraws the page.
    /// </summary>
    private void Answer(int userId, int type) => Clubs.C_CLUB_AUTH_APPLY(userId, type, () => Clubs.C_CLUB_APPLY_LIST(RefreshApplyList));
}
