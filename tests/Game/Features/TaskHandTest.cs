/*
 * Plays the island and checks the hand that a task's "Go" brings up: which thing it points at,
 * where the drag it shows ends, and when it goes away. A test lays out things and sets the level,
 * starts a task with Go or straight through TaskJump, and then reads Pointed, the item whose
 * entity says it is pointed at. Follow carries out the drags that are shown until a coin of the
 * next kind exists, and Buy does the like for the hand in the market. The game's state lives in
 * shared singletons, so the island has to be entered before they are read. Hands and answers come
 * some frames later, so the steps wait before they check.
 */
using System.Numerics;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>Whoever does nothing but what "Go" shows gets on.</summary>
public sealed class TaskHandTest : PlayTest
{
    private const int c_Stone = 210401;
    private const int c_MergeAny = 250001;
    /// <summary>
    /// Where a test has to know how many things are wanted, this ID stands for five and c_MergeAny
    /// for three.
    /// </summary>
    private const int c_MergeFive = 250009;
    private const int c_BuyEggs = 250006;
    private const int c_Build = 250004;
    private const int c_Jug = 251020;
    private const int c_Strength = 250318;

    // It doesn't merge.
    private static int Treasure =>
        GameEntry.ConfigTable.Tables.DTItemDef.DataList.First(static row => row is { KeyChain: ThingId.Coin / 100, Mergable: false }).ID;

    /// <summary>
    /// SingleOrDefault throws when two items are pointed at, so reading this also checks that there
    /// is at most one hand. It is null while no item is pointed at; items without an entity are
    /// passed over.
    /// </summary>
    private static ItemCtrl? Pointed =>
        ItemMgr.Instance.ItemDic.Values.SingleOrDefault(static item => item.Entity?.AsMergeItem is { IsPointedAt: true });

    /// <summary>
    /// Throws unless exactly one guide is pointing, so read it only after Pointed has been waited
    /// for.
    /// </summary>
    private static Node Goal =>
        (
            (WorldCanvas)GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Single(static guide => guide.IsPointing).Node
        ).Content.Children.Single(static part => part.Name == "Goal");

