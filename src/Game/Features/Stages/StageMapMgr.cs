using Google.Protobuf;
using Stage;

namespace Vantry.Game;

/// <summary>The current stage: it builds the board, asks the server about it, and cleans up when the player leaves.</summary>
public sealed class StageMapMgr : MonoSingLeton<StageMapMgr>
{
    // The size of the visible area while the stage loads.
    private const float c_VisibleRadius = 24;

    // How long the player can look at a new item before its story, and after how much further play the story would come too late.
    private const float c_LookSeconds = 0.8f;
    private const float c_FreshSeconds = 20;

    private readonly List<int> m_DecorateIds = [];
    private bool m_IsReloading;
    private bool m_IsWon;

    /// <summary>The current stage; null if the player isn't in one.</summary>
    public DRStageList? Stage { get; private set; }

    /// <summary>A scope that ends when the player leaves the stage.</summary>
    public Scope WhilePlayed { get; } = new("Stage");

    /// <summary>Whether all tiles, fog and items exist, visible or not.</summary>
    public bool MapDataLoadComplete { get; private set; }

    /// <summary>Builds the stage from the data that came when the player entered.</summary>
    /// <param name="onLoadedVisualMap">Called when the visible part has appeared.</param>
    /// <param name="onLoadedMap">Called when everything has appeared.</param>
    public void LoadMap(DRStageList stage, Action onLoadedVisualMap, Action onLoadedMap)
    {
        Stage = stage;
        m_IsReloading = m_IsWon = false;
        WhilePlayed.Restart();
        WhilePlayed.Handle<S_STAGE_UNLOCK_FOG>(StageFogMgr.Instance.OnSTAGE_UNLOCK_FOG);
        WhilePlayed.Handle<S_STAGE_HANDBOOK_UNLOCK_PUSH>(StageLevelIllustratedMgr.Instance.OnSTAGE_HANDBOOK_UNLOCK_PUSH);
        WhilePlayed.Subscribe<WebSocketConnectSuccessEventArgs>(_ => ReloadMap());
        MapMgr.Instance.Listen();
        InitStageData(stage);
        Roots.World.Add(MapMgr.Instance.Root);
        MapMgr.Instance.Root.Add(new StageScenery(stage));
        var server = StageChapterMgr.Instance.SelectedStageLevelServerData!;
        StageTaskMgr.Instance.InitStageTask(stage, server.TaskIds);
        Build(server, onLoadedVisualMap, onLoadedMap);
    }

    /// <summary>Sends a request about the board. Without an answer, the board is read anew, because it may have changed.</summary>
    public Request Ask<TReply>(IMessage request, Action<TReply> onReply)
        where TReply : IMessage<TReply>, new() => WhilePlayed.Ask(request, onReply, ReloadMap);

    /// <summary>Sends a request whose gains count even if the player leaves the stage before the answer.</summary>
    public Request AskForGains<TReply>(
        IMessage request,
        Action<TReply> onReply,
        Action? onRefused = null,
        ProtoCheckType check = ProtoCheckType.None
    )
        where TReply : IMessage<TReply>, new() => Scope.Ask(request, onReply, onRefused, check);

    /// <summary>Opens a form by itself, after the player has seen its cause and isn't between two moves.</summary>
    public void OpenWhenIdle(UIFormId form, object data) => RunWhenIdle(() => GameEntry.UI.OpenUIForm(form, data));

    /// <summary>Does something after the player has seen its cause, or not at all if he plays on without a pause.</summary>
    public void RunIfIdleSoon(Action act) => RunWhenIdle(act, c_FreshSeconds);

    /// <summary>Reads the board anew. Until then, no item can be moved.</summary>
    public void ReloadMap()
    {
        // Without a connection nothing is done, because the next connection reloads the board.
        if (Stage == null || !MapDataLoadComplete || m_IsReloading || m_IsWon || !GameEntry.WebSocket.IsConnected)
        {
            return;
        }

        m_IsReloading = true;
        GameEntry.InputManager.SwichAllowEntityDrag(false);
        InitStageData(Stage);
        WhilePlayed.Ask<S_STAGE_MAP>(
            new C_STAGE_MAP { StageId = Stage.ID },
            server =>
                Build(
                    server,
                    null,
                    () =>
                    {
                        m_IsReloading = false;
                        GameEntry.InputManager.SwichAllowEntityDrag(true);
                    }
                ),
            () =>
            {
                m_IsReloading = false;
                if (GameEntry.WebSocket.IsConnected)
                {
                    BackMergeMap();
                }
            }
        );
    }

