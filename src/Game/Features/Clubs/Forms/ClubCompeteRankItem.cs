/*
 * Shows the club's own contest entry and holds the league, boat and progress helpers that the
 * ranking uses too. InitItem fills the row from the club's data, and its button calls
 * OpenCompeteForm, which either opens the contest or prompts with a reason. Boat takes its variant
 * from the last character of the level's prefab path, and a place of 0 gives the slowest rowing.
 */
using Club;

namespace Vantry.Game;

/// <summary>Shows the club's place in the contest, and opens the contest.</summary>
internal sealed class ClubCompeteRankItem : UINode
{
    private readonly UINode spineParent = new("spineParent", 1, 1);
    private readonly Text competeLevel;
    private readonly Text m_Standing;
    private readonly ClubCompeteTime m_Time = new();

    public ClubCompeteRankItem()
        : base(nameof(ClubCompeteRankItem), 674, 168)
    {
        Preferred = SizeDelta;
        this.With(
            Ui.Card(true).Stretched(),
            spineParent.FromTopLeft(118, 140, 1, 1),
            Ui.Text("", Role.Heading).As(out competeLevel).FromTopLeft(206, 20, 290, 40),
            Ui.Text("", Role.Soft).As(out m_Standing).FromTopLeft(206, 62, 290, 30),
            m_Time.FromTopLeft(202, 104),
            Ui.Button(Texts.Get("UI/GuildCompete/Title"), Theme.Buy, OpenCompeteForm)
                .Named("CompeteEnter")
                .Sized(152, 76)
                .AtAnchor(1, 0.5f, -20)
        );
    }

    /// <summary>The boat of a club. The better the club's place, the faster it rows.</summary>
    public static FigureView Boat(int level, int ranking, float height) =>
        RegattaBoat.Create(
            UIExtension.GetClubCompeteSpinePrefabPath(level)[^1..],
            ranking switch
            {
                1 => "Rank4",
                2 or 3 => "Rank3",
                >= 4 and <= 7 => "Rank2",
                _ => "Rank1",
            },
            height
        );

    /// <summary>
    /// Only levels 1 to 4 have a league name; 0 or 5 gives the contest's general title. Callers
    /// pass 0 on purpose when there is no league to show.
    /// </summary>
    public static string LeagueOf(int level) =>
        level is >= 1 and <= 4 ? Texts.Get($"UI/GuildCompete/Rank{level}") : Texts.Get("UI/GuildCompete/Title");

    public static string StandingOf(S_CLUB_INFO club) =>
        $"{Texts.Get("Common/CompeteRank", club.CompetitionRanking)}  ·  {club.CompetitionScore}";

    /// <summary>The score as a share of the last reward's score.</summary>
    public static float ProgressOf(int level, int score) =>
        Math.Clamp(
            (float)score
                / Math.Max(1, GameEntry.ConfigTable.Tables.DTCompeteRankReward.GetOrDefault(level)?.RewardLevel.LastOrDefault() ?? 1),
            0,
            1
        );

    /// <summary>
    /// While no contest runs, the boat still has the club's level but rows at its slowest, the
    /// title is the general one and the standing is empty. The old boat is destroyed first, so the
    /// method can be called again for new data.
    /// </summary>
    public void InitItem(S_CLUB_INFO club)
    {
        bool isOn = club.CompetitionStatus == ClubRules.ContestRunning;
        spineParent.DestroyChildren();
        spineParent.Add(Boat(club.CompetitionLevel, isOn ? club.CompetitionRanking : 0, 104).StandingAt(0, 0));
        competeLevel.Value = LeagueOf(isOn ? club.CompetitionLevel : 0);
        m_Standing.Value = isOn ? StandingOf(club) : "";
        m_Time.Show(club.CompetitionStartTime, club.CompetitionEndTime);
    }

    /// <summary>Opens the contest, or tells why there is none now.</summary>
    public static void OpenCompeteForm()
    {
        if (SocialClubMgr.Instance.SelfClubInfo is not { } club)
        {
            return;
        }

        if (club.CompetitionStatus == ClubRules.ContestRunning)
        {
            // The form is opened from the request's callback, not directly, so that it doesn't
            // open ahead of the contest info.
            SocialClubMgr.Instance.C_CLUB_COMPETE_INFO(static () => GameEntry.UI.OpenUIForm(UIFormId.ClubCompeteForm));
            return;
        }

        int popular = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.PopularityToCompete;
        // Status 3 has two reasons: with a limit of 100, a popularity of 99 gives ClubUnpopular
        // and 100 gives ContestNextTime. A status without a case gives 0, for which no prompt is
        // shown.
        int code = club.CompetitionStatus switch
        {
            1 => Prompt.ContestOpensMonday,
            3 => club.Popularity < popular ? Prompt.ClubUnpopular : Prompt.ContestNextTime,
            4 => Prompt.ContestCounted,
            5 => Prompt.RowedElsewhere,
            _ => 0,
        };
        if (code > 0)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(code);
        }
    }
}