    /// <summary>On a full island, where each thing has to change places with another.</summary>
    /// <param name="task">Asks for three or five.</param>
    /// <param name="together">So many of them lie in a row already, the others far away.</param>
    [Theory]
    [InlineData(c_MergeAny, 0)]
    [InlineData(c_MergeAny, 2)]
    [InlineData(c_MergeAny, 3)]
    [InlineData(c_MergeFive, 0)]
    [InlineData(c_MergeFive, 2)]
    [InlineData(c_MergeFive, 3)]
    [InlineData(c_MergeFive, 5)]
    public void The_hand_carries_until_they_merge(int task, int together)
    {
        // Also sets how far apart the coins lie below: those outside the row get the index i *
        // (land.Length - 1) / (count - 1) in the sorted land. With three coins and none together,
        // that is the first tile, the middle one and the last; with two together, only the third
        // coin is spread, onto the last tile.
        int count = task == c_MergeFive ? 5 : 3;
        EnterIsland();
        (int X, int Y)[] land = [.. TileMgr.Instance.LivingTiles.Select(static tile => (tile.X, tile.Y)).Order()];
        // The row starts at (-15, 13) and grows to the right. The set makes the lookup for each
        // tile cheap, but two equal places would become one coin, so the row must not meet the
        // spread tiles.
        var coins = Enumerable
            .Range(0, count)
            .Select(i => i < together ? (-15 + i, 13) : land[i * (land.Length - 1) / (count - 1)])
            .ToHashSet();
        // Every living tile gets either a coin or a treasure. As treasures don't merge, whatever
        // merges here is coins, and no tile is free to put a coin down without a swap.
        EnterWith(5, land.Select(at => (coins.Contains(at) ? ThingId.Coin : Treasure, at.X, at.Y)));
        Go(task);
        Follow(count);
        Assert.Equal(0, ItemMgr.Instance.GetItemCount(ThingId.Coin));
        // Five coins merge into two of the next kind, three into one. Together with the zero
        // above, this shows that no coin was left over.
        Assert.Equal(count == 5 ? 2 : 1, ItemMgr.Instance.GetItemCount(ThingId.Coin + 1));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Coins are laid around one that lies on grey land, and the hand must still lead to a merge of
    /// five, not to a smaller one that the grey coin would make possible.
    /// </summary>
    [Fact]
    public void Equal_things_on_grey_land_join_no_merge_too_early()
    {
        EnterIsland();
        // This first entry serves to find a grey coin whose first tile is not hidden. Its place is
        // used to choose the tiles before the island is entered again.
        var grey = ItemMgr
            .Instance.GetItems(ThingId.Coin)!
            .First(static coin => coin is { Info.Dead: true, MetaTile.Tiles: [{ IsHidden: false }, ..] });
        // Around it, but none beside another.
        (int X, int Y)[] coins =
        [
            .. TileMgr
                .Instance.LivingTiles.Select(static tile => (tile.X, tile.Y))
                .Where(static at => (at.X + at.Y) % 2 == 0)
                .OrderBy(at => Math.Abs(at.X - grey.X) + Math.Abs(at.Y - grey.Y))
                .Take(5),
        ];
        EnterIslandAfter(player =>
        {
            player.Data.Level = 5;
            // Things with another location stay. The copy made by ToArray lets Remove change the
            // island's items while the loop runs.
            foreach (var item in player.Island.Items.Where(static item => item.Location == ItemLocation.OnLand).ToArray())
            {
                player.Island.Remove(item);
            }

            // These tiles have an even sum of X and Y, so two of them can't share an edge: (-14,
            // 12) has -2 and is taken, its neighbour (-13, 12) has -1 and is not.
            foreach (var (x, y) in coins)
            {
                player.Island.Create(ThingId.Coin, new CommonMap.COORD { X = x, Y = y });
            }
        });
        Go(c_MergeFive);
        Follow(5);
        // Follow stops at the first coin of the next kind. A merge of three would have left one,
        // so two or more show that five went in together.
        Assert.True(ItemMgr.Instance.GetItemCount(ThingId.Coin + 1) > 1, "Fewer than five have merged.");
    }

    [Theory]
    [InlineData(c_MergeAny, 3)]
    [InlineData(c_MergeFive, 5)]
    public void Nothing_is_pushed_aside_while_there_is_free_land(int task, int count)
    {
        EnterIsland();
        (int X, int Y)[] others = [(-15, 13), (-14, 13), (-12, 13), (-11, 13)];
        (int X, int Y)[] coins = [(-16, 13), (-13, 13), (-10, 13), (-15, 10), (-11, 16)];
        // Three coins lie at -16, -13 and -10 in row 13, and the treasures fill the gaps beside
        // the middle one. The obvious places next to it are therefore taken, while there is free
        // land around.
        EnterWith(
            5,
            [.. coins.Take(count).Select(static at => (ThingId.Coin, at.X, at.Y)), .. others.Select(static at => (Treasure, at.X, at.Y))]
        );
        Go(task);
        Hand.WaitFor("the hand", static () => Pointed is { Info.DefId: ThingId.Coin });
        // HandDragOffset is relative to the carried item, so the end of the drag is its tile's
        // position plus the offset. Being floats, the positions are compared with a margin of 0.1.
        var to = GameUtility.GetTileV2PosByCoord(Pointed!.X, Pointed.Y) + Pointed.Entity!.AsMergeItem!.HandDragOffset;
        Assert.DoesNotContain(others, at => Vector2.Distance(GameUtility.GetTileV2PosByCoord(at.X, at.Y), to) < 0.1f);
    }

    [Fact]
    public void No_hand_points_on_to_what_is_done()
    {
        EnterWith(5, [(ThingId.Coin, -14, 13), (ThingId.Coin, -12, 13), (ThingId.Coin, -11, 13)]);
        Go(c_MergeAny);
        Hand.WaitFor("the hand", static () => Pointed != null);
        // Sets the count to the three that the task asks for without any merge. The coins could
        // still be merged, so the hand can go away only because of the count.
        MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)!.UpdateInfo(3);
        Hand.Wait(0.2f);
        Assert.Null(Pointed);
    }

