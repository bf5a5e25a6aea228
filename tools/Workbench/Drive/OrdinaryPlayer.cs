using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Plays the island as most people do: reads what comes up, claims what is due, merges what merges, taps what gives.</summary>
internal sealed class OrdinaryPlayer(Hand hand)
{
    private const float c_Look = 1;
    private readonly Dictionary<string, int> m_Done = [];
    private Vector2 m_Away;

    /// <summary>Tells for each minute what there was to do.</summary>
    public void Play(int minutes)
    {
        for (int minute = 1; minute <= minutes; minute++)
        {
            var end = WallClock.UtcNow.AddMinutes(1);
            int idle = 0;
            m_Done.Clear();
            while (WallClock.UtcNow < end)
            {
                if (Act() is { } deed)
                {
                    m_Done[deed] = m_Done.GetValueOrDefault(deed) + 1;
                    hand.Wait(c_Look);
                }
                else
                {
                    idle++;
                    hand.Wait(c_Look * 2);
                }
            }
            var player = UserDataManager.Instance;
            string task = MainTaskMgr.Instance.GetTaskInfo() is { } info ? $"task {info.TaskDef.ID} {info.TaskCompletedNum}/{info.TaskDef.TaskCondition?.C}" : "no task";
            Console.WriteLine($"{minute,3}  level {player.GetLevel(),2}  power {player.GetElfPower(),4}  {task,-22} "
                + string.Join(", ", m_Done.Select(static deed => $"{deed.Value} {deed.Key}")) + (idle > 0 ? $", {idle * 2} s with nothing to do" : ""));
        }
    }

    private string? Act()
    {
        if (Read() || Claim())
        {
            return m_Done.Keys.LastOrDefault() is null ? "read" : "read or claimed";
        }
        return OpenFog() ? "fog" : Merge() ? "merges" : TapProducer() ? "taps" : null;
    }

    // Whatever lies over the map is read and sent away: by its button, by a tap beside it, or else by its cross.
    private bool Read()
    {
        if (GameEntry.UI.IsIdle(UIGroupId.Default) && GameEntry.UI.IsIdle(UIGroupId.Dialog) && GameEntry.UI.IsIdle(UIGroupId.Guide))
        {
            m_Away = new Vector2(0.5f, 0.06f);
            return false;
        }
        hand.Wait(c_Look);
        hand.TapAt(new Vector2(m_Away.X * Screen.Width, m_Away.Y * Screen.Height));
        m_Away.Y = m_Away.Y > 0.9f ? 0.06f : m_Away.Y + 0.12f;
        if (Hand.Find("CloseButton") != null)
        {
            hand.Tap("CloseButton");
        }
        return true;
    }

    private bool Claim()
    {
        if (MainTaskMgr.Instance.GetTaskInfo() is not { TaskCompleteCheck: true } || Hand.Find("m_Bottom_MainTaskCompleteButton") == null)
        {
            return false;
        }
        hand.Tap("m_Bottom_MainTaskCompleteButton");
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

    // Three of a kind, of which one is dragged beside the next until they touch.
    private bool Merge()
    {
        var items = Reachable().Where(static item => item.Info.CanActiveMerge && !item.IsMerging);
        var kind = items.GroupBy(static item => item.Info.DefId).Where(static group => group.Count() >= 3).MinBy(static group => group.First().Info.DefLevel);
        if (kind == null)
        {
            return false;
        }
        var (first, second, third) = (kind.ElementAt(0), kind.ElementAt(1), kind.ElementAt(2));
        Drag(second, first);
        hand.Wait(0.6f);
        Drag(third, ItemMgr.Instance.GetItem(second.Info.ItemId) ?? first);
        return true;
    }

    private void Drag(ItemCtrl item, ItemCtrl beside)
    {
        var place = new[] { (1, 0), (0, 1), (-1, 0), (0, -1) }.Select(step => (X: beside.X + step.Item1, Y: beside.Y + step.Item2))
            .FirstOrDefault(place => TileMgr.Instance.GetTile(place.X, place.Y) is { } tile && (tile.Occupant == item || TileMgr.Instance.LivingTiles.Contains(tile)));
        if (place == default || TileMgr.Instance.GetTile(place.X, place.Y)?.Occupant == item)
        {
            place = (beside.X, beside.Y);
        }
        LookAt((GameUtility.GetTileV2PosByCoord(item.X, item.Y) + GameUtility.GetTileV2PosByCoord(place.X, place.Y)) / 2);
        hand.Drag(PlaceOf(item.X, item.Y), PlaceOf(place.X, place.Y));
    }

    private bool TapProducer()
    {
        if (Reachable().FirstOrDefault(static item => item.Info.ClickableNum > 0 && item.Info.ItemDef.TapCreate != 0) is not { } producer)
        {
            return false;
        }
        LookAt(GameUtility.GetTileV2PosByCoord(producer.X, producer.Y));
        hand.TapAt(PlaceOf(producer.X, producer.Y));
        if (producer.Info.ItemDef.TapDouble)
        {
            hand.TapAt(PlaceOf(producer.X, producer.Y));
        }
        return true;
    }

    // What stands on living land in plain sight.
    private static IEnumerable<ItemCtrl> Reachable() => ItemMgr.Instance.ItemDic.Values.Where(static item => item.Info.IsNormalStatus
        && item.Entity is { Available: true } && TileMgr.Instance.GetTile(item.X, item.Y) is { Fogged: false });

    private static Vector2 PlaceOf(int x, int y) => Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(x, y));

    private static void LookAt(Vector2 place) => GameEntry.CameraManager.SetCenterAt(place);
}
