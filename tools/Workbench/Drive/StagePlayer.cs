using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

/// <summary>Plays a stage: fills outlines, lifts fog, merges items, and sends elves to trees.</summary>
public sealed class StagePlayer(Hand hand)
{
    private const int c_MaxMoves = 1200;
    private const int c_MaxIdleMoves = 20;
    private const float c_MaxDragDistance = 26;

    private (StageItemCtrl, BoardTile, BoardTile)? m_Last;

    private static StageTileMgr Board => StageTileMgr.Instance;

    private static StageItemCtrl[] Items =>
        [
            .. StageItemMgr.Instance.ItemDic.Values.Where(static item =>
                item is { IsMerging: false, Entity.AvailableForGeneralUse: true, MetaTile: not null }
            ),
        ];

    public void WaitForBoard()
    {
        hand.WaitFor(
            "the stage",
            static () => GameEntry.UI.GetUIForm(UIFormId.StageMainForm) != null && StageMapMgr.Instance.MapDataLoadComplete
        );
        hand.Wait(2);
        // The first one begins with a few words.
        GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
        hand.Wait(0.5f);
    }

    /// <summary>Returns whether the stage is won within the given number of moves.</summary>
    public bool PlayToEnd(int most = c_MaxMoves)
    {
        int idle = 0;
        for (int i = 0; i < most && idle < c_MaxIdleMoves && !GameEntry.UI.HasUIForm(UIFormId.LevelCongratulationWinForm); i++)
        {
            GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
            GameEntry.UI.CloseUIForm(UIFormId.LevelCongratulationReceiveForm);
            // Behind the last outline come the stories that weren't told yet, and then the reward. A tap would take it away.
            idle = Board.All.Any(static tile => tile is { OutlineDef: not null, CanFill: true }) && DoNextMove() ? 0 : idle + 1;
            hand.Wait(idle > 0 ? 0.5f : 0);
        }

        return GameEntry.UI.HasUIForm(UIFormId.LevelCongratulationWinForm);
    }

    /// <summary>Does the next useful thing. Returns false if there is none.</summary>
    public bool DoNextMove()
    {
        bool hasMoved = TryFill() || TryLiftFog() || TryUncover() || TryMerge() || TryOpenBubble() || TryCutTree();
        hand.Wait(0.1f);
        hand.WaitFor(
            "all answers",
            static () =>
                !Request.IsAnyPending && StageItemMgr.Instance.ItemDic.Values.All(static item => !item.IsMerging && item.Entity != null)
        );
        hand.Wait(0.2f);
        return hasMoved;
    }

    private bool TryFill()
    {
        foreach (var outline in Board.All.Where(static tile => tile is { OutlineDef: not null, CanFill: true, IsHidden: false }))
        {
            if (Array.Find(Items, item => item.ItemDef == outline.OutlineDef) is { } item)
            {
                Drag(item, Board.GetMetaTile(outline.X, outline.Y, item.W, item.H)!);
                return true;
            }
        }

        return false;
    }

    private bool TryLiftFog()
    {
        if (
            StageFogMgr.Instance.CanShowUnlockUIFogAreas.FirstOrDefault(static area => area.Sign != null && area.FitsUnlockCondition())
            is not { } area
        )
        {
            return false;
        }

        CenterCamera(area.UIFogUnlockSignPos!.Value);
        hand.TapAt(Camera.Main.WorldToScreen(area.UIFogUnlockSignPos.Value.ToVector2() + new Vector2(0, 1)));
        return true;
    }

    private bool TryUncover()
    {
        if (
            StageCloudMgr.Instance.Areas.FirstOrDefault(static area => area.Sign != null && ((IStageCover)area).FitsUnlockCondition())
            is not { } area
        )
        {
            return false;
        }

        CenterCamera(area.Sign!.Node.LocalPosition);
        hand.TapAt(Camera.Main.WorldToScreen(area.Sign.InteractiveComponent.Node.ToWorld(Vector2.Zero)));
        return true;
    }

    // Drags a third item beside two that touch, or onto them if there is no room, or a second one beside the first.
    private bool TryMerge()
    {
        var wanted = Board.All.Where(static tile => tile.CanFill).Select(static tile => tile.FillDef).ToHashSet();
        foreach (
            var kind in Items
                .GroupBy(static item => item.ItemDef)
                .Where(kind => kind.Key.Mergable && kind.Count() >= 3 && !wanted.Contains(kind.Key))
                .OrderBy(static kind => kind.Key.Level)
        )
        {
            StageItemCtrl[] all = [.. kind];
            foreach (var item in all)
            {
                var onto = all.Where(other => other != item)
                    .Select(static other => other.MetaTile!)
                    .Where(place => CountConnected(place, all, item) >= 2);
                // The nearest, or else an item that is half of the way to one turns back to another.
                var places = FreePlacesFor(item)
                    .Concat(onto)
                    .Select(place => (Place: place, Count: CountConnected(place, all, item)))
                    .OrderByDescending(static each => each.Count)
                    .ThenBy(each => Vector3.Distance(each.Place.Center, item.MetaTile!.Center));
                var best = places.FirstOrDefault();
                if (best.Count >= 2 || best.Count == 1 && CountConnected(item.MetaTile!, all, item) == 0)
                {
                    var drag = (item, item.MetaTile!.Tiles.First(), best.Place.Tiles.First());
                    // What has just been in vain is tried again after something else.
                    if (drag != m_Last)
                    {
                        m_Last = drag;
                        Drag(item, best.Place);
                        return true;
                    }
                }
            }
        }

        m_Last = null;
        return false;
    }