    /// <param name="goal">The count that is asked for, if not that of the task's row.</param>
    /// <param name="counted">Whose count the server tells.</param>
    [Theory]
    [InlineData(null, null, TaskOwner.DailyTask, 0, true)]
    [InlineData(null, null, TaskOwner.DailyTask, -1, false)]
    [InlineData(TaskOwner.LimitTask, null, TaskOwner.SevenDaysTaskActivity, 0, false)]
    [InlineData(TaskOwner.SocialClub, 9999, TaskOwner.SocialClub, 0, false)]
    public void The_hand_of_any_task_ends_with_its_count(TaskOwner? owner, int? goal, TaskOwner counted, int more, bool ends)
    {
        // The gap between -14 and -12 leaves one coin to be carried, so there is something for the
        // hand to show.
        EnterWith(5, [(ThingId.Coin, -14, 13), (ThingId.Coin, -12, 13), (ThingId.Coin, -11, 13)]);
        var task = GameEntry.ConfigTable.Tables.DTTaskDef[c_MergeAny];
        GameTaskMgr.Instance.TaskJump(task, owner, goal);
        Hand.WaitFor("the hand", static () => Pointed != null);
        // The count comes in as a message of the server would, as bytes through the dispatcher. A
        // task started without an owner has to heed the count of the daily tasks; a count for
        // another owner must leave the hand alone, and so must one below a goal given to TaskJump,
        // such as 9999.
        SocketDispatcher.Instance.Dispatch(
            Vantry.Protocol.ProtoDef.TASK_COMPLETED_COUNT_PACKAGE,
            new GameExpand.S_TASK_COMPLETED_COUNT_PACKAGE
            {
                List =
                {
                    new GameExpand.S_TASK_COMPLETED_COUNT
                    {
                        Type = (int)counted,
                        TaskId = task.ID,
                        Count = task.TaskCondition!.C + more,
                    },
                },
            }.ToByteArray()
        );
        Hand.Wait(0.2f);
        Assert.Equal(ends, Pointed == null);
    }

    /// <summary>
    /// With three coins, the loss of one leaves too few, and the hand must go. With four, three are
    /// left, and the hand must find another way.
    /// </summary>
    [Theory]
    [InlineData(3)]
    [InlineData(4)]
    public void No_hand_points_on_to_what_somebody_has_used(int coins)
    {
        EnterWith(5, Enumerable.Range(0, coins).Select(static i => (ThingId.Coin, -16 + 2 * i, 13)));
        Go(c_MergeAny);
        Hand.WaitFor("the hand", static () => Pointed != null);
        // Both the item and its offset are kept, because the new way may start at the same coin
        // and differ just in where it leads.
        var carried = Pointed!;
        var way = Pointed!.Entity!.AsMergeItem!.HandDragOffset;
        // The hand may stay for long.
        Hand.Wait(25);
        // Takes away the coin nearest to the end of the drag, which is the one the hand leads to.
        // The carried coin is left out of the search, as it could be the nearest itself when the
        // way is short.
        ItemMgr.Instance.RemoveItem(
            ItemMgr
                .Instance.ItemDic.Values.Where(item => item != carried)
                .MinBy(item => Vector2.Distance(item.Entity!.Node.Position.ToVector2(), carried.Entity!.Node.Position.ToVector2() + way)),
            default,
            isRelease: true
        );
        Hand.WaitFor(
            coins == 3 ? "no hand" : "another way",
            () => coins == 3 ? Pointed == null : Pointed is { } next && (next, next.Entity!.AsMergeItem!.HandDragOffset) != (carried, way)
        );
    }

    /// <summary>
    /// Here the carried coin goes, not the one it is led to. The wait is for no guide at all, since
    /// those of the two coins left over have to vanish along with the hand.
    /// </summary>
    [Fact]
    public void Too_few_things_dont_glow_on_when_the_carried_one_is_gone()
    {
        EnterWith(5, [(ThingId.Coin, -14, 13), (ThingId.Coin, -12, 13), (ThingId.Coin, -11, 13)]);
        Go(c_MergeAny);
        Hand.WaitFor("the hand", static () => Pointed != null);
        ItemMgr.Instance.RemoveItem(Pointed!, default, isRelease: true);
        Hand.WaitFor("no glow", static () => !GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Any());
    }

