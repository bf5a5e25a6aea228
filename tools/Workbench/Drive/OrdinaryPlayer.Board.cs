using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Workbench;

// Actions on the map.
public sealed partial class OrdinaryPlayer
{
    private const float c_LongPause = 600;
    private const float c_MaxDragRatio = 0.6f;
    private const int c_ManyElves = 5;
    private const int c_EnoughFreeTiles = 15;
    private const int c_Grown = 3;
    private const int c_MinItemsForMagnet = 9;

    // Taps a key twice, which puts it into the door.
    private bool UseKey()
    {
        if (
            !FunctionUnlockMgr.Instance.IsUnlocked(GameFunctionType.Stage)
            || ReachableItems().FirstOrDefault(item => StageRules.Keys.Contains(item.Info.DefId) && CanTry(item.Info.ItemId)) is not { } key
        )
        {
            return false;
        }

        PostponeRetry(key.Info.ItemId);
        return TapTwice(GameUtility.GetTileV2PosByCoord(key.X, key.Y));
    }

    private bool OpenFog()
    {
        var area = FogMgr.Instance.FogAreaDic.Values.FirstOrDefault(area =>
            area is { UIFogUnlockSignEntity: not null, UIFogUnlockSignPos: not null, IsForSale: false }
            && area.FitsUnlockCondition()
            && CanTry($"fog{area.Id}")
            && GameResourceMgr.SatisfyResourceNum(area.DRFogArea.ConsumedItem)
            && GameResourceMgr.SatisfyResourceNum(area.DRFogArea.ConsumedCoin)
        );
        if (area == null)
        {
            return false;
        }

        PostponeRetry($"fog{area.Id}");
        TapMap(area.UIFogUnlockSignPos!.Value.ToVector2(), 1);
        hand.Wait(c_LookSeconds);
        // On Cloudrow a form asks first.
        TryTap("m_CanStartState");
        return true;
    }

    // Taps an elf and the button that appears. Merged elves have less power in all, so some of a kind are kept until more power is needed.
    private bool MergeElves()
    {
        int missing = FogMgr
            .Instance.FogAreaDic.Values.Where(static area =>
                area is { UIFogUnlockSignEntity: not null, DRFogArea.UnlockCondition: Condition.Power }
            )
            .Select(static area => area.DefConditionParam - area.GetUnlockProgress())
            .DefaultIfEmpty(0)
            .Max();
        var asked = MainTaskMgr.Instance.GetTaskInfo()?.TaskDef.TaskCondition;
        if (
            ElfMgr
                .Instance.AllElfDic.Values.Where(static elf => elf.CanMerge && ElfListManager.Instance.GetElfMergeCount(elf) > 0)
                .GroupBy(static elf => elf.DRElf)
                .Where(kind =>
                    kind.Count() >= c_ManyElves
                    || kind.Key.CombosObj1 == asked?.A
                    || asked?.Condition == Condition.ElfLevel && kind.Key.Level + 1 == asked.A
                    || missing > 0
                        && GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(kind.Key.CombosObj1)?.Power - 3 * kind.Key.Power >= missing
                )
                .SelectMany(static kind => kind)
                .Select(static elf => ElfMgr.Instance.GetElfEntity(elf.ElfServerId))
                .FirstOrDefault(static elf => elf is { Available: true })
            is not { } one
        )
        {
            return false;
        }

        // A second tap would end the selection.
        if (Hand.Find("m_InfoBarPanel_MergeBtn_Obj") == null)
        {
            TapMap(one.Node.Position.ToVector2(), 1);
            hand.Wait(c_LookSeconds);
        }

        return TryTap("m_InfoBarPanel_MergeBtn_Obj");
    }

    // Merges three items of a kind by dragging them together.
    private bool MergeItems()
    {
        var task = MainTaskMgr.Instance.GetTaskInfo() is { TaskCompleteCheck: false, TaskDef.TaskCondition: { } condition }
            ? condition
            : null;
        // Each elf's house holds one sleeping elf.
        int? asked = task?.A;
        var kinds = ReachableItems()
            .Where(item =>
                item.Info.CanActiveMerge && !item.IsMerging && (!item.Info.ItemDef.IsElfHouse || item.Info.ItemDef.CombosObj1 == asked)
            )
            .GroupBy(static item => item.Info.DefId)
            .ToArray();
        // Merges five items if there is room. Otherwise those that need no move come first. Eggs turn into elves, so they take no room.
        bool isCrowded = TileMgr.Instance.EmptyLivingTiles.Count < c_EnoughFreeTiles;
        if (
            task?.Condition == Condition.Match5 && !isCrowded
            || kinds
                .Where(kind => kind.Count() >= 3 && CanTry($"{kind.Key}"))
                .MinBy(kind =>
                    kind.First().Info.ItemDef.IsEgg ? 0
                    : isCrowded && NearestThree(kind) is var near ? DistanceOf(near[0], near[2])
                    : kind.First().Info.DefLevel
                )
                is not { } kind
            || NearestThree(kind) is not [var first, var second, var third]
        )
        {
            return false;
        }

        Drag(second, first);
        hand.Wait(0.6f);
        Drag(third, ItemMgr.Instance.GetItem(second.Info.ItemId) ?? first);
        hand.Wait(0.6f);
        if (ItemMgr.Instance.GetItem(third.Info.ItemId) != null)
        {
            // Something is in the way.
            PostponeRetry($"{kind.Key}");
            return false;
        }

        return true;
    }

