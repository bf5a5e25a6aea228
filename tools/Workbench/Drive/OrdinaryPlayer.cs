using System.Globalization;
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>
/// Plays the island as most people do: goes where guides lead, reads what comes up, claims what is due, merges what merges, taps what gives, and looks
/// for the main task when nothing else is to be done. Where there is more than the island, goes there now and then.
/// </summary>
public sealed class OrdinaryPlayer(Hand hand)
{
    private const float c_Look = 1, c_Sulk = 20;
    private const int c_Quiet = 6;

    // Where something waits to be taken now and then, and the buttons that take it.
    private static readonly (GameFunctionType Function, UIFormId Form)[] s_Errands =
    [
        (GameFunctionType.DailyTask, UIFormId.DailyTaskForm), (GameFunctionType.GrowthPath, UIFormId.GrowthPathForm),
        (GameFunctionType.SevenDaysTask, UIFormId.SevenDaysTaskForm), (GameFunctionType.Course, UIFormId.CourseForm)
    ];
    private static readonly string[] s_Takes = ["BtnReceive", "BtnGetGift"];

    private readonly Dictionary<string, int> m_Done = [];
    private readonly Dictionary<string, DateTime> m_Refused = [];
    private readonly Outings m_Outings = new(hand);
    private readonly HashSet<string> m_Forms = [];
    private string m_Album = "";
    private Vector2 m_Away;
    private int m_Errand;

    public GuideFollower Guide { get; } = new(hand);

    /// <summary>Tells for each minute what there was to do.</summary>
    /// <param name="pictures">Where a picture of each minute goes, and one of each form when it is first seen; nowhere when it is empty.</param>
    public void Play(int minutes, string pictures = "")
    {
        m_Album = pictures;
        for (int minute = 1; minute <= minutes; minute++)
        {
            int idle = PlayMinute();
            var player = UserDataManager.Instance;
            string task = MainTaskMgr.Instance.GetTaskInfo() is { } info ? $"task {info.TaskDef.ID} {info.TaskCompletedNum}/{info.TaskDef.TaskCondition?.C}" : "no task";
            Console.WriteLine($"{minute,3}  level {player.GetLevel(),2}  power {player.GetElfPower(),4}  gold {player.GetGold(),5}  {task,-22} "
                + string.Join(", ", m_Done.Select(static deed => $"{deed.Value} {deed.Key}")) + (idle > 0 ? $", {idle} s with nothing to do" : ""));
            if (pictures != "")
            {
                Hand.Picture(Path.Combine(pictures, $"{minute:000}.png"));
            }
        }
    }

    /// <summary>Returns the seconds in which there was nothing to do.</summary>
    public int PlayMinute()
    {
        var end = WallClock.UtcNow.AddMinutes(1);
        float idle = 0;
        m_Done.Clear();
        m_Errand = 0;
        while (WallClock.UtcNow < end)
        {
            if (Act() is { } deed)
            {
                m_Done[deed] = m_Done.GetValueOrDefault(deed) + 1;
                hand.Wait(c_Look);
                TakePicture();
            }
            else
            {
                idle += c_Look;
                hand.Wait(c_Look);
            }
        }
        return (int)idle;
    }

    /// <summary>Goes on with what is shown, until nothing is for a moment. Returns whether that moment came.</summary>
    public bool FollowAll(int steps = 150)
    {
        for (int quiet = 0; steps > 0 && quiet < c_Quiet; steps--)
        {
            quiet = Guide.Follow() || Read() ? 0 : quiet + 1;
            hand.Wait(c_Look);
        }
        return steps > 0;
    }

    private string? Act() => Guide.Follow() ? "steps of guides" : m_Outings.GoOn() is { } outing ? outing : Read() ? "read" : Claim() ? "tasks claimed"
        : m_Outings.SetOut() is { } way ? way : UseKey() ? "keys" : OpenFog() ? "fog" : MergeElves() ? "elves merged" : Merge() ? "merges"
        : TapProducer() ? "taps" : RunErrand() ?? ComeBack();

    // Guides lead up to Cloudrow, too.
    private string? ComeBack()
    {
        if (MapMgr.Instance.MapId != MapMgr.HomeMapId)
        {
            return null;
        }
        hand.GoTo(MapMgr.MergeMapId);
        return "way back from Cloudrow";
    }

    private void TakePicture()
    {
        if (m_Album != "" && (GameEntry.UI.GetUIGroup(UIGroupId.Dialog).CurrentUIForm ?? GameEntry.UI.GetUIGroup(UIGroupId.Default).CurrentUIForm) is { } form
            && m_Forms.Add(form.Name))
        {
            Hand.Picture(Path.Combine(m_Album, $"{form.Name}.png"));
        }
    }

