using CommonMap;

namespace Vantry.Game;

/// <summary>A member or an applicant in a list. A tap opens the player's card. On the right are the nodes that the list adds.</summary>
internal sealed class SocialClubMemberHolder : Button
{
    public const float c_Height = 124;

    private USER_LIST_PROFILE_INFO friendInfo = new();

    public SocialClubMemberHolder(Action<USER_LIST_PROFILE_INFO> showInfo)
        : base(nameof(SocialClubMemberHolder)) => Clicked += () => showInfo(friendInfo);

    /// <param name="place">The place in a ranking, from 1; 0 in other lists.</param>
    public void UpdateData(USER_LIST_PROFILE_INFO who, int place, params ReadOnlySpan<UINode> right)
    {
        friendInfo = who;
        DestroyChildren();
        var head = new PlayerHead(92).Show(who.HeadId, who.HeadFrameId, who.Level);
        // Taps go to the whole row, not only to the picture.
        head.IsPressTarget = false;
        var identity = new Badge(who.Position > ClubRules.Member ? TitleOf(who.Position) : "", Theme.Buy).Hidden(
            who.Position <= ClubRules.Member
        );
        var card = Add(Ui.CardRow(c_Height).Stretched());
        // Buttons are identified by their paths. With the player's id in it, a double click doesn't also press the button of the player who
        // moves up.
        card.Name = $"{who.UserId}";
        var row = (LinearBox)card.Children[0];
        if (place > 0)
        {
            row.Add<UINode>(place <= 3 ? Ui.Picture($"Rank/gg_pm_{place}", 46) : Ui.Text($"{place}", Role.Heading, 0.5f).Sized(46, 40));
        }

        var known = Ui.Row(
                new TitleSlot().Show(who.EpithetId),
                Ui.Picture(CurrencyType.Power.Picture, 28),
                Ui.Text($"{who.PowerAll ?? 0}", Role.Soft)
            )
            .Sized(0, 34);
        known.Gap = 6;
        var words = Ui.Column(
                Ui.Row(Ui.Text(Markup.Escape(who.NickName), Role.Body), new VipBadge().Show(who.VipLevel), identity).Sized(0, 36),
                known,
                Ui.Row(
                        Ui.Text(LastSeen.DescribeOnline(who.OfflineTime), Role.Tiny),
                        LastSeen.CreateNeighbourBadge(who.UserId).Sized(160, 26)
                    )
                    .Sized(0, 26)
            )
            .Flexible();
        words.Gap = 1;
        words.MainAlign = Align.Center;
        row.With(head, words).With(right);
    }

    public static string TitleOf(int position) =>
        Texts.Get(
            "UI/Guild/Position/"
                + position switch
                {
                    ClubRules.President => "President",
                    ClubRules.VicePresident => "VicePresident",
                    _ => "Member",
                }
        );

    /// <summary>Sorts members by position, from the president down, and then by their donations.</summary>
    /// <param name="hasNewFirst">Whether members without donations come before others with the same position.</param>
    public static IEnumerable<USER_LIST_PROFILE_INFO> Sort(
        IEnumerable<USER_LIST_PROFILE_INFO> members,
        bool isWeekMode,
        bool hasNewFirst = false
    ) =>
        members
            .OrderByDescending(static member => member.Position)
            .ThenByDescending(member => hasNewFirst && DonationOf(member, isWeekMode) == 0)
            .ThenByDescending(member => DonationOf(member, isWeekMode));

    public static int DonationOf(USER_LIST_PROFILE_INFO member, bool isWeekMode) =>
        isWeekMode ? member.Contribution : member.ContributionAll;

    /// <summary>Shows how much a member has donated.</summary>
    public static UINode CreateDonationLabel(USER_LIST_PROFILE_INFO member, bool isWeekMode) =>
        Ui.Pill(CurrencyType.GuildExp.Picture, $"{DonationOf(member, isWeekMode)}", 42);
}
