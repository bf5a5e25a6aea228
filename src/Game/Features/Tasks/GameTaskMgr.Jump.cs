using GameExpand;

namespace Vantry.Game;

// Leads the player to where a task can be done: opens a form, or points at items on the map that say what to do.
public sealed partial class GameTaskMgr
{
    private const float c_CameraTime = 0.5f;
    private const float c_KeepClearSeconds = 5;
    private const float c_CheckSeconds = 0.2f;
    private const float c_FollowSeconds = 20;
    private readonly Scope m_HintScope = new("On the way to a task");
    private readonly ObstructionFader m_ObstructionFader = new();
    private DRTaskDef? m_TargetTask;
    private TaskOwner? m_TargetOwner;
    private int m_TargetCount;

    public override void Init()
    {
        Scope.OnEnd(m_HintScope.End);
        Scope.Subscribe<ShowOnMapEventArgs>(e => ShowWayTo(e.ConfigId));
        Scope.Subscribe<MainTaskUpdateEventArgs>(OnMainTask);
    }

    /// <param name="owner">Whose task it is. It only matters if several features may have this one at the same time.</param>
    /// <param name="goal">The count that is asked for, if it isn't that of the row.</param>
    public void TaskJump(DRTaskDef taskConfig, TaskOwner? owner = null, int? goal = null)
    {
        var kind = taskConfig.TaskCondition?.Condition ?? Condition.Power;
        var map = MapMgr.Instance.MapDef?.MapType;
        if (taskConfig.JumpID < 1)
        {
            return;
        }

        ForgetTask();
        m_TargetTask = taskConfig;
        m_TargetOwner = owner;
        m_TargetCount = goal ?? taskConfig.TaskCondition?.C ?? 0;
        if (OtherMapOf(taskConfig.JumpID) is { } other)
        {
            ChangeMap(other, taskConfig.JumpID, () => TaskJump(taskConfig, owner, goal));
            return;
        }

        if (kind == Condition.UnlockMockBuild && map == MapType.Mock)
        {
            ShowBuilding(taskConfig);
            return;
        }

        // A construction site that exists already needs an elf, so the player isn't sent to build another one.
        if (kind == Condition.Build && map == MapType.Merge && TaskHint.FindBuildable(taskConfig) is { } site)
        {
            ChannelListManager.Instance.JumpUIForm(UIFormId.MergeMainForm);
            Show(site, Texts.Get(site.Term!));
            return;
        }

        // If the jump leads only to the map that is loaded, the items for the task are shown there.
        if (
            !ChannelListManager.Instance.JumpUIForm(taskConfig.JumpID, RequiredItemOf(taskConfig), 0)
            || GameEntry.ConfigTable.Tables.DTChannelList[taskConfig.JumpID].JumpInterface
                is not [(int)UIFormId.MergeMainForm or (int)UIFormId.MockMainForm]
        )
        {
            return;
        }

        if ((kind, map) is (Condition.LandUnlock, MapType.Merge) or (Condition.MockLandUnlock, MapType.Mock))
        {
            ShowFog(Texts.Get(taskConfig.GuideTargetTXT));
        }
        else if (kind == Condition.TapWeatherFlotage)
        {
            FlotageMgr.Instance.ShowDrifting();
        }
        else
        {
            ShowTarget(taskConfig, kind);
        }
    }

    /// <summary>Leads along a way of the channel list, and on to its end if that is on another map.</summary>
    public void Follow(int way, int soughtItem = 0, int needCount = 0)
    {
        if (OtherMapOf(way) is { } other)
        {
            ForgetTask();
            ChangeMap(other, way, () => Follow(way, soughtItem, needCount));
        }
        else
        {
            ChannelListManager.Instance.JumpUIForm(way, soughtItem, needCount);
        }
    }

    // What the player was led to before doesn't end the next way.
    private void ForgetTask()
    {
        m_TargetTask = null;
        m_HintScope.Restart();
        UIEntityGuideEntity.HideSpeaker();
    }

    // Null if the way doesn't lead to another map.
    private static int? OtherMapOf(int way) =>
        GameEntry.ConfigTable.Tables.DTChannelList.GetOrDefault(way) is { SceneId: > 0 and var map } && map != MapMgr.Instance.MapId
            ? map
            : null;

