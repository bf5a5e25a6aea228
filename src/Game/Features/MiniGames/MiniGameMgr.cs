using GameExpand;

namespace Vantry.Game;

/// <summary>The game house with its games and the daily task. All minigames are started here.</summary>
public sealed class MiniGameMgr : MonoSingLeton<MiniGameMgr>
{
    public const string RedDotName_NewMiniGame = "NewMiniGame";
    public const string RedDotName_DailyTask = "DailyTask";
    public const string RedDotName_Refresh = "Refresh";

    public HashSet<MiniGameType> UnlockMiniGames { get; } = [];

    /// <summary>The number of games that the player has finished in the house today.</summary>
    public int TodayCompletedMinigameNum { get; private set; }
    public bool IsReceiveDailyReward { get; private set; }
    public DRTaskDef DailyTaskDef { get; private set; } = null!;
    public bool IsUnlocked { get; private set; }
    public RedDotNode RedDot { get; private set; } = null!;

    public bool CanReceiveDailyReward => !IsReceiveDailyReward && TodayCompletedMinigameNum >= (DailyTaskDef.TaskCondition?.C ?? 0);

    private static Tables Tables => GameEntry.ConfigTable.Tables;

    public override void Init()
    {
        DailyTaskDef = Tables.DTTaskDef[TaskId.ThreeGames];
        RedDot = GameEntry.RedDot.GetOrAddNode(nameof(GameFunctionType.MiniGameHouse));
    }

    /// <summary>The login only waits for this data if the game house is open.</summary>
    public void Initialization(Action onComplete) =>
        Scope.KeepUpToDate(InitMiniGameHouseInfo, onComplete, GameFunctionType.MiniGameHouse, isDaily: true);

    public void ReceiveDailyTaskReward()
    {
        if (IsReceiveDailyReward)
        {
            Log.Info("每日任务奖励已领取");
            return;
        }

        Scope.Claim(
            new C_MINI_GAME_COLLECTION_DAILY_REWARD(),
            (S_MINI_GAME_COLLECTION_DAILY_REWARD _) =>
            {
                IsReceiveDailyReward = true;
                RefreshDailyTask();
                GameEntry.Event.Fire(this, MiniGameCollectionUpdateEventArgs.Create());
            }
        );
    }

    /// <summary>Reports a finished game of the house. A lost one doesn't count.</summary>
    public void C_MINI_GAME_COLLECTION_REWARD(int miniGameId, MiniGameRating rating)
    {
        if (rating != MiniGameRating.D)
        {
            Scope.Ask<S_MINI_GAME_COLLECTION_REWARD>(
                new C_MINI_GAME_COLLECTION_REWARD { MiniGameId = miniGameId, Rank = rating.ToString() },
                _ => OnMINI_GAME_COLLECTION_REWARD()
            );
        }
    }

    public void HideDailyTaskRefreshRedDot() => Hide(RedDot.GetOrAddChild(RedDotName_Refresh));

    public void HideNewMiniGameRedDot()
    {
        foreach (var game in RedDot.GetOrAddChild(RedDotName_NewMiniGame).GetAllChild())
        {
            Hide(game);
        }
    }

