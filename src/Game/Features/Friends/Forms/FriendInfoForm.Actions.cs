/*
 * Creates the buttons of the player card and decides which of them fit the player shown.
 * BuildActions runs from Build and needs no player yet; ShowActions then sets the visibility from
 * Info, the club positions in _param and the block list, and runs again when the friendship
 * changes. The handlers read m_userId at the time of the tap, so the same buttons serve whichever
 * player the form was last opened for.
 */
namespace Vantry.Game;

// The buttons that act on the player whom the card shows.
public sealed partial class FriendInfoForm
{
    private void BuildActions()
    {
        m_Page.SetButtons(
            Ui.Button(Texts.Get("UI/Friends/Visit"), Theme.Go, VisitBtnOnClick).As(out m_VisitBtn),
            Ui.Button(Texts.Get("UI/Friends/Befriend"), Theme.Go, AddBtnOnClick).As(out m_AddBtn).Sized(220, 76),
            Ui.Button(Texts.Get("UI/Friends/ToGifts"), Theme.Buy, GiftOnClick, "Friends/Gift/1").As(out m_GiftBtn).Sized(220, 76)
        );
        // An empty box in the corner of the gift button, which OnOpen passes to the red dot
        // subview.
        m_GiftBtn.Add(Ui.Box(26, 26).As(out m_FriendsListRedPoint).AtAnchor(1, 1, 4, 4));
        m_Page.Overlay.With(
            new RoundButton("HUD/more", Texts.Get("Common/Btn/More"), Theme.Calm, 70)
                .OnClicked(MoreOnClick)
                .As(out m_MoreBtn)
                .FromTopLeft(653, 132),
            new RoundButton("UserInfo/edit", Texts.Get("UI/Guild/Appoint"), Theme.Calm, 70)
                .OnClicked(ClubPositionSet)
                .As(out m_StatusBtn)
                .FromTopLeft(653, 252),
            new RoundButton("HUD/door", Texts.Get("UI/Guild/ShowOut"), Theme.Stop, 70)
                .OnClicked(ClubRemove)
                .As(out m_RemoveBtn)
                .FromTopLeft(653, 372),
            Ui.Card()
                .OnEscape(HideMoreBtnPage)
                .As(out m_MoreBtnPage)
                .FromTopLeft(400, 126, 236, 250)
                .With(
                    Ui.Column(
                            Ui.Button(Texts.Get("UI/Friends/PartWays"), Theme.Stop, DelBtnOnClick).As(out m_DelBtn).Sized(0, 60),
                            Ui.Button(Texts.Get("UI/Report/Title"), Theme.Calm, ReportOnClick).Named("ReportOnClick").Sized(0, 60),
                            Ui.Button(Texts.Get("UI/Friends/Block"), Theme.Stop, () => Block(true)).As(out m_BlockBtn).Sized(0, 60),
                            Ui.Button(Texts.Get("UI/Friends/Unblock"), Theme.Go, () => Block(false)).As(out m_CancelBlockBtn).Sized(0, 60)
                        )
                        .Stretched(18, 16, 18, 16)
                )
        );
    }

    private void ShowActions()
    {
        bool isSelf = m_userId == UserDataManager.Instance.GetUserId();
        // A request can go only to another player who is neither a friend nor already asked, and
        // only once the Friends function is unlocked.
        m_AddBtn.ActiveSelf =
            !isSelf && !Info.IsFriend && !Info.IsApplyFriend && FunctionUnlockMgr.Instance.IsMeetUnlockCondition(GameFunctionType.Friends);
        m_DelBtn.ActiveSelf = m_GiftBtn.ActiveSelf = Info.IsFriend;
        m_VisitBtn.ActiveSelf = !isSelf && m_userId != FriendManager.Instance.curFriendID;
        // Anyone but a friend gets level 0, whatever IntimacyLevel holds.
        m_friendInitmacyLevel.InitTag(Info.IsFriend ? Info.IntimacyLevel : 0, m_userId);
        m_RemoveBtn.ActiveSelf = !isSelf && ClubRules.CanExpel(_param.selfPosition, _param.position);
        // Appointing needs both rules: whoever may not expel this member doesn't get the button,
        // even if CanAppoint holds. This line therefore has to follow the one that sets
        // m_RemoveBtn.
        m_StatusBtn.ActiveSelf = m_RemoveBtn.ActiveSelf && ClubRules.CanAppoint(_param.selfPosition);
        m_MoreBtn.ActiveSelf = !isSelf;
        // Each refresh folds the menu up, even one caused by a friendship that changed while the
        // menu was open.
        m_MoreBtnPage.ActiveSelf = false;
        ShowBlocked(ChatManager.Instance.isBlocked(m_userId));
    }

