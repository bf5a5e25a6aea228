namespace Vantry.Game;

/// <summary>The game house with its games and the daily task.</summary>
public sealed class MiniGameCollectionForm : UGuiForm
{
    private const int c_Columns = 2;
    private const int c_Boxes = 8;
    private const float c_PopUpTime = 0.15f;

    private readonly MiniGameCollectionFormCell[] m_Cells = new MiniGameCollectionFormCell[c_Boxes];
    private readonly List<int> m_CommonEntityUIItemIds = [];
    private List<MiniGameCollectionFormAdapterCellModel> m_Models = [];
    private Text m_TxtDailyTaskDesc = null!;
    private Bar m_Progress = null!;
    private UINode m_DailyTaskCanReceiveState = null!;
    private UINode m_DailyTaskReceivedState = null!;
    private UINode m_DailyTaskReward = null!;
    private UINode m_DailyTaskRewardContent = null!;
    private LinearBox m_DailyTaskRewardContainer = null!;

    private static MiniGameMgr House => MiniGameMgr.Instance;

    protected override UINode Build()
    {
        var page = new ScenePage(Texts.Get("Function/MiniGameHouse"), Backdrops.Country("house", 2.1f, -60, hasRoad: true))
        {
            Close = Close,
        };
        var cupboard = page.Scene.Add(new Surface("Cupboard", PageSurfaces.Cupboard, 24).Stretched(24, 30, 24, 350));
        page.Scene.Add(new ElfView(Species.Buttonby, ElfBody.Cute, 230, isTurned: true).StandingAt(609, 372));
        page.Scene.Add(new Surface("Speech", PageSurfaces.SpeechBubble, 34) { Variant = 1 }.FromTopLeft(30, 172, 490, 140))
            .With(
                Ui.Column(Ui.Paragraph("", Role.Body).As(out m_TxtDailyTaskDesc).Sized(0, 64), Ui.Bar(Theme.Buy, 0, 28).As(out m_Progress))
                    .Stretched(24, 14, 124, 12),
                new RoundButton("EntityUI/wp_jdt_shz", "", Theme.Buy, 88)
                    .Named("BtnDailyTask")
                    .OnClicked(OnBtnDailyTask)
                    .AtAnchor(1, 0.5f, -20, 2)
                    .With(
                        new RedDot().As(out m_DailyTaskCanReceiveState).AtAnchor(1, 1, 2, 2),
                        Ui.Tick(40).As(out m_DailyTaskReceivedState).AtAnchor(1, 0, 6, -4)
                    )
            );
        for (int i = 0; i < c_Boxes; i++)
        {
            int index = i;
            float x = 26 + i % c_Columns * 330;
            float y = 26 + i / c_Columns * 228;
            if (i % c_Columns == 0)
            {
                cupboard.Add(new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(20, y + 196, 662, 24));
            }

            m_Cells[i] = cupboard.Add(new MiniGameCollectionFormCell(() => OnAdapterCellClick(index)).FromTopLeft(x, y));
        }

        cupboard.Add(new SpriteView(Sprites.Get("Item/610304"), 1.5f).FromTopLeft(516, 26 + 3 * 228 + 200, 0, 0));
        m_DailyTaskRewardContent = Ui.Panel(false)
            .Sized(420, 170)
            .FromTopLeft(60, 330)
            .With(Ui.Row().As(out m_DailyTaskRewardContainer).Stretched(20, 20, 20, 20));
        m_DailyTaskRewardContainer.MainAlign = Align.Center;
        page.Overlay.Add(new Button("BtnHideReward").OnClicked(HideDailyTaskReward).OnEscape().As(out m_DailyTaskReward).Stretched())
            .Add(m_DailyTaskRewardContent);
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        RefreshReward();
        Refresh();
        House.HideDailyTaskRefreshRedDot();
        WhileOpen.Subscribe<MiniGameCollectionUpdateEventArgs>(_ => Refresh());
    }

