namespace Vantry.Game;

/// <summary>The page of the production manual in the hut: rewards for all tasks, the buildings, and the tasks of the selected building.</summary>
internal sealed class ProductionManualPage : UINode
{
    private const int c_BuildingsPerSide = 2;
    private const float c_ChestSize = 66;
    private const float c_BarWidth = 608;
    private const float c_Gap = 10;

    // Locked buildings come last, as do tasks that are locked or already rewarded.
    private readonly List<BuildModel> m_BuildModels = [];
    private readonly Scope m_WhileFilled = new(nameof(ProductionManualPage));
    private readonly UINode m_ProgressAdapter;
    private readonly UINode m_Reward;
    private readonly Text m_TxtProductionManualProgress;
    private readonly Text m_TxtBuildProductionProgress;
    private readonly Carousel m_BuildAdapter;
    private readonly Bar m_SliderBuildProduction;
    private readonly TextButton m_BtnReceiveBuildProductionProgressReward;
    private readonly ListView m_TaskAdapter;

    public ProductionManualPage()
        : base(nameof(ProductionManualPage))
    {
        var chests = Ui.Row(
                Ui.Column(Ui.Picture("HUD/star", 44), Ui.Text("", Role.Heading, 0.5f).As(out m_TxtProductionManualProgress))
                    .Sized(70, 84)
                    .Explained("UI/PlayerHut/Production/Star"),
                Ui.Box().As(out m_ProgressAdapter).Sized(0, 84).Flexible()
            )
            .Sized(0, 84);
        ((LinearBox)chests.Children[0]).Gap = 0;
        m_BuildAdapter = new Carousel
        {
            CellSize = new Vector2(126, 126),
            Gap = 4,
            EdgeScale = 0.72f,
        }
            .Named("m_BuildAdapter")
            .Stretched();
        m_BuildAdapter.Chosen += _ => OnBtnBuild();
        var houses = Ui.Row(
                PageArrow.Create(-1, OnBtnBuildArrow, 56).Named("m_BtnBuildLeftArrow"),
                Ui.Stack(Ui.Card(true).Sized(140, 130).AtAnchor(0.5f, 0.5f), m_BuildAdapter).Sized(0, 132).Flexible(),
                PageArrow.Create(1, OnBtnBuildArrow, 56).Named("m_BtnBuildRightArrow")
            )
            .Sized(0, 132);
        var words = Ui.Column(
                Ui.Text("", Role.Note).As(out m_TxtBuildProductionProgress),
                new Bar(Theme.Go).As(out m_SliderBuildProduction).Sized(0, 26)
            )
            .Flexible();
        words.Gap = 4;
        var page = Ui.Row(
                Ui.Button(Texts.Get("Common/Btn/Go"), Theme.Calm, OnBtnJumpTopBuild).Named("BtnJumpTopBuild").Sized(120, 56),
                words,
                Ui.Box().As(out m_Reward).Sized(72),
                Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, OnBtnReceiveBuildProductionProgressReward)
                    .As(out m_BtnReceiveBuildProductionProgressReward)
                    .Sized(130, 56)
            )
            .Sized(0, 76);
        m_TaskAdapter = new ListView(
            () => new TaskCell(),
            (cell, index) => ((TaskCell)cell).Show(Selected!.Tasks[index], Selected.IsUnlock)
        )
        {
            Columns = 2,
            CellSize = new Vector2(340, 134),
            Gap = c_Gap,
        }
            .Named("m_TaskAdapter")
            .Flexible();
        var all = Add(Ui.Column(chests, houses, page, m_TaskAdapter).Stretched());
        all.Gap = c_Gap;
    }

    private static ProductionManualMgr Manual => ProductionManualMgr.Instance;
    private BuildModel? Selected =>
        m_BuildAdapter.Index >= 0 && m_BuildAdapter.Index < m_BuildModels.Count ? m_BuildModels[m_BuildAdapter.Index] : null;

    public void Open(Scope whileOpen)
    {
        whileOpen.Subscribe<ProductionManualReceiveRewardEventArgs>(e =>
        {
            if (e.Type == ProductionManualReceiveRewardEventArgs.All)
            {
                Fill(m_BuildAdapter.Index);
                return;
            }

            RefreshProgress();
            if (e.BuildId == Selected?.Page.BuildDef.BuildID)
            {
                RefreshBuildProgress();
                m_TaskAdapter.Rebind();
            }
        });
        whileOpen.OnEnd(m_WhileFilled.Restart);
        Fill(-1);
    }

    protected override void OnDestroy()
    {
        m_WhileFilled.End();
        base.OnDestroy();
    }

    private void Fill(int index)
    {
        m_WhileFilled.Restart();
        m_BuildModels.Clear();
        BuildModel[] models =
        [
            .. Manual
                .ProductionManualBuildInfos.Values.Select(CreateModel)
                .OrderByDescending(static model => model.IsUnlock)
                .ThenBy(static model => model.Page.BuildDef.SortOrder),
        ];
        // The first building stands in the middle, with others on both sides.
        int leftCount = Math.Min(c_BuildingsPerSide, models.Length / 2);
        m_BuildModels.AddRange([.. models.TakeLast(leftCount), .. models.SkipLast(leftCount)]);
        RefreshProgress();
        m_BuildAdapter.SetCells(m_BuildModels.Select(model => BuildCell(model.Page, model.IsUnlock)), index < 0 ? leftCount : index);
        OnBtnBuild();
    }

    private static BuildModel CreateModel(ProductionManualBuildInfo page)
    {
        bool isUnlock = BuildingMgr.Instance.GetBuildingInfo(page.BuildDef.BuildID) is { IsBuildingToBeRepaired: false };
        return new BuildModel(page, isUnlock, [.. page.TaskInfos.Values.OrderBy(task => OrderOf(StatusOf(task, isUnlock)))]);
    }

    private static RewardState StatusOf(ProductionManualTaskInfo task, bool isUnlock) =>
        !isUnlock ? RewardState.Locked
        : task.IsReceivedReward ? RewardState.Claimed
        : task.IsComplete ? RewardState.Claimable
        : ConditionMgr.Instance.IsMeetCondition(task.DRProductTask.UnlockCondition) ? RewardState.Open
        : RewardState.Locked;

    private static int OrderOf(RewardState status) =>
        status switch
        {
            RewardState.Locked => 1,
            RewardState.Claimed => 2,
            _ => 0,
        };

    // A bar with a chest for each reward. A tap takes the reward that is ready, or shows what another chest contains.
    private void RefreshProgress()
    {
        m_TxtProductionManualProgress.Value = $"{Manual.TotalCompleteTaskNum}";
        m_ProgressAdapter.DestroyChildren();
        DRProductBook[] rows =
        [
            .. GameEntry
                .ConfigTable.Tables.DTProductBook.DataList.Where(static row => row.BuildID == ManualRules.Street)
                .OrderBy(static row => row.SortID),
        ];
        float step = c_BarWidth / Math.Max(1, rows.Length);
        for (int i = 0, last = 0; i < rows.Length; last = rows[i].ProductTaskNum, i++)
        {
            var row = rows[i];
            int reached = Manual.TotalCompleteTaskNum;
            var progress =
                Manual.TotalProgressRewardSortId >= row.SortID ? RewardState.Claimed
                : reached >= row.ProductTaskNum ? RewardState.Claimable
                : RewardState.Open;
            m_ProgressAdapter
                .Add(new Bar(Theme.Buy) { FillAmount = (float)(reached - last) / Math.Max(1, row.ProductTaskNum - last) })
                .FromTopLeft(step * i, 30, step - c_ChestSize + 14, 22);
            var chest = m_ProgressAdapter.Add(
                new Button($"Chest{row.SortID}").FromTopLeft(step * (i + 1) - c_ChestSize, 0, c_ChestSize, 84)
            );
            chest.Add(Ui.Chest(progress, Theme.Quality[i % 5], c_ChestSize).FromTopLeft(0, 2));
            chest.Add(Ui.Text($"{row.ProductTaskNum}", Role.Label, 0.5f).Sized(c_ChestSize, 28).AtAnchor(0.5f, 0, 0, 0));
            if (progress == RewardState.Claimable)
            {
                chest.Add(new RedDot().AtAnchor(1, 1));
            }

            chest.Clicked += () =>
            {
                if (progress == RewardState.Claimable)
                {
                    Manual.ReceiveProgressReward(ManualRules.Street, 0);
                }
                else
                {
                    ChestRow.Preview([row.Reward]);
                }
            };
        }
    }

    private UINode BuildCell(ProductionManualBuildInfo page, bool isUnlock)
    {
        string picture = UIExtension.GetUIEntityAssetName(page.BuildDef.BuildID);
        if (!isUnlock)
        {
            return Ui.Box(126, 126, Ui.Locked(picture, 112).AtAnchor(0.5f, 0.5f));
        }

        var cell = Ui.Box(126, 126, Ui.Picture(picture, 122).AtAnchor(0.5f, 0.5f));
        m_WhileFilled.OpenUISubView(
            UISubViewId.CommonRedDotUI,
            new CommonRedDotUIParam(cell, "") { StartNode = page.RedDot, Corner = new Vector2(-10, -10) }
        );
        return cell;
    }

    // Called when another building is selected.
    private void OnBtnBuild()
    {
        RefreshBuildProgress();
        m_TaskAdapter.ShowRowsOf(Selected?.Page.BuildDef.BuildID ?? 0, Selected?.Tasks.Count ?? 0);
    }

    private void RefreshBuildProgress()
    {
        m_Reward.DestroyChildren();
        m_BtnReceiveBuildProductionProgressReward.ActiveSelf = false;
        if (Selected is not { Page: { DRProductBook: { } next } page })
        {
            return;
        }

        m_TxtBuildProductionProgress.Value = Texts.Get(
            "UI/PlayerHut/Production/TaskDes",
            page.BuildDef.BuildID_Ref?.Name ?? "",
            page.TaskCompleteNum,
            next.ProductTaskNum
        );
        m_SliderBuildProduction.FillAmount = (float)page.TaskCompleteNum / Math.Max(1, next.ProductTaskNum);
        m_BtnReceiveBuildProductionProgressReward.ActiveSelf = page.CanReceiveProgressReward;
        if (next.Reward_Ref?.RewardList.FirstOrDefault()?.FirstOrDefault() is { } reward)
        {
            m_Reward.Add(
                new GiftTap(
                    new CommonRewardInfo(reward.ID, reward.Num),
                    72,
                    page.ProgressRewardSortId >= next.SortID ? RewardState.Claimed
                        : page.CanReceiveProgressReward ? RewardState.Claimable
                        : RewardState.Open,
                    OnBtnReceiveBuildProductionProgressReward
                )
            );
        }
    }

    private void OnBtnBuildArrow(int direction)
    {
        int count = m_BuildModels.Count;
        int index = m_BuildAdapter.Index + direction;
        m_BuildAdapter.Choose(
            index < 0 ? count - 1
            : index >= count ? 0
            : index
        );
    }

    private void OnBtnReceiveBuildProductionProgressReward()
    {
        if (Selected?.Page is { CanReceiveProgressReward: true } page)
        {
            Manual.ReceiveProgressReward(page.BuildDef.BuildID, page.ProgressRewardSortId + 1);
        }
    }

    private void OnBtnJumpTopBuild()
    {
        if (Selected?.Page is not { } page)
        {
            return;
        }

        ChannelListManager.Instance.JumpUIForm(Way.Cloudrow, 0, 0);
        if (BuildingMgr.Instance.GetBuild(page.BuildDef.BuildID) is { Entity: { } entity })
        {
            GameEntry.CameraManager.SetCenterAt(entity.Node.LocalPosition.ToVector2());
        }
        else
        {
            GameTaskMgr.Instance.ShowFog(Texts.Get("Tips/StillInClouds"));
        }
    }

    /// <summary>A building with its tasks, in the order in which they are listed.</summary>
    private sealed record BuildModel(ProductionManualBuildInfo Page, bool IsUnlock, List<ProductionManualTaskInfo> Tasks);

    /// <summary>One task: the product, the progress and the reward.</summary>
    private sealed class TaskCell : Surface
    {
        private readonly Image m_ImgIcon = new();
        private readonly Text m_TxtName = Ui.Text("", Role.Note);
        private readonly Text m_TxtLock = Ui.Paragraph("", Role.Tiny);
        private readonly Bar m_Progress = new(Theme.Go);
        private readonly UINode m_TaskRewardParent = Ui.Box();
        private readonly TextButton m_BtnReceive;
        private ProductionManualTaskInfo m_Task = null!;

        public TaskCell()
            : base("Card", Surfaces.Card)
        {
            Add(m_ImgIcon.FromTopLeft(10, 12, 84));
            Add(m_TxtName.Stretched(102, 94, 98, 10));
            Add(m_TxtLock.Stretched(102, 8, 94, 42));
            Add(m_Progress.FromTopLeft(102, 92, 222, 26));
            Add(m_TaskRewardParent.FromTopLeft(252, 10, 74));
            m_BtnReceive = Add(
                Ui.Button(Texts.Get("Common/Btn/TakeIt"), Theme.Buy, OnBtnReceive).Named("BtnReceive").FromTopLeft(102, 76, 140, 50)
            );
        }

        public void Show(ProductionManualTaskInfo task, bool isUnlock)
        {
            m_Task = task;
            var row = task.DRProductTask;
            var status = StatusOf(task, isUnlock);
            m_ImgIcon.Sprite = Sprites.Get(
                row.Icon != "" ? "TaskAndAchieve/" + row.Icon : UIExtension.GetUIEntityAssetName(row.TaskCondition?.A ?? row.BuildID)
            );
            m_TxtName.Value = row.TaskShortDesc == "" ? "" : Texts.Get(row.TaskShortDesc);
            m_Progress.ActiveSelf = status == RewardState.Open;
            m_BtnReceive.ActiveSelf = status == RewardState.Claimable;
            m_Progress.FillAmount = (float)task.Progress / Math.Max(1, task.Target);
            m_Progress.Caption = $"{task.Progress}/{task.Target}";
            m_TxtLock.Value =
                status == RewardState.Locked && isUnlock
                    ? ConditionMgr.Instance.GetConditionDesc(row.UnlockCondition, ConditionColors.Unmet)
                    : "";
            m_TaskRewardParent.DestroyChildren();
            if (row.TaskReward is { } reward)
            {
                m_TaskRewardParent.Add(new GiftTap(new CommonRewardInfo(reward.ID, reward.Num), 74, status, OnBtnReceive));
            }

            Variant = status == RewardState.Claimable ? 1 : 0;
            Alpha = status == RewardState.Claimed ? 0.62f : 1;
            m_ImgIcon.Alpha = status == RewardState.Locked ? 0.5f : 1;
        }

        private void OnBtnReceive() => Manual.ReceiveTaskReward(m_Task.DRProductTask.BuildID, m_Task.DRProductTask.SortID);
    }
}
