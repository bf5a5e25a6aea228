namespace Vantry.Game;

// Leads to where a task can be done: to a form, or to things on the map that then say what to do with them.
public sealed partial class GameTaskMgr
{
    private const float c_CameraTime = 0.5f;
    private readonly Scope m_OnTheWay = new("On the way to a task");

    public override void Init() => Scope.OnEnd(m_OnTheWay.End);

    public void TaskJump(DRTaskDef taskConfig)
    {
        var kind = taskConfig.TaskCondition?.Condition ?? Condition.Power;
        var map = MapMgr.Instance.MapDef?.MapType;
        m_OnTheWay.Restart();
        if (taskConfig.JumpID < 1)
        {
            return;
        }
        var channel = GameEntry.ConfigTable.Tables.DTChannelList.GetOrDefault(taskConfig.JumpID);
        if (channel?.SceneId is > 0 and var scene && scene != MapMgr.Instance.MapId)
        {
            if (ChannelListManager.Instance.JumpUIForm(taskConfig.JumpID, 0, 0))
            {
                GoOnThere(scene, taskConfig);
            }
            return;
        }
        if (kind == Condition.UnlockMockBuild && map == MapType.Mock)
        {
            ShowBuilding(taskConfig);
            return;
        }
        var form = (UIFormId)(channel?.JumpInterface.FirstOrDefault() ?? 0);
        if (form is UIFormId.MergeMainForm or UIFormId.MockMainForm)
        {
            if ((kind, map) is (Condition.LandUnlock, MapType.Merge) or (Condition.MockLandUnlock, MapType.Mock))
            {
                ShowFog(taskConfig, c_CameraTime);
            }
            else if (kind == Condition.TapWeatherFlotage)
            {
                ShowDrifting();
            }
            else if (kind is Condition.Match or Condition.Match5 && taskConfig.TaskCondition is { A: 0, B: Categories.None })
            {
                if (!ShowMergable(Texts.Get(taskConfig.GuideTargetTXT)))
                {
                    SayNothingFits();
                }
            }
            else
            {
                ShowTarget(taskConfig, kind);
            }
        }
        ChannelListManager.Instance.JumpUIForm(taskConfig.JumpID, 0, 0);
    }

    // A guide that waits there comes first.
    private void GoOnThere(int mapId, DRTaskDef task) => m_OnTheWay.Subscribe<MapLoadingStatusEventArgs>(e =>
    {
        if (!e.IsLoadingComplete)
        {
            return;
        }
        m_OnTheWay.End();
        if (MapMgr.Instance.MapId == mapId && !MapMgr.Instance.isFriendMap && !GuideManager.Instance.IsGuideRunning)
        {
            TaskJump(task);
        }
    });

    private static void ShowBuilding(DRTaskDef task)
    {
        int id = task.TaskCondition!.GetConditionParamA;
        if (ItemMgr.Instance.ItemDic.Values.OfType<BuildItemCtrl>().FirstOrDefault(each => each.Info.ItemDef.ID == id) is not { } building)
        {
            ShowFog(task, 0.3f);
            return;
        }
        void Open() => ChannelListManager.Instance.JumpUIForm(UIFormId.BuildingRestorationForm, building);
        if (building.Entity is not { } entity || !GameEntry.CameraManager.SetCameraMove(entity.Node.Position.ToVector2(), 0.4f, Open))
        {
            Open();
        }
    }

    // The first that the player could clear.
    private static void ShowFog(DRTaskDef task, float time)
    {
        if (FogMgr.Instance.FogAreaDic.Values
            .Where(static area => area is { DRFogArea.BuyProduct: null or 0, UIFogUnlockSignEntity: not null })
            .MinBy(static area => area.DRFogArea.ConditionParam, StringComparer.Ordinal) is { } area)
        {
            GameEntry.CameraManager.SetCameraMove(area.UIFogUnlockSignEntity!.Node.Position.ToVector2(), time);
            area.ShowGuideUI(Texts.Get(task.GuideTargetTXT));
        }
        else
        {
            TipsForm.ShowMessage(Texts.Say("还没有哪片雾能散开。牌子上写着还差什么。"));
        }
    }

    private static void ShowDrifting()
    {
        if (FlotageMgr.Instance.All.FirstOrDefault(static each => each is { Available: true, DRFlotage.ID: not FlotageMgr.AdFlotageId }) is { } thing)
        {
            GameEntry.CameraManager.SetCameraMove(thing.Node.Position.ToVector2(), c_CameraTime);
        }
        else
        {
            TipsForm.ShowMessage(Texts.Say("现在什么也没飘过。看着天上。"));
        }
    }