    private void ShowBlocked(bool isBlocked)
    {
        m_BlockBtn.ActiveSelf = !isBlocked;
        m_CancelBlockBtn.ActiveSelf = isBlocked;
    }

    private void VisitBtnOnClick()
    {
        // m_userId is still read after this, so OnClose must leave _param in place.
        Close();
        FriendManager.Instance.VisitFriendMap(m_userId, []);
        if (MapMgr.Instance.isFriendMap)
        {
            GameEntry.UI.CloseUIForm(UIFormId.FriendTreeFriendForm);
            GameEntry.UI.CloseUIForm(UIFormId.LanternForm);
        }
    }

    private void AddBtnOnClick() => FriendManager.Instance.C_FRIEND_APPLY($"{m_userId}", () => m_AddBtn.ActiveSelf = false);

    /// <summary>
    /// Hides only the gift button on confirmation; the other buttons follow in OnDeleteFriend, when
    /// the event arrives.
    /// </summary>
    private void DelBtnOnClick() => FriendItemViewsHolder.ConfirmUnfriend(m_userId, () => m_GiftBtn.ActiveSelf = false);

    private void OnDeleteFriend(DeleteFriendEventArgs e) =>
        ChangeIfShown(
            e.UserID,
            () =>
            {
                Info.IsFriend = false;
                ShowActions();
            }
        );

    // The two may have become friends, or ended their friendship, while the card was open.
    private void CheckFriend()
    {
        // When the two flags differ, flipping Info.IsFriend makes it match the manager. When they
        // agree, nothing is refreshed, so a task event doesn't fold up an open menu for no reason.
        if (FriendManager.Instance.isFriend(m_userId) != Info.IsFriend)
        {
            Info.IsFriend = !Info.IsFriend;
            ShowActions();
        }
    }

    private void GiftOnClick() => FriendManager.Instance.OpenGifts(m_userId);

    private void MoreOnClick()
    {
        m_MoreBtnPage.ActiveSelf = true;
        // Ends the running timer, which would otherwise hide the menu too early. With taps at 0
        // and 6 seconds, the menu stays until 16, not 10.
        m_MoreHiding?.End();
        m_MoreHiding = WhileOpen.Delay(c_MorePageSeconds, HideMoreBtnPage);
    }

    private void HideMoreBtnPage()
    {
        // Escape and the report button can get here before the delay has run out, so the timer is
        // ended too.
        m_MoreHiding?.End();
        m_MoreBtnPage.ActiveSelf = false;
    }

    private void ReportOnClick()
    {
        GameEntry.UI.OpenUIForm(UIFormId.ReportForm, new ReportFormParam(m_userId, Info.NickName, _param.maybeReportContent));
        HideMoreBtnPage();
    }

    private void ClubRemove() => ClubMembers.Expel(m_userId, Info.NickName, Close);

    private void ClubPositionSet() =>
        ClubMembers.Appoint(
            m_userId,
            Info.NickName,
            _param.position,
            position =>
            {
                // _param is the object that the opener passed, so the opener sees the new position
                // as well.
                _param.position = position;
                Close();
            }
        );

    /// <summary>
    /// Type 1 blocks and type 2 lifts the block. The callback goes by the type and user id it
    /// receives, not by the button pressed, so an answer about one player changes nothing once the
    /// card shows another.
    /// </summary>
    private void Block(bool isBlocked) =>
        ChatManager.Instance.C_BLOCK(isBlocked ? 1 : 2, m_userId, (type, userId) => ChangeIfShown(userId, () => ShowBlocked(type == 1)));
}
