/*
 * Ranks the clubs of one league and draws a boat for each league above them. Build makes the fixed
 * parts once, and OnOpen fills them from the ranking message passed as userData. Bind reads
 * m_Ranking and _level, so both are set before the list gets its count. A timer closes the form
 * when the contest ends.
 */
using Club;

namespace Vantry.Game;

/// <summary>The ranking of the clubs in a league, and the prizes of the first places.</summary>
public sealed class ClubCompeteRankForm : UGuiForm
{
    private const float c_Height = 124;

    private readonly ClubCompeteTime m_Time = new();
    private ScenePage m_Page = null!;
    private UINode m_Boats = null!;
    private ListView m_List = null!;
    private S_CLUB_COMPETE_RANKING_LIST m_Ranking = new();
    private int _level;

    protected override UINode Build()
    {
        // The title is blank here because the league is known only in OnOpen, which sets it.
        m_Page = new ScenePage(" ", SocialPlaces.Harbour.Stretched(0, 780), 850) { Close = Close };
        m_Page.Scene.Add(new UINode("Boats", 750, 600).As(out m_Boats).FromTopLeft(0, 0));
        m_Page.With(m_Time.FromTopLeft(16, 92), HelpButton.To("Guild").FromTopLeft(676, 96));
        m_List = m_Page.SetContent(
            new ListView(static () => new UINode("ClubCompeteRankItem"), Bind)
            {
                CellSize = new Vector2(0, c_Height),
                ContentPadding = new Padding(0, 6, 12, 6),
            }
        );
        m_Page.SetButtons(
            Ui.Button(Texts.Get("UI/Guild/Members"), Theme.Go, ClubCompeteForm.ShowMemberRank).Named("MemberRank"),
            Ui.Button(Texts.Get("UI/GuildCompete/Shop"), Theme.Calm, ClubCompeteForm.ExchangeBtnOnClick).Named("Exchange").Sized(230, 76)
        );
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Ranking = (S_CLUB_COMPETE_RANKING_LIST)userData!;
        // Level 0 stands for a club without contest info. The title then falls back to the
        // contest's general name, and no boat is drawn as the club's own, as the loop below starts
        // at 1.
        _level = SocialClubMgr.Instance.SelfClubCompeteInfo?.CompeteLevel ?? 0;
        m_Page.Sign.SetTitle(ClubCompeteRankItem.LeagueOf(_level));
        m_Boats.DestroyChildren();
        for (int level = 1; level <= GameEntry.ConfigTable.Tables.DTCompeteRankReward.DataList.Count; level++)
        {
            // Shows the boat of each league, that of the club's own league larger.
            bool isOwn = level == _level;
            // Boats stand 182 apart from x = 100, so level 3 is at 100 + 2 * 182 = 464. The own
            // boat gets place 1, and with it the fastest rowing; the others get 0, the slowest.
            m_Boats.Add(
                ClubCompeteRankItem.Boat(level, isOwn ? 1 : 0, isOwn ? 200 : 110).StandingAt(100 + (level - 1) * 182, isOwn ? 454 : 340)
            );
        }

        // A begin time of 0 is already past, so the clock counts towards the end.
        m_Time.Show(0, m_Ranking.CompetitionEndTime);
        m_List.SetCount(m_Ranking.ClubList.Count);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ =>
        {
            if (!TimeUtility.JudgeTime(m_Ranking.CompetitionEndTime))
            {
                Close();
            }
        });
    }

    private void Bind(UINode cell, int index)
    {
        var club = m_Ranking.ClubList[index];
        cell.DestroyChildren();
        // Drives both the bar and the boat on it. The bar spans x = 172 to 462 and the boat moves
        // from 186 to 442, so a progress of 0.5 puts it at 314.
        float progress = ClubCompeteRankItem.ProgressOf(_level, club.Score);
        cell.With(
            Ui.Card(club.ClubId == SocialClubMgr.Instance.SelfClubInfo?.ClubId).Stretched(),
            club.Ranking <= 3
                ? Ui.Picture($"Rank/gg_pm_{club.Ranking}", 48).FromTopLeft(12, 36)
                : Ui.Text($"{club.Ranking}", Role.Heading, 0.5f).FromTopLeft(12, 40, 48, 40),
            new SocialClubIcon(88, club.BadgeId).FromTopLeft(68, 16),
            Ui.Text(Markup.Escape(club.ClubName)).FromTopLeft(172, 12, 206, 34),
            new Bar(Theme.Calm) { FillAmount = progress, Caption = "" }.FromTopLeft(172, 90, 290, 20),
            ClubCompeteRankItem.Boat(_level, club.Ranking, 52).StandingAt(186 + progress * 256, 106),
            Ui.Text($"{club.Score}", Role.Soft, 1).FromTopLeft(382, 14, 80, 30)
        );
        var groups = GameEntry.ConfigTable.Tables.DTCompeteRankReward.GetOrDefault(_level)?.Top3Reward ?? [];
        // The groups are ordered by place, starting at index 0, so place 2 takes groups[1]. A
        // place of 0 would give index -1, and places beyond the list have no prize.
        if (club.Ranking <= groups.Count && club.Ranking > 0)
        {
            var gifts = cell.Add(
                new LinearBox(true)
                {
                    Name = "Reward",
                    Gap = 4,
                    MainAlign = Align.End,
                }
                    .Sized(206, 90)
                    .AtAnchor(1, 0.5f, -10)
            );
            foreach (var gift in RewardInfoManager.GetRewardInfoByRewardGroupId(groups[club.Ranking - 1]))
            {
                gifts.Add(UIExtension.Gift(gift, 64));
            }
        }
    }
}
