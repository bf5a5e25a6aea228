using Club;

namespace Vantry.Game;

/// <summary>The weekly club contest: the boats, the club's score, and the board with its tasks.</summary>
public sealed class ClubCompeteForm : UGuiForm
{
    private const int c_ListenStarted = 1;
    private const int c_ListenStopped = 2;
    private const int c_Lanes = 4;
    private const int c_Columns = 3;
    private const float c_BarWidth = 620;

    private readonly List<ClubCompeteTaskData> modelList = [];

    // When the free tasks are replaced, by their places on the board.
    private readonly Dictionary<int, int> taskRefeshDic = [];

    private readonly ClubCompeteTime m_Time = new();
    private ScenePage m_Page = null!;
    private UINode m_Head = null!;
    private UINode m_Boats = null!;
    private UINode scoreProgress = null!;
    private UINode m_Own = null!;
    private ListView taskAdapter = null!;
    private ClubCompeteTaskInfo taskInfoObj = null!;
    private S_CLUB_COMPETE_RANKING_LIST? m_Ranking;

    private static SocialClubMgr Clubs => SocialClubMgr.Instance;
    private static DRGlobalConstant Constants => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("UI/GuildCompete/Title"), SocialPlaces.Course.Stretched(0, 760), 830) { Close = Close };
        m_Page.Scene.Add(new UINode("Boats", 750, 600).As(out m_Boats).FromTopLeft(0, 0));
        m_Page.With(
            new UINode("Head").As(out m_Head).FromTopLeft(14, 92, 404, 66),
            m_Time.FromTopLeft(428, 102),
            HelpButton.To("Guild").FromTopLeft(676, 96)
        );
        taskAdapter = new ListView(() => new ClubCompeteTaskItem(ShowTaskInfoItem), Bind)
        {
            Columns = c_Columns,
            CellSize = new Vector2(ClubCompeteTaskItem.c_Width, ClubCompeteTaskItem.c_Height),
            Gap = 14,
            ContentPadding = new Padding(6, 10, 6, 10),
        };
        m_Page.SetContent(
            Ui.Column(
                Ui.Box(0, 92, new UINode("Marks", c_BarWidth, 90).As(out scoreProgress).AtAnchor(0.5f, 0.5f)),
                new UINode("Own").As(out m_Own).Sized(0, 44),
                taskAdapter.Flexible()
            )
        );
        m_Page.SetButtons(
            Ui.Button(Texts.Get("Common/Ranking"), Theme.Go, OpenRankForm).Named("OpenRank"),
            Ui.Button(Texts.Get("UI/Guild/Members"), Theme.Calm, ShowMemberRank).Named("MemberRank").Sized(170, 76),
            Ui.Button(Texts.Get("UI/GuildCompete/Shop"), Theme.Calm, ExchangeBtnOnClick).Named("Exchange").Sized(210, 76)
        );
        return m_Page.With(new ClubCompeteTaskInfo(HideTaskInfoItem).As(out taskInfoObj).Stretched().Hidden());
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        HideTaskInfoItem();
        RefreshForm(true);
        // The board stays where it is, and an open task stays open.
        Follow<ClubCompeteTaskRefreshEventArgs>(() => RefreshForm(false));
        Follow<ClubCompeteTaskRefreshEventArgs>(AskRanking, static e => e.message?.AddClubScore > 0);
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => CheckTaskRefesh());
        WhileOpen.Subscribe<ClubDeletedEventArgs>(_ => Close());
        WhileOpen.Subscribe<ClubRefreshEventArgs>(_ =>
        {
            if (Clubs.SelfClubInfo is { CompetitionStatus: not ClubRules.ContestRunning })
            {
                Close();
            }
        });
        Clubs.C_CLUB_COMPETE_LISTEN_TASK(c_ListenStarted);
        AskRanking();
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            Clubs.C_CLUB_COMPETE_LISTEN_TASK(c_ListenStopped);
        }

        m_Ranking = null;
        base.OnClose(isShutdown, userData);
    }

    internal static void ShowMemberRank() =>
        Clubs.C_CLUB_COMPETE_USER_LIST(static reply => GameEntry.UI.OpenUIForm(UIFormId.ClubCompeteMemberForm, reply));

    internal static void ExchangeBtnOnClick() =>
        ExchangeMgr.Instance.C_GET_STORE_SHOP(StoreId.Contest, static () => GameEntry.UI.OpenUIForm(UIFormId.ClubCompeteExchangeForm));

    private static void OpenRankForm() =>
        Clubs.C_CLUB_COMPETE_RANKING_LIST(static reply => GameEntry.UI.OpenUIForm(UIFormId.ClubCompeteRankForm, reply));

    private void AskRanking() =>
        Clubs.C_CLUB_COMPETE_RANKING_LIST(reply =>
        {
            m_Ranking = reply;
            ShowBoats();
        });

    /// <param name="showsOwn">Whether the board scrolls to the player's task.</param>
    private void RefreshForm(bool showsOwn)
    {
        if (!Available || Clubs.SelfClubInfo is not { } club || Clubs.SelfClubCompeteInfo is not { } contest)
        {
            return;
        }

        m_Page.Sign.SetTitle(ClubCompeteRankItem.LeagueOf(club.CompetitionLevel));
        m_Head.DestroyChildren();
        m_Head.With(
            Ui.Card(true).Stretched(),
            new SocialClubIcon(56, club.BadgeId).FromTopLeft(8, 5),
            Ui.Text(Markup.Escape(club.Name)).FromTopLeft(74, 3, 322, 32),
            Ui.Text(ClubCompeteRankItem.StandingOf(club), Role.Soft).FromTopLeft(74, 33, 322, 28)
        );
        m_Time.Show(club.CompetitionStartTime, club.CompetitionEndTime);
        ShowBoats();
        ShowScoreReward(contest);
        m_Own.DestroyChildren();
        m_Own.With(
            Ui.Pill(UIExtension.GetUIEntityAssetName((int)CurrencyType.GuildCompetePoint), $"{contest.MyScore}", 42).AtAnchor(0, 0.5f, 8),
            Ui.Text(Texts.Get("UI/GuildCompete/RankTask/LastNum", $"{contest.TaskCount}/{Constants.CompeteTaskNum}"), Role.Soft, 1)
                .Sized(420, 34)
                .AtAnchor(1, 0.5f, -10)
        );
        modelList.Clear();
        modelList.AddRange(Clubs.CompeteTaskDic.Values.Select(ClubCompeteTaskData.Of).OfType<ClubCompeteTaskData>());
        taskRefeshDic.Clear();
        foreach (var free in modelList.Where(static each => each.taskInfo.UserId == 0))
        {
            taskRefeshDic[free.taskInfo.FieldId] = free.taskInfo.CreatedAt + Constants.CompeteTaskAutoRefresh;
        }

        taskAdapter.SetCount(modelList.Count, keepsPlace: true);
        int own = showsOwn ? modelList.FindIndex(static each => each.IsOwn) : -1;
        if (showsOwn)
        {
            taskAdapter.ScrollToRow(Math.Max(0, own), 0, 0);
        }

        if (own >= 0)
        {
            ShowTaskInfoItem(modelList[own]);
        }
        else if (modelList.Find(each => each.taskInfo.FieldId == taskInfoObj.FieldId) is { } shown)
        {
            ShowTaskInfoItem(shown);
        }
    }

    private void Bind(UINode cell, int index) => ((ClubCompeteTaskItem)cell).InitItem(modelList[index]);

    // Shows the boats of the first clubs and of the player's own. Each boat's animation depends on its place.
    private void ShowBoats()
    {
        if (!Available || Clubs.SelfClubInfo is not { } club)
        {
            return;
        }

        m_Boats.DestroyChildren();
        var own = new CLUB_COMPETE_RANKING_INFO
        {
            ClubId = club.ClubId,
            BadgeId = club.BadgeId,
            Score = club.CompetitionScore,
            Ranking = club.CompetitionRanking,
        };
        var others = m_Ranking?.ClubList.Where(each => each.ClubId != club.ClubId).Take(c_Lanes - 1) ?? [];
        CLUB_COMPETE_RANKING_INFO[] boats = [.. others.Append(own).OrderBy(static each => each.Ranking)];
        for (int i = 0; i < boats.Length; i++)
        {
            var boat = boats[i];
            bool isOwn = boat == own;
            float x = 92 + ClubCompeteRankItem.ProgressOf(club.CompetitionLevel, boat.Score) * 500;
            float y = 268 + i * 76;
            m_Boats.With(
                ClubCompeteRankItem.Boat(club.CompetitionLevel, boat.Ranking, isOwn ? 76 : 66).StandingAt(x, y),
                new SocialClubIcon(isOwn ? 62 : 48, boat.BadgeId).CenteredAt(x - 62, y - 30),
                new Badge($"{boat.Score}", isOwn ? Theme.Buy : Theme.Title).FromTopLeft(x + 50, y - 48, 84, 36)
            );
        }
    }

    private void ShowScoreReward(S_CLUB_COMPETE_INFO contest)
    {
        scoreProgress.DestroyChildren();
        if (GameEntry.ConfigTable.Tables.DTCompeteRankReward.GetOrDefault(contest.CompeteLevel) is not { RewardLevel.Count: > 0 } row)
        {
            return;
        }

        float maxScore = row.RewardLevel[^1];
        int[] waiting =
        [
            .. ClubRules.MarksLeft(GameEntry.ConfigTable.Tables, contest.CompeteLevel, contest.ClubScore, contest.GetScoreRewardIds),
        ];
        var rewards = row.CoinReward.Select(static group => RewardInfoManager.GetRewardInfoByRewardGroupId(group)).ToArray();
        var bar = scoreProgress.Add(
            new GiftBar(
                c_BarWidth,
                Math.Clamp(contest.ClubScore / maxScore, 0, 1),
                [
                    .. rewards.Select(
                        (reward, i) =>
                            (
                                row.RewardLevel[i] / maxScore,
                                UIExtension.GetUIEntityAssetName(reward[0].configId),
                                $"{row.RewardLevel[i]}",
                                waiting.Contains(i)
                            )
                    ),
                ]
            )
        );
        int index = 0;
        foreach (var mark in bar.Children.OfType<RoundButton>())
        {
            int i = index++;
            if (contest.GetScoreRewardIds.Contains(i))
            {
                mark.Add(Ui.Tick(30).AtAnchor(1, 1, 4, 4));
            }

            mark.Clicked += () =>
            {
                if (waiting.Contains(i))
                {
                    Clubs.C_CLUB_COMPETE_SCORE_REWARD(i, () => ShowScoreReward(contest));
                }
                else if (ClaimStreak.IsOver)
                {
                    GameEntry.UI.OpenUIForm(
                        UIFormId.CommonRewardPreviewShowForm,
                        new CommonRewardPreviewShowFormParam(rewards[i], $"{row.RewardLevel[i]}")
                    );
                }
            };
        }
    }

    private void CheckTaskRefesh()
    {
        int[] due = [.. taskRefeshDic.Where(static each => !TimeUtility.JudgeTime(each.Value)).Select(static each => each.Key)];
        if (due.Length > 0)
        {
            Clubs.C_CLUB_COMPETE_WAIT_TASK_REFRESH(due);
        }
    }

    private void ShowTaskInfoItem(ClubCompeteTaskData task) => taskInfoObj.InitItem(task);

    private void HideTaskInfoItem() => taskInfoObj.ActiveSelf = false;
}
