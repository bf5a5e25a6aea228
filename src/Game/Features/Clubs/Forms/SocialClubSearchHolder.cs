/*
 * Draws a club as a row with its facts and one button that fits the player's chances of joining.
 * The constructor wires the tap and the join action once, and both read m_ClubInfo when they run,
 * so a reused cell acts on the club that UpdateData stored last. UpdateData then rebuilds the
 * whole content.
 */
using Club;

namespace Vantry.Game;

/// <summary>A club in a list. A tap shows more about it.</summary>
internal sealed class SocialClubSearchHolder : Button
{
    public const float c_Height = 132;

    private CLUB_LIST_PROFILE_INFO m_ClubInfo = new();

    public SocialClubSearchHolder(Action<CLUB_LIST_PROFILE_INFO> showInfo, Action<CLUB_LIST_PROFILE_INFO> join)
        : base(nameof(SocialClubSearchHolder))
    {
        Clicked += () => showInfo(m_ClubInfo);
        Join = () => join(m_ClubInfo);
    }

    private Action Join { get; }

    public void UpdateData(CLUB_LIST_PROFILE_INFO club)
    {
        m_ClubInfo = club;
        DestroyChildren();
        // If the level has no row, the limit equals the current count, so the club shows as 20/20
        // and counts as full.
        int room = GameEntry.ConfigTable.Tables.DTGuildLevel.GetOrDefault(club.Level)?.MemberLimit ?? club.UserCount;
        string online = club.AdminIsOnline ? "  " + LastSeen.DescribeOnline(0) : "";
        var facts = Ui.Row(
            new SocialClubTag(club.TagId, 134),
            Ui.Pill("MainUI/Function/Friends", $"{club.UserCount}/{room}", 38),
            Ui.Pill("HUD/star", GameUtility.ConversionUnitOfQuantity(club.Popularity, 3), 38)
        );
        facts.Gap = 8;
        this.With(
            Ui.Card().Stretched(),
            new SocialClubIcon(96, club.BadgeId).FromTopLeft(14, 8),
            new SocialClubLevel(50, club.Level).FromTopLeft(38, 84),
            Ui.Text(Markup.Escape(club.Name), Role.Body).Named("ClubName").FromTopLeft(128, 10, 352, 36),
            Ui.Text(Texts.Get("UI/Guild/List/PresidentName", Markup.Escape(club.PresidentName)) + online, Role.Tiny)
                .FromTopLeft(128, 46, 352, 26),
            facts.FromTopLeft(128, 80, 380, 40)
        );
        bool isFull = club.UserCount >= room;
        bool hasApplied = club.Status != ClubRules.NotApplied;
        bool isOpen = club.ApplyType == ClubRules.JoinAtOnce;
        UINode button;
        // A sent request comes before a full club in the choice of label. Neither button gets an
        // action.
        if (hasApplied || isFull)
        {
            button = Ui.Button(Texts.Get(hasApplied ? "Common/RequestSent" : "UI/Guild/Full"), Theme.Off).Named("AlreaduApply");
        }
        else if (isOpen)
        {
            button = Ui.Button(Texts.Get("UI/Guild/Join"), Theme.Go, Join).Named("JoinBtn");
        }
        else
        {
            // Runs the same action as the button above; JoinCallback in SocialClubStartForm tells
            // the outcomes apart by the type in the reply.
            button = Ui.Button(Texts.Get("UI/Guild/AskToJoin"), Theme.Calm, Join).Named("ApplyBtn");
        }

        Add(button.Sized(152, 62).AtAnchor(1, 0.5f, -16));
    }
}