    private bool TryOpenBubble()
    {
        if (Board.EmptyLivingTiles.Count == 0 || GameEntry.Entity.All.OfType<BubbleEntity>().FirstOrDefault() is not { } bubble)
        {
            return false;
        }

        CenterCamera(bubble.Node.LocalPosition);
        hand.TapAt(Camera.Main.WorldToScreen(bubble.Node.LocalPosition.ToVector2() + new Vector2(0, 3)));
        return true;
    }

    private bool TryCutTree()
    {
        var tree = Board.All.Select(static tile => tile.TreeCtrl).FirstOrDefault(static tree => tree?.Entity is { Available: true });
        if (tree == null || ElfMgr.Instance.AllElfDic.Values.All(static elf => elf.ElfWorkCapacityLeft == 0))
        {
            return false;
        }

        StageElves.ClickTryAssignedElfGoWork((StageTreeItemEntity)tree.Entity!);
        hand.Wait(3);
        return true;
    }

    private static IEnumerable<MetaTile> FreePlacesFor(StageItemCtrl item) =>
        Board
            .EmptyLivingTiles.Select(tile => Board.GetMetaTile(tile.X, tile.Y, item.W, item.H))
            .OfType<MetaTile>()
            .Where(place => place.Tiles.All(tile => tile.IsFree && tile.IsLiving));

    // Counts the connected items of a kind at a place.
    private static int CountConnected(MetaTile place, StageItemCtrl[] all, StageItemCtrl self)
    {
        HashSet<StageItemCtrl> found = [];
        Queue<MetaTile> next = new([place]);
        while (next.TryDequeue(out var at))
        {
            foreach (var other in all.Where(other => other != self && !found.Contains(other) && AreAdjacent(at, other.MetaTile!)))
            {
                found.Add(other);
                next.Enqueue(other.MetaTile!);
            }
        }

        return found.Count;
    }

    private static bool AreAdjacent(MetaTile a, MetaTile b) =>
        a.Tiles.Any(tile => b.Tiles.Any(other => Math.Abs(tile.X - other.X) + Math.Abs(tile.Y - other.Y) == 1));

    // If the target is too far for the screen, the item is first dragged half of the way.
    private void Drag(StageItemCtrl item, MetaTile to)
    {
        if (Vector3.Distance(item.MetaTile!.Center, to.Center) > c_MaxDragDistance)
        {
            var middle = (item.MetaTile.Center + to.Center) / 2;
            to = FreePlacesFor(item).MinBy(place => Vector3.Distance(place.Center, middle)) ?? to;
        }

        CenterCamera((item.MetaTile!.Center + to.Center) / 2);
        Vector2 from = hand.WaitForTouchPoint(item);
        Vector2 foot = ScreenPointOf(item.MetaTile.Tiles.First());
        // A small item comes to the finger, a large one stays where it is held.
        hand.Drag(from, ScreenPointOf(to.Tiles.First()) + (item is { W: 1, H: 1 } ? Vector2.Zero : from - foot), 0.2f);
    }

    private void CenterCamera(Vector3 place)
    {
        GameEntry.CameraManager.UpdateMainCameraOrthographicSize(20);
        GameEntry.CameraManager.SetCamera(place.ToVector2());
        hand.Wait(0.1f);
    }

    private static Vector2 ScreenPointOf(BoardTile tile) => Camera.Main.WorldToScreen(tile.Pos.ToVector2());

    /// <summary>Describes the items on the board and the outlines that are still empty.</summary>
    public static string Describe() =>
        $"Stars {StageFogMgr.Instance.GetCurStar}/{StageFogMgr.Instance.GetMaxStar}\n{string.Join('\n', Items.Select(static item => item.ToString()).Order(StringComparer.Ordinal))}\nWanted: "
        + string.Join(
            ", ",
            Board
                .All.Where(static tile => tile is { OutlineDef: not null, CanFill: true })
                .Select(static tile => $"{tile.OutlineDef!.ID} at {tile.X},{tile.Y} {(tile.IsHidden ? "hidden" : "")}")
        );
}