    /// <param name="ratings">The targets of the ratings, if they differ from those in the game's row.</param>
    /// <param name="onGameOver">Called when the player has seen the rating, for what shows its gains then.</param>
    /// <param name="onRated">Called before the player sees the rating, for what counts even if he leaves at that page.</param>
    public static void LaunchMiniGame(
        int miniGameId,
        List<MiniGameRatingInfo>? ratings,
        Action<MiniGameRating>? onGameOver,
        Action<MiniGameRating>? onRated = null
    )
    {
        if (Tables.DTMiniGameInfo.GetOrDefault(miniGameId) is not { } row)
        {
            Log.Error($"小游戏信息表不存在id为 {miniGameId} 的配置信息");
            return;
        }

        if (ratings == null && row.Rank.Count == 0 && row.GameType != MiniGameType.FindElf)
        {
            Log.Error($"id为 {miniGameId} 的小游戏信息表没有配置评级信息");
            return;
        }

        ratings ??= row.Rank.ConvertAll(static rank => new MiniGameRatingInfo { Rating = rank.MiniGameRating, TargetScore = rank.Num });
        var (form, hasLevel) = row.GameType switch
        {
            MiniGameType.Flop => (UIFormId.FlopMiniGameForm, Tables.DTFlopMiniGame.GetOrDefault(miniGameId) != null),
            MiniGameType.FindDiff => (UIFormId.FindDiffMiniGameForm, Tables.DTFindDiffMiniGame.GetOrDefault(miniGameId) != null),
            MiniGameType.Audio => (UIFormId.AudioMiniGameForm, Tables.DTAudioMiniGames.GetOrDefault(miniGameId) != null),
            MiniGameType.FindElf => (UIFormId.FindElfMiniGameForm, Tables.DTFindElfMiniGame.GetOrDefault(miniGameId) != null),
            MiniGameType.Build => (UIFormId.BuildMiniGameForm, Tables.DTBuildMiniGame.GetOrDefault(miniGameId) != null),
            MiniGameType.Jigsaw => (UIFormId.JigsawMiniGameForm, Tables.DTJigsawMiniGame.GetOrDefault(miniGameId) != null),
            MiniGameType.YuanBao => (UIFormId.YuanBaoMiniGameForm, Tables.DTYuanBaoMiniGame.GetOrDefault(miniGameId) != null),
            _ => default,
        };
        if (hasLevel)
        {
            GameEntry.UI.OpenUIForm(form, new MiniGameFormParam(miniGameId, row, row.GameTime, ratings, onGameOver, onRated));
        }
        else if (form != default)
        {
            // Without a level, the form would be empty and the game could never end.
            Log.Error($"{row.GameType}配置表不存在id为 {miniGameId} 的配置");
        }
    }

    /// <summary>Asks for the state of the game house.</summary>
    public void InitMiniGameHouseInfo(Action onComplete)
    {
        IsUnlocked = true;
        Scope.Ask(
            new C_MINI_GAME_INFO(),
            (S_MINI_GAME_INFO reply) =>
            {
                OnMINI_GAME_INFO(reply);
                onComplete();
            },
            onComplete
        );
    }

    private void OnMINI_GAME_INFO(S_MINI_GAME_INFO reply)
    {
        IsReceiveDailyReward = reply.DailyRewardStatus == 1;
        TodayCompletedMinigameNum = reply.DailyTaskCount;
        UnlockMiniGames.UnionWith(Tables.DTMiniGameHouse.DataList.Select(static row => row.ID));
        InitRedDot();
        FunctionUnlockMgr.Instance.UnlockFunction(GameFunctionType.MiniGameHouse);
        GameEntry.Event.Fire(this, MiniGameCollectionUpdateEventArgs.Create());
    }

    private void InitRedDot()
    {
        var games = RedDot.GetOrAddChild(RedDotName_NewMiniGame);
        var today = TimeUtility.GetClientCurrentDate();
        foreach (var game in UnlockMiniGames)
        {
            var leaf = games.GetOrAddChild(game.ToString());
            leaf.ChangeValue(Tables.DTMiniGameHouse[game].IsOpenOn(today) ? SettingManager.GetRedDotValue(leaf.RelativePath, 1) : 0);
        }

        RefreshDailyTask();
        var refresh = RedDot.GetOrAddChild(RedDotName_Refresh);
        if (TimeUtility.IsNewDayFromOldTime(SettingManager.GetMiniGameHouseDailyTaskLastRefreshTime()))
        {
            SettingManager.SetRedDotValue(refresh.RelativePath, 1);
        }

        SettingManager.SetMiniGameHouseDailyTaskLastRefreshTime((int)TimeUtility.GetClientEpochTimestamp());
        refresh.ChangeValue(SettingManager.GetRedDotValue(refresh.RelativePath, 1));
    }

    private void OnMINI_GAME_COLLECTION_REWARD()
    {
        TodayCompletedMinigameNum++;
        RefreshDailyTask();
        GameEntry.Event.Fire(this, MiniGameCollectionUpdateEventArgs.Create());
    }

    private void RefreshDailyTask() => RedDot.GetOrAddChild(RedDotName_DailyTask).ChangeValue(CanReceiveDailyReward ? 1 : 0);

    private static void Hide(RedDotNode leaf)
    {
        if (leaf.Value > 0)
        {
            leaf.ChangeValue(0);
            SettingManager.SetRedDotValue(leaf.RelativePath, 0);
        }
    }
}
