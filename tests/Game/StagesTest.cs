using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Stages, played by hand from the door to the reward.</summary>
public sealed class StagesTest : PlayTest
{
    protected override bool HasElves => true;

    [Fact]
    public void A_stage_is_played_from_its_door_to_its_reward()
    {
        EnterAfter(static player =>
        {
            player.Data.Level = 18;
            player.Of<StagesData>().Keys.AddRange(StageRules.Keys);
            player.Data.Amounts[(int)CurrencyType.StageTicket] = 1;
        });
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        Doors.Open(UIFormId.StageChapterSelectForm, null, static (form, data) => GameEntry.UI.OpenUIForm(form, data));
        Hand.Wait(1);
        Hand.Tap("unlockBtnObj");
        Hand.WaitFor("the reward of the keys", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("the chapters", static () => GameEntry.UI.HasUIForm(UIFormId.StageChapterSelectForm));
        Hand.Wait(1);
        Hand.Tap("m_BtnPlay");
        Hand.Wait(1);
        Hand.Tap("BtnPlay");
        Hand.Wait(1);
        foreach (var elf in ElfMgr.Instance.AllElfDic.Values.Where(static elf => elf.CanGoStageLevel).Take(2).ToArray())
        {
            Hand.Tap("Elf" + elf.ElfServerId);
            Hand.Wait(0.5f);
        }
        int tickets = UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StageTicket);
        Hand.Tap("m_BtnConfirm");
        var game = new StagePlayer(Hand);
        game.WaitForBoard();
        Assert.Equal(tickets - 2, UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.StageTicket));
        Assert.Equal(2, ElfMgr.Instance.AllElfDic.Count);

        game.Win();
        Hand.Wait(1);
        Hand.Tap("BtnTake");
        Hand.WaitForIsland();
        Assert.True(StageChapterMgr.Instance.CheckLevelPassed(GameEntry.ConfigTable.Tables.DTStageList[101]));
        Assert.False(StageElves.HaveStageElf);
        Assert.Equal(102, StageChapterMgr.Instance.CurStageLevel?.ID);
        Assert.Empty(Errors);
    }
}

/// <summary>Somebody who plays a stage by hand: fills outlines, lifts fog, merges whatever there are three of, and sends elves to trees.</summary>
internal sealed class StagePlayer(Hand hand)
{
    private const int c_MostMoves = 400;

    private static StageTileMgr Board => StageTileMgr.Instance;

    private static StageItemCtrl[] Things =>
        [.. StageItemMgr.Instance.ItemDic.Values.Where(static item => item is { IsMerging: false, Entity.AvailableForGeneralUse: true, MetaTile: not null })];

    public void WaitForBoard()
    {
        hand.WaitFor("the stage", static () => GameEntry.UI.GetUIForm(UIFormId.StageMainForm) != null && StageMapMgr.Instance.MapDataLoadComplete);
        hand.Wait(2);
    }

