using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Actions in forms.
public sealed partial class OrdinaryPlayer
{
    private const float c_GiftPause = 300;
    private const float c_TaskPause = 60;
    private const float c_HandPause = 10;
    private const float c_SlowHandPause = 30;
    private const float c_MapChangeSeconds = 6;
    private const int c_PetalpipChain = 1005;
    private const int c_Gifts = 3;
    private const int c_MaxTaken = 16;
    private const int c_MaxTapsPerPlace = 6;
    private const int c_Neighbour = 900001;
    private const int c_MinFreeTiles = 4;
    private const int c_MaxWays = 6;
    private const int c_MaxGuideSteps = 20;

    private readonly Dictionary<Vector2, int> m_TapCounts = [];
    private int m_Unknown;
    private int m_GiftCount;

    // Opens each form once a minute and takes everything in it.
    private string? ClaimFormRewards()
    {
        while (m_Errand < s_Errands.Length)
        {
            var (function, form, userData) = s_Errands[m_Errand++];
            if (!FunctionUnlockMgr.Instance.IsUnlocked(function) || GameEntry.RedDot.GetOrAddNode(function.ToString()).Value == 0)
            {
                continue;
            }

            ChannelListManager.Instance.JumpUIForm(form, userData);
            hand.Wait(c_LookSeconds);
            int taken = ClaimAll();
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            hand.Wait(c_LookSeconds / 2);
            if (taken > 0)
            {
                return $"rewards taken in {form}";
            }
        }

        return null;
    }

    // Taps everything that can be claimed in the open form.
    private int ClaimAll()
    {
        int taken = 0;
        m_TapCounts.Clear();
        while (taken < c_MaxTaken && (Array.Exists(s_ClaimButtons, TryTap) || TapRedDot()))
        {
            taken++;
            hand.Wait(c_LookSeconds);
            if (GameEntry.UI.HasUIForm(UIFormId.AdvertForm))
            {
                // The reward comes only after the end of the advert.
                hand.Tap("m_BtnBack");
                hand.Wait(c_LookSeconds);
            }

            m_GiftCount += GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm) ? 1 : 0;
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            hand.Wait(c_LookSeconds / 2);
        }

