using HomeBuild;

namespace Vantry.Game;

/// <summary>The production manual: tasks for each building that makes goods. It is shown in the player's hut.</summary>
public sealed class ProductionManualMgr : MonoSingLeton<ProductionManualMgr>
{
    /// <summary>The page of each building, by the building's id.</summary>
    public Dictionary<int, ProductionManualBuildInfo> ProductionManualBuildInfos { get; } = [];

    /// <summary>The number of tasks completed on all pages.</summary>
    public int TotalCompleteTaskNum { get; private set; }

    /// <summary>The last reward that was taken for that number; 0 for none.</summary>
    public int TotalProgressRewardSortId { get; private set; }

    /// <summary>The next reward for it, or the last one if all were taken.</summary>
    public DRProductBook? DRProductBook { get; private set; }
    public RedDotNode RedDot { get; } = GameEntry.RedDot.GetOrAddNode("ProductionManual");

    public bool IsCompleteAllTask => ProductionManualBuildInfos.Values.All(static page => page.IsCompleteAllTask);

    internal IEnumerable<DRProductTask> Open =>
        IsCompleteAllTask
            ? []
            : ProductionManualBuildInfos.Values.SelectMany(static page => page.TaskInfos.Values).Select(static task => task.DRProductTask);

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    /// <summary>Asks for the manual, each time after the server has sent the buildings.</summary>
    public void Initialization() => Scope.Ask<S_HOME_TARGET_MANUAL_INFO>(new C_HOME_TARGET_MANUAL_INFO(), OnHOME_TARGET_MANUAL_INFO);

    public ProductionManualBuildInfo? GetProductionManualBuildInfo(int buildId) => ProductionManualBuildInfos.GetValueOrDefault(buildId);

    public static bool IsProductionManualBuild(int buildId) => ManualRules.HasPage(Tables, buildId);

    /// <summary>Takes a progress reward: that of a building's page, or with 1 and 0 the next one for all pages.</summary>
    public void ReceiveProgressReward(int buildId, int sortId) =>
        BuildingMgr.Instance.Claim<S_HOME_TARGET_MANUAL_PROGRESS_REWARD>(
            new C_HOME_TARGET_MANUAL_PROGRESS_REWARD { BuildId = buildId, SortId = Math.Max(0, sortId) },
            OnHOME_TARGET_MANUAL_PROGRESS_REWARD,
            Initialization,
            isShown: true
        );

    public void ReceiveTaskReward(int buildId, int sortId) =>
        BuildingMgr.Instance.Claim<S_HOME_TARGET_MANUAL_TASK_REWARD>(
            new C_HOME_TARGET_MANUAL_TASK_REWARD { BuildId = buildId, SortId = sortId },
            OnHOME_TARGET_MANUAL_TASK_REWARD,
            Initialization,
            isShown: true
        );

    public void VerifyTaskByServer(int buildId, int sortId, int completeCount)
    {
        if (IsCompleteAllTask)
        {
            return;
        }

        if (GetProductionManualBuildInfo(buildId) is not { } page)
        {
            Log.Error($"ProductionManualMgr.VerifyTaskByServer()方法报错，生产手册不存在id为{buildId}的建筑信息");
        }
        else if (page.SetTaskProgress(sortId, completeCount))
        {
            TotalCompleteTaskNum++;
            RefreshTotalProgressRewardRedDot();
        }
    }

    private void OnHOME_TARGET_MANUAL_INFO(S_HOME_TARGET_MANUAL_INFO reply)
    {
        TotalCompleteTaskNum = reply.OverallProgress;
        var pages = reply.SmallProgressList.ToDictionary(static page => page.BuildID);
        var tasks = reply
            .TaskList.GroupBy(static task => task.BuildID)
            .ToDictionary(static page => page.Key, static page => page.ToDictionary(static task => task.SortID));
        ProductionManualBuildInfos.Clear();
        foreach (var house in Tables.DTBuildDef.DataList.Where(static house => IsProductionManualBuild(house.BuildID)))
        {
            ProductionManualBuildInfos.Add(
                house.BuildID,
                new ProductionManualBuildInfo(
                    house,
                    RedDot.GetOrAddChild(house.BuildID.ToString(CultureInfo.InvariantCulture)),
                    pages.GetValueOrDefault(house.BuildID),
                    tasks.GetValueOrDefault(house.BuildID)
                )
            );
        }

        SetTotalProgressRewardSortId(reply.OverallProgressRewardSortID);
        GameEntry.Event.Fire(this, ProductionManualReceiveRewardEventArgs.Create(0, 0, ProductionManualReceiveRewardEventArgs.All));
    }

    private void OnHOME_TARGET_MANUAL_PROGRESS_REWARD(S_HOME_TARGET_MANUAL_PROGRESS_REWARD reply)
    {
        int buildId = reply.BuildId;
        int sortId = reply.SortId;
        if (sortId != 0)
        {
            GetProductionManualBuildInfo(buildId)?.SetProgressRewardSortId(sortId);
        }
        else
        {
            SetTotalProgressRewardSortId(reply.OverallProgressRewardSortID);
            buildId = ManualRules.Street;
            sortId = TotalProgressRewardSortId;
        }

        GameEntry.Event.Fire(
            this,
            ProductionManualReceiveRewardEventArgs.Create(buildId, sortId, ProductionManualReceiveRewardEventArgs.Progress)
        );
    }

    private void OnHOME_TARGET_MANUAL_TASK_REWARD(S_HOME_TARGET_MANUAL_TASK_REWARD reply)
    {
        GetProductionManualBuildInfo(reply.BuildId)?.OnReceiveTaskReward(reply.SortId);
        GameEntry.Event.Fire(
            this,
            ProductionManualReceiveRewardEventArgs.Create(reply.BuildId, reply.SortId, ProductionManualReceiveRewardEventArgs.Task)
        );
    }

    private void SetTotalProgressRewardSortId(int sortId)
    {
        TotalProgressRewardSortId = sortId;
        DRProductBook = ManualRules.Next(Tables, ManualRules.Street, sortId);
        RefreshTotalProgressRewardRedDot();
    }

    private void RefreshTotalProgressRewardRedDot() =>
        RedDot
            .GetOrAddChild("ProgressReward")
            .ChangeValue(ManualRules.CanTake(DRProductBook, TotalProgressRewardSortId, TotalCompleteTaskNum) ? 1 : 0);
}