    public void Win()
    {
        for (int i = 0; i < c_MostMoves && !GameEntry.UI.HasUIForm(UIFormId.LevelCongratulationWinForm); i++)
        {
            GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
            GameEntry.UI.CloseUIForm(UIFormId.LevelCongratulationReceiveForm);
            Move();
        }
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.LevelCongratulationWinForm), Describe());
    }

    /// <summary>Does the next thing that helps.</summary>
    public void Move()
    {
        if (!TryFill() && !TryLiftFog() && !TryMerge())
        {
            TryFell();
        }
        hand.Wait(0.6f);
    }

    private bool TryFill()
    {
        foreach (var outline in Board.All.Where(static tile => tile is { OutlineDef: not null, CanFill: true, IsHidden: false }))
        {
            if (Array.Find(Things, item => item.ItemDef == outline.OutlineDef) is { } item)
            {
                Drag(item, Board.GetMetaTile(outline.X, outline.Y, item.W, item.H)!);
                return true;
            }
        }
        return false;
    }

    private bool TryLiftFog()
    {
        if (StageFogMgr.Instance.CanShowUnlockUIFogAreas.FirstOrDefault(static area => area.Sign != null && area.FitsUnlockCondition()) is not { } area)
        {
            return false;
        }
        Look(area.UIFogUnlockSignPos!.Value);
        hand.TapAt(Camera.Main.WorldToScreen(area.UIFogUnlockSignPos.Value.ToVector2() + new Vector2(0, 1)));
        return true;
    }

    // Brings a third one beside two that touch, or a second one beside the first.
    private bool TryMerge()
    {
        var wanted = Board.All.Where(static tile => tile.CanFill).Select(static tile => tile.FillDef).ToHashSet();
        foreach (var kind in Things.GroupBy(static item => item.ItemDef).Where(kind => kind.Key.Mergable && kind.Count() >= 3 && !wanted.Contains(kind.Key))
            .OrderBy(static kind => kind.Key.Level))
        {
            StageItemCtrl[] all = [.. kind];
            foreach (var item in all)
            {
                var places = Free(item).Select(place => (Place: place, Count: Touching(place, all, item))).OrderByDescending(static each => each.Count);
                var best = places.FirstOrDefault();
                if (best.Count >= 2 || best.Count == 1 && Touching(item.MetaTile!, all, item) == 0)
                {
                    Drag(item, best.Place);
                    return true;
                }
            }
        }
        return false;
    }

    private bool TryFell()
    {
        var tree = Board.All.Select(static tile => tile.TreeCtrl).FirstOrDefault(static tree => tree?.Entity is { Available: true });
        if (tree == null)
        {
            return false;
        }
        StageElves.ClickTryAssignedElfGoWork((StageTreeItemEntity)tree.Entity!);
        hand.Wait(3);
        return true;
    }

    private static IEnumerable<MetaTile> Free(StageItemCtrl item) => Board.EmptyLivingTiles
        .Select(tile => Board.GetMetaTile(tile.X, tile.Y, item.W, item.H)).OfType<MetaTile>()
        .Where(place => place.Tiles.All(tile => tile.IsFree && tile.IsLiving));

    // How many of a kind hang together there.
    private static int Touching(MetaTile place, StageItemCtrl[] all, StageItemCtrl self)
    {
        HashSet<StageItemCtrl> found = [];
        Queue<MetaTile> next = new([place]);
        while (next.TryDequeue(out var at))
        {
            foreach (var other in all.Where(other => other != self && !found.Contains(other) && Beside(at, other.MetaTile!)))
            {
                found.Add(other);
                next.Enqueue(other.MetaTile!);
            }
        }
        return found.Count;
    }

    private static bool Beside(MetaTile a, MetaTile b) => a.Tiles.Any(tile => b.Tiles.Any(other => Math.Abs(tile.X - other.X) + Math.Abs(tile.Y - other.Y) == 1));

    private void Drag(StageItemCtrl item, MetaTile to)
    {
        Look((item.MetaTile!.Center + to.Center) / 2);
        hand.Drag(ToScreen(item.MetaTile.Tiles.First()), ToScreen(to.Tiles.First()), 0.2f);
    }

    private void Look(Vector3 place)
    {
        GameEntry.CameraManager.UpdateMainCameraOrthographicSize(20);
        GameEntry.CameraManager.SetCamera(place.ToVector2());
        hand.Wait(0.1f);
    }

    private static Vector2 ToScreen(BoardTile tile) => Camera.Main.WorldToScreen(tile.Pos.ToVector2());

    private static string Describe() => $"Stars {StageFogMgr.Instance.GetCurStar}/{StageFogMgr.Instance.GetMaxStar}\n{string.Join('\n', Things.Select(static item => item.ToString()))}\nWanted: "
        + string.Join(", ", Board.All.Where(static tile => tile is { OutlineDef: not null, CanFill: true }).Select(static tile => $"{tile.OutlineDef!.ID} at {tile.X},{tile.Y} {(tile.IsHidden ? "hidden" : "")}"));
}