    // Goes on there, if the map is open.
    private void ChangeMap(int map, int way, Action goOn)
    {
        if (ChannelListManager.Instance.JumpUIForm(way, 0, 0))
        {
            JumpAfterLoading(map, goOn);
        }
    }

    private void OnMainTask(MainTaskUpdateEventArgs e)
    {
        if (e.MainTaskInfo is { TaskCompleteCheck: false, TaskDef.TaskCondition.Condition: Condition.TapWeatherFlotage })
        {
            // The task needs drifting items, which the server creates on this request.
            FlotageMgr.Instance.NotifyServerGetFlotage();
        }

        if (e.MainTaskInfo is { TaskCompleteCheck: true } task && task.TaskDef == m_TargetTask)
        {
            EndHints();
        }
    }

    // The server tells the counts of what players do.
    private void EndHintsWhenDone(S_TASK_COMPLETED_COUNT sent)
    {
        if (
            m_TargetTask?.ID == sent.TaskId
            && (m_TargetOwner == null || m_TargetOwner == (TaskOwner)sent.Type)
            && sent.Count >= m_TargetCount
        )
        {
            EndHints();
        }
    }

    // What players have is measured here.
    private void EndHintsWhenDone(Condition kind)
    {
        if (m_TargetTask?.TaskCondition is { } asked && asked.Condition == kind)
        {
            VerifyTask(
                asked,
                (isDone, _) =>
                {
                    if (isDone)
                    {
                        EndHints();
                    }
                }
            );
        }
    }

    private void EndHints()
    {
        m_TargetTask = null;
        m_HintScope.End();
    }

    // The item to look for in a shop: the one that the task names, or else eggs, which are always useful.
    private static int RequiredItemOf(DRTaskDef task) =>
        task.TaskCondition switch
        {
            { Condition: Condition.Buy, A: > 0 and var id } => id,
            { Condition: Condition.Buy or Condition.UseCurrency } => ThingId.PetalpipEgg,
            { Condition: Condition.Build } asked => GameEntry
                .ConfigTable.Tables.DTItemDef.DataList.Find(row =>
                    row.Categories.Contains(asked.GetConditionParamB) && StoreManager.ShelfOf(row.ID) != null
                )
                ?.ID
                ?? 0,
            _ => 0,
        };

    // If a guide begins on the other map, it comes first.
    private void JumpAfterLoading(int mapId, Action jump) =>
        m_HintScope.Subscribe<MapLoadingStatusEventArgs>(e =>
        {
            if (!e.IsLoadingComplete)
            {
                return;
            }

            m_HintScope.End();
            if (MapMgr.Instance.MapId == mapId && !MapMgr.Instance.isFriendMap && !GuideManager.Instance.IsGuideRunning)
            {
                jump();
            }
        });

    private void ShowBuilding(DRTaskDef task)
    {
        int id = task.TaskCondition!.GetConditionParamA;
        if (ItemMgr.Instance.ItemDic.Values.OfType<BuildItemCtrl>().FirstOrDefault(each => each.Info.ItemDef.ID == id) is not { } building)
        {
            ShowFog(Texts.Get(task.GuideTargetTXT), 0.3f);
            return;
        }

        void Open() => ChannelListManager.Instance.JumpUIForm(UIFormId.BuildingRestorationForm, building);
        if (building.Entity is not { } entity || !GameEntry.CameraManager.SetCameraMove(entity.Node.Position.ToVector2(), 0.4f, Open))
        {
            Open();
        }
    }

    /// <summary>Shows the sign of the area of fog that comes next.</summary>
    /// <param name="text">What is said beside it if the area can be cleared.</param>
    public void ShowFog(string text, float time = c_CameraTime)
    {
        if ((FogMgr.Instance.NextForTasks ?? FogMgr.Instance.NextToClear ?? FogMgr.Instance.NextOnCloudrow) is not { } area)
        {
            TipsForm.ShowMessage(FogMgr.Instance.FogAreaDic.Count == 0 ? Texts.Get("Channel/NoFog") : Texts.Get("Channel/NoFogReady"));
        }
        else
        {
            GameEntry.CameraManager.SetCameraMove(area.UIFogUnlockSignEntity!.Node.Position.ToVector2(), time);
            area.ShowGuideUI(text);
        }
    }

