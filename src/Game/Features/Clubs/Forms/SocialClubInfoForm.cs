/*
 * Presents a club from data that the opener has already loaded and lets a player without a club
 * join it or apply. OnOpen rebuilds the sign, sorts the members into modelList for Bind and works
 * out the button's state from the way of joining, the application and the free places.
 * JoinCallback sends the request, and the type in the reply decides whether the button turns to
 * "sent" or the player's new club is opened.
 */
using Club;
using CommonMap;

namespace Vantry.Game;

/// <summary>Shows another club: its description, its members, and whether the player can join.</summary>
public sealed class SocialClubInfoForm : UGuiForm
{
    /// <summary>
    /// A sorted copy of the club's members. Bind indexes it, so the adapter's count is set after
    /// each refill.
    /// </summary>
    private readonly List<USER_LIST_PROFILE_INFO> modelList = [];
    private ScenePage m_Page = null!;
    private UINode m_Sign = null!;
    private ListView listAdapter = null!;
    private TextButton m_JoinBtn = null!;
    /// <summary>
    /// Holds two views of the club: p_info gives the way of joining and the id to apply with,
    /// d_info everything that is shown.
    /// </summary>
    private SocialClubInfoFormParam param = null!;

    protected override UINode Build()
    {
        m_Page = new ScenePage(" ", SocialPlaces.Jetty.Stretched(0, 830), 900) { MinHeight = 430, Close = Close };
        m_Page.Scene.With(
            new ElfView(Species.Finnikin, ElfBody.Cute, 220).StandingAt(250, 430),
            new ElfView(Species.Ladlekin, ElfBody.Idle, 220).StandingAt(500, 430)
        );
        m_Page.SetContent(
            Ui.Column(
                Ui.Box(0, 176).As(out m_Sign),
                new ListView(static () => new SocialClubMemberHolder(static who => FriendManager.Instance.ShowCard(who.UserId)), Bind)
                {
                    CellSize = new Vector2(0, SocialClubMemberHolder.c_Height),
                    ContentPadding = new Padding(0, 4, 12, 6),
                }
                    .As(out listAdapter)
                    .Flexible()
            )
        );
        m_JoinBtn = m_Page.SetButtons(Ui.Button("", Theme.Go, JoinCallback));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        param = (SocialClubInfoFormParam)userData!;
        var club = param.d_info;
        m_Page.Sign.SetTitle(Markup.Escape(club.Name));
        // If the level has no row, the member count stands in for the limit. A club of 12 then
        // shows 12/12 and counts as full.
        int room = GameEntry.ConfigTable.Tables.DTGuildLevel.GetOrDefault(club.Level)?.MemberLimit ?? club.UserCount;
        // The box outlives an opening, so the last club's sign must be removed before the new one
        // is added.
        m_Sign.DestroyChildren();
        var clubID = new Button("BtnCopyUID")
            .OnClicked(CopyID)
            .Sized(150, 40)
            .With(Ui.Pill("UserInfo/copy", $"{club.ClubId}", 38).AtAnchor(0, 0.5f));
        m_Sign.With(
            new SocialClubIcon(130, club.BadgeId).FromTopLeft(4, 4),
            new SocialClubLevel(58, club.Level).FromTopLeft(40, 106),
            Ui.Row(new SocialClubTag(club.TagId), clubID).FromTopLeft(152, 6, 530, 42),
            Ui.Row(
                    Ui.Pill("MainUI/Function/Friends", $"{club.UserCount}/{room}", 40),
                    Ui.Pill("HUD/star", Texts.Get("UI/Guild/Popularity", GameUtility.ConversionUnitOfQuantity(club.Popularity, 3)), 40)
                )
                .FromTopLeft(152, 54, 530, 44),
            Ui.Paragraph(club.Announcement == "" ? Texts.Get("UI/Guild/NoWords") : Markup.Escape(club.Announcement), Role.Note)
                .FromTopLeft(152, 106, 530, 60)
        );
        modelList.Clear();
        modelList.AddRange(SocialClubMemberHolder.Sort(club.UserList, SocialClubMgr.Instance.isWeekMode, hasNewFirst: true));
        listAdapter.SetCount(modelList.Count);
        bool isOpen = param.p_info.ApplyType == ClubRules.JoinAtOnce;
        // An application counts only where one is needed; a club that can be joined at once
        // ignores the status.
        bool hasApplied = !isOpen && club.Status == ClubRules.Applied;
        bool isFull = club.UserCount >= room;
        // The first match wins: a club that is full and already has the player's application shows
        // the request as sent. Only the last two labels leave the button enabled.
        SetJoinButton(
            hasApplied ? "Common/RequestSent"
                : isFull ? "UI/Guild/Full"
                : isOpen ? "UI/Guild/Join"
                : "UI/Guild/AskToJoin",
            !hasApplied && !isFull
        );
        // Id 0 means that the player is in no club; otherwise the button is hidden, whatever state
        // it was given above.
        ShowJoinButton();
        Follow<ClubMainFormCheckEventArgs>(ShowJoinButton);
    }

    // Another club may have accepted the player while the form is open.
    private void ShowJoinButton() => m_Page.ShowsButtons = UserDataManager.Instance.GetSocialClubID() == 0;

    /// <summary>
    /// Keeps label, colour and clicks in step, so a grey button here really cannot be pressed.
    /// </summary>
    private void SetJoinButton(string term, bool isOpen)
    {
        m_JoinBtn.Label = Texts.Get(term);
        m_JoinBtn.Color = isOpen ? Theme.Go : Theme.Off;
        m_JoinBtn.IsEnabled = isOpen;
    }

    /// <summary>
    /// The cast holds because the list makes its cells as SocialClubMemberHolder in Build.
    /// </summary>
    private void Bind(UINode cell, int index) =>
        ((SocialClubMemberHolder)cell).UpdateData(
            modelList[index],
            0,
            SocialClubMemberHolder.CreateDonationLabel(modelList[index], SocialClubMgr.Instance.isWeekMode)
        );

    /// <summary>
    /// Copies the bare number, and the tip appears only when the clipboard calls back.
    /// </summary>
    private void CopyID() =>
        CommonUtility.SetClipboardData($"{param.d_info.ClubId}", static () => TipsForm.ShowMessage(Texts.Get("UI/UserInfo/Tip/IDCopy")));

    private void JoinCallback() =>
        SocialClubMgr.Instance.C_CLUB_APPLY(
            param.p_info.ClubId,
            type =>
            {
                // Goes by the reply and not by the state worked out on opening, since the club's
                // way of joining may have changed since then.
                if (type == ClubRules.JoinByApplication)
                {
                    SetJoinButton("Common/RequestSent", isOpen: false);
                    return;
                }

                // This form and the start form are not closed here. Closing them is handed to the
                // main form as a callback, so they stay if the club doesn't open.
                SocialClubMgr.Instance.OpenClub(form =>
                    GameEntry.UI.OpenUIForm(
                        form,
                        new SocialClubMainFormParam(() =>
                        {
                            Close();
                            GameEntry.UI.CloseUIForm(UIFormId.SocialClubStartForm);
                        })
                    )
                );
            }
        );
}
