/*
 * Plays stages by hand and checks what the managers hold afterwards. Each test shapes its player
 * in the callback of EnterAfter, waits for the game to catch up, and then acts through Hand or
 * asks a manager directly. StagePlayer is the driver for a board: WaitForBoard has to come first,
 * Move takes one helpful step and waits until it has settled, and Win repeats Move until the
 * congratulation form is open. It remembers nothing between moves but reads tiles, items and fog
 * anew.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Stages, played by hand from the door to the reward.</summary>
public sealed class StagesTest : PlayTest
{
    private const int c_Petalpip = 100501;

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
        // Read only now instead of counting from the 1 ticket of the setup, so that whatever came
        // in on the way doesn't matter. Once the board stands, exactly 2 fewer must be left.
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

    [Fact]
    public void A_key_that_is_used_goes_into_the_door()
    {
        const int key = 350102;
        EnterAfter(static player =>
        {
            player.Data.Level = 18;
            // An empty island leaves (-14, 12) free for the key, and the taps there can meet
            // nothing else. The items are copied to an array because Remove changes the collection
            // that is walked through.
            player.Data.Elfs.Clear();
            foreach (var item in player.Island.Items.ToArray())
            {
                player.Island.Remove(item);
            }
            player.Island.Create(key, new CommonMap.COORD { X = -14, Y = 12 });
        });
        Hand.WaitFor("the way to the door", static () => Hand.Find("StageUnlockEnter") is { ActiveSelf: true });
        Hand.TapAt(At(-14, 12));
        Hand.TapAt(At(-14, 12));
        Hand.WaitFor("its reward", static () => GameEntry.UI.HasUIForm(UIFormId.RewardInfoForm));
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        Hand.WaitFor("the door", static () => GameEntry.UI.HasUIForm(UIFormId.GameLevelUnlockForm));
        Assert.True(StageChapterMgr.Instance.isGetUnlockItem(key));
        Assert.Null(On(-14, 12));
        Hand.WaitFor("the key in its keyhole", () => MapMgr.Instance.GetEntrance(GameFunctionType.Stage)?.Node.Find($"AnimTarget/Keys/{key}") != null);
        Assert.Empty(Errors);
    }

    /// <summary>The largest one, with everything that the others have.</summary>
    [Fact]
    public void The_last_stage_can_be_won()
    {
        EnterStage(301).Win();
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_stage_goes_on_where_the_player_left_it_also_after_the_program_was_killed()
    {
        var game = EnterStage(102);
        for (int i = 0; i < 8; i++)
        {
            game.Move();
        }
        // Everything has come down.
        Hand.Wait(1);
        // Taken before the way back, which empties the item dictionary. Describe sorts the items,
        // so the order in which they are loaded after the restart can't make the two texts differ.
        string board = StagePlayer.Describe();
        StageMapMgr.BackMergeMap();
        Hand.WaitForIsland();
        Assert.Empty(StageItemMgr.Instance.ItemDic);
        EnterAfterKill();
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        Assert.True(StageElves.HaveStageElf);
        // No elves are named this time: those of the first visit still belong to the stage, as the
        // check above shows.
        StageChapterMgr.Instance.C_STAGE_MAP(102);
        new StagePlayer(Hand).WaitForBoard();
        Assert.Equal(board, StagePlayer.Describe());
        Assert.Empty(Errors);
    }

    /// <summary>All stages before it are won, and as many elves come along as may.</summary>
    private StagePlayer EnterStage(int stage)
    {
        EnterAfter(player =>
        {
            player.Data.Level = 18;
            var data = player.Of<StagesData>();
            data.IsOpen = true;
            // Ids are compared as numbers: for stage 102, stage 101 counts as won and 102 itself
            // stays open.
            data.Won.AddRange(World.Tables.DTStageList.DataList.Select(static row => row.ID).Where(id => id < stage));
            player.Data.Amounts[(int)CurrencyType.StageTicket] = 4;
            Elves.Add(player, c_Petalpip, new CommonMap.RESOURCE());
        });
        Hand.WaitFor("how far the player is", static () => StageChapterMgr.Instance.IsUnlocked);
        var row = GameEntry.ConfigTable.Tables.DTStageList[stage];
        StageChapterMgr.Instance.C_STAGE_MAP(stage, ElfMgr.Instance.AllElfDic.Keys.Take(row.ElfCount).ToArray());
        var game = new StagePlayer(Hand);
        game.WaitForBoard();
        return game;
    }
}

/// <summary>Somebody who plays a stage by hand: fills outlines, lifts fog, merges whatever there are three of, and sends elves to trees.</summary>
internal sealed class StagePlayer(Hand hand)
{
    /// <summary>
    /// Win gives up after 1200 moves in all, or after 20 in a row that found nothing to do.
    /// </summary>
    private const int c_MostMoves = 1200, c_Patience = 20;
    private const float c_Reach = 26;

    private static StageTileMgr Board => StageTileMgr.Instance;

    /// <summary>
    /// Leaves out what is merging, has no usable entity yet or stands on no tile. The methods below
    /// rely on that when they use MetaTile without a check.
    /// </summary>
    private static StageItemCtrl[] Things =>
        [.. StageItemMgr.Instance.ItemDic.Values.Where(static item => item is { IsMerging: false, Entity.AvailableForGeneralUse: true, MetaTile: not null })];

    public void WaitForBoard()
    {
        hand.WaitFor("the stage", static () => GameEntry.UI.GetUIForm(UIFormId.StageMainForm) != null && StageMapMgr.Instance.MapDataLoadComplete);
        hand.Wait(2);
    }

    public void Win()
    {
        int idle = 0;
        // An idle move isn't the end, since its waits give the game time to bring something new; a
        // successful one sets the count back to 0. Both forms are closed each round because they
        // can open in the middle of play.
        for (int i = 0; i < c_MostMoves && idle < c_Patience && !GameEntry.UI.HasUIForm(UIFormId.LevelCongratulationWinForm); i++)
        {
            GameEntry.UI.CloseUIForm(UIFormId.PlotStoryForm);
            GameEntry.UI.CloseUIForm(UIFormId.LevelCongratulationReceiveForm);
            idle = Move() ? 0 : idle + 1;
        }
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.LevelCongratulationWinForm), Describe());
    }

    /// <summary>Does the next thing that helps, if there is one.</summary>
    public bool Move()
    {
        // The chain stops at the first success, so one call does one thing at most. Trees get
        // their turn only when there is nothing to fill, uncover or merge.
        bool hasMoved = TryFill() || TryLiftFog() || TryMerge() || TryFell();
        hand.Wait(0.1f);
        // The next move decides by what the managers hold, so no request may be open, no merge
        // running and no item without its entity.
        hand.WaitFor("all answers", static () => !Request.AreAsked && StageItemMgr.Instance.ItemDic.Values.All(static item => !item.IsMerging && item.Entity != null));
        hand.Wait(0.2f);
        return hasMoved;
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
        // The camera has to move first, because the screen position that is tapped depends on it.
        Look(area.UIFogUnlockSignPos!.Value);
        hand.TapAt(Camera.Main.WorldToScreen(area.UIFogUnlockSignPos.Value.ToVector2() + new Vector2(0, 1)));
        return true;
    }

    // Brings a third one beside two that touch, or a second one beside the first.
    private bool TryMerge()
    {
        // Kinds that a tile still asks for, hidden ones included, are kept out of merges;
        // otherwise they could be used up before TryFill brings them there.
        var wanted = Board.All.Where(static tile => tile.CanFill).Select(static tile => tile.FillDef).ToHashSet();
        foreach (var kind in Things.GroupBy(static item => item.ItemDef).Where(kind => kind.Key.Mergable && kind.Count() >= 3 && !wanted.Contains(kind.Key))
            .OrderBy(static kind => kind.Key.Level))
        {
            StageItemCtrl[] all = [.. kind];
            foreach (var item in all)
            {
                var places = Free(item).Select(place => (Place: place, Count: Touching(place, all, item))).OrderByDescending(static each => each.Count);
                var best = places.FirstOrDefault();
                // With A, B and C apart, A touches nothing and goes beside B (count 1). Next time
                // A and B already touch and stay, while C finds a place with count 2 and completes
                // the three. Without the second half of the condition, A would be carried around B
                // again and again. If there is no free place, best is the default with count 0 and
                // nothing is dragged.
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
        // All is also true for an empty dictionary, so without elves no tree is tried.
        if (tree == null || ElfMgr.Instance.AllElfDic.Values.All(static elf => elf.ElfWorkCapacityLeft == 0))
        {
            return false;
        }
        StageElves.ClickTryAssignedElfGoWork((StageTreeItemEntity)tree.Entity!);
        hand.Wait(3);
        return true;
    }

    /// <summary>
    /// An empty tile vouches only for itself, so each tile under a larger item is checked too.
    /// OfType drops the nulls where no such place exists.
    /// </summary>
    private static IEnumerable<MetaTile> Free(StageItemCtrl item) => Board.EmptyLivingTiles
        .Select(tile => Board.GetMetaTile(tile.X, tile.Y, item.W, item.H)).OfType<MetaTile>()
        .Where(place => place.Tiles.All(tile => tile.IsFree && tile.IsLiving));

    // How many of a kind hang together there.
    private static int Touching(MetaTile place, StageItemCtrl[] all, StageItemCtrl self)
    {
        // Spreads from the place to its neighbours and on to theirs: if the place touches A, A
        // touches B and C stands apart, the result is 2. The dragged item is left out because it
        // won't stand where it was, and found keeps an item from being counted twice.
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

    /// <summary>
    /// Only tiles that share a side count: (3,4) and (4,4) differ by 1, but (3,4) and (4,5) by 2.
    /// </summary>
    private static bool Beside(MetaTile a, MetaTile b) => a.Tiles.Any(tile => b.Tiles.Any(other => Math.Abs(tile.X - other.X) + Math.Abs(tile.Y - other.Y) == 1));

    // What is too far for one screen goes half of the way first.
    private void Drag(StageItemCtrl item, MetaTile to)
    {
        // For centres 40 apart the item goes to the free place nearest to the middle, and a later
        // move takes it on from there. If nothing is free, MinBy gives null and the whole way is
        // tried at once.
        if (Vector3.Distance(item.MetaTile!.Center, to.Center) > c_Reach)
        {
            var middle = (item.MetaTile.Center + to.Center) / 2;
            to = Free(item).MinBy(place => Vector3.Distance(place.Center, middle)) ?? to;
        }
        // Centred between both ends, so that neither lies further from the middle of the screen
        // than the other.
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

    /// <summary>What stands where, and what is still to do.</summary>
    public static string Describe() => $"Stars {StageFogMgr.Instance.GetCurStar}/{StageFogMgr.Instance.GetMaxStar}\n{string.Join('\n', Things.Select(static item => item.ToString()).Order(StringComparer.Ordinal))}\nWanted: "
        + string.Join(", ", Board.All.Where(static tile => tile is { OutlineDef: not null, CanFill: true }).Select(static tile => $"{tile.OutlineDef!.ID} at {tile.X},{tile.Y} {(tile.IsHidden ? "hidden" : "")}"));
}
