namespace Vantry.Game;

// The achievements: types at the side, the achievements of one type in the list, and chests for the number of steps in all.
public sealed partial class DailyTaskForm
{
    private const float c_KindHeight = 126;
    private const float c_FillTime = 0.5f;
    private const int c_Finished = -1;

    private List<int> m_Achievements = [];
    private ChestRow m_Milestones = null!;
    private UINode m_Kinds = null!;
    private Text m_TxtAllAchievementTaskCompletedCount = null!;
    private Bar m_ImageAchievementProgressBar = null!;
    private ListView m_AchievementPartTaskLoopScrollInit = null!;
    private Owned? m_Filling;
    private int m_AchievementType;
    private (int Claimed, int Chests) m_ShownMilestones;

    private static IEnumerable<int> Finished =>
        AchievementMgr.Instance.AchievementTypeCompletedCountDicts.Values.SelectMany(static ids => ids);

    private static (int Claimed, int Chests) Milestones =>
        (AchievementMgr.Instance.CurrentCompletedAchievementTaskCount, AchievementMgr.Instance.CurrentReceivedExtraRewardIndexLists.Count);

    // The finished achievements of all types have an entry of their own.
    private static IEnumerable<int> Kinds => ConfigDataManager.Instance.AchievementTypeLists.Concat(Finished.Any() ? [c_Finished] : []);

    private ScenePage BuildAchievements()
    {
        var page = new ScenePage(Texts.Get("Function/Achievement"), Scenery.Hollow, 830) { Close = Close };
        page.Scene.Add(new Surface("Shelf", PageSurfaces.Shelf, 16).FromTopLeft(24, 312, 702, 52));
        m_Milestones = page.Overlay.Add(new ChestRow().FromTopLeft(34, 160, 682, 210));
        m_ImageAchievementProgressBar = page.Overlay.Add(new Bar(Theme.Buy).FromTopLeft(34, 372, 682, 26));
        var count = page.Overlay.Add(Ui.Pill("MainUI/Function/Achievement", "0000", 62).FromTopLeft(24, 122));
        m_TxtAllAchievementTaskCompletedCount = (Text)count.Children[^1];
        m_Toggles[1] = Bookmarks(page, 1, 420);
        m_Kinds = page.Sheet.Add(new UINode("Kinds").FromTopLeft(28, 48, 140, 760));
        m_AchievementPartTaskLoopScrollInit = page.Sheet.Add(
            new ListView(
                () => new AchievementTaskCell(RefreshAchievements),
                (cell, index) => ((AchievementTaskCell)cell).Init(m_Achievements[index])
            )
            {
                CellSize = new Vector2(0, AchievementTaskCell.c_Height),
                Gap = 12,
                ContentPadding = new Padding(4, 6, 6, 6),
            }.Stretched(170, 20, 22, 42)
        );
        return page;
    }

    private void ShowAchievementUI()
    {
        SelectedAchievementType(Kinds.FirstOrDefault());
        GuideManager.Instance.CheckGuide(GuideID.ModelGuide_Achievement_Plot, GuideID.ModelGuide_Achievement);
    }

    private void SelectedAchievementType(int achievementType)
    {
        m_AchievementType = achievementType;
        m_Achievements = ListAchievements();
        m_AchievementPartTaskLoopScrollInit.SetCount(m_Achievements.Count);
        ShowKinds();
        ShowMilestones(true);
    }

    // An achievement that follows another one is hidden until the other one is finished.
    private List<int> ListAchievements()
    {
        var achievements =
            m_AchievementType == c_Finished
                ? Finished
                : ConfigDataManager.Instance.AchievementTypeDicts.GetValueOrDefault(m_AchievementType, []);
        return [.. achievements.Where(AchievementMgr.Instance.IsListed)];
    }

    // The achievement that follows a finished one takes its place, and the finished one moves to the end.
    private void RefreshAchievements()
    {
        if (Available)
        {
            var listed = ListAchievements();
            int[] added = [.. listed.Except(m_Achievements)];
            var places = m_Achievements.Select(id =>
                Array.Find(added, next => Tables.DTAchievementMission[next].PreviousID == id) is > 0 and var next ? next : id
            );
            m_Achievements = listed.KeepPlaces(places, static id => id);
            m_AchievementPartTaskLoopScrollInit.SetCount(m_Achievements.Count, keepsPlace: true);
            ShowKinds();
            ShowMilestones(false);
            UpdateTips();
        }
    }

    private void ShowKinds()
    {
        m_Kinds.DestroyChildren();
        float top = 0;
        foreach (int type in Kinds)
        {
            bool isOn = type == m_AchievementType;
            var edge = isOn ? Theme.Buy.Darken(0.6f) : Theme.FrameDark;
            var finishedIds =
                type == c_Finished ? Finished : AchievementMgr.Instance.AchievementTypeCompletedCountDicts.GetValueOrDefault(type, []);
            int finished = finishedIds.Count();
            string icon = "MainUI/Function/Achievement";
            string name = Texts.Get("Common/AllDone");
            string count = $"{finished}";
            if (Tables.DTAchievementType.GetOrDefault(type) is { } row)
            {
                icon = "TaskAndAchieve/" + row.TypeIcon;
                name = Texts.Get(row.AchievementType);
                count = $"{finished}/{ConfigDataManager.Instance.AchievementTypeDicts[type].Count}";
            }

            var tab = m_Kinds.Add(
                new Button()
                    .OnClicked(() => SelectedAchievementType(type))
                    .Named($"Type{type}")
                    .FromTopLeft(0, top, isOn ? 136 : 124, c_KindHeight - 10)
            );
            tab.With(
                new Surface("Tab", Surfaces.Tab, 4) { Variant = isOn ? 1 : 0 }.Stretched(),
                Ui.Picture(icon, 58).FromTopLeft(32, 6, 58),
                Ui.OutlinedText(name, 20, edge).FromTopLeft(9, 64, 106, 26),
                Ui.OutlinedText(count, 18, edge).FromTopLeft(4, 88, 116, 24)
            );
            if (AchievementMgr.Instance.HasAchievementTypeRedPoint(type))
            {
                tab.Add(new RedDot().AtAnchor(1, 1, 4, 4));
            }

            top += c_KindHeight;
        }
    }

    private void ShowMilestones(bool noAnima)
    {
        m_ShownMilestones = Milestones;
        var rows = Tables.DTAchievementReward.DataList;
        int count = m_ShownMilestones.Claimed;
        m_TxtAllAchievementTaskCompletedCount.Value = $"{count}";
        var bar = m_ImageAchievementProgressBar;
        float reached = rows.Count == 0 ? 1 : (float)rows.Count(row => row.AchievementNum <= count) / rows.Count;
        m_Filling?.End();
        if (noAnima)
        {
            bar.FillAmount = reached;
        }
        else
        {
            m_Filling = bar.Scope.Tween(bar.FillAmount, reached, c_FillTime, share => bar.FillAmount = share).SetEase(Eases.InSine);
        }

        m_Milestones.Show(
            [
                .. rows.Select(
                    (row, i) =>
                        (
                            row.AchievementNum,
                            row.Reward,
                            AchievementMgr.Instance.CurrentReceivedExtraRewardIndexLists.Contains(i + 1) ? RewardState.Claimed
                            : row.AchievementNum <= count ? RewardState.Claimable
                            : RewardState.Open
                        )
                ),
            ],
            place => AchievementMgr.Instance.Notify_GET_ACHIEVEMENT_PROGRESS_REWARD(place + 1, RefreshAchievements)
        );
    }
}