    // On each day, other games are open.
    private void Refresh()
    {
        RefreshDailyTask();
        var today = TimeUtility.GetClientCurrentDate();
        m_Models =
        [
            .. House
                .UnlockMiniGames.Select(static game => GameEntry.ConfigTable.Tables.DTMiniGameHouse[game])
                .Select(row => new MiniGameCollectionFormAdapterCellModel(row, row.IsOpenOn(today)))
                .OrderByDescending(static model => model.IsOpening)
                .ThenBy(static model => model.DRMiniGameHouse.ID),
        ];
        for (int i = 0; i < c_Boxes; i++)
        {
            m_Cells[i].ActiveSelf = i < m_Models.Count;
            if (i < m_Models.Count)
            {
                m_Cells[i].Show(m_Models[i], WhileOpen);
            }
        }
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        if (!isShutdown)
        {
            House.HideNewMiniGameRedDot();
        }

        m_Models = [];
        CloseRewards();
        base.OnClose(isShutdown, userData);
    }

    private void RefreshDailyTask()
    {
        var task = House.DailyTaskDef;
        int all = task.TaskCondition?.C ?? 0;
        int done = House.IsReceiveDailyReward ? all : House.TodayCompletedMinigameNum;
        m_DailyTaskReceivedState.ActiveSelf = House.IsReceiveDailyReward;
        m_DailyTaskCanReceiveState.ActiveSelf = House.CanReceiveDailyReward;
        m_TxtDailyTaskDesc.Value = Texts.Get(
            task.TaskDescription,
            House.IsReceiveDailyReward ? done : $"<color=#FF6C6C>{done}</color>",
            all
        );
        m_Progress.FillAmount = all > 0 ? MathF.Min(1, (float)done / all) : 1;
        m_Progress.Caption = $"{done}/{all}";
    }

    private void RefreshReward()
    {
        m_DailyTaskReward.ActiveSelf = false;
        CloseRewards();
        foreach (var reward in RewardInfoManager.GetRewardInfoByRewardGroupIdList(House.DailyTaskDef.TaskReward))
        {
            m_CommonEntityUIItemIds.Add(
                GameEntry.UISubView.OpenUISubView(
                    UISubViewId.CommonEntityUIItem,
                    new CommonEntityUIItemParams
                    {
                        ConfigId = reward.configId,
                        EntityNum = reward.Count,
                        Parent = m_DailyTaskRewardContainer,
                        TxtEntityNumFontSize = 18,
                        ItemTransfDeltaSize = new Vector2(81.6f, 79.8f),
                        IsClickable = true,
                        IsShowQualityBg = true,
                    }
                )
            );
        }
    }

    private void CloseRewards()
    {
        m_CommonEntityUIItemIds.ForEach(static id => GameEntry.UISubView.TryCloseUISubView(id));
        m_CommonEntityUIItemIds.Clear();
    }

    private void OnBtnDailyTask()
    {
        if (House.CanReceiveDailyReward)
        {
            House.ReceiveDailyTaskReward();
            return;
        }

        Motions.EndAll(m_DailyTaskRewardContent);
        m_DailyTaskRewardContent.LocalScale = Vector3.Zero;
        m_DailyTaskReward.ActiveSelf = true;
        m_DailyTaskRewardContent.ScaleTo(1, c_PopUpTime);
    }

    private void HideDailyTaskReward()
    {
        Motions.EndAll(m_DailyTaskRewardContent);
        m_DailyTaskRewardContent.ScaleTo(0, c_PopUpTime).OnComplete(() => m_DailyTaskReward.ActiveSelf = false);
    }

    private void OnAdapterCellClick(int index)
    {
        var games = m_Models[index].DRMiniGameHouse.GameID;
        int game = games[Random.Shared.Next(games.Count)];
        MiniGameMgr.LaunchMiniGame(game, null, null, rating => House.C_MINI_GAME_COLLECTION_REWARD(game, rating));
    }
}