    /// <summary>Leads to the things of which most could merge, and lets one say something. Returns whether there are any.</summary>
    public static bool ShowMergable(string text)
    {
        var most = ItemMgr.Instance.ItemConfigDic.Where(static group => group.Key.Mergable)
            .Select(static group => group.Value.FindAll(static item => item.Info is { IsLock: false, Dead: false })).MaxBy(static items => items.Count) ?? [];
        if (most.Find(static item => item.Entity?.AsMergeItem != null) is { } speaker && Hint(most, speaker, text) && most[0].Entity is { } entity)
        {
            GameEntry.CameraManager.SetCameraMove(entity.Node.Position.ToVector2(), c_CameraTime);
            return true;
        }
        return false;
    }

    private static void SayNothingFits() => TipsForm.ShowMessage(Texts.Say("岛上现在没有合适的。先合一合、采一采。"));

    private static void ShowTarget(DRTaskDef task, Condition kind)
    {
        int? elf = kind switch { Condition.Have => task.TaskCondition!.A, Condition.Power or Condition.ElfLevel => 0, _ => null };
        if (elf != null && ElfMgr.Instance.ShowMergable(elf.Value, c_CameraTime))
        {
            return;
        }
        ItemCtrl[] usable = [.. ItemMgr.Instance.ItemDic.Values.Where(item => item is { Entity: not null, Info: { IsLock: false, Dead: false } })];
        var (target, term) = Find(task, usable, kind == Condition.HarvestFrom);
        if (target == null)
        {
            Log.Info($"未找到对应 {task.ID}");
            SayNothingFits();
            return;
        }
        GameEntry.CameraManager.SetCameraMove(target.Entity!.Node.Position.ToVector2(), c_CameraTime);
        string hint = Texts.Get(term is null or "" or "0" ? task.GuideTargetTXT : term);
        Hint(ItemMgr.Instance.ItemConfigDic.GetValueOrDefault(target.Info.ItemDef) ?? [target], target, hint);
    }

    private static (ItemCtrl? Target, string? Term) Find(DRTaskDef task, ItemCtrl[] usable, bool mustHarvest)
    {
        if (task.GuideTargetID.Count > 0)
        {
            return task.GuideTargetID.Select(wanted => (Array.Find(usable, item => item.Info.ItemDef.ID == wanted.ID
                && (!mustHarvest || item.Info.ItemDef.CanHarvest)), wanted.TXTKey)).FirstOrDefault(static found => found.Item1 != null);
        }
        if (task.GuideTarget.Count > 0)
        {
            // What is made already doesn't lead to it.
            var made = task.TaskCondition is { Condition: Condition.Create, A: { } id } ? GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(id) : null;
            var best = FindBest(task.GuideTarget, [.. usable.Where(item => made == null || item.Info.ItemDef.KeyChain != made.KeyChain
                || item.Info.ItemDef.Level < made.Level)], mustHarvest);
            return best.Target != null || !mustHarvest ? best : (Array.Find(usable, static item => item.Info.ItemDef.CanHarvest), null);
        }
        return task.TaskCondition switch
        {
            { HaveConditionParamA: true } asked => (Array.Find(usable, item => item.Info.ItemDef.ID == asked.A), null),
            { HaveConditionParamB: true } asked => (usable.Where(item => item.Info.ItemDef.Categories.Contains(asked.GetConditionParamB))
                .MaxBy(static item => item.Info.ItemDef.Level), null),
            _ => (null, null)
        };
    }

    // A later category wins only with a better thing of the kind that was found first.
    private static (ItemCtrl? Target, string? Term) FindBest(List<GuideCateTXT> wanted, ItemCtrl[] usable, bool mustHarvest)
    {
        ItemCtrl? best = null;
        var kind = Categories.None;
        foreach (var category in wanted.Select(static each => each.Category).OfType<Categories>())
        {
            foreach (var item in usable)
            {
                var row = item.Info.ItemDef;
                if (row.Categories.Contains(category) && (!mustHarvest || row.CanHarvest) && (best == null || row.Categories.Contains(kind))
                    && row.Level > (best?.Info.ItemDef.Level ?? 0))
                {
                    (best, kind) = (item, row.Categories[0]);
                }
            }
        }
        return (best, wanted.Find(each => each.Category == kind)?.TXTKey);
    }

    // Fingers point at all of them, and one says why: bubbles side by side would hide each other.
    private static bool Hint(List<ItemCtrl> items, ItemCtrl speaker, string text)
    {
        bool isShown = false;
        foreach (var item in items.Where(static item => item.Info is { IsLock: false, Dead: false }))
        {
            string said = item == speaker ? text : "";
            if (item.Entity is MockItemEntity house)
            {
                house.CheckGuideShowUI(said, 0);
            }
            else if (item.Entity?.AsMergeItem is { } thing)
            {
                thing.CheckGuideShowUI(said, 0);
            }
            else
            {
                continue;
            }
            isShown = true;
        }
        return isShown;
    }
}
