using Club;

namespace Vantry.Game;

/// <summary>A club in a list. A tap shows more about it.</summary>
internal sealed class SocialClubSearchHolder : Button
{
    public const float c_Height = 132;

    private CLUB_LIST_PROFILE_INFO m_ClubInfo = new();

    public SocialClubSearchHolder(Action<CLUB_LIST_PROFILE_INFO> showInfo, Action<CLUB_LIST_PROFILE_INFO> join) : base(nameof(SocialClubSearchHolder))
    {
        Clicked += () => showInfo(m_ClubInfo);
        Join = () => join(m_ClubInfo);
    }

    private Action Join { get; }

    public void UpdateData(CLUB_LIST_PROFILE_INFO club)
    {
        m_ClubInfo = club;
        DestroyChildren();
        int room = GameEntry.ConfigTable.Tables.DTGuildLevel.GetOrDefault(club.Level)?.MemberLimit ?? club.UserCount;
        string online = club.AdminIsOnline ? "  " + WhenSeen.Tell(0) : "";
        var facts = Ui.Row(new SocialClubTag(club.TagId, 134), Ui.Pill("MainUI/Function/Friends", $"{club.UserCount}/{room}", 38),
            Ui.Pill("HUD/star", GameUtility.ConversionUnitOfQuantity(club.Popularity, 3), 38));
        facts.Gap = 8;
        this.With(Ui.Card().Over(), new SocialClubIcon(96, club.BadgeId).Put(14, 8), new SocialClubLevel(50, club.Level).Put(38, 84),
            Ui.Text(Markup.Escape(club.Name), Role.Body).Named("ClubName").Put(128, 10, 352, 36),
            Ui.Text(Texts.Get("UI/Guild/List/PresidentName", Markup.Escape(club.PresidentName)) + online, Role.Tiny).Put(128, 46, 352, 26),
            facts.Put(128, 80, 380, 40));
        bool isFull = club.UserCount >= room;
        bool hasApplied = club.Status != ClubRules.MayApply;
        bool isOpen = club.ApplyType == ClubRules.AtOnce;
        Add(hasApplied || isFull ? Ui.Button(Texts.Say(hasApplied ? "已申请" : "满员"), Theme.Off).Named("AlreaduApply")
            : Ui.Button(Texts.Say(isOpen ? "加入" : "申请加入"), isOpen ? Theme.Go : Theme.Calm, Join).Named(isOpen ? "JoinBtn" : "ApplyBtn"))
            .Sized(152, 62).At(1, 0.5f, -16);
    }
}