    [Fact]
    public void The_market_points_at_what_the_task_wants_until_it_has_that()
    {
        EnterIslandAfter(static player => player.Data.Level = 8);
        Go(c_BuyEggs);
        // Buy itself checks that the hand is on this ware, so each call is also a test of where
        // the hand points.
        Buy("Petalpip Egg");
        // Two are wanted.
        Assert.NotNull(Hand.Find(nameof(PointingHand)));
        Buy("Petalpip Egg");
        Hand.WaitFor("no hand", static () => Hand.Find(nameof(PointingHand)) == null);
        GameEntry.UI.CloseUIForm(UIFormId.StoreForm);

        Go(c_Build);
        Buy("Mushroom Nook");
        Assert.Null(Hand.Find(nameof(PointingHand)));
        GameEntry.UI.CloseUIForm(UIFormId.StoreForm);
        // Its plot lies there already: now an elf is what it takes.
        Hand.Wait(1);
        Hand.Tap("m_Bottom_MainTaskButton_Jump");
        // The plot is an item on the island, so the same Pointed finds it; the type of its entity
        // tells it from other things.
        Hand.WaitFor("the plot", static () => Pointed?.Entity is ConstructionSiteEntity);
        Assert.Empty(Errors);
    }

    /// <summary>Who has sold what a task is made of finds it in the market.</summary>
    [Fact]
    public void What_was_given_away_can_be_had_again()
    {
        EnterWith(10, [(ThingId.Coin, -14, 13), (c_Stone, -12, 13)]);
        Go(c_Jug);
        // The hand is a child of the ware it points at, so the first text of its parent is the
        // name of that ware.
        Assert.Equal("Damp Stone", Hand.WaitForNode(nameof(PointingHand)).Parent!.GetInChildren<Text>()!.Value);
    }