        return taken;
    }

    // Taps a button with a red dot. Forms replace their nodes, so positions are remembered.
    private bool TapRedDot()
    {
        if (
            (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm)
            is not UGuiForm form
        )
        {
            return false;
        }

        LayoutBox.Refresh(Roots.UI);
        // Prefers places that were tapped least, and among them the lowest, so that a page is finished before another tab is opened.
        if (
            DescendantsOf(form)
                .OfType<RedDot>()
                .Where(dot => !AncestorsOf(dot, form).OfType<ActivityTabs>().Any())
                .Select(dot => AncestorsOf(dot, form).OfType<Button>().FirstOrDefault())
                .OfType<Button>()
                .Where(static button => button.IsEnabled)
                .Select(Hand.ScreenPointOf)
                .OrderBy(m_TapCounts.GetValueOrDefault)
                .ThenBy(static place => place.Y)
                .FirstOrDefault(place =>
                    place.X > 0
                    && place.X < Screen.Width
                    && place.Y > 0
                    && place.Y < Screen.Height
                    && m_TapCounts.GetValueOrDefault(place) < c_MaxTapsPerPlace
                )
            is not { X: > 0 } found
        )
        {
            return false;
        }

        m_TapCounts[found] = m_TapCounts.GetValueOrDefault(found) + 1;
        hand.TapAt(found);
        return true;
    }

    private static IEnumerable<UINode> AncestorsOf(UINode node, UINode top)
    {
        for (var each = node.Parent as UINode; each != null && each != top; each = each.Parent as UINode)
        {
            yield return each;
        }
    }

    private static IEnumerable<UINode> DescendantsOf(UINode node) =>
        node
            .Children.OfType<UINode>()
            .Where(static child => child.ActiveSelf)
            .SelectMany(static child => DescendantsOf(child).Prepend(child))
            .ToArray();

    private static int PresentsLeft => ElfListManager.GetPresentsLeft(ElfListManager.Instance.CurrentInfo);

    // Gives an elf its favourite gifts, as long as it accepts them.
    private bool GiveGift()
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Favor) || !CanTry("gift"))
        {
            return false;
        }

        // A task leads to an elf who still takes presents today.
        if (!IsTaskCondition(Condition.Gift) || !TryTap("m_Bottom_MainTaskButton_Jump"))
        {
            GameEntry.UI.OpenUIForm(UIFormId.ElfListForm, c_PetalpipChain);
        }

        hand.Wait(c_LookSeconds);
        for (int i = 0; i < c_MaxGuideSteps && Guide.Follow(); i++)
        {
            hand.Wait(c_LookSeconds);
        }

        int given = 0;
        if (TryTap("m_ToggleGroups1"))
        {
            hand.Wait(c_LookSeconds);
            int left = PresentsLeft;
            // The list may be longer than what is visible of it.
            while (given < c_Gifts && Hand.Find("Gift") is { } gift && hand.TryTap(gift))
            {
                hand.Wait(c_LookSeconds / 2);
                hand.Tap("BtnGive");
                hand.Wait(c_LookSeconds);
                if (left - PresentsLeft == given)
                {
                    break;
                }

                given = left - PresentsLeft;
            }
        }

        GameEntry.UI.CloseUIForm(UIFormId.ElfDetailForm);
        GameEntry.UI.CloseUIForm(UIFormId.ElfListForm);
        PostponeRetry("gift", given > 0 ? c_GiftPause : c_TaskPause);
        return given > 0;
    }

    // Taps the button of the main task and does what the hand then shows: a tap or a drag, and then the next one.
    private bool FollowTaskPointer()
    {
        if (
            MainTaskMgr.Instance.GetTaskInfo() is not { TaskCompleteCheck: false, TaskDef.TaskCondition: { } asked }
            || !CanTry("hand")
            || asked.Condition
                is not (
                    Condition.HarvestFrom
                    or Condition.TapCreate
                    or Condition.Use
                    or Condition.Create
                    or Condition.Have
                    or Condition.Match5
                )
                && !(asked.Condition == Condition.Match && asked.A + (int)asked.GetConditionParamB > 0)
                && !(asked.Condition is Condition.Match or Condition.Level && TileMgr.Instance.EmptyLivingTiles.Count < c_MinFreeTiles)
            || !TryTap("m_Bottom_MainTaskButton_Jump")
        )
        {
            return false;
        }

        PostponeRetry("hand", isSlow ? c_SlowHandPause : c_HandPause);
        hand.Wait(c_LookSeconds);
        bool isDone = false;
        for (int i = 0; i < c_MaxWays && PointedItem is { Entity.AsMergeItem.HandDragOffset: var way } carried; i++)
        {
            var place = GameUtility.GetTileV2PosByCoord(carried.X, carried.Y);
            if (way == Vector2.Zero)
            {
                return TapTwice(place);
            }

            MoveTo(carried, GameUtility.GetCoordByTilePos(place + way));
            isDone = true;
            hand.Wait(2 * c_LookSeconds);
        }

        return isDone;
    }

    private static ItemCtrl? PointedItem =>
        ItemMgr.Instance.ItemDic.Values.FirstOrDefault(static item => item.Entity?.AsMergeItem is { IsPointedAt: true });

    // Visits the neighbour, waters the tree if a task asks for it, and returns.
    private bool VisitNeighbour()
    {
        bool isForTree = IsTaskCondition(Condition.WaterCount);
        if (!isForTree && !IsTaskCondition(Condition.VisitFriend) || !CanTry("visit"))
        {
            return false;
        }

        PostponeRetry("visit");
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        hand.Wait(c_MapChangeSeconds);
        if (isForTree)
        {
            FriendManager.Instance.C_FRIEND_FESTIVE_WATERING(c_Neighbour, static _ => { });
            hand.Wait(1);
            GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        }

        TryTap("BackSelfMap");
        hand.Wait(c_MapChangeSeconds);
        return true;
    }

    // Handles tasks about draws, lanterns and donations, which this player doesn't do in forms.
    private bool SkipUnplayedTask()
    {
        if (
            MainTaskMgr.Instance.GetTaskInfo()
            is not {
                TaskCompleteCheck: false,
                TaskDef: { TaskCondition.Condition: Condition.DrawCard or Condition.Lantern or Condition.GuildDonate } task
            }
        )
        {
            return false;
        }

        if (task.TaskCondition!.Condition == Condition.Lantern && LanternManager.Instance.LanternMadeIDList is [var lantern, ..])
        {
            LanternManager.Instance.C_FESTIVE_LANTERN_EXILE(lantern, "A second chair", static () => { });
            hand.Wait(1);
            return true;
        }

        // Whoever is moved to the next task gets no errands before it.
        var draws = DrawCardManager.Instance;
        if (
            task.TaskCondition!.Condition == Condition.DrawCard
            && draws.prizePoolInfo.Keys.FirstOrDefault(id => draws.IsFree(DrawCardManager.GetPool(id)!, 1)) is var pool and not 0
        )
        {
            draws.CurrentPoolId = pool;
            draws.Drawcard(1);
            hand.Wait(1);
            return true;
        }

        if (m_Unknown != task.ID)
        {
            m_Unknown = task.ID;
            PostponeRetry("help", c_TaskPause);
        }

        if (!CanTry("help"))
        {
            return false;
        }

        GMManager.Startup();
        GMManager.C_GM_JUMP_CHAPTER_TASK((int)MapType.Merge, GameEntry.ConfigTable.Tables.DTChapterMission[task.ID].NextTask);
        return true;
    }

    // Follows the main task when nothing else is to be done, with pauses.
    private bool JumpToMainTask()
    {
        if (!CanTry("task") || MainTaskMgr.Instance.GetTaskInfo() is not { TaskCompleteCheck: false })
        {
            return false;
        }

        PostponeRetry("task", c_TaskPause);
        return TryTap("m_Bottom_MainTaskButton_Jump");
    }
}
