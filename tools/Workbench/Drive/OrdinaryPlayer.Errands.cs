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
    private const float c_Visit = 6;
    private const int c_Friend = 1005;
    private const int c_Gifts = 3;
    private const int c_MostTaken = 16;
    private const int c_MostLooks = 6;
    private const int c_Neighbour = 900001;
    private const int c_Crowded = 4;
    private const int c_MostWays = 6;
    private const int c_Steps = 20;

    private readonly Dictionary<Vector2, int> m_Looked = [];
    private int m_Unknown;
    private int m_Gifts;

    // Opens each form once a minute and takes everything in it.
    private string? RunErrand()
    {
        while (m_Errand < s_Errands.Length)
        {
            var (function, form, userData) = s_Errands[m_Errand++];
            if (!FunctionUnlockMgr.Instance.IsUnlocked(function) || GameEntry.RedDot.GetOrAddNode(function.ToString()).Value == 0)
            {
                continue;
            }

            ChannelListManager.Instance.JumpUIForm(form, userData);
            hand.Wait(c_Look);
            int taken = TakeAll();
            GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog);
            hand.Wait(c_Look / 2);
            if (taken > 0)
            {
                return $"rewards taken in {form}";
            }
        }

        return null;
    }

    // Taps everything that can be claimed in the open form.
    private int TakeAll()
    {
        int taken = 0;
        m_Looked.Clear();
        while (taken < c_MostTaken && (Array.Exists(s_Takes, TryTap) || TapRedDot()))
        {
            taken++;
            hand.Wait(c_Look);
            if (GameEntry.UI.HasUIForm(UIFormId.AdvertForm))
            {
                // The reward comes only after the end of the advert.
                hand.Tap("m_BtnBack");
                hand.Wait(c_Look);
            }

            m_Gifts += GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm) ? 1 : 0;
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            hand.Wait(c_Look / 2);
        }

        return taken;
    }

    // Taps a button with a red dot. Forms replace their nodes, so positions are remembered.
    private bool TapRedDot()
    {
        if ((GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm) is not UGuiForm form)
        {
            return false;
        }

        LayoutBox.Refresh(Roots.UI);
        // Prefers places that were tapped least, and among them the lowest, so that a page is finished before another tab is opened.
        if (Below(form).OfType<RedDot>().Where(dot => !Above(dot, form).OfType<ActivityTabs>().Any()).Select(dot => Above(dot, form).OfType<Button>().FirstOrDefault()).OfType<Button>()
            .Where(static button => button.IsEnabled).Select(Hand.PlaceOf).OrderBy(m_Looked.GetValueOrDefault)
            .ThenBy(static place => place.Y).FirstOrDefault(place => place.X > 0 && place.X < Screen.Width
                && place.Y > 0 && place.Y < Screen.Height && m_Looked.GetValueOrDefault(place) < c_MostLooks) is not { X: > 0 } found)
        {
            return false;
        }

        m_Looked[found] = m_Looked.GetValueOrDefault(found) + 1;
        hand.TapAt(found);
        return true;
    }

    private static IEnumerable<UINode> Above(UINode node, UINode top)
    {
        for (var each = node.Parent as UINode; each != null && each != top; each = each.Parent as UINode)
        {
            yield return each;
        }
    }

    private static IEnumerable<UINode> Below(UINode node) => node.Children.OfType<UINode>().Where(static child => child.ActiveSelf)
        .SelectMany(static child => Below(child).Prepend(child)).ToArray();

    // Gives an elf its favourite gifts, as long as it accepts them.
    private bool GiveGift()
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Favor) || !MayTry("gift"))
        {
            return false;
        }

        GameEntry.UI.OpenUIForm(UIFormId.ElfListForm, c_Friend);
        hand.Wait(c_Look);
        for (int i = 0; i < c_Steps && Guide.Follow(); i++)
        {
            hand.Wait(c_Look);
        }

        int given = 0;
        if (TryTap("m_ToggleGroups1"))
        {
            hand.Wait(c_Look);
            while (given < c_Gifts && Hand.Find("Gift") is { } gift)
            {
                hand.TapAt(Hand.PlaceOf(gift));
                hand.Wait(c_Look / 2);
                hand.Tap("BtnGive");
                hand.Wait(c_Look);
                given++;
            }
        }

        GameEntry.UI.CloseUIForm(UIFormId.ElfDetailForm);
        GameEntry.UI.CloseUIForm(UIFormId.ElfListForm);
        Refuse("gift", given > 0 ? c_GiftPause : c_TaskPause);
        return given > 0;
    }

    // Taps the button of the main task and does what the hand then shows: a tap or a drag, and then the next one.
    private bool FollowHand()
    {
        if (MainTaskMgr.Instance.GetTaskInfo() is not { TaskCompleteCheck: false, TaskDef.TaskCondition: { } asked } || !MayTry("hand")
            || asked.Condition is not (Condition.HarvestFrom or Condition.TapCreate or Condition.Use or Condition.Create or Condition.Have or Condition.Match5)
                && !(asked.Condition == Condition.Match && asked.A + (int)asked.GetConditionParamB > 0)
                && !(asked.Condition is Condition.Match or Condition.Level && TileMgr.Instance.EmptyLivingTiles.Count < c_Crowded)
            || !TryTap("m_Bottom_MainTaskButton_Jump"))
        {
            return false;
        }

        Refuse("hand", isSlow ? c_SlowHandPause : c_HandPause);
        hand.Wait(c_Look);
        bool isDone = false;
        for (int i = 0; i < c_MostWays && PointedAt is { Entity.AsMergeItem.WayOfHand: var way } carried; i++)
        {
            var place = GameUtility.GetTileV2PosByCoord(carried.X, carried.Y);
            if (way == Vector2.Zero)
            {
                return TapTwice(place);
            }

            MoveTo(carried, GameUtility.GetCoordByTilePos(place + way));
            isDone = true;
            hand.Wait(2 * c_Look);
        }

        return isDone;
    }

    private static ItemCtrl? PointedAt => ItemMgr.Instance.ItemDic.Values.FirstOrDefault(static item => item.Entity?.AsMergeItem is { IsPointedAt: true });

    // Visits the neighbour, waters the tree if a task asks for it, and returns.
    private bool VisitNeighbour()
    {
        bool isForTree = IsAsked(Condition.WaterCount);
        if (!isForTree && !IsAsked(Condition.VisitFriend) || !MayTry("visit"))
        {
            return false;
        }

        Refuse("visit");
        FriendManager.Instance.VisitFriendMap(c_Neighbour, []);
        hand.Wait(c_Visit);
        if (isForTree)
        {
            FriendManager.Instance.C_FRIEND_FESTIVE_WATERING(c_Neighbour, static _ => { });
            hand.Wait(1);
            GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        }

        TryTap("BackSelfMap");
        hand.Wait(c_Visit);
        return true;
    }

    // Handles tasks about draws, lanterns and donations, which this player doesn't do in forms.
    private bool GetHelp()
    {
        if (MainTaskMgr.Instance.GetTaskInfo() is not { TaskCompleteCheck: false, TaskDef: { TaskCondition.Condition: Condition.DrawCard or Condition.Lantern or Condition.GuildDonate } task })
        {
            return false;
        }

        if (task.TaskCondition!.Condition == Condition.Lantern && LanternManager.Instance.LanternMadeIDList is [var lantern, ..])
        {
            LanternManager.Instance.C_FESTIVE_LANTERN_EXILE(lantern, "A second chair", static () => { });
            hand.Wait(1);
            return true;
        }

        if (m_Unknown != task.ID)
        {
            m_Unknown = task.ID;
            Refuse("help", c_TaskPause);
        }

        if (!MayTry("help"))
        {
            return false;
        }

        GMManager.Startup();
        GMManager.C_GM_JUMP_CHAPTER_TASK((int)MapType.Merge, GameEntry.ConfigTable.Tables.DTChapterMission[task.ID].NextTask);
        return true;
    }

    // Follows the main task when nothing else is to be done, with pauses.
    private bool FollowTask()
    {
        if (!MayTry("task") || MainTaskMgr.Instance.GetTaskInfo() is not { TaskCompleteCheck: false })
        {
            return false;
        }

        Refuse("task", c_TaskPause);
        return TryTap("m_Bottom_MainTaskButton_Jump");
    }
}
