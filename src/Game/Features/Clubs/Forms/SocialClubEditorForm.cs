/*
 * Shows the player's own club on a signboard, where the way of joining can be changed, and offers
 * to leave the club. Refresh fills the sign from SelfClubInfo on opening and after each
 * ClubRefreshEventArgs, and the form closes when the club is deleted.
 */
namespace Vantry.Game;

/// <summary>Edits the player's club, or leaves it.</summary>
public sealed class SocialClubEditorForm : UGuiForm
{
    private ClubSignboard m_Sign = null!;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("UI/Guild/Rules"), SocialPlaces.Porch.Stretched(0, 514), 584) { Close = Close };
        page.Scene.With(
            new ElfView(Species.Skeinlet, ElfBody.Idle, 290).StandingAt(212, 726),
            new ElfView(Species.Finnikin, ElfBody.Cute, 290).StandingAt(538, 726)
        );
        // The reply is ignored here; the sign is filled again only by Refresh.
        page.SetContent(
            Ui.Column(new ClubSignboard(1, static type => Clubs.C_CLUB_UPDATE_applyType(type, static _ => { })).As(out m_Sign))
        );
        page.SetButtons(Ui.Button(Texts.Get("UI/Guild/Leave"), Theme.Stop, LevelClubOnClick).Named("LevelClub"));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        Refresh();
        WhileOpen.Subscribe<ClubRefreshEventArgs>(_ => Refresh());
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ => Close());
    }

    private void Refresh()
    {
        // Without a club the sign keeps what it showed before.
        if (Clubs.SelfClubInfo is { } club)
        {
            m_Sign.Show(club.BadgeId, club.Name, club.TagId, club.Announcement, club.ApplyType, club.Position);
        }
    }

    private void LevelClubOnClick()
    {
        bool isPresident = Clubs.Position == ClubRules.President;
        // A president with other members is turned away, while one who is alone (UserCount 1) gets
        // the question. If the club is unknown, the comparison with null is false and the question
        // is asked too.
        if (isPresident && Clubs.SelfClubInfo?.UserCount > 1)
        {
            TipsForm.ShowMessage(Texts.Get("UI/Guild/PresidentExit/Tips1"));
            return;
        }

        string question = Texts.Get(isPresident ? "UI/Guild/PresidentExit/Tips2" : "UI/Guild/MemberExit/Tip");
        // A running contest only adds a line to the question and does not stop the player from
        // leaving.
        if (Clubs.SelfClubInfo?.CompetitionStatus == ClubRules.ContestRunning)
        {
            question += "\n" + Texts.Get("UI/Guild/Exit/Contest");
        }

        GameEntry.UI.OpenDialog(
            new DialogParams
            {
                Mode = DialogButtons.CancelConfirm,
                Title = Texts.Get("Common/Tips"),
                Message = question,
                OnClickConfirm = static _ => Clubs.C_CLUB_LEAVE(static () => ChannelListManager.Instance.JumpUIForm(Way.BackToMap, 0, 0)),
            }
        );
    }
}
