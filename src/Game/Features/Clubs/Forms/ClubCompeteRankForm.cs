using Club;

namespace Vantry.Game;

/// <summary>The ranking of the clubs in a league, and the prizes of the first places.</summary>
public sealed class ClubCompeteRankForm : UGuiForm
{
    private const float c_Height = 124;

    private readonly ClubCompeteTime m_Time = new();
    private Place m_Place = null!;
    private UINode m_Boats = null!;
    private ListView m_List = null!;
    private S_CLUB_COMPETE_RANKING_LIST m_Ranking = new();
    private int _level;

    protected override UINode Build()
    {
        m_Place = new Place(" ", SocialPlaces.Harbour.Over(0, 780), 850) { Close = Close };
        m_Place.Stage.Add(new UINode("Boats", 750, 600).As(out m_Boats).Put(0, 0));
        m_Place.Add(m_Time.Put(16, 92));
        m_List = m_Place.Lay(new ListView(static () => new UINode("ClubCompeteRankItem"), Bind)
        {
            Cell = new Vector2(0, c_Height), Inner = new Padding(0, 6, 12, 6)
        });
        m_Place.Act(Ui.Button(Texts.Say("社员"), Theme.Go, ClubCompeteForm.ShowMemberRank).Named("MemberRank"),
            Ui.Button(Texts.Say("竞赛商店"), Theme.Calm, ClubCompeteForm.ExchangeBtnOnClick).Named("Exchange").Sized(230, 76));
        return m_Place;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Ranking = (S_CLUB_COMPETE_RANKING_LIST)userData!;
        _level = SocialClubMgr.Instance.SelfClubCompeteInfo?.CompeteLevel ?? 0;
        m_Place.Sign.Set(ClubCompeteRankItem.LeagueOf(_level));
        m_Boats.DestroyChildren();
        for (int level = 1; level <= GameEntry.ConfigTable.Tables.DTCompeteRankReward.DataList.Count; level++)
        {
            // Shows the boat of each league, that of the club's own league larger.
            bool isOwn = level == _level;
            m_Boats.Add(ClubCompeteRankItem.Boat(level, isOwn ? 1 : 0, isOwn ? 200 : 110).Stand(100 + (level - 1) * 182, isOwn ? 454 : 340));
        }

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
        float way = ClubCompeteRankItem.WayOf(_level, club.Score);
        cell.With(Ui.Card(club.ClubId == SocialClubMgr.Instance.SelfClubInfo?.ClubId).Over(),
            club.Ranking <= 3 ? Ui.Picture($"Rank/gg_pm_{club.Ranking}", 48).Put(12, 36)
            : Ui.Text($"{club.Ranking}", Role.Heading, 0.5f).Put(12, 40, 48, 40), new SocialClubIcon(88, club.BadgeId).Put(68, 16),
            Ui.Text(Markup.Escape(club.ClubName)).Put(172, 12, 206, 34),
            new Bar(Theme.Calm) { Value = way, Caption = "" }.Put(172, 90, 290, 20),
            ClubCompeteRankItem.Boat(_level, club.Ranking, 52).Stand(186 + way * 256, 106),
            Ui.Text($"{club.Score}", Role.Soft, 1).Put(382, 14, 80, 30));
        var groups = GameEntry.ConfigTable.Tables.DTCompeteRankReward.GetOrDefault(_level)?.Top3Reward ?? [];
        if (club.Ranking <= groups.Count && club.Ranking > 0)
        {
            var gifts = cell.Add(new LinearBox(true) { Name = "Reward", Gap = 4, Main = Align.End }.Sized(206, 90).At(1, 0.5f, -10));
            foreach (var gift in RewardInfoManager.GetRewardInfoByRewardGroupId(groups[club.Ranking - 1]))
            {
                gifts.Add(UIExtension.Gift(gift, 64));
            }
        }
    }
}