    /// <summary>Handles the answer after an item was put onto an outline. Filling the last one wins the stage.</summary>
    public void OnSTAGE_FILL_ITEM(S_STAGE_FILL_ITEM reply)
    {
        AnalysisServerMgr.SyncAnalysisServerResourceData(reply.Resource);
        StageTileMgr.Instance.UpdateTile(reply.AddStageMap);
        GameEntry.Sound.PlayUISound(SoundId.PieceFits);
        foreach (var tile in reply.AddStageMap.Select(static server => StageTileMgr.Instance.GetTile(server.X ?? 0, server.Y ?? 0)))
        {
            Effects.Play("MergeEff", MapMgr.Instance.Root, tile?.Pos ?? Vector3.Zero);
        }

        GameEntry.Event.Fire(this, SetStageTaskInfoStateEventArgs.Create());
        if (!reply.IsVictory)
        {
            return;
        }

        // The server has deleted the board of the won stage.
        m_IsWon = true;
        GameEntry.InputManager.SwichAllowEntityDrag(false);
        StageChapterMgr.Instance.UnlockStage();
        // The stories are shown before the rewards. A player who leaves now has the rewards anyway, but couldn't see the stories any more.
        var rewards = RewardInfoManager.GetResourceInfo(reply.Resource);
        StageTaskMgr.Instance.PlayPendingStories(() =>
        {
            if (rewards.Count > 0)
            {
                GameEntry.UI.OpenUIForm(UIFormId.LevelCongratulationWinForm, new ParamReward(rewards, BackMergeMap));
            }
            else
            {
                BackMergeMap();
            }
        });
    }

    /// <summary>Whether there is room for one more item of a kind, on the board or in a bubble. Tells the player if there isn't.</summary>
    public static bool HasSpaceOnMap(DRStageItemDef item)
    {
        bool fits =
            !BubbleMgr.Instance.BubbleNumIsReachedLimit
            || StageTileMgr.Instance.GetNearbyEmptyMetaTile(GameEntry.CameraManager.Position2D, 1, 1, -1, item.W, item.H) != null;
        if (!fits)
        {
            GameEntry.SystemPrompt.ShowSystemPrompt(Prompt.NoLandLeft);
        }

        return fits;
    }

    /// <summary>Returns to the island, while clouds hide the change.</summary>
    public static void BackMergeMap() => MapMgr.Instance.ChangeMap(Map.Island);

    /// <summary>Removes everything of the stage from the client. The server keeps its state.</summary>
    public void LeaveStageMap()
    {
        Stage = null;
        WhilePlayed.Restart();
        Clear();
        StageTaskMgr.Release();
        StageBackpackMgr.Release();
        StageStoreMgr.Release();
        StageLevelIllustratedMgr.Release();
    }

    public override void Dispose()
    {
        WhilePlayed.End();
        base.Dispose();
    }

