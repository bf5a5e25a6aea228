/*
 * Builds a ranking page once in Build and fills it in OnOpen from a RankFormParam. The known
 * places are padded with vacant ones into m_Infos, which feeds both the podium and the scrolling
 * list, while the player's own row is made separately below the list. Currency updates redraw that
 * own row, and timer ticks drive the countdown, which can end by closing the form. The callbacks
 * wired in Build read m_Param and m_Infos when they run, so OnOpen must set both before it sets
 * the list's count.
 */
namespace Vantry.Game;

/// <summary>Shows any ranking by an amount of a currency. The parameter contains the list.</summary>
public sealed class RankForm : UGuiForm
{
    /// <summary>
    /// Passed both to the scene above the sheet and to the page itself, so that the two meet at the
    /// same height.
    /// </summary>
    private const float c_SheetHeight = 800;

    private readonly RankPodium m_Podium = new();
    private ScenePage m_Page = null!;
    private ListView m_Adapter = null!;
    private Image m_Title = null!;
    private UINode m_CountdownObj = null!;
    private UINode m_Self = null!;
    private Text m_TxtDesc = null!;
    private Text m_TxtCountdown = null!;
    private RankFormParam m_Param = new();
    private List<RankInfo> m_Infos = [];

    protected override UINode Build()
    {
        m_Page = new ScenePage(Texts.Get("Common/Ranking"), EventScenes.Above(EventScenes.Stage, c_SheetHeight), c_SheetHeight)
        {
            Close = Close,
        };
        m_Page.Scene.Add(m_Podium.FromTopLeft(0, 80));
        // The time in this pill is provisional; CountDown replaces it as soon as the form opens,
        // if scores still change.
        var time = Ui.Pill(
            CurrencyType.SpeedUpTime.Picture,
            Texts.Get("Common/RemainTime1", TimeUtility.FormatSecToHMS_Ch(TimeUtility.LongSeconds)),
            40
        );
        m_TxtCountdown = time.GetInChildren<Text>()!;
        m_CountdownObj = m_Page.Add(time.FromTopLeft(14, 78));
        m_Page.Overlay.With(
            new Image().As(out m_Title).FromTopLeft(20, 126, 90, 90),
            new RoundButton("HUD/help", Texts.Get("Common/Rules"), Theme.Calm).OnClicked(OnBtnTip).Named("BtnTip").FromTopLeft(646, 118)
        );
        // Row i shows place i + 1, because AddVacantPlaces leaves no gaps.
        m_Adapter = new ListView(
            static () => new RankRow(),
            (cell, i) =>
                ((RankRow)cell).Show(
                    m_Infos[i],
                    UIExtension.GetUIEntityAssetName((int)m_Param.CurrencyType),
                    ScoreOf(m_Infos[i].CurrencyCount)
                )
        )
        {
            CellSize = new Vector2(0, RankRow.c_Height),
            Gap = 8,
            ContentPadding = new Padding(4, 4),
        };
        m_Page.SetContent(
            Ui.Column(
                Ui.Paragraph("", Role.Note, 0.5f).As(out m_TxtDesc).Sized(0, 50),
                m_Adapter.Flexible(),
                new UINode("Self").As(out m_Self).Sized(0, RankRow.c_Height)
            )
        );
        m_Page.SetButtons(Ui.Button(Texts.Get("UI/RankActivity/Prizes"), Theme.Calm, OnBtnReward).Named("BtnReward"));
        return m_Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_Param = (RankFormParam)userData!;
        m_Title.Sprite = Sprites.Get($"Rank/{m_Param.TitlePath}");
        m_TxtDesc.Value = m_Param.Desc;
        // Set in both directions, since CountDown hides the pill once counting is over.
        m_CountdownObj.ActiveSelf = m_Param.EndTime > 0;
        // With Max 100 and 3 known places this gives 100 rows, 97 of them vacant; with 120 known
        // places it gives 120.
        m_Infos = RankInfo.AddVacantPlaces(m_Param.RankInfos, Math.Max(m_Param.Max, m_Param.RankInfos.Count));
        // Keeps a prize that came with the place. Known places are the same objects as in the
        // parameter, so the prize is also written there.
        m_Infos.ForEach(info => info.DRRewardGroup ??= PrizeOf(info.Ranking));
        m_Podium.Show(m_Infos);
        m_Adapter.SetCount(m_Infos.Count);
        ShowSelf();
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(_ => ShowSelf());
        WhileOpen.Subscribe<GameTimerTickingEventArgs>(_ => CountDown());
        CountDown();
    }

    /// <summary>
    /// Takes the first band that contains the place. With bands 1–1, 2–3 and 4–0, place 3 gets the
    /// second and place 50 the third, as 0 leaves the end open. NeedPoint isn't checked here.
    /// </summary>
    private DRRewardGroup? PrizeOf(int place) => m_Param.RankRewardInfos.Find(band => band.Has(place))?.DRRewardGroup;

    private string ScoreOf(int score) => m_Param.IsConversionUnit ? GameUtility.ConversionUnitOfQuantity(score, 5) : $"{score}";

    private void ShowSelf()
    {
        var player = UserDataManager.Instance;
        // After the end the list may count a last bonus, which the purse doesn't have.
        int points = Math.Max(
            GameResourceMgr.GetResourceNum((int)m_Param.CurrencyType),
            m_Param.RankInfos.Find(info => info.UID == player.GetUserId())?.CurrencyCount ?? 0
        );
        // ShowSelf runs again on currency updates, so the old row must go first or rows would pile
        // up.
        m_Self.DestroyChildren();
        m_Self.Add(
            new RankRow { NoPlace = "--" }
                .Show(
                    new RankInfo
                    {
                        Ranking = m_Param.SelfRanking,
                        UID = player.GetUserId(),
                        NickName = player.GetDisplayName(),
                        HeadId = player.GetHeadId(),
                        HeadFrameId = player.GetHeadFrameId(),
                        VipLevel = player.UserPrivilegeVipLevel,
                        DRRewardGroup = m_Param.SelfRanking > 0 ? PrizeOf(m_Param.SelfRanking) : null,
                    },
                    UIExtension.GetUIEntityAssetName((int)m_Param.CurrencyType),
                    GameUtility.ConversionUnitOfQuantity(points, 5),
                    isOwn: true
                )
                .Stretched()
        );
    }

    private void CountDown()
    {
        // Without this exit, an EndTime of 0 would fall through to Close.
        if (m_Param.EndTime <= 0)
        {
            return;
        }

        // With CountingEnd 1000 and EndTime 1600, the time left is shown at 900, the pill gives
        // way to the "counting over" text at 1200, and the form closes at 1700.
        if (TimeUtility.JudgeTime(m_Param.CountingEnd))
        {
            m_TxtCountdown.Value = Texts.Get("Common/RemainTime1", TimeUtility.FormatNowLeftTime_Day_Plus(m_Param.CountingEnd));
        }
        else if (TimeUtility.JudgeTime(m_Param.EndTime))
        {
            m_CountdownObj.ActiveSelf = false;
            m_TxtDesc.Value = Texts.Get("UI/RankActivity/CountingOver");
        }
        else
        {
            Close();
        }
    }

    private void OnBtnReward() =>
        GameEntry.UI.OpenUIForm(UIFormId.RankRewardForm, new RankRewardFormParam(m_Param.RankRewardInfos, m_Param.SelfRanking));

    private void OnBtnTip() => m_Param.OnBtnTip?.Invoke();
}