    // Uses a magnet to gather all items of a kind, and then merges them.
    private bool UseMagnet()
    {
        if (
            TileMgr.Instance.EmptyLivingTiles.Count >= c_EnoughFreeTiles
            || UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Magnet) == 0
            || !CanTry("magnet")
            || ReachableItems()
                .Where(static item => item.Info.CanActiveMerge && !item.Info.ItemDef.CantMagnet)
                .GroupBy(static item => item.Info.DefId)
                .MaxBy(static kind => kind.Count())
                is not { } kind
            || kind.Count() < c_MinItemsForMagnet
        )
        {
            return false;
        }

        PostponeRetry("magnet");
        var middle = kind.First();
        TapMap(GameUtility.GetTileV2PosByCoord(middle.X, middle.Y));
        hand.Wait(c_LookSeconds);
        if (Hand.Find("m_InfoBarPanel_MagnetBtn_Obj") == null)
        {
            return false;
        }

        hand.Tap("m_InfoBarPanel_MagnetBtn_Obj");
        hand.Wait(c_LookSeconds);
        if (!TapFloatingButton<UIUsePropInteractiveEntity>("ConfirmClick/Btn"))
        {
            return false;
        }

        Drag(kind.MaxBy(item => DistanceOf(item, middle))!, middle);
        hand.Wait(c_LookSeconds);
        return true;
    }

    private bool TapFloatingButton<T>(string button)
        where T : EntityUI
    {
        if (
            GameEntry.Entity.All.OfType<T>().FirstOrDefault(static widget => widget.Available) is not { Node: WorldCanvas canvas }
            || canvas.Content.Find(button) is not UINode { ActiveSelf: true } found
        )
        {
            return false;
        }

        hand.TapAt(Camera.Main.WorldToScreen(found.ToWorld((new Vector2(0.5f) - found.Pivot) * found.Size)));
        hand.Wait(c_LookSeconds);
        return true;
    }

    // The three items of a kind that are nearest to each other.
    private static ItemCtrl[] NearestThree(IEnumerable<ItemCtrl> kind) =>
        kind.Select(item => kind.OrderBy(other => DistanceOf(item, other)).Take(3).ToArray())
            .MinBy(static three => DistanceOf(three[0], three[2]))!;

    // A neighbour is dropped onto the other item. One from further away is dropped beside it, onto a tile without an equal item.
    private void Drag(ItemCtrl item, ItemCtrl beside)
    {
        var place = new[] { (1, 0), (0, 1), (-1, 0), (0, -1) }
            .Select(step => (X: beside.X + step.Item1, Y: beside.Y + step.Item2))
            .FirstOrDefault(place =>
                DistanceOf(item, beside) > 1
                && TileMgr.Instance.GetTile(place.X, place.Y) is { } tile
                && TileMgr.Instance.LivingTiles.Contains(tile)
                && tile.Occupant is not { Info.Unmovable: true }
                && tile.Occupant?.Info.DefId != item.Info.DefId
            );
        MoveTo(item, place == default ? (beside.X, beside.Y) : place);
    }

    private void MoveTo(ItemCtrl item, (int X, int Y) place)
    {
        var view = GameEntry.CameraManager.ScreenSizeInWorldCoords;
        // The item may have merged on the way.
        for (int i = 0; i < 6 && ItemMgr.Instance.GetItem(item.Info.ItemId) == item; i++)
        {
            Vector2 from = GameUtility.GetTileV2PosByCoord(item.X, item.Y);
            Vector2 way = GameUtility.GetTileV2PosByCoord(place.X, place.Y) - from;
            float part = MathF.Min(
                1,
                MathF.Min(view.X * c_MaxDragRatio / MathF.Max(MathF.Abs(way.X), 0.1f), view.Y * 0.5f / MathF.Max(MathF.Abs(way.Y), 0.1f))
            );
            // If the target is outside the screen, the item is put down on the way.
            var next =
                part >= 1 ? place
                : TileMgr
                    .Instance.LivingTiles.Where(static tile => tile.Occupant is null or { IsInADraggableState: true })
                    .MinBy(tile => (GameUtility.GetTileV2PosByCoord(tile.X, tile.Y) - from - way * part).LengthSquared())
                    is { } free
                    ? (free.X, free.Y)
                : place;
            LookAt(from + way * part / 2);
            hand.RunFrame();
            hand.Drag(ScreenPointOf(item.X, item.Y), ScreenPointOf(next.Item1, next.Item2));
            if (part >= 1)
            {
                return;
            }

            hand.Wait(0.5f);
        }
    }

    private static bool IsFull(int currency) =>
        UserDataManager.Instance is var player
        && (
            currency == (int)CurrencyType.Gold && player.GetGold() >= player.GetMaxGold()
            || currency == (int)CurrencyType.Wood && player.GetWood() >= player.GetMaxWood()
        );

    // Taps bubbles, kites and other things in the air.
    private bool TapFlyingThing()
    {
        if (TileMgr.Instance.EmptyLivingTiles.Count < c_MinFreeTiles)
        {
            return false;
        }

        foreach (var thing in GameEntry.Entity.All)
        {
            float? height = thing switch
            {
                FlyItemEntity => 9,
                BubbleEntity => 3,
                FlotageEntity { DRFlotage.ID: not Flotage.Advert } => 0,
                _ => null,
            };
            if (height == null || !thing.Available || !CanTry($"{thing.EntityId}") || !IsOnScreen(thing.Node.Position.ToVector2()))
            {
                continue;
            }

            PostponeRetry($"{thing.EntityId}");
            return TapMap(thing.Node.Position.ToVector2(), height.Value);
        }

        return false;
    }

    // Wakes an elf while that is still free.
    private bool WakeElf()
    {
        if (
            UserDataManager.Instance.ElfHouse_InitCount < 1
            || !CanTry("wake")
            || GameEntry
                .Entity.All.OfType<UIProgressMeterCommonEntity>()
                .FirstOrDefault(static meter => meter.Available && meter.GetSleepingTimeMinute() > 1)
                is not { } meter
        )
        {
            return false;
        }

        PostponeRetry("wake");
        TapMap(meter.WakeButton.Position.ToVector2());
        hand.Wait(c_LookSeconds);
        return TryTap("m_BtnFirstFree");
    }

    // Taps a point of the map, unless something else covers it.
    private bool TapMap(Vector2 place, float height = 0)
    {
        LookAt(place);
        hand.RunFrame();
        var point = Camera.Main.WorldToScreen(place + new Vector2(0, height));
        bool isFree = Framework.Get<Pointers>().PickAll(point).Count == 0;
        if (isFree)
        {
            hand.TapAt(point);
        }

        return isFree;
    }

    private bool TapTwice(Vector2 place) => TapMap(place) && TapMap(place);

    private static long DistanceOf(ItemCtrl one, ItemCtrl other) => Math.Abs((long)one.X - other.X) + Math.Abs((long)one.Y - other.Y);

    // Taps grown coins and logs, which frees room and pays for eggs.
    private bool TapGrownCoins() =>
        TapProducer(static row =>
            row is { TapMaxThenDie: true, TapMaxCount: 1, Level: >= c_Grown }
            && row.TapCreate is (int)CurrencyType.Gold or (int)CurrencyType.Wood
        );

    private bool TapProducer(Func<DRItemDef, bool>? meant = null)
    {
        // Items that a task wants to be merged aren't used up.
        int wanted =
            GameEntry.ConfigTable.Tables.DTItemDef.GetOrDefault(MainTaskMgr.Instance.GetTaskInfo()?.TaskDef.TaskCondition?.A ?? 0)?.KeyChain
            ?? 0;
        // An item that gave nothing is left alone for a while. An elf may stand in front of it, or the land may be full.
        if (
            ReachableItems()
                .FirstOrDefault(item =>
                    item.Info.ClickableNum > 0
                    && meant?.Invoke(item.Info.ItemDef) != false
                    && item.Info.ItemDef.TapCreate != 0
                    && item.Info.ItemDef.KeyChain != wanted
                    && !IsFull(item.Info.ItemDef.TapCreate)
                    && CanTry(item.Info.ItemId)
                )
            is not { } producer
        )
        {
            return false;
        }

        int stored = producer.Info.ClickableNum;
        var place = GameUtility.GetTileV2PosByCoord(producer.X, producer.Y);
        if (producer.Info.ItemDef.TapDouble)
        {
            TapTwice(place);
        }
        else
        {
            TapMap(place);
        }

        if (!GameEntry.UI.IsIdle(UIGroupId.Dialog))
        {
            // The tap had no use, such as dew that nobody needs.
            PostponeRetry(producer.Info.ItemId, c_LongPause);
        }
        else if (producer.Info.ClickableNum == stored)
        {
            PostponeRetry(producer.Info.ItemId);
        }

        return true;
    }

    // Visible items on open land.
    private IEnumerable<ItemCtrl> ReachableItems() =>
        ItemMgr.Instance.ItemDic.Values.Where(item =>
            item.Info.IsNormalStatus
            && item.Entity is { Available: true }
            && TileMgr.Instance.GetTile(item.X, item.Y) is { Fogged: false }
            && IsOnScreen(GameUtility.GetTileV2PosByCoord(item.X, item.Y))
        );

    private static Vector2 ScreenPointOf(int x, int y) => Camera.Main.WorldToScreen(GameUtility.GetTileV2PosByCoord(x, y));

    private static void LookAt(Vector2 place) => GameEntry.CameraManager.SetCenterAt(place);
}