    /// <summary>
    /// Points at the items of which most can merge, or at something that brings more of them. One of the items says the text.
    /// </summary>
    public void ShowMergable(string text)
    {
        if (TaskHint.FindMergeable() is { } hint)
        {
            Show(hint, hint.Term == null ? text : Texts.Get(hint.Term));
        }
        else
        {
            TipsForm.ShowMessage(text);
        }
    }

    /// <summary>
    /// Shows where the player can get more of an item, or of a currency that isn't sold, or the next fog. An item that nothing brings is
    /// shown itself.
    /// </summary>
    public void ShowWayTo(int configId)
    {
        ForgetTask();
        if (configId == Way.NextFog)
        {
            ShowFog(Texts.Get("TaskTip/Fog"));
        }
        else if (configId == (int)CurrencyType.Power)
        {
            ShowStrength(Texts.Get("TaskTip/Egg"));
        }
        else if (configId == (int)CurrencyType.Exp)
        {
            ShowMergable(Texts.Get("TaskTip/Experience"));
        }
        else if (!MapMgr.Instance.IsInGardenMap || GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(configId) is not { } item)
        {
            return;
        }
        else if (TaskHint.FindSourceOf(item) is { } more)
        {
            Show(more, Texts.Get(more.Term!));
        }
        else if (item.OutputList is [var missing, ..])
        {
            GameEntry.UI.OpenItemAccessForm(missing.ID);
        }
        else if (TaskHint.FindItem(item) is { } there)
        {
            Show(there, Texts.Get(there.Term!));
        }
        else if (TaskHint.FindAsleep(item) is { } asleep)
        {
            Show(asleep, Texts.Get(asleep.Term!));
        }
        else if (item.Categories.Contains(Categories.StageKey))
        {
            ShowFog(Texts.Get("TaskTip/Fog"));
        }
        else
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NothingFits"));
        }
    }

    // Shows elves that can merge, in their list if none of them is outside, else eggs that can hatch, else the stall that sells eggs.
    private void ShowStrength(string text)
    {
        if (ElfMgr.Instance.SelectMergableElf(0, c_CameraTime))
        {
            return;
        }

        if (
            FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.ElfList)
            && ElfMgr.Instance.AllElfDic.Values.Any(static elf => elf.CanMerge && ElfListManager.Instance.GetElfMergeCount(elf) > 0)
        )
        {
            GameEntry.UI.OpenUIForm(UIFormId.ElfListForm);
        }
        else if (TaskHint.FindEggsToMerge() is { } eggs)
        {
            Show(eggs, text);
        }
        else
        {
            ShowEggShop(ThingId.PetalpipEgg);
        }
    }

    private static void ShowEggShop(int egg)
    {
        if (ChannelListManager.IsOpen(Way.EggShop) && StoreManager.ShelfOf(egg) != null)
        {
            ChannelListManager.Instance.JumpUIForm(Way.EggShop, egg, 0);
        }
        else
        {
            GameEntry.UI.OpenItemAccessForm(egg);
        }
    }

    private void ShowTarget(DRTaskDef task, Condition kind)
    {
        string text = Texts.Get(task.GuideTargetTXT);
        var named = TaskHint.FindNamed(task);
        if (named == null && kind == Condition.Have && ElfMgr.Instance.SelectMergableElf(task.TaskCondition!.A ?? 0, c_CameraTime))
        {
            return;
        }

        if (named == null && kind is Condition.Power or Condition.ElfLevel)
        {
            ShowStrength(text);
            return;
        }

        var hint = named ?? TaskHint.FindHelpful(task) ?? (kind == Condition.Create ? TaskHint.FindBuildable(task) : null);
        if (hint != null)
        {
            Show(hint, hint.Term is null or "" or "0" ? text : Texts.Get(hint.Term));
            return;
        }

        int soldItem = TaskHint.FindSoldPrecursor(task);
        if (soldItem > 0)
        {
            ChannelListManager.Instance.JumpUIForm(Way.Shop, soldItem, 0);
            return;
        }

        int egg = TaskHint.EggFor(task);
        if (egg > 0)
        {
            ShowEggShop(egg);
            return;
        }

        int firstItem = TaskHint.FindFirstPrecursor(task);
        if (firstItem > 0)
        {
            // The thing that gives this item may only have to refill. The item's card would lead back to it.
            var source = TaskHint.FindSourceOf(GameEntry.ConfigTable.Tables.DTItemDef[firstItem]);
            if (source != null)
            {
                Show(source, Texts.Get(source.Term!));
            }
            else
            {
                GameEntry.UI.OpenItemAccessForm(firstItem);
            }

            return;
        }

        Log.Info($"未找到对应 {task.ID}");
        TipsForm.ShowMessage(Texts.Get("Tips/NothingFits"));
    }

    // One of the items is pointed at and says the text. The others glow. If the player hasn't asked for it, the view doesn't move.
    private void Show(TaskHint hint, string text, bool isAsked = true)
    {
        m_HintScope.Restart();
        m_HintScope.OnEnd(() =>
        {
            m_ObstructionFader.ShowAll();
            foreach (var item in hint.Items)
            {
                (item.Entity as MockItemEntity)?.HideGuideUI();
                item.Entity?.AsMergeItem?.HideGuide();
            }
        });
        var merging = hint.Enough > 0 ? MergePlanner.FindNearest(hint.Items, hint.Enough) : [];
        var step = hint.Enough > 0 ? MergePlanner.FindNextMove(merging, hint.Enough) : null;
        var speaker =
            step?.Carried
            ?? hint.Items.MinBy(static item =>
                (
                    BubbleMgr.Instance.Covers(MergePlanner.PlaceOf(item)) || FlyItemMgr.Instance.Covers(MergePlanner.PlaceOf(item)),
                    Vector2.Distance(MergePlanner.PlaceOf(item), GameEntry.CameraManager.Position2D)
                )
            )!;
        Vector2 from = MergePlanner.PlaceOf(speaker);
        Vector2 to = step?.To.Pos.ToVector2() ?? from;
        string words = hint.Enough > 3 && MergePlanner.FindFinalMove(merging, hint.Enough) == null ? Texts.Get("TaskTip/MergePairs") : text;
        foreach (var item in hint.Items)
        {
            string said = item == speaker ? words : "";
            if (item.Entity is MockItemEntity house)
            {
                house.CheckGuideShowUI(said, 0);
            }
            else
            {
                item.Entity?.AsMergeItem?.CheckGuideShowUI(said, 0, item == speaker ? to - from : default);
            }
        }

        if (speaker.Entity is not ConstructionSiteEntity)
        {
            m_HintScope.Run(KeepClear([from, to]));
        }

        if (isAsked)
        {
            // An elf has to be carried to a site.
            var elf = speaker.Entity is ConstructionSiteEntity { IsWorkedOn: false } ? ElfMgr.Instance.FindNearestFree(from) : null;
            GameEntry.CameraManager.ShowBoth(from, elf?.Node.Position.ToVector2() ?? to, c_CameraTime);
        }

        if (step != null)
        {
            m_HintScope.Run(GoOnMerging(hint, merging, speaker, text));
        }
    }

    // Fades whatever covers these places, since elves and drifting items may move in front of them at any time. This isn't done for
    // construction sites, because the player needs the elves there.
    private IEnumerator<Wait> KeepClear(Vector2[] places)
    {
        for (float time = 0; time < c_KeepClearSeconds || UIEntityGuideEntity.IsAnyoneSpeaking; time += c_CheckSeconds)
        {
            m_ObstructionFader.Fade(places, null);
            yield return Wait.Seconds(c_CheckSeconds);
        }

        m_ObstructionFader.ShowAll();
    }

    // A merge may take several moves, and the items may be used otherwise. Shows the next move as soon as something has changed, and ends
    // the hint if too few items are left.
    private IEnumerator<Wait> GoOnMerging(TaskHint hint, ItemCtrl[] merging, ItemCtrl carried, string text)
    {
        var place = (carried.X, carried.Y);
        var until = WallClock.UtcNow.AddSeconds(c_FollowSeconds);
        yield return Wait.Until(() => HasChanged() || WallClock.UtcNow > until && carried.Entity?.AsMergeItem is not { IsPointedAt: true });
        yield return Wait.Seconds(c_CameraTime);
        if (!HasChanged())
        {
            yield break;
        }

        if (hint.FindAgain() is not { } rest)
        {
            m_HintScope.End();
        }
        else if (carried is { Available: true, IsMerging: false })
        {
            Show(rest, text, isAsked: false);
        }

        bool HasChanged() => (carried.X, carried.Y) != place || Array.Exists(merging, static item => !item.Available);
    }
}