    [Fact]
    public void An_empty_bucket_that_will_bring_what_is_needed_is_pointed_at()
    {
        const int makeClerk = 250022;
        EnterIslandWith([(ThingId.Shell, -14, 13), (ThingId.SandBucket, -11, 13)]);
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 5;
            var bucket = player.Island.Items.First(static item => item.ConfigId == ThingId.SandBucket);
            // No click is left, and the last one is stamped with the server's present time, so the
            // bucket is still empty when "Go" is tapped.
            bucket.CanClickCount = 0;
            bucket.LastClickTime = (uint)Vantry.Server.World.Now;
        });
        Go(makeClerk);
        Hand.WaitFor("what it says", () => VisibleSpeech().Contains(Texts.Get("TaskTip/Patience")));
        // The player is to wait for the bucket, not to be sent to the form that tells where to get
        // things.
        Assert.False(GameEntry.UI.HasUIForm(UIFormId.ItemAccessForm));
    }

    [Fact]
    public void Go_of_a_daily_task_leads_until_it_is_done_and_again_when_it_is_asked_for()
    {
        EnterIsland();
        (int X, int Y)[] land = [.. TileMgr.Instance.LivingTiles.Select(static tile => (tile.X, tile.Y)).Order()];
        // Six coins are spread evenly over the sorted land, enough for two merges of three: one to
        // finish the task and one that could wrongly be shown afterwards.
        EnterWith(5, Enumerable.Range(0, 6).Select(i => land[i * (land.Length - 1) / 5]).Select(static at => (ThingId.Coin, at.X, at.Y)));
        int task = 0;
        // Picks a daily task for merging that names no kind of thing, so coins count, and leaves
        // it one short of its goal. One merge then finishes it. GoForIt reads the ID stored here
        // and must not be called earlier.
        ActOnServer(player =>
        {
            var open = player
                .Get<Vantry.Server.DailyTasksData>()
                .Tasks.First(static each =>
                    Vantry.Server.Tasks.RowOf(each.TaskId)!.TaskCondition is { Condition: Condition.Match, A: null or 0 }
                );
            task = open.TaskId;
            open.Count = Vantry.Server.Tasks.GoalOf(task) - 1;
        });
        GoForIt();
        Follow(3);
        Hand.Wait(3);
        // Three others could merge, too.
        Assert.Equal((null, 3), (Pointed, ItemMgr.Instance.GetItemCount(ThingId.Coin)));
        GoForIt();
        Hand.WaitFor("the hand", static () => Pointed != null);
        // Leaving the island and coming back has to end the hand, although the three coins are
        // still there. Asking again must bring it back.
        Hand.GoTo(Map.Cloudrow);
        Hand.GoTo(Map.Island);
        Hand.CloseForms();
        Hand.Wait(2);
        Assert.Null(Pointed);
        GoForIt();
        Hand.WaitFor("the hand", static () => Pointed != null);
        Assert.Empty(Errors);

        void GoForIt() => GameTaskMgr.Instance.TaskJump(GameEntry.ConfigTable.Tables.DTTaskDef[task], TaskOwner.DailyTask);
    }

    [Fact]
    public void The_hand_of_a_task_for_strength_ends_when_it_is_reached()
    {
        EnterWith(5, [(ThingId.PetalpipEgg, -14, 13), (ThingId.PetalpipEgg, -12, 13), (ThingId.PetalpipEgg, -11, 13)]);
        var task = GameEntry.ConfigTable.Tables.DTTaskDef[c_Strength];
        GameTaskMgr.Instance.TaskJump(task);
        Hand.WaitFor("the hand", static () => Pointed != null);
        // Gives as much strength as the whole goal, so the task is reached whatever the player had
        // before. No egg is merged.
        Hand.Give((int)CurrencyType.Power, task.TaskCondition!.C);
        Hand.WaitFor("no hand", static () => Pointed == null);
    }

    /// <summary>
    /// Enters twice: the things are laid out first, and the level is set on the server's data for
    /// the second entry, which keeps the things.
    /// </summary>
    private void EnterWith(int level, IEnumerable<(int ConfigId, int X, int Y)> things)
    {
        EnterIslandWith(things);
        EnterIslandAfter(player => player.Data.Level = level);
    }

    // Does what the hand shows until something has merged. No item has to be carried twice for that.
    private void Follow(int count)
    {
        Hand.WaitFor("the hand", static () => Pointed != null);
        // At most as many drags as there are coins to merge. It ends early once a coin of the next
        // kind exists; with three in a row already, the first drag may do.
        for (int way = 0; way < count && ItemMgr.Instance.GetItemCount(ThingId.Coin + 1) == 0; way++)
        {
            Hand.WaitFor("the next way", static () => Pointed is { Info.DefId: ThingId.Coin } && !GameEntry.CameraManager.IsLocked);
            Hand.Wait(0.6f);
            Vector2 from = GameUtility.GetTileV2PosByCoord(Pointed!.X, Pointed.Y);
            Vector2 to = from + Pointed.Entity!.AsMergeItem!.HandDragOffset;
            // The node and its place are kept from before the drag. While the coin is held, the
            // goal must stay where the player saw it, or he would chase it.
            var goal = Goal;
            var place = Goal.Position;
            Hand.DragAndHold(Camera.Main.WorldToScreen(from), Camera.Main.WorldToScreen(to));
            Hand.RunFrame();
            Assert.True(Vector3.Distance(place, goal.Position) < 0.1f, $"The goal has moved from {place} to {goal.Position}.");
            // The finger was held down until here so that the goal could be checked in between.
            // The release at the same point drops the coin, and the answers must be in before the
            // next round counts.
            Input.Release(0, Camera.Main.WorldToScreen(to));
            Hand.RunFrame();
            WaitForAnswers();
        }
    }

    private void Go(int task)
    {
        GMManager.Startup();
        GMManager.C_GM_JUMP_CHAPTER_TASK((int)MapType.Merge, task);
        // The jump is answered later. Without this wait, the tap could still start the task that
        // was there before.
        Hand.WaitFor("the task", () => MainTaskMgr.Instance.GetTaskInfo(MapType.Merge)?.TaskDef.ID == task);
        Hand.Tap("m_Bottom_MainTaskButton_Jump");
    }

    // Where the hand points, and what comes of it.
    private void Buy(string name)
    {
        // The shelves are filled anew by each answer.
        WaitForAnswers();
        // The parent of the hand is the ware, so the name is checked on what is pointed at, and
        // the tap goes to that very ware.
        var ware = Hand.WaitForNode(nameof(PointingHand)).Parent!;
        Assert.Contains(ware.Children.OfType<Text>(), text => text.Value == name);
        Hand.TapAt(Hand.ScreenPointOf((UINode)ware));
        Hand.Tap("BtnExchangeBuy");
        Hand.WaitForNode("RewardInfoForm");
        GameEntry.UI.CloseUIForm(UIFormId.RewardInfoForm);
        WaitForAnswers();
    }
}