    // Whatever lies over the map is read and sent away: by its button, by a tap beside it, or else by its cross.
    private bool Read()
    {
        if (GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            m_Away = new Vector2(0.5f, 0.06f);
            return false;
        }
        hand.Wait(c_Look);
        hand.TapAt(new Vector2(m_Away.X * Screen.Width, m_Away.Y * Screen.Height));
        m_Away.Y = m_Away.Y > 0.9f ? 0.06f : m_Away.Y + 0.12f;
        if (Hand.Find("BtnClose") != null)
        {
            hand.Tap("BtnClose");
        }
        return true;
    }

    private bool Claim() => MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: true } && TryTap("m_Bottom_MainTaskCompleteButton");

    // Two taps put a key into the door that it opens.
    private bool UseKey()
    {
        if (!FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Stage) || Reachable().FirstOrDefault(item => StageRules.Keys.Contains(item.Info.DefId)
            && m_Refused.GetValueOrDefault(item.Info.ItemId) < WallClock.UtcNow) is not { } key)
        {
            return false;
        }
        m_Refused[key.Info.ItemId] = WallClock.UtcNow.AddSeconds(c_Sulk);
        LookAt(GameUtility.GetTileV2PosByCoord(key.X, key.Y));
        hand.TapAt(PlaceOf(key.X, key.Y));
        hand.TapAt(PlaceOf(key.X, key.Y));
        return true;
    }

    private bool OpenFog()
    {
        var area = FogMgr.Instance.FogAreaDic.Values.FirstOrDefault(static area => area is { UIFogUnlockSignEntity: not null, UIFogUnlockSignPos: not null }
            && area.FitsUnlockCondition());
        if (area == null)
        {
            return false;
        }
        LookAt(area.UIFogUnlockSignPos!.Value.ToVector2());
        hand.TapAt(Camera.Main.WorldToScreen(area.UIFogUnlockSignPos!.Value.ToVector2() + new Vector2(0, 1)));
        return true;
    }

    // A tap on one of them, and on the button that comes up with it.
    private bool MergeElves()
    {
        if (ElfMgr.Instance.AllElfDic.Keys.Select(ElfMgr.Instance.GetElfEntity).FirstOrDefault(static elf => elf is { Available: true, ElfInfo.CanMerge: true }
            && ElfListManager.Instance.GetElfMergeCount(elf.ElfInfo) > 0) is not { } one)
        {
            return false;
        }
        LookAt(one.Node.Position.ToVector2());
        hand.Frame();
        hand.TapAt(Camera.Main.WorldToScreen(one.Node.Position.ToVector2() + new Vector2(0, 1)));
        hand.Wait(0.5f);
        return TryTap("m_InfoBarPanel_MergeBtn_Obj");
    }

    // Three of a kind, of which one is dragged beside the next until they touch; five where the task wants it.
    private bool Merge()
    {
        bool isFive = MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: false, TaskDef.TaskCondition.Condition: Condition.Match5 };
        var kinds = Reachable().Where(static item => item.Info.CanActiveMerge && !item.IsMerging).GroupBy(static item => item.Info.DefId).ToArray();
        if (isFive && kinds.FirstOrDefault(static kind => kind.Count() >= 5) is { } many)
        {
            return MergeFive([.. many.Take(5)]);
        }
        // What there is most of grows until it is five.
        var kept = isFive ? kinds.MaxBy(static kind => kind.Count()) : null;
        if (kinds.Where(kind => kind.Count() >= 3 && kind != kept && m_Refused.GetValueOrDefault($"{kind.Key}") < WallClock.UtcNow).MinBy(static kind => kind.First().Info.DefLevel) is not { } kind)
        {
            return false;
        }
        // The three that lie nearest to each other.
        var (first, second, third) = kind.Select(item => kind.OrderBy(other => DistanceOf(item, other)).Take(3).ToArray())
            .MinBy(static three => DistanceOf(three[0], three[2])) is [var a, var b, var c] ? (a, b, c) : default;
        Drag(second, first);
        hand.Wait(0.6f);
        Drag(third, ItemMgr.Instance.GetItem(second.Info.ItemId) ?? first);
        hand.Wait(0.6f);
        if (ItemMgr.Instance.GetItem(third.Info.ItemId) != null)
        {
            // Something lies in the way.
            m_Refused[$"{kind.Key}"] = WallClock.UtcNow.AddSeconds(c_Sulk);
        }
        return true;
    }

    // Two and two with a gap between them, into which the fifth falls.
    private bool MergeFive(ItemCtrl[] five)
    {
        if (TileMgr.Instance.LivingTiles.FirstOrDefault(static tile => Enumerable.Range(0, 5).All(step => TileMgr.Instance.GetTile(tile.X + step, tile.Y) is { Fogged: false } place
            && TileMgr.Instance.LivingTiles.Contains(place) && place.Occupant is null or { Info.Unmovable: false })) is not { } start)
        {
            return false;
        }
        foreach (var (item, step) in five.Zip([0, 1, 3, 4, 2]))
        {
            MoveTo(item, (start.X + step, start.Y));
            hand.Wait(0.6f);
        }
        return true;
    }

    private void Drag(ItemCtrl item, ItemCtrl beside)
    {
        var place = new[] { (1, 0), (0, 1), (-1, 0), (0, -1) }.Select(step => (X: beside.X + step.Item1, Y: beside.Y + step.Item2))
            .FirstOrDefault(place => TileMgr.Instance.GetTile(place.X, place.Y) is { } tile && (tile.Occupant == item || TileMgr.Instance.LivingTiles.Contains(tile)));
        MoveTo(item, place == default || TileMgr.Instance.GetTile(place.X, place.Y)?.Occupant == item ? (beside.X, beside.Y) : place);
    }

    private void MoveTo(ItemCtrl item, (int X, int Y) place)
    {
        var view = GameEntry.CameraManager.ScreenSizeInWorldCoords;
        for (int i = 0; i < 6; i++)
        {
            Vector2 from = GameUtility.GetTileV2PosByCoord(item.X, item.Y), way = GameUtility.GetTileV2PosByCoord(place.X, place.Y) - from;
            float part = MathF.Min(1, MathF.Min(view.X * 0.7f / MathF.Max(MathF.Abs(way.X), 0.1f), view.Y * 0.5f / MathF.Max(MathF.Abs(way.Y), 0.1f)));
            // What doesn't fit on the screen is put down on the way.
            var next = part >= 1 ? place : TileMgr.Instance.LivingTiles.Where(static tile => tile.Occupant == null)
                .MinBy(tile => (GameUtility.GetTileV2PosByCoord(tile.X, tile.Y) - from - way * part).LengthSquared()) is { } free ? (free.X, free.Y) : place;
            LookAt(from + way * part / 2);
            hand.Frame();
            hand.Drag(PlaceOf(item.X, item.Y), PlaceOf(next.Item1, next.Item2));
            if (part >= 1)
            {
                return;
            }
            hand.Wait(0.5f);
        }
    }

    private static int DistanceOf(ItemCtrl one, ItemCtrl other) => Math.Abs(one.X - other.X) + Math.Abs(one.Y - other.Y);

    private bool TapProducer()
    {
        // What gave nothing, because an elf stands before it or the land is full, is left alone for a while.
        if (Reachable().FirstOrDefault(item => item.Info.ClickableNum > 0 && item.Info.ItemDef.TapCreate != 0
            && m_Refused.GetValueOrDefault(item.Info.ItemId) < WallClock.UtcNow) is not { } producer)
        {
            return false;
        }
        int stored = producer.Info.ClickableNum;
        LookAt(GameUtility.GetTileV2PosByCoord(producer.X, producer.Y));
        hand.TapAt(PlaceOf(producer.X, producer.Y));
        if (producer.Info.ItemDef.TapDouble)
        {
            hand.TapAt(PlaceOf(producer.X, producer.Y));
        }
        if (producer.Info.ClickableNum == stored)
        {
            m_Refused[producer.Info.ItemId] = WallClock.UtcNow.AddSeconds(c_Sulk);
        }
        return true;
    }

    // Each place once a minute: takes all that can be taken there.
    private string? RunErrand()
    {
        while (m_Errand < s_Errands.Length)
        {
            var (function, form) = s_Errands[m_Errand++];
            if (!FunctionUnlockMgr.Instance.IsUnlocked(function) || GameEntry.RedDot.GetOrAddNode(function.ToString()).Value == 0)
            {
                continue;
            }
            ChannelListManager.Instance.JumpUIForm(form);
            hand.Wait(c_Look);
            int taken = DailyTaskMgr.Instance.CanReceiveExtraReward && TryTap("BtnExtraReward") ? 1 : 0;
            hand.Wait(c_Look * taken);
            GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
            while (taken < 12 && Array.Exists(s_Takes, TryTap))
            {
                taken++;
                hand.Wait(c_Look);
                GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
                hand.Wait(c_Look / 2);
            }
            GameEntry.UI.CloseUIForm(form);
            return taken > 0 ? $"rewards taken in {form}" : $"red dots for nothing on {form}";
        }
        return null;
    }

    private bool TryTap(string name)
    {
        if (Hand.Find(name) == null)
        {
            return false;
        }
        hand.Tap(name);
        return true;
    }

    // What stands on living land in plain sight.
    private static IEnumerable<ItemCtrl> Reachable() => ItemMgr.Instance.ItemDic.Values.Where(static item => item.Info.IsNormalStatus
        && item.Entity is { Available: true } && TileMgr.Instance.GetTile(item.X, item.Y) is { Fogged: false });

    private static Vector2 PlaceOf(int x, int y) => Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(x, y));

    private static void LookAt(Vector2 place) => GameEntry.CameraManager.SetCenterAt(place);
}