    private static bool IsBoardVisible =>
        GameEntry.UI.HasUIForm(UIFormId.StageMainForm) && GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog);
    private bool IsUndisturbed =>
        !m_IsWon
        && IsBoardVisible
        && GameEntry.UIPopupMgr.CanInterrupt
        && !StageItemMgr.Instance.Merging.IsReplaying
        && !StageFogMgr.Instance.IsLifting;

    private void RunWhenIdle(Action act, float secondsToWait = float.PositiveInfinity)
    {
        WhilePlayed.Run(Rest());

        IEnumerator<Wait> Rest()
        {
            yield return Wait.Seconds(c_LookSeconds);
            while (!IsUndisturbed)
            {
                secondsToWait -= IsBoardVisible ? Clock.Delta : 0;
                if (secondsToWait < 0)
                {
                    yield break;
                }

                yield return Wait.Frame;
            }

            act();
        }
    }

    private static void InitStageData(DRStageList stage)
    {
        StageLevelIllustratedMgr.Instance.InitStageStageLevelIllustrated(stage);
        StageStoreMgr.Instance.InitData();
        StageBackpackMgr.Instance.InitData();
    }

    private void Clear()
    {
        MapDataLoadComplete = false;
        StageItemMgr.Instance.RemoveAllItem();
        StageFogMgr.Instance.RemoveAllFog();
        StageCloudMgr.Instance.RemoveAllCloud();
        StageTileMgr.Instance.RemoveAllTile();
        m_DecorateIds.ForEach(static id => GameEntry.Entity.TryHideEntity(id));
        m_DecorateIds.Clear();
    }

    private void Build(S_STAGE_MAP server, Action? onLoadedVisualMap, Action? onLoadedMap)
    {
        Clear();
        // Removing elves would open the bubbles that they carry, while the server's data still has them closed, so the bubbles are removed first.
        BubbleMgr.Instance.RemoveAllBubble();
        ElfMgr.Instance.RemoveAllElf();
        var cells = GameEntry.ConfigTable.LoadStageMapData(Stage!.StageMap);
        StageCloudMgr.Instance.CreateCloudAreas(Stage.ID, server.UnlockCloudAreaIds);
        CreateTiles(cells);
        // The server sends only trees on land without fog, so the tiles can be updated before the fog is created.
        StageTileMgr.Instance.UpdateTile(server.Map);
        StageFogMgr.Instance.CreateFogAreas(Stage.ID, server.StageFogList);
        ElfMgr.Instance.InitGetElfData(ElfMgr.Instance.AnalysisServerElfData(server.Elfs), []);
        foreach (var item in server.Items.Where(static item => item.Location is ItemLocation.OnLand or ItemLocation.OnDeadLand))
        {
            StageItemMgr.Instance.CreateItem(item, isShowEntity: false, notNew: true);
        }

        MapDataLoadComplete = true;
        StageTileMgr.Instance.SetCreateTileCtrlComplete();
        WhilePlayed.Run(Show(server, cells, onLoadedVisualMap, onLoadedMap));
    }

    private static void CreateTiles(DTStageMap cells)
    {
        var board = StageTileMgr.Instance;
        var layout = new StageLayout(cells, GameEntry.ConfigTable.Tables);
        var outlines = layout.Outlines.SelectMany(static each => each.Place.Cells.Select(cell => (cell, each))).ToDictionary();
        var trees = layout.Trees.ToDictionary(static each => (each.Place.X, each.Place.Y), static each => each.Row);
        int x = cells.DataList.Min(static cell => cell.CoordX);
        int y = cells.DataList.Min(static cell => cell.CoordY);
        board.Init(cells.DataList.Max(static cell => cell.CoordX) - x + 1, cells.DataList.Max(static cell => cell.CoordY) - y + 1, -x, -y);
        foreach (var cell in cells.DataList.Where(static cell => !cell.IsPierced || cell.Walkable))
        {
            var at = (cell.CoordX, cell.CoordY);
            board.Add(new StageTileCtrl(cell) { Outline = outlines.GetValueOrDefault(at), TreeDef = trees.GetValueOrDefault(at) });
        }

        board.SetAllTileDirectionalLinks();
    }

    // Shows the visible part at once, and the rest a few cells per frame.
    private IEnumerator<Wait> Show(S_STAGE_MAP server, DTStageMap cells, Action? onLoadedVisualMap, Action? onLoadedMap)
    {
        float FromMiddle(DRStageMap cell) =>
            Vector2.Distance(GameUtility.GetTileV2PosByCoord(cell.CoordX, cell.CoordY), Stage!.DefaultCameraPos);
        DRStageMap[] all = [.. cells.DataList.OrderBy(FromMiddle)];
        int inSight = Array.FindLastIndex(all, cell => FromMiddle(cell) < c_VisibleRadius) + 1;
        Array.ForEach(all[..inSight], ShowCell);
        yield return Wait.Until(static () => !GameEntry.Entity.IsLoading);
        onLoadedVisualMap?.Invoke();
        foreach (var some in all.Skip(inSight).Chunk(SettingManager.MapFrameLoadingCountSetting))
        {
            Array.ForEach(some, ShowCell);
            yield return Wait.Frame;
        }

        BubbleMgr.Instance.CreateBubble(server.StageBubbles);
        StageElves.TryCreateStageElf(Stage!);
        StageFogMgr.Instance.ShowFogUnlockSignUI();
        StageCloudMgr.Instance.ShowSigns();
        StageItemMgr.Instance.DealWithUnoccupiedAddItems(
            [.. server.Items.Where(static item => item.Location == ItemLocation.Waiting)],
            new OperationResourceParams()
        );
        onLoadedMap?.Invoke();
        // Updates the tasks, because no events were fired while the stage was built.
        GameEntry.Event.Fire(this, SetStageTaskInfoStateEventArgs.Create());
        StageTaskMgr.Instance.StageTaskEvent();
    }

    private void ShowCell(DRStageMap cell)
    {
        if (StageTileMgr.Instance.GetTile(cell.CoordX, cell.CoordY) is { } tile)
        {
            tile.ShowEntity();
            tile.Occupant?.ShowEntity(true);
        }

        if (cell.Decorate + cell.Margin != "")
        {
            int id = GameEntry.Entity.GenerateSerialId();
            m_DecorateIds.Add(id);
            GameEntry.Entity.ShowEntity<DecorateEntity>(
                "Tile/" + (cell.Decorate != "" ? cell.Decorate : cell.Margin),
                "ItemFog",
                110,
                new DecorateEntityData(id, GameUtility.GetTileV3PosByCoord(cell.CoordX, cell.CoordY, needPrecise: true))
            );
        }

        if (StageCloudMgr.Instance.HasCloudArea(cell.CloudAreaId))
        {
            StageCloudMgr.Instance.CreateCloud(cell);
        }
        else if (cell.Fog != "")
        {
            StageFogMgr.Instance.CreateFog(cell);
        }
    }
}
