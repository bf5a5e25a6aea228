using CommonMap;

namespace Vantry.Game;

/// <summary>The next postcard of the main plot: its price, the progress of its chapter, and the chapter's reward.</summary>
public sealed class MainPlotForm : UGuiForm
{
    private const float c_BarWidth = 560;

    private readonly List<int> m_RewardIds = [];
    private UINode m_InfoPage = null!;
    private UINode m_EmptyPage = null!;
    private UINode m_Icon = null!;
    private UINode m_HelpPage = null!;
    private UINode m_RedDotParent = null!;
    private Text m_ChapterTxt = null!;
    private Text m_SessionTitle = null!;
    private Text m_TodayGetCount = null!;
    private LinearBox m_Progress = null!;
    private LinearBox m_Rewards = null!;
    private TextButton m_BtnUnlock = null!;
    private DRMainPlot? m_Config;
    private int m_IconId;

    private static DRGlobalConstant Constants => GameEntry.ConfigTable.Tables.DTGlobalConstant.Data;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/MainPlot"), Backdrops.Picture("PackageBigImg1/workshop"), 520)
        {
            MinHeight = 300,
            Close = Close,
        };
        page.Scene.With(
            Ui.Glow(520).CenteredAt(375, 520),
            Ui.Plinth(360, 3).CenteredAt(375, 730),
            Ui.Box(300, 300).As(out m_Icon).StandingAt(375, 736)
        );
        page.Overlay.Add(Ui.Pill(CurrencyType.MainPlotCoin.Picture, "000/000", 52).FromTopLeft(26, 128).With());
        m_TodayGetCount = (Text)page.Overlay.Children[^1].Children[^1];
        page.Overlay.Add(Ui.Text(Texts.Get("UI/Story/FoundToday"), Role.Label, 0.5f).WithBackground().FromTopLeft(26, 184, 168, 30));
        page.Overlay.Add(
                new RoundButton("HUD/help", Texts.Get("Common/RuleExplain"), Theme.Calm) { Name = "BtnHelp" }.FromTopLeft(636, 130)
            )
            .OnClicked(() => m_HelpPage.ActiveSelf = true);
        page.Overlay.Add(
                new RoundButton("HUD/letter", Texts.Get("UI/Story/LookBack"), Theme.PaperLine) { Name = "BtnReview" }.FromTopLeft(636, 264)
            )
            .OnClicked(static () => GameEntry.UI.OpenUIForm(UIFormId.MainPlotReviewForm));
        m_InfoPage = page.SetContent(
            Ui.Column(
                Ui.Text("", Role.Soft, 0.5f).As(out m_ChapterTxt).Sized(0, 32),
                Ui.Text("", Role.Heading, 0.5f).As(out m_SessionTitle).Sized(0, 42),
                Ui.Row().As(out m_Progress).Sized(0, 30),
                Ui.Text(Texts.Get("UI/Story/WholeChapter"), Role.Note, 0.5f).Sized(0, 28),
                Ui.Row().As(out m_Rewards).Sized(0, 124)
            )
        );
        m_Progress.Gap = 6;
        m_Progress.MainAlign = m_Rewards.MainAlign = Align.Center;
        m_BtnUnlock = page.SetButtons(Ui.Button("", Theme.Buy, UnlockMainPlot)).Named("BtnUnlock");
        m_BtnUnlock.Add(new UINode("", 30, 30).As(out m_RedDotParent).AtAnchor(1, 1, 4, 4));
        page.Sheet.Add(Ui.Paragraph(Texts.Get("UI/Story/AllTold"), Role.Heading, 0.5f).As(out m_EmptyPage).Stretched(60, 60, 60, 60));
        var help = Ui.Panel().Sized(640, 330).AtAnchor(0.5f, 0.5f);
        string text = Texts.Get(
            "UI/PlotSystem/Help",
            Percent(Constants.MergePlotCurrencyProbability),
            Constants.MergePlotCurrencyCount,
            Percent(Constants.CollectPlotCurrencyProbability),
            Constants.CollectPlotCurrencyCount,
            Constants.PlotCurrencyMax
        );
        page.Add(
            new Button("m_HelpPage")
                .OnClicked(() => m_HelpPage.ActiveSelf = false)
                .OnEscape()
                .As(out m_HelpPage)
                .Stretched()
                .Hidden()
                .With(help.With(Ui.Paragraph(text, Role.Body, 0.5f).Stretched(50, 50, 50, 50)))
        );
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_HelpPage.ActiveSelf = false;
        RefreshInfoPage();
        WhileOpen.Subscribe<GameTimerNewDayEventArgs>(_ => WhileOpen.Delay(0, ShowToday));
        // The manager may handle this event after the form, so the form waits for a frame.
        WhileOpen.Subscribe<CurrencyUpdateEventArgs>(e =>
        {
            if (e.CurrencyType == CurrencyType.MainPlotCoin)
            {
                WhileOpen.Delay(0, ShowToday);
            }
        });
        // The server may have unlocked a session although its answer was lost.
        WhileOpen.Subscribe<WebSocketConnectSuccessEventArgs>(_ => MainPlotMgr.Instance.RequestSync(RefreshInfoPage));
        WhileOpen.OpenUISubView(UISubViewId.CommonRedDotUI, new CommonRedDotUIParam(m_RedDotParent, nameof(GameFunctionType.MainPlot)));
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        CloseViews();
        base.OnClose(isShutdown, userData);
    }

    private static string Percent(float share) => $"{share * 100:0.##}%";

    private void RefreshInfoPage()
    {
        if (!Available)
        {
            return;
        }

        CloseViews();
        var plot = MainPlotMgr.Instance;
        var tables = GameEntry.ConfigTable.Tables;
        m_Config = tables.DTMainPlot.GetOrDefault(plot.CurPlotID);
        m_InfoPage.ActiveSelf = m_BtnUnlock.ActiveSelf = m_Config != null;
        m_EmptyPage.ActiveSelf = m_Config == null;
        ShowToday();
        if (m_Config == null)
        {
            return;
        }

        var chapter = tables.DTMainChapter[m_Config.Chapter];
        int session = plot.GetSessionIndex(m_Config.ID, chapter.ID);
        m_ChapterTxt.Value = Texts.Get("UI/Story/Chapter", chapter.ID, Texts.Get(chapter.KeyName));
        m_SessionTitle.Value = Texts.Get("UI/Story/Part", session, Texts.Get(m_Config.KeyName));
        m_BtnUnlock.ShowPrice($"{Texts.Get("UI/Story/ReadPart")} {m_Config.Cost}", (int)CurrencyType.MainPlotCoin, m_Config.Cost);
        m_IconId = GameEntry.UIEntity.OpenUIEntity(chapter.Icon, m_Icon);
        ShowProgress(session, plot.MainPlotDic[chapter.ID].Count);
        foreach (var reward in tables.DTRewardGroup.GetOrDefault(chapter.Reward)?.RewardList ?? [])
        {
            m_RewardIds.Add(
                GameEntry.UISubView.OpenUISubView(
                    UISubViewId.CommonEntityUIItem,
                    new CommonEntityUIItemParams
                    {
                        Parent = m_Rewards.Add(Ui.Box(120, 118)),
                        ConfigId = reward[0].ID,
                        EntityNum = reward[0].Num,
                        IsClickable = true,
                        IsShowQualityBg = true,
                        ItemTransfDeltaSize = new Vector2(120, 118),
                    }
                )
            );
        }
    }

    // Shows which sessions were told, which is next, and how many follow.
    private void ShowProgress(int session, int count)
    {
        m_Progress.DestroyChildren();
        for (int i = 1; i <= count; i++)
        {
            var part = m_Progress.Add(
                new Bar(i < session ? Theme.Go : Theme.Buy) { FillAmount = i <= session ? 1 : 0 }.Sized(c_BarWidth / count, 28)
            );
            if (i == session)
            {
                part.Scope.Tween(1, 0.35f, 1, value => part.Alpha = value).SetLoops(-1, LoopType.Yoyo);
            }
        }
    }

    private void ShowToday() => m_TodayGetCount.Value = $"{MainPlotMgr.Instance.TodayGetCoinCount}/{Constants.PlotCurrencyMax}";

    private void UnlockMainPlot()
    {
        const int coin = (int)CurrencyType.MainPlotCoin;
        if (m_Config is not { } session)
        {
            return;
        }

        if (UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.MainPlotCoin) < session.Cost)
        {
            Log.Info("货币不足");
            GameEntry.UI.OpenItemAccessForm(coin);
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.TooFew, false, "", Texts.Get($"ItemCurrency/Name/{coin}"));
            return;
        }

        MainPlotMgr.Instance.C_PLOT_UNLOCK(gains =>
            GameEntry.UI.OpenUIForm(
                UIFormId.PlotStoryForm,
                new PlotStoryParams(PlotStoryMode.OnItsOwn, session.Plot) { OnCloseComplete = () => AfterStory(session, gains) }
            )
        );
    }

    private void AfterStory(DRMainPlot session, RESOURCE gains)
    {
        if (GameEntry.ConfigTable.Tables.DTMainPlot.GetOrDefault(session.NextID)?.Chapter != session.Chapter)
        {
            RewardInfoManager.OpenRewardInfo(gains);
        }

        RefreshInfoPage();
    }

    private void CloseViews()
    {
        m_RewardIds.ForEach(static id => GameEntry.UISubView.TryCloseUISubView(id));
        m_RewardIds.Clear();
        m_Rewards.DestroyChildren();
        GameEntry.UIEntity.TryCloseUIEntity(m_IconId);
        m_IconId = 0;
    }
}
