/*
 * Plays the furnishing of the home street through taps, drags, key presses and some direct calls
 * to the editor, then compares short texts of what stands where. A test usually begins with
 * EnterStreet, which changes the player's data, finds free land and keeps its corner in m_X, m_Y
 * and the static Corner. Later offsets are counted from that corner, so EnterStreet has to come
 * before TapTile, DragTile, Street or Place are of use. Edit then opens the tools, TakeOut and
 * Press work the tray and the buttons around a thing, and Street and Tray tell the outcome. Where
 * the server's view matters, the test leaves with EnterIsland and returns with GoHome, or calls
 * AssertServerAgrees.
 */
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Cloudrow is furnished by hand: what is kept stands there after a new login, and what isn't never was.</summary>
public sealed class FurnishingTest : PlayTest
{
    /// <summary>
    /// The expected texts begin with these ids, because Place writes ItemDef.ID first. Three cacti
    /// merge into c_Cactus + 1.
    /// </summary>
    private const int c_Cactus = 610101;
    private const int c_Mailbox = 610301;
    /// <summary>
    /// It covers more than one tile: placed at 0,1, it is also chosen by a tap on 1,1. The id after
    /// it, c_Washing + 1, serves as a further kind of thing.
    /// </summary>
    private const int c_Washing = 610501;
    /// <summary>
    /// This house isn't put up by the tests themselves; they look it up on the street that
    /// EnterStreet prepares.
    /// </summary>
    private const int c_Hut = 600001;
    /// <summary>
    /// TapQuickly runs this many frames after each tap. The double tap tests need the gap to stay
    /// short enough for two taps to count as one gesture.
    /// </summary>
    private const int c_FramesBetweenClicks = 12;

    // Free land, some tiles wide and deep.
    private int m_X;
    private int m_Y;

    /// <summary>
    /// Looked up anew at each call and sorted by X, so an index means a place in the row and not a
    /// certain cactus. After the one at 0,2 is dragged to 2,0 beside those at 0 and 1, it is
    /// Cacti[2]. Stored cacti have no MetaTile and are left out.
    /// </summary>
    private static MockItemCtrl[] Cacti =>
        [
            .. (ItemMgr.Instance.GetItems(c_Cactus) ?? [])
                .OfType<MockItemCtrl>()
                .Where(static item => item.MetaTile != null)
                .OrderBy(static item => item.X),
        ];

    /// <summary>
    /// Gives the item id and its offset from Corner, so expected texts don't depend on where the
    /// land was found: a turned cactus three tiles along and one deep is "610101 3,1 turned".
    /// Callers sort these texts, so an item's position in the list follows its text, not its age.
    /// </summary>
    private static string Place(MockItemCtrl item) =>
        $"{item.ItemDef.ID} {item.X - Corner.X},{item.Y - Corner.Y}{(item.IsFlip ? " turned" : "")}";

    /// <summary>
    /// The same corner as m_X and m_Y, kept static because Place and Street are static. EnterStreet
    /// sets both together; if they differed, taps and expected texts would speak of different
    /// tiles.
    /// </summary>
    private static (int X, int Y) Corner { get; set; }

    /// <summary>What stands on the street besides houses.</summary>
    private static string Street =>
        string.Join(
            "; ",
            ItemMgr.Instance.ItemDic.Values.OfType<DecorateItemCtrl>().Where(static item => item.MetaTile != null).Select(Place).Order()
        );

    /// <summary>
    /// One thing is moved and another turned, each confirmed by itself, and the same text must come
    /// out before and after the street is left and entered again.
    /// </summary>
    [Fact]
    public void What_was_moved_and_turned_stands_so_after_a_new_login()
    {
        EnterStreet((c_Cactus, 0, 0), (c_Washing, 0, 1));
        Edit("UI/Furnish/Plots");
        // Only what is in hand is dragged.
        TapTile(0, 0);
        DragTile(0, 0, 3, 1);
        Assert.Equal((m_X + 3, m_Y + 1), (Cacti[0].X, Cacti[0].Y));
        Press("Confirm");
        // The washing stands at 0,1 but reaches this tile too, so the tap takes it in hand.
        TapTile(1, 1);
        Press("Flip");
        Press("Confirm");
        const string moved = "610101 3,1; 610501 0,1 turned";
        Hand.WaitFor("the new street", static () => Street == moved);
        // In a wide window the counter lies over the land beside the tools, too.
        Screen.Resize(1920, 1080);
        Hand.Wait(0.2f);
        // Pick finds something of the interface at this point, so in the wide window a press here
        // wouldn't go straight to the land.
        Assert.NotNull(Framework.Get<Pointers>().Pick(Hand.ScreenPointOf("0.02,0.03")));
        Screen.Resize(750, 1334);
        Hand.Wait(0.2f);
        Hand.Tap(Texts.Get("Common/Btn/Back"));
        Hand.WaitFor("the frame", static () => !OperateMgr.Instance.EnabledEditMode);
        // The answers must be in before the street is left, or the check after the return could
        // run ahead of the save.
        WaitForAnswers();
        EnterIsland();
        GoHome();
        Assert.Equal(moved, Street);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Each Escape ends one layer: the first closes the storage tool and leaves edit mode on, the
    /// second leaves edit mode. Neither undoes the mailbox that was put up or the later move of the
    /// cactus.
    /// </summary>
    [Fact]
    public void Whoever_goes_back_closes_one_thing_after_the_other_and_keeps_what_was_put_up()
    {
        EnterStreet([(c_Cactus, 0, 0)], static player => player.Island.Create(c_Mailbox));
        Edit("UI/Furnish/Stores");
        TakeOut(c_Mailbox);
        Hand.Press(Key.Escape);
        Hand.Wait(0.5f);
        Assert.Equal((true, false), (OperateMgr.Instance.EnabledEditMode, OperateMgr.Instance.EnabledStorage));
        // The game chooses where a thing from the tray comes to stand, so its place is read here.
        // The texts are sorted and 610101 comes before 610301, which makes the mailbox the second
        // entry.
        string mailbox = Street.Split("; ")[1];
        // It is still in hand.
        TapTile(0, 0);
        DragTile(0, 0, 3, 1);
        Hand.Press(Key.Escape);
        Hand.WaitFor("the frame", static () => !OperateMgr.Instance.EnabledEditMode);
        Assert.Equal($"610101 3,1; {mailbox}", Street);
        AssertServerAgrees();
    }

    /// <summary>
    /// Something that lies over another thing uses up one Escape to go back where it came from; the
    /// tool stays open until the next press. This is tried with a thing from the tray, one from the
    /// street and a group of two.
    /// </summary>
    [Fact]
    public void Whoever_goes_back_puts_back_first_what_cant_stand_there()
    {
        const string street = "610101 0,0; 610101 0,1; 610501 1,0";
        EnterStreet([(c_Cactus, 0, 0), (c_Cactus, 0, 1), (c_Washing, 1, 0)], static player => player.Island.Create(c_Mailbox));
        Edit("UI/Furnish/Stores");
        TakeOut(c_Mailbox);
        // Right after TakeOut the mover's PreviousObject is the thing that was laid out. Its place
        // was chosen by the game, so the drag below has to start from its own coordinates.
        var mailbox = ((MockItemEntityInteractive)GameEntry.GameEntityMoverManager.PreviousObject!).MockItemOwner.Ctrl;
        DragTile(mailbox.X - m_X, mailbox.Y - m_Y, 0, 0);
        // The mailbox was the single thing in store, so the tray is empty while it is in hand,
        // even though it lies over the cactus at 0,0.
        Assert.Equal("", Tray());
        GoBack();
        Assert.Equal((street, "610301 x1"), (Street, Tray()));
        TapTile(0, 0);
        DragTile(0, 0, 1, 0);
        GoBack();
        // The cactus is back at 0,0 and the storage tool is still on, which shows that this Escape
        // was spent on the putting back alone.
        Assert.Equal((street, true), (Street, OperateMgr.Instance.EnabledStorage));
        GoBack();
        SwitchSeveral();
        TapTile(0, 0);
        TapTile(0, 1);
        // Both cacti move one tile along, to 1,0 and 1,1. The washing stands at 1,0, so the group
        // can't stay there.
        DragTile(0, 0, 1, 0);
        GoBack();
        Assert.Equal(street, Street);
        // A highlight left behind would mean that a member of the group still counts as chosen.
        Assert.Empty(GameEntry.Entity.All.OfType<HighlightEntity>());
        GoBack();
        Assert.False(OperateMgr.Instance.EnabledEditMode);
        AssertServerAgrees();

        void GoBack()
        {
            Hand.Press(Key.Escape);
            Hand.Wait(0.5f);
        }
    }

    /// <summary>
    /// A tall thing is drawn over tiles that aren't its own. Taps and drags on its upper end must
    /// mean the thing when things are taken in hand, but the tile behind it when things are laid
    /// out in rows.
    /// </summary>
    [Fact]
    public void A_thing_is_taken_by_its_head_too_and_another_tap_there_leaves_it_where_it_is()
    {
        EnterStreet([(c_Mailbox, 0, 0)], static player => player.Island.Create(c_Cactus));
        var mailbox = ItemMgr.Instance.GetItems(c_Mailbox)![0].Entity!;
        // Walks up from the mailbox's position in steps of 0.1, from 0.1 to 6, and keeps the last
        // point where its picture is painted: the top of what is seen.
        var head = Enumerable
            .Range(1, 60)
            .Select(step => mailbox.Node.Position.ToVector2() + new System.Numerics.Vector2(0, step * 0.1f))
            .Last(place => Picking.IsPainted(mailbox.AnimComponent.AnimTarget, place));
        // Without this the test would prove nothing, since a hit on the mailbox's own tile would
        // choose it as well.
        Assert.NotEqual((m_X, m_Y), GameUtility.GetCoordByTilePos(head));
        Edit("UI/Furnish/Merge");
        // The first tap takes the mailbox in hand. The second falls on another tile, where a thing
        // in hand would normally go, but it must count as a tap on the mailbox and leave it at
        // 0,0.
        for (int i = 0; i < 2; i++)
        {
            TapHead();
            Assert.True(mailbox.InteractiveComponent!.IsSelectedStatus);
            Assert.Equal("610301 0,0", Street);
        }

        // The way from one tile to its neighbour in world units. Added to the head it gives a drag
        // of exactly one tile, though neither end lies on the mailbox's own tile.
        var aside = GameUtility.GetTileV2PosByCoord(1, 0) - GameUtility.GetTileV2PosByCoord(0, 0);
        Hand.Drag(Camera.Main.WorldToScreen(head), Camera.Main.WorldToScreen(head + aside));
        Hand.Wait(0.5f);
        Assert.Equal("610301 1,0", Street);
        // What is laid out comes where the tap is.
        Press("Close");
        Hand.Tap(Texts.Get("UI/Furnish/InRows"));
        Hand.Wait(0.5f);
        TakeOut(c_Cactus);
        TapHead();
        // The cactus went to the tile under the tapped point, although the mailbox is painted
        // there.
        Assert.Equal(c_Cactus, TileUnder(head)!.Occupant?.ItemDef.ID);
        Assert.Empty(Errors);

        void TapHead()
        {
            Hand.TapAt(Camera.Main.WorldToScreen(head));
            Hand.Wait(0.5f);
        }
    }

    /// <summary>
    /// Merging, storage, paving and choosing several exclude each other, whichever comes first, and
    /// leaving edit mode turns all four off.
    /// </summary>
    [Fact]
    public void One_way_of_furnishing_ends_the_other()
    {
        EnterStreet((c_Cactus, 0, 0));
        Edit("UI/Furnish/Plots");
        var editor = OperateMgr.Instance;
        Action<bool, bool>[] ways =
        [
            editor.SetMergeEnabled,
            editor.SetStorageEnabled,
            editor.SetPavingEnabled,
            editor.SetMultiSelectEnabled,
        ];
        // Goes through all 16 ordered pairs, including a tool followed by itself. The state isn't
        // reset between pairs, so each pair also starts from what the last one left on.
        foreach (var (first, second) in ways.SelectMany(first => ways.Select(second => (first, second))))
        {
            first(arg1: true, arg2: true);
            second(arg1: true, arg2: true);
            Assert.Single(On(), static isOn => isOn);
        }

        // Whoever comes back begins with none.
        foreach (var way in ways)
        {
            // Edit mode is opened and closed once for each tool without events, so the flags must
            // be cleared by the closing itself.
            editor.SetEditModeEnabled(enabled: true, fireEvent: false);
            way(arg1: true, arg2: false);
            editor.SetEditModeEnabled(enabled: false, fireEvent: false);
            Assert.DoesNotContain(expected: true, On());
        }

        Assert.Empty(Errors);

        // A local function, so the flags are read at each call.
        bool[] On() => [editor.EnabledMerge, editor.EnabledStorage, editor.EnabledPaving, editor.EnabledMultiSelect];
    }

    /// <summary>
    /// Follows one cactus through being chosen, moved, refused, given up, put away and taken out
    /// again. Entity counts show that marks and buttons come and go with it.
    /// </summary>
    [Fact]
    public void What_is_in_hand_shows_itself_and_is_put_down_only_where_there_is_room()
    {
        const string street = "610101 0,0; 610301 1,0";
        EnterStreet((c_Cactus, 0, 0), (c_Mailbox, 1, 0));
        Edit("UI/Furnish/Plots");
        // Counted here because houses and other things of the street may have foundations too; the
        // checks below compare with this number.
        int plots = Count<FoundationEntity>();
        Assert.Equal((0, 0), (Count<HighlightEntity>(), Count<UIMockItemEditEntity>()));
        TapTile(0, 0);
        // The chosen thing trades its foundation for a highlight and gets the set of buttons: one
        // fewer, one more, one more.
        Assert.Equal((plots - 1, 1, 1), (Count<FoundationEntity>(), Count<HighlightEntity>(), Count<UIMockItemEditEntity>()));
        // It goes where the player taps.
        TapTile(3, 1);
        Assert.Equal((m_X + 3, m_Y + 1), (Cacti[0].X, Cacti[0].Y));
        // The mailbox stands at 1,0, so Confirm is refused below and the cactus stays in hand with
        // its buttons.
        DragTile(3, 1, 1, 0);
        Press("Confirm");
        Hand.WaitForNode(Texts.Get("Error/600001"));
        Assert.Equal((plots - 1, 1), (Count<FoundationEntity>(), Count<UIMockItemEditEntity>()));
        Press("Close");
        // Close returns the cactus to 0,0 and not to 3,1, because the stop at 3,1 was never
        // confirmed.
        Assert.Equal((street, plots, 0, 0), (Street, Count<FoundationEntity>(), Count<HighlightEntity>(), Count<UIMockItemEditEntity>()));
        TapTile(0, 0);
        Press("Storage");
        // The button both stores the thing and opens the storage tool, so that TakeOut finds a
        // tray right away.
        Assert.Equal(("610301 1,0", true), (Street, OperateMgr.Instance.EnabledStorage));
        TakeOut(c_Cactus);
        // What has just come from there needn't go back.
        Assert.False(EditButton("Storage")!.ActiveSelf);
        Press("Confirm");
        TapTile(1, 0);
        Assert.True(EditButton("Storage")!.ActiveSelf);
        Assert.Empty(Errors);

        static int Count<T>() => GameEntry.Entity.All.OfType<T>().Count();
    }

    /// <summary>
    /// The tray draws on two sources, the island and the bag. The test checks what each tab shows,
    /// that giving up returns a thing to its own source, and that keeping changes both counts.
    /// </summary>
    [Fact]
    public void Things_come_from_the_island_and_the_bag_and_go_back_there()
    {
        EnterStreet(
            [(c_Cactus, 0, 0)],
            static player =>
            {
                player.Island.Create(c_Mailbox);
                player.Island.Create(c_Washing + 1);
                // Creating it on the street is the way to get an item to pack. It is then removed
                // as the last of the street's items, so that it exists in the bag alone.
                Bag.Pack(player, player.Street.Create(c_Washing));
                player.Street.Remove(player.Street.Items[^1]);
            }
        );
        var bag = BackpackMgr.Instance;
        // Free tiles on the island. Taking a thing from there raises the number by one, putting
        // one back lowers it, so it shows where a thing went.
        int free = TileMgr.Instance.MergeEmptyLivingTileCount;
        int comfort = UserDataManager.Instance.GetComfort();
        Edit("UI/Furnish/Stores");
        foreach (
            var (tab, tray) in new[]
            {
                ("Function/Backpack", "610501 x1"),
                ("UI/Furnish/Houses", ""),
                ("Function/MainMap", "610301 x1; 610502 x1"),
                ("UI/Warehouse/All", "610301 x1; 610502 x1; 610501 x1"),
                ("UI/Furnish/ByKind", "610502 x1; 610301 x1; 610501 x1"),
                ("UI/Furnish/ByQuality", "610301 x1; 610502 x1; 610501 x1"),
            }
        )
        {
            Hand.Tap(Texts.Get(tab));
            Hand.Wait(0.3f);
            // The tab stands on both sides so that a failure names the tab it happened in.
            Assert.Equal((tab, tray), (tab, Tray()));
        }

        // What is taken out and given up is back where it was.
        TakeOut(c_Mailbox);
        TakeOut(c_Washing);
        // The mailbox came from the island and freed a tile; the washing came from the bag and
        // emptied it. Neither has been saved yet.
        Assert.Equal((free + 1, 0), (TileMgr.Instance.MergeEmptyLivingTileCount, bag.GetItemTotalCount()));
        Hand.Tap(Texts.Get("UI/Furnish/Cancel"));
        Assert.Equal("610101 0,0", Street);
        Assert.Equal((free, 1), (TileMgr.Instance.MergeEmptyLivingTileCount, bag.GetItemTotalCount()));
        Hand.Wait(0.5f);
        Hand.Tap(Texts.Get("UI/Furnish/Stores"));
        Hand.Wait(0.5f);
        TakeOut(c_Mailbox);
        TakeOut(c_Washing);
        Press("Confirm");
        Hand.Tap(Texts.Get("UI/Furnish/PutAway"));
        Hand.Wait(0.5f);
        TapTile(0, 0);
        Hand.Tap(Texts.Get("UI/Furnish/Keep"));
        // The sum of three changes: the mailbox and the washing add to it and the cactus put away
        // takes from it, two more in all.
        Hand.WaitFor("how homely it is", () => UserDataManager.Instance.GetComfort() == comfort + 2);
        WaitForAnswers();
        string street = Street;
        // The mailbox left the island and the cactus took its room, so the free tiles are as at
        // the start. The washing has left the bag for good.
        Assert.Equal((free, 0), (TileMgr.Instance.MergeEmptyLivingTileCount, bag.GetItemTotalCount()));
        // The game chose the places, so just the ids are compared here; the whole text is compared
        // after the return.
        Assert.Equal([c_Mailbox, c_Washing], street.Split("; ").Select(static item => int.Parse(item.Split(' ')[0])));
        EnterIsland();
        Assert.Equal(1, ItemMgr.Instance.GetItemCount(c_Cactus));
        GoHome();
        Assert.Equal(street, Street);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// In this tool a choice in the tray stays valid, and each tap lays out one more of that kind
    /// or, after TakeUp, takes one up. Keep fixes what lies there, and Cancel undoes what came
    /// after it.
    /// </summary>
    [Fact]
    public void Things_are_laid_out_in_rows_and_taken_up_again_with_a_tap_each()
    {
        EnterStreet(
            [],
            static player =>
            {
                for (int i = 0; i < 3; i++)
                {
                    player.Island.Create(c_Cactus);
                }

                player.Island.Create(c_Mailbox);
            }
        );
        int free = TileMgr.Instance.MergeEmptyLivingTileCount;
        Edit("UI/Furnish/InRows");
        Assert.Equal("610101 x3; 610301 x1", Tray());
        // Nothing is chosen yet.
        TapTile(0, 0);
        TakeOut(c_Cactus);
        TapTile(0, 0);
        // What stands there isn't meant, and stays.
        TapTile(0, 0);
        // A tap on a thing of the chosen kind is ignored without a message, unlike the mailbox
        // below, which is refused on a cactus.
        Assert.Null(Hand.Find(Texts.Get("Error/600001")));
        TapTile(1, 0);
        Assert.Equal(("610101 0,0; 610101 1,0", "610101 x1; 610301 x1"), (Laid(), Tray()));
        TapTile(2, 0);
        // There are no more of them.
        TapTile(3, 0);
        // The third cactus used up the supply, so its entry is gone from the tray and the tap on
        // 3,0 laid out nothing.
        Assert.Equal(("610101 0,0; 610101 1,0; 610101 2,0", "610301 x1"), (Laid(), Tray()));
        Hand.Tap(Texts.Get("UI/Furnish/TakeUp"));
        TapTile(1, 0);
        Assert.Equal(("610101 0,0; 610101 2,0", "610101 x1; 610301 x1"), (Laid(), Tray()));
        // What the server has is kept.
        Hand.Tap(Texts.Get("UI/Furnish/Keep"));
        WaitForAnswers();
        Hand.Tap(Texts.Get("UI/Furnish/InRows"));
        Hand.Wait(0.5f);
        // TakeUp was on when the tool was last used. It must be off again, or the first tap would
        // remove something.
        Assert.False(Hand.WaitForNode(Texts.Get("UI/Furnish/TakeUp")).GetInParent<Toggle>()!.IsOn);
        TakeOut(c_Mailbox);
        TapTile(0, 0);
        Hand.WaitForNode(Texts.Get("Error/600001"));
        TapTile(3, 1);
        Assert.Equal("610101 0,0; 610101 2,0; 610301 3,1", Laid());
        Hand.Tap(Texts.Get("UI/Furnish/Cancel"));
        Hand.Wait(0.5f);
        // The mailbox was laid out after Keep, so Cancel takes back just that.
        Assert.Equal("610101 0,0; 610101 2,0", Laid());
        Hand.Tap(Texts.Get("Common/Btn/Back"));
        Hand.WaitFor("the frame", static () => !OperateMgr.Instance.EnabledEditMode);
        // Two of the three cacti now stand on the street, so the island has two more free tiles.
        Assert.Equal(free + 2, TileMgr.Instance.MergeEmptyLivingTileCount);
        EnterIsland();
        Assert.Equal((1, 1), (ItemMgr.Instance.GetItemCount(c_Cactus), ItemMgr.Instance.GetItemCount(c_Mailbox)));
        GoHome();
        Assert.Equal("610101 0,0; 610101 2,0", Street);
        Assert.Empty(Errors);

        // Also what the server hasn't heard of.
        static string Laid() =>
            string.Join(
                "; ",
                TileMgr.Instance.LivingTiles.Select(static tile => tile.Occupant).OfType<DecorateItemCtrl>().Select(Place).Order()
            );
    }

    /// <summary>
    /// In rows, a tap where a house is painted is refused, whether there is land behind it or none
    /// at all, and nothing leaves the tray.
    /// </summary>
    [Fact]
    public void Nothing_is_laid_out_behind_a_house()
    {
        EnterStreet([], static player => player.Island.Create(c_Cactus));
        // The first empty tile whose middle is covered by the picture of a house.
        var land = TileMgr.Instance.EmptyLivingTiles.Select(static tile => tile.Pos.ToVector2()).First(IsHidden);
        var hut = ItemMgr.Instance.GetItems(c_Hut)![0].Entity!.Node.Position.ToVector2();
        // Searches a grid of 10 by 20 points from the hut's position: step % 10 - 5 runs from -5
        // to 4, and step / 10 counts whole rows from 0 to 19. Step 23 gives -2 across and 2 up.
        // The point sought is painted by a house and has no tile.
        var sky = Enumerable
            .Range(0, 200)
            .Select(step => hut + new System.Numerics.Vector2(step % 10 - 5, step / 10))
            .First(static place => TileUnder(place) == null && IsHidden(place));
        Edit("UI/Furnish/InRows");
        TakeOut(c_Cactus);
        foreach (var roof in new[] { land, sky })
        {
            GameEntry.CameraManager.SetCamera(roof);
            Hand.Wait(0.5f);
            Hand.TapAt(Camera.Main.WorldToScreen(roof));
            Hand.WaitForNode(Texts.Get("Error/600001"));
            Assert.Equal("610101 x1", Tray());
            // The message has to vanish first, or the second round would find that of the first
            // and pass without a refusal of its own.
            Hand.WaitFor("the end of the refusal", static () => Hand.Find(Texts.Get("Error/600001")) == null);
        }

        // The same cactus goes down on open land, so it was the house that stood in the way and
        // not the choice in the tray.
        TapTile(0, 0);
        Assert.Equal("", Tray());
    }

    /// <summary>
    /// A group keeps its shape and has to fit as a whole. A place that doesn't fit is undone, while
    /// the last place that did survives a refused drag and a change of tool.
    /// </summary>
    [Fact]
    public void Several_things_move_as_one()
    {
        EnterStreet((c_Cactus, 0, 0), (c_Mailbox, 1, 0), (c_Washing, 0, 1));
        string before = Street;
        Edit("UI/Furnish/Several");
        TapTile(0, 0);
        // This lays the cactus over the mailbox. An overlap may stand while the tool is open, but
        // the switch below ends the tool and sends the cactus back.
        DragTile(0, 0, 1, 0);
        SwitchSeveral();
        // It lay over something else, and is back.
        Assert.Equal(before, Street);
        SwitchSeveral();
        TapTile(0, 0);
        DragTile(0, 0, 1, 0);
        // With what is below it, it would lie on a third thing.
        OperateMgr.Instance.AddMultiSelectItem((MockItemEntity)ItemMgr.Instance.GetItems(c_Mailbox)![0].Entity!);
        // The group is the cactus, which lies over the mailbox at 1,0, and the mailbox itself. One
        // tile deeper both would lie on the washing, which reaches from 0,1 to 1,1.
        OperateMgr.Instance.OnMultiSelectItemDragStart(GameUtility.GetTileV2PosByCoord(m_X + 1, m_Y));
        OperateMgr.Instance.OnMultiSelectItemDrag(GameUtility.GetTileV2PosByCoord(m_X + 1, m_Y + 1));
        OperateMgr.Instance.OnMultiSelectItemDragOver();
        // Once to end the tool and once to begin again with nothing chosen.
        SwitchSeveral();
        SwitchSeveral();
        Assert.Equal(before, Street);
        TapTile(0, 0);
        TapTile(1, 0);
        TapTile(0, 1);
        // Held at the mailbox, the group moves by 2 and 1: the cactus from 0,0 to 2,1, the mailbox
        // from 1,0 to 3,1 and the washing from 0,1 to 2,2.
        DragTile(1, 0, 3, 1);
        // One of them would hang in the sky.
        var sky = GameUtility.GetTileV2PosByCoord(1000, 1000);
        OperateMgr.Instance.OnMultiSelectItemDragStart(GameUtility.GetTileV2PosByCoord(m_X + 3, m_Y + 1));
        OperateMgr.Instance.OnMultiSelectItemDrag(sky);
        // An earlier message must be gone before the drag ends, so that the one awaited next
        // belongs to this drag.
        Hand.WaitFor("the end of the other refusal", static () => Hand.Find(Texts.Get("Error/600001")) == null);
        OperateMgr.Instance.OnMultiSelectItemDragOver();
        Hand.WaitForNode(Texts.Get("Error/600001"));
        // Another tool doesn't undo it.
        Hand.Tap(Texts.Get("UI/Furnish/Stores"));
        Hand.Wait(0.5f);
        Hand.Tap(Texts.Get("UI/Furnish/Keep"));
        WaitForAnswers();
        Assert.Equal("610101 2,1; 610301 3,1; 610501 2,2", Street);
        EnterIsland();
        GoHome();
        Assert.Equal("610101 2,1; 610301 3,1; 610501 2,2", Street);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Escape comes while the finger is still down. The tool must let go of the thing at once, put
    /// it exactly on its tile, and take no notice when the finger is lifted later.
    /// </summary>
    [Fact]
    public void Whoever_goes_back_while_one_of_several_things_is_dragged_has_nothing_in_hand()
    {
        EnterStreet((c_Cactus, 0, 0), (c_Mailbox, 1, 0));
        Edit("UI/Furnish/Several");
        TapTile(0, 0);
        TapTile(1, 0);
        // The second tap on the mailbox drops it from the group again, which leaves the cactus as
        // the one to be dragged.
        TapTile(1, 0);
        // The 10 beside the middle of the tile matter: a thing left where the finger was wouldn't
        // stand on the centre of its tile, and the position check below would show it.
        var to = ScreenPointOf(m_X + 2, m_Y + 1) + new System.Numerics.Vector2(10, 0);
        Hand.DragAndHold(ScreenPointOf(m_X, m_Y), to, 0.5f);
        Assert.True(GameEntry.GameEntityMoverManager.IsDraggingObject);
        Hand.Press(Key.Escape);
        Hand.Wait(0.5f);
        Input.Release(0, to);
        Hand.Wait(0.5f);
        Assert.False(OperateMgr.Instance.EnabledMultiSelect);
        Assert.False(Cacti[0].Entity!.InteractiveComponent!.IsSelectedStatus);
        Assert.Equal(Cacti[0].MetaTile!.Center, Cacti[0].Entity!.Node.LocalPosition);
        // Taking the cactus in hand alone and confirming it shows that the broken drag hasn't
        // blocked the single way of moving things.
        TapTile(Cacti[0].X - m_X, Cacti[0].Y - m_Y);
        Press("Confirm");
        AssertServerAgrees();
    }

    /// <summary>
    /// Holding a third cactus beside two others reserves them for a merge. Escape before the finger
    /// is lifted must drop the reservation, or they would stay bound to a merge that didn't happen.
    /// </summary>
    [Fact]
    public void Whoever_goes_back_just_before_a_merge_can_merge_later()
    {
        EnterStreet((c_Cactus, 0, 0), (c_Cactus, 1, 0), (c_Cactus, 0, 2));
        Edit("UI/Furnish/Merge");
        TapTile(0, 2);
        Hand.DragAndHold(ScreenPointOf(m_X, m_Y + 2), ScreenPointOf(m_X + 1, m_Y));
        // Makes sure that the merge was really about to happen when Escape is pressed.
        Assert.Contains(Cacti, static cactus => cactus.IsReservedForMerge);
        Hand.Press(Key.Escape);
        Hand.Wait(0.5f);
        Input.Release(0, ScreenPointOf(m_X + 1, m_Y));
        Hand.Wait(0.5f);
        Assert.DoesNotContain(Cacti, static cactus => cactus.IsReservedForMerge);
        Assert.Equal("610101 0,0; 610101 0,2; 610101 1,0", Street);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// One tap on the same button begins or ends the tool, depending on whether it is on, so
    /// callers have to keep track. Two calls in a row start it afresh.
    /// </summary>
    private void SwitchSeveral()
    {
        Hand.Tap(Texts.Get("UI/Furnish/Several"));
        Hand.Wait(0.5f);
    }

    /// <summary>
    /// A long press takes one thing up without opening the whole editor. Confirm and Close lead
    /// straight back to the street, while Storage opens the editor with its tray.
    /// </summary>
    [Fact]
    public void A_finger_that_stays_takes_one_thing_up()
    {
        EnterStreet((c_Cactus, 0, 0));
        // On the thing itself, above its land.
        var body = ScreenPointOf(m_X, m_Y) + new System.Numerics.Vector2(0, 40);
        // Start and end are the same, so the finger just stays. At this point the progress is
        // shown but edit mode is still off; a further 0.3 brings it on, which is why HoldLong
        // holds for 1.3.
        Hand.DragAndHold(body, body, 1);
        Assert.False(OperateMgr.Instance.EnabledEditMode);
        Assert.Single(GameEntry.Entity.All.OfType<UIProgressMeterEnabledEditEntity>());
        Hand.Wait(0.3f);
        Assert.True(OperateMgr.Instance.EnabledQuickEdit);
        // It goes with the same finger, past other land.
        var to = body + ScreenPointOf(m_X + 3, m_Y + 1) - ScreenPointOf(m_X, m_Y);
        // Many small moves with a frame after each, as a real finger makes them. The sum of 0.05
        // steps may miss 1 by rounding; the release at the exact end makes up for that.
        for (float way = 0; way <= 1; way += 0.05f)
        {
            Input.Move(0, System.Numerics.Vector2.Lerp(body, to, way));
            Hand.RunFrame();
        }

        Input.Release(0, to);
        Hand.Wait(0.5f);
        Press("Confirm");
        Hand.WaitFor("the frame", static () => !OperateMgr.Instance.EnabledEditMode && Hand.Find(nameof(OperateMapEditorForm)) == null);
        Assert.Equal("610101 3,1", Street);
        EnterIsland();
        GoHome();
        Assert.Equal("610101 3,1", Street);
        TakeUp();
        Press("Close");
        Assert.Equal(("610101 3,1", false), (Street, OperateMgr.Instance.EnabledEditMode));
        Hand.Wait(1);
        // Whoever wants it away sees where it goes.
        TakeUp();
        Press("Storage");
        // The cactus is gone from the street, the quick way has ended, and the storage tool is on
        // to show where it went.
        Assert.Equal(("", false, true), (Street, OperateMgr.Instance.EnabledQuickEdit, OperateMgr.Instance.EnabledStorage));
        Hand.WaitForNode(nameof(OperateMapEditorForm));
        Assert.Empty(Errors);

        void TakeUp()
        {
            HoldLong(ScreenPointOf(m_X + 3, m_Y + 1));
        }
    }

    /// <summary>
    /// With one thing taken up, dragging from something else moves the view and ends the editing.
    /// The thing stays where it was last put.
    /// </summary>
    [Fact]
    public void Whoever_takes_one_thing_up_and_moves_the_street_by_another_has_finished()
    {
        EnterStreet((c_Cactus, 0, 0), (c_Mailbox, 2, 0));
        var cactus = ScreenPointOf(m_X, m_Y);
        Hand.DragAndHold(cactus, cactus, 1.3f);
        Input.Release(0, cactus);
        Hand.Wait(0.5f);
        Assert.True(OperateMgr.Instance.EnabledQuickEdit);
        // Nothing else leads out.
        var view = GameEntry.CameraManager.Position2D;
        // Moves the view far from the cactus. In this mode the buttons must stay usable and on the
        // screen, since there is no frame to leave by; with the full editor open they are hidden
        // at such a distance.
        GameEntry.CameraManager.SetCamera(view + new System.Numerics.Vector2(0, 100));
        Hand.Wait(0.3f);
        Assert.True(EditButton("Close")!.Active);
        Assert.InRange(ScreenPointOf(EditButton("Close")!).Y, 0, Screen.Height);
        GameEntry.CameraManager.SetCamera(view);
        Hand.Wait(0.3f);
        // The tap carries the cactus to 0,2. The drag then starts on the mailbox, which isn't in
        // hand and so stays at 2,0.
        TapTile(0, 2);
        DragTile(2, 0, 3, 2);
        Assert.False(OperateMgr.Instance.EnabledEditMode);
        Hand.WaitForNode(Texts.Get("Function/Edit"));
        Assert.Null(Hand.Find(nameof(OperateMapEditorForm)));
        Assert.Equal("610101 0,2; 610301 2,0", Street);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Dragging the view, zooming with two fingers and a cancelled press must all leave the thing
    /// in hand as it is. A plain tap on another thing lets go of it.
    /// </summary>
    [Fact]
    public void Whoever_moves_the_street_by_a_thing_still_has_the_other_in_hand()
    {
        const string street = "610101 0,0; 610101 3,0; 610301 1,0";
        EnterStreet([(c_Cactus, 0, 0), (c_Mailbox, 1, 0), (c_Cactus, 3, 0)], static player => player.Island.Create(c_Washing));
        Edit("UI/Furnish/Grid");
        TapTile(0, 0);
        // The mailbox stands at 1,0, so the cactus lies over it and can't be put down. Being sent
        // back to 0,0 would show in the text as soon as it was let go.
        DragTile(0, 0, 1, 0);
        var view = GameEntry.CameraManager.Position2D;
        DragTile(3, 0, 3, 1);
        Assert.NotEqual(view, GameEntry.CameraManager.Position2D);
        AssertInHand();
        // Two fingers zoom, and a press that the system ends isn't a tap either.
        var other = ScreenPointOf(m_X + 3, m_Y);
        foreach (bool isZoom in new[] { true, false })
        {
            Input.Press(0, other);
            Hand.RunFrame();
            if (isZoom)
            {
                // The second finger turns the press into a zoom before the first is lifted, so the
                // lifting of the first mustn't count as a tap on the cactus at 3,0.
                Input.Press(1, other + new System.Numerics.Vector2(100, 0));
                Hand.RunFrame();
                Input.Release(1, other + new System.Numerics.Vector2(100, 0));
                Input.Release(0, other);
            }
            else
            {
                Input.Cancel(0, other);
            }

            Hand.Wait(0.5f);
            AssertInHand();
        }

        // A tap ends it.
        TapTile(3, 0);
        // The first cactus couldn't stay on the mailbox and is back at 0,0, and the tapped one at
        // 3,0 is now in hand.
        Assert.Equal(street, Street);
        Assert.True(Cacti[1].Entity!.InteractiveComponent!.IsSelectedStatus);
        Press("Close");
        Hand.Tap(Texts.Get("UI/Furnish/Stores"));
        Hand.Wait(0.5f);
        TakeOut(c_Washing);
        // The washing is in hand and not the mailbox, so this drag leaves the mailbox at 1,0.
        DragTile(1, 0, 1, 1);
        Hand.Tap(Texts.Get("UI/Furnish/Cancel"));
        Hand.Wait(0.5f);
        Assert.Equal(street, Street);
        AssertServerAgrees();

        // Checks three signs together: the cactus still lies over the mailbox, it is still chosen,
        // and its buttons can be used.
        void AssertInHand()
        {
            Assert.Equal("610101 1,0; 610101 3,0; 610301 1,0", Street);
            Assert.True(Cacti[0].Entity!.InteractiveComponent!.IsSelectedStatus);
            Assert.True(EditButton("Confirm")!.Active);
        }
    }

    /// <summary>
    /// The second tap of a double tap mustn't act on what the first has uncovered: the ground
    /// before a house, a thing behind another, or the next cell of the tray.
    /// </summary>
    [Fact]
    public void A_double_tap_takes_one_thing()
    {
        EnterStreet((c_Mailbox, 0, 0), (c_Cactus, 1, 1));
        var mailbox = ItemMgr.Instance.GetItems(c_Mailbox)![0].Entity!;
        var head = Enumerable
            .Range(1, 60)
            .Select(step => mailbox.Node.Position.ToVector2() + new System.Numerics.Vector2(0, step * 0.1f))
            .Last(place => Picking.IsPainted(mailbox.AnimComponent.AnimTarget, place));
        // The cactus stands on the tile behind the mailbox's head. Once the mailbox is put away, a
        // second tap at the same point would hit the cactus.
        Assert.Equal(c_Cactus, TileUnder(head)!.Occupant?.ItemDef.ID);
        Edit("UI/Furnish/Grid");
        // A house that is put down isn't taken up again by the ground before it.
        var view = GameEntry.CameraManager.Position2D;
        var hut = ItemMgr.Instance.GetItems(c_Hut)![0].Entity!.Node.Position.ToVector2();
        GameEntry.CameraManager.SetCamera(hut);
        Hand.Wait(0.5f);
        Hand.TapAt(Camera.Main.WorldToScreen(hut));
        Hand.Wait(0.5f);
        // The first tap puts the hut down and removes its buttons. The second then falls on what
        // was behind the button and must not take the hut up again.
        TapTwice(ScreenPointOf(EditButton("Confirm")!));
        Assert.Null(EditButton("Confirm"));
        GameEntry.CameraManager.SetCamera(view);
        Hand.Tap(Texts.Get("UI/Furnish/PutAway"));
        Hand.Wait(0.5f);
        TapTwice(Camera.Main.WorldToScreen(head));
        Assert.Equal("610101 1,1", Street);
        Hand.TapImmediately(Camera.Main.WorldToScreen(head));
        Hand.Wait(0.5f);
        // After a pause a single tap at the same point does take the cactus, so both kinds are in
        // the tray now.
        Assert.Equal(("", 2), (Street, Tray().Split("; ").Length));
        var tray = Hand.WaitForNode(nameof(OperateMapEditorForm)).GetInChildren<OperateMapEditorFormGridAdapter>()!;
        // Putting away the first thing can move the other into the same cell, so a second tap here
        // could take it as well. The tray must not end up empty.
        TapTwice(Hand.ScreenPointOf(tray.Cells[0]));
        Assert.Single(Street.Split("; "));
        Assert.NotEqual("", Tray());
    }

    /// <summary>
    /// The hut's buttons appear over the hut itself. The places of Flip and Storage are remembered
    /// and later tapped while no buttons are shown, so the first tap chooses the hut and the next
    /// one falls on a button that has just come up.
    /// </summary>
    [Fact]
    public void The_second_click_of_a_double_click_reaches_neither_the_buttons_that_the_first_brings_up_nor_what_was_behind_one()
    {
        EnterStreet();
        var hut = (MockItemCtrl)ItemMgr.Instance.GetItems(c_Hut)![0];
        var place = hut.Entity!.Node.Position.ToVector2();
        GameEntry.CameraManager.SetCamera(place);
        Hand.Wait(0.5f);
        place = Camera.Main.WorldToScreen(place);
        // By its roof, for elves come to the door.
        HoldLong(place + new System.Numerics.Vector2(0, 140));
        // At the door.
        var button = ScreenPointOf(EditButton("Flip")!);
        var storage = ScreenPointOf(EditButton("Storage")!);
        TapTwice(ScreenPointOf(EditButton("Confirm")!));
        Assert.False(OperateMgr.Instance.EnabledEditMode);
        Hand.Wait(1);
        // The second click on Confirm went through to the street and must not have opened a window
        // there.
        Assert.True(GameEntry.UI.IsIdle(UIGroupId.Default));
        Edit("UI/Furnish/Grid");
        TapTwice(button);
        Assert.True(hut.Entity.InteractiveComponent!.IsSelectedStatus);
        Assert.False(hut.IsFlip);
        // Whoever taps on means the button.
        Press("Confirm");
        // The pause keeps the tap on Confirm from counting as the first of the quick taps that
        // follow.
        Hand.Wait(1);
        // The first tap chooses the hut, the second is swallowed and the third turns it. If the
        // second counted too, the hut would be turned twice and stand as before.
        TapQuickly(button, button, button);
        Assert.True(hut.IsFlip);
        Press("Flip");
        // Nor by quick taps beside each other, unless they go on.
        Press("Confirm");
        Hand.Wait(1);
        TapQuickly(button, storage);
        // Here the second tap falls on Storage. The hut still has its tile, so a swallowed tap
        // goes by time and not by being on the same spot.
        Assert.NotNull(hut.MetaTile);
        Press("Confirm");
        Hand.Wait(1);
        TapQuickly(storage, button, button);
        Assert.True(hut.IsFlip);
        Press("Storage");
        Assert.Null(hut.MetaTile);
    }

    /// <summary>
    /// Holds a finger still for long enough to take a thing up, then lifts it. The view of the
    /// place has to be free first, or the press would land on whatever covers it.
    /// </summary>
    private void HoldLong(System.Numerics.Vector2 place)
    {
        WaitForFreeSight(place);
        Hand.DragAndHold(place, place, 1.3f);
        Input.Release(0, place);
        Hand.Wait(0.5f);
    }

    private void TapTwice(System.Numerics.Vector2 place) => TapQuickly(place, place);

    /// <summary>
    /// Taps the places in turn with the same short gap between them, then waits for the result to
    /// settle. Running single frames keeps the gap the same each time.
    /// </summary>
    private void TapQuickly(params ReadOnlySpan<System.Numerics.Vector2> places)
    {
        foreach (var place in places)
        {
            Hand.TapImmediately(place);
            // Hand.Wait may wait for the server, and then these are no quick taps.
            for (int frame = 0; frame < c_FramesBetweenClicks; frame++)
            {
                Hand.RunFrame();
            }
        }

        Hand.Wait(0.5f);
    }

    /// <summary>
    /// With the view on land behind a house, a thing from the tray is to be laid out where no house
    /// covers it, and its buttons must work there.
    /// </summary>
    [Fact]
    public void What_is_taken_out_stands_where_it_is_seen()
    {
        EnterStreet([], static player => player.Island.Create(c_Mailbox));
        var behind = TileMgr.Instance.EmptyLivingTiles.Select(static tile => tile.Pos.ToVector2()).First(IsHidden);
        Edit("UI/Furnish/Stores");
        GameEntry.CameraManager.SetCamera(behind);
        Hand.Wait(0.5f);
        TakeOut(c_Mailbox);
        var mailbox = ((MockItemEntityInteractive)GameEntry.GameEntityMoverManager.PreviousObject!).MockItemOwner;
        Assert.False(IsHidden(mailbox.Ctrl.MetaTile!.Center.ToVector2()));
        Press("Flip");
        Assert.True(mailbox.Ctrl.IsFlip);
    }

    /// <summary>
    /// A thing from the tray isn't laid on planks. Its buttons stay whole and uncovered while it is
    /// near the middle of the view, and vanish once it is far away.
    /// </summary>
    [Fact]
    public void What_is_taken_out_leaves_bridges_free_and_can_be_put_down_wherever_it_is()
    {
        EnterStreet(
            [],
            static player =>
            {
                player.Island.Create(c_Mailbox);
                // Things in bubbles are mentioned in the storage tool by a text of their own,
                // which is awaited below.
                player.Island.PackIntoBubble([player.Island.Create(c_Cactus)]);
            }
        );
        Edit("UI/Furnish/Stores");
        Hand.WaitForNode(Texts.Get("UI/Furnish/InBubbles"));
        var houses = BuildingMgr
            .Instance.BuildTypeDic.Values.SelectMany(static same => same)
            .Select(static house => house.Entity!.Node.Position);
        // Nothing stands before it.
        var bridge = TileMgr
            .Instance.EmptyLivingTiles.OfType<TileCtrl>()
            .Where(static tile => tile.IsPlank)
            .MaxBy(tile => houses.Min(house => System.Numerics.Vector3.Distance(house, tile.Pos)))!;
        GameEntry.CameraManager.SetCamera(bridge.Pos.ToVector2());
        Hand.Wait(0.5f);
        TakeOut(c_Mailbox);
        var mailbox = ((MockItemEntityInteractive)GameEntry.GameEntityMoverManager.PreviousObject!).MockItemOwner;
        Assert.DoesNotContain(mailbox.Ctrl.MetaTile!.Tiles, static tile => tile is TileCtrl { IsPlank: true });
        foreach (var (x, y) in new[] { (0, 0), (0, 30), (20, 0), (-20, 0), (0, -30) })
        {
            GameEntry.CameraManager.SetCamera(mailbox.Node.Position.ToVector2() + new System.Numerics.Vector2(x, y));
            Hand.Wait(0.3f);
            foreach (string button in new[] { "Close", "Flip", "Confirm" })
            {
                var place = EntityUI.GetScreenRect(EditButton(button)!);
                // The whole rectangle has to be inside the screen, not just its middle, and the
                // check below makes sure that no part of the interface lies over that middle.
                Assert.True(new SKRect(0, 0, Screen.Width, Screen.Height).Contains(place), $"{button} at {place}");
                Assert.Null(Framework.Get<Pointers>().Pick(new System.Numerics.Vector2(place.MidX, place.MidY)));
            }
        }

        // They would seem to belong to another thing.
        foreach (var (x, y) in new[] { (100, 0), (0, 100), (0, -100) })
        {
            GameEntry.CameraManager.SetCamera(mailbox.Node.Position.ToVector2() + new System.Numerics.Vector2(x, y));
            Hand.Wait(0.3f);
            // The buttons still exist at this distance but must not be active.
            Assert.False(EditButton("Confirm")!.Active);
        }
    }

    /// <summary>
    /// A house is turned without saving, then fog is tapped. The fog answers with its own text and
    /// the turned house stays as it is until Confirm.
    /// </summary>
    [Fact]
    public void What_isnt_saved_can_be_cancelled_and_a_tap_on_fog_leaves_it()
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 33;
            Vantry.Server.Feature.RunDueEvents(player);
            player.Get<HomeData>().IsGreeted = true;
        });
        // EnterStreet wasn't called, so m_X and m_Y hold no corner. GoHome would point the camera
        // by them and is avoided here.
        Hand.GoTo(Map.Cloudrow);
        HideFigure();
        Edit("UI/Furnish/Grid");
        Hand.WaitForNode(Texts.Get("Common/Btn/Back"));
        var house = BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same).First(static house => house.Info.Editable);
        TapInMiddle(house.Entity!.Node.Position.ToVector2());
        Press("Flip");
        Hand.WaitForNode(Texts.Get("UI/Furnish/Cancel"));
        // The last map cell that still has fog and whose tile can be hit by a tap.
        var fog = MapMgr.Instance.MapData!.DataList.Last(static cell =>
            FogMgr.Instance.HasFogArea(cell.FogAreaId) && Picking.OnTile(cell.CoordX, cell.CoordY) is MockTileEntityInteractive
        );
        TapInMiddle(GameUtility.GetTileV2PosByCoord(fog.CoordX, fog.CoordY));
        Hand.WaitFor(
            "what the fog says",
            static () => Hand.Find(Texts.Get("UI/Fog/Queue")) != null || Hand.Find(Texts.Get("UI/Fog/Cloudrow")) != null
        );
        Assert.True(house.IsFlip);
        GameEntry.CameraManager.SetCamera(house.Entity.Node.Position.ToVector2());
        Hand.Wait(0.5f);
        Press("Confirm");
        // While the change was open, Cancel was shown. Back returning in its stead shows that
        // nothing is left to save.
        Hand.WaitForNode(Texts.Get("Common/Btn/Back"));
        Assert.True(house.IsFlip);

        // Brings the place into the middle of the view first, because it may lie far outside the
        // screen.
        void TapInMiddle(System.Numerics.Vector2 place)
        {
            GameEntry.CameraManager.SetCamera(place);
            Hand.Wait(0.5f);
            Hand.TapAt(Camera.Main.WorldToScreen(place));
            Hand.Wait(0.5f);
        }
    }

    /// <summary>
    /// With few gaps left, the search for room must still find one near the view: for each of the
    /// three mailboxes the camera may move at most 60.
    /// </summary>
    [Fact]
    public void On_a_crowded_street_what_is_taken_out_stays_near()
    {
        const int few = 3;
        const int screen = 60;
        EnterStreet(
            [],
            static player =>
            {
                foreach (
                    var tile in player
                        .Get<HomeData>()
                        .Tiles.Where(tile =>
                            player.Street.ItemAt(tile.X!.Value, tile.Y!.Value) == null && (tile.X / 2 * 7 + tile.Y * 3) % 8 != 0
                        )
                        .ToArray()
                )
                {
                    player.Street.Create(c_Cactus, new COORD { X = tile.X, Y = tile.Y });
                }

                Enumerable.Range(0, few).ToList().ForEach(_ => player.Island.Create(c_Mailbox));
            }
        );
        Edit("UI/Furnish/Stores");
        for (int i = 0; i < few; i++)
        {
            var before = GameEntry.CameraManager.Position2D;
            TakeOut(c_Mailbox);
            Assert.InRange(System.Numerics.Vector2.Distance(before, GameEntry.CameraManager.Position2D), 0, screen);
        }
    }

    /// <summary>
    /// In the merge tool a thing dropped on another kind pushes it aside, and dropped on its own
    /// kind with enough of them together it merges.
    /// </summary>
    [Fact]
    public void Three_of_a_kind_merge_where_they_are_put_together()
    {
        EnterStreet((c_Cactus, 0, 0), (c_Cactus, 1, 0), (c_Cactus, 0, 2), (c_Mailbox, 2, 0));
        Edit("UI/Furnish/Merge");
        TapTile(0, 2);
        // What isn't its like makes room.
        DragTile(0, 2, 2, 0);
        // Still four things: the mailbox was moved out of the way and not replaced.
        Assert.Equal(4, Street.Split(';').Length);
        Assert.Equal(2, Cacti[2].X - m_X);
        // Now three cacti are together at 0,0 and 1,0. One of the next kind has to appear, with
        // its entity, and no cactus may be left.
        DragTile(2, 0, 1, 0);
        Hand.WaitFor("the taller one", static () => ItemMgr.Instance.GetItems(c_Cactus + 1) is [{ Entity: not null }] && Cacti.Length == 0);
        AssertServerAgrees();
    }

    /// <summary>
    /// Houses may be stored for a while, but Keep is refused until they are back. Turning them is
    /// saved like other changes.
    /// </summary>
    [Fact]
    public void Every_house_can_be_turned_but_none_is_put_away_for_good()
    {
        EnterStreet();
        // The list is taken once, so Houses can still report houses that are stored and have lost
        // their entity.
        BuildItemCtrl[] houses = [.. BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same)];
        string Houses() => string.Join('\n', houses.Select(static house => $"{Place(house)} {house.Entity != null}"));
        string street = Houses();
        Edit("UI/Furnish/Stores");
        // The tile below the finger chooses, not the walls before it.
        var place = houses[0].Entity!.Node.Position.ToVector2();
        GameEntry.CameraManager.SetCamera(place);
        Hand.Wait(0.5f);
        Hand.TapAt(Camera.Main.WorldToScreen(place));
        Press("Close");
        Array.ForEach(houses, OperateMgr.Instance.ItemStorage);
        Hand.Tap(Texts.Get("UI/Furnish/Keep"));
        Hand.WaitForNode(Texts.Get("Error/600004"));
        // Whoever leaves another tool keeps them in hand.
        SwitchSeveral();
        Hand.Press(Key.Escape);
        Hand.Wait(0.5f);
        // Escape ended the other tool, but the houses are still in store and not back on the
        // street.
        Assert.Equal((false, false), (OperateMgr.Instance.EnabledMultiSelect, Houses() == street));
        Hand.Tap(Texts.Get("UI/Furnish/Stores"));
        Hand.Tap(Texts.Get("UI/Furnish/Cancel"));
        Hand.WaitFor("the houses", () => Houses() == street);
        Array.ForEach(houses, OperateMgr.Instance.ItemMirrorFlip);
        Assert.True(OperateMgr.Instance.SaveEdit(null));
        WaitForAnswers();
        EnterIsland();
        GoHome();
        // The houses are looked up again because the street was left and entered in between, and
        // the turn has to come from the saved state.
        Assert.All(BuildingMgr.Instance.BuildTypeDic.Values.SelectMany(static same => same), static house => Assert.True(house.IsFlip));
        Assert.Empty(Errors);
    }

    /// <summary>However things are moved about, kept and given up, each is in one place, and the server has it there too.</summary>
    [Theory]
    [InlineData(28)]
    [InlineData(50)]
    [InlineData(116)]
    [InlineData(126)]
    public void Nothing_is_lost_or_doubled(int seed)
    {
        // Three on the street, and three rounds below that put one on the island and one in the
        // bag each: 3 + 3 * 2 = 9.
        const int things = 9;
        // A fixed seed repeats the same choices, so a failing run can be played again. The list of
        // what was done is printed with the failure.
        var random = new Random(seed);
        EnterStreet(
            [(c_Cactus, 0, 0), (c_Mailbox, 1, 0), (c_Washing, 0, 1)],
            static player =>
            {
                for (int i = 0; i < 3; i++)
                {
                    player.Island.Create(i == 0 ? c_Washing : c_Cactus);
                    var packed = player.Street.Create(i == 0 ? c_Washing : c_Mailbox);
                    player.Street.Remove(packed);
                    Bag.Pack(player, packed);
                }

                // One more thing has room there, and none in the bag.
                while (player.Island.FreeTileCount > 5)
                {
                    // Filler of another kind. It takes up room but isn't in the counts, which look
                    // for the three kinds above.
                    player.Island.Create(210101, FreeTile(player));
                }

                while (!Bag.IsFull(player))
                {
                    Bag.Pack(player, new ITEM { ItemId = player.NewId(), ConfigId = 210101 });
                }
            }
        );
        Edit("UI/Furnish/Stores");
        var editor = OperateMgr.Instance;
        List<string> done = [];
        for (int i = 0; i < 60; i++)
        {
            // A thing lying over another is kept as the tile's OverlapOccupant, so both have to be
            // gathered. Distinct is needed because one thing can occupy several tiles.
            MockItemCtrl[] standing =
            [
                .. TileMgr
                    .Instance.LivingTiles.Select(static tile => tile.Occupant)
                    .Concat(TileMgr.Instance.LivingTiles.Select(static tile => tile.OverlapOccupant))
                    .OfType<DecorateItemCtrl>()
                    .Distinct(),
            ];
            StorageItemInfo[] stored = [.. editor.GetAllStorageItemInfos().Values.SelectMany(static store => store.Values)];
            // Checked before each step, so a loss or a double shows right after the step that
            // caused it, as the last line of the list.
            Assert.True(things == standing.Length + stored.Sum(static each => each.ItemIds.Count), string.Join('\n', done));
            // With nothing standing the index is 0 and the result null, which Fidget accepts.
            var item = standing.ElementAtOrDefault(random.Next(Math.Max(1, standing.Length)));
            done.Add(Fidget(random, item, stored));
            // About every third step is followed by a pause, so steps also come while the one
            // before is still under way.
            if (random.Next(3) == 0)
            {
                Hand.Wait(0.3f);
            }
        }

        // Saving fails while something lies where it can't stand. Everything unsaved is then given
        // up, so the comparison below starts from a settled state.
        if (!editor.SaveEdit(null))
        {
            editor.CancelEdit();
        }

        WaitForAnswers();
        // A refusal by the server closes edit mode, so its being open shows that the saves were
        // accepted.
        Assert.True(editor.EnabledEditMode, "The server refused:\n" + string.Join('\n', done));
        string street = Street;
        string bag = Packed();
        int count = 0;
        // Counts on the server's side over street, island, bag and bubbles. An item saved in two
        // places would make it more than nine, a lost one fewer.
        EnterIslandAfter(player =>
            count = player
                .Street.Items.Concat(player.Island.Items)
                .Concat(player.Get<BagData>().Things.Select(static packed => packed.Item))
                .Concat(player.Island.Bubbles.SelectMany(static bubble => bubble.Items.Values))
                .Count(static item => item.ConfigId is c_Cactus or c_Mailbox or c_Washing)
        );
        GoHome();
        Assert.Equal((street, bag, things), (Street, Packed(), count));
        Assert.Empty(Errors);

        static string Packed() => string.Join(' ', BackpackMgr.Instance.TravellingBagDic.Keys.Order());
    }

    /// <summary>Does one thing that the tools can do.</summary>
    private string Fidget(Random random, MockItemCtrl? item, StorageItemInfo[] stored)
    {
        var editor = OperateMgr.Instance;
        var mover = GameEntry.GameEntityMoverManager;
        // Drawn before it is known what is possible. A case whose condition fails falls to a later
        // one: with an empty store, 0 to 2 put something away instead, and with nothing standing
        // either they do nothing.
        int what = random.Next(12);
        if (what is 6 or 7 && item?.Entity?.InteractiveComponent is { IsSelectedStatus: false } other)
        {
            // Only what is in hand is moved, and taking it up may end what it came from.
            mover.Select(other, 0);
            // Choosing a thing can end the step in hand and send this very item back to the store.
            // It then has no tile and can't be turned or moved.
            item = item.MetaTile == null ? null : item;
        }

        switch (what)
        {
            case < 3 when stored.Length > 0:
                var from = stored[random.Next(stored.Length)];
                string placed = $"place {from.ItemDef.ID} {from.Source}";
                editor.ItemPlace(from.ItemDef, from.Source);
                return placed;
            case < 6 when item != null:
                // The hand is emptied first, so the mover doesn't hold on to a thing that is about
                // to leave the street.
                mover.DeSelect();
                editor.ItemStorage(item);
                return $"put away {item}";
            case 6 when item != null:
                editor.ItemMirrorFlip(item);
                return $"turn {item}";
            case 7 when item != null:
                // A place among the nine tiles from the corner on. GetMetaTile may give null, and
                // the item is then set down on the tiles it has.
                var place = TileMgr.Instance.GetMetaTile(m_X + random.Next(3), m_Y + random.Next(3), item.W, item.H);
                item.OccupyAndMoveToTargetTileOnEditMode(place ?? item.MetaTile, isEdit: true);
                return $"move {item} to {place}";
            case 8:
                return $"put down: {editor.SaveEditStep()}";
            case 9:
                editor.CancelEditStep();
                return "give the step up";
            // One in three of these draws counts, so giving all up comes about once in 36 steps
            // and leaves longer runs of changes to build up.
            case 10 when random.Next(3) == 0:
                editor.CancelEdit();
                return "give all up";
            case 11:
                return $"save: {editor.SaveEdit(null)}";
            default:
                return "nothing";
        }
    }

    /// <summary>
    /// The first open tile of the island with nothing on it. It throws when there is none, so
    /// callers need to check for room first.
    /// </summary>
    private static COORD FreeTile(Player player) =>
        player
            .Data.Tiles.Where(static tile => tile.Status == 1)
            .Select(static tile => new COORD { X = tile.X, Y = tile.Y })
            .First(place => player.Island.ItemAt(place.X!.Value, place.Y!.Value) == null);

    /// <summary>
    /// One thing unknown to the server spoils the whole save: the valid move of the cactus is
    /// undone along with it. Afterwards the street can be furnished and saved again.
    /// </summary>
    [Fact]
    public void When_the_server_refuses_all_is_as_before()
    {
        EnterStreet((c_Cactus, 0, 0));
        // Put into the client's bag alone. The game offers it in the tray like a real item, but
        // the server has none with this id and refuses.
        BackpackMgr.Instance.PutInTravellingBag(
            new TravellingBagItemInfo("nobody's", GameEntry.ConfigTable.Tables.DTItemDef[c_Mailbox], 0)
        );
        Edit("UI/Furnish/Stores");
        TakeOut(c_Mailbox);
        Press("Confirm");
        TapTile(0, 0);
        DragTile(0, 0, 3, 1);
        Press("Confirm");
        Hand.Tap(Texts.Get("UI/Furnish/Keep"));
        Hand.WaitFor(
            "the old street",
            static () => Street == "610101 0,0" && !OperateMgr.Instance.EnabledEditMode && Hand.Find(nameof(OperateMapEditorForm)) == null
        );
        // The made-up item doesn't return to the bag, as the bag again shows what the server has.
        Hand.WaitFor("the empty bag", static () => BackpackMgr.Instance.GetItemTotalCount() == 0);
        WaitForAnswers();
        Assert.Equal("610101 0,0", Street);
        // And it can be furnished again.
        Edit("UI/Furnish/Several");
        TapTile(0, 0);
        DragTile(0, 0, 1, 0);
        Hand.Tap(Texts.Get("UI/Furnish/Keep"));
        AssertServerAgrees();
    }

    /// <summary>
    /// Two saves are sent without a frame between them. The first is valid and the second is not,
    /// and the answer to the first must not hide the refusal of the second.
    /// </summary>
    [Fact]
    public void A_refusal_counts_also_when_another_save_was_under_way()
    {
        EnterStreet(
            [(c_Cactus, 0, 0)],
            static player =>
            {
                var washing = player.Street.Create(c_Washing);
                player.Street.Remove(washing);
                Bag.Pack(player, washing);
            }
        );
        var editor = OperateMgr.Instance;
        var items = GameEntry.ConfigTable.Tables.DTItemDef;
        BackpackMgr.Instance.PutInTravellingBag(new TravellingBagItemInfo("nobody's", items[c_Mailbox], 0));
        Edit("UI/Furnish/Stores");
        // This turn of the cactus is the valid change that makes up the first save.
        editor.ItemMirrorFlip((MockItemCtrl)ItemMgr.Instance.GetItems(c_Cactus)!.Single());
        Assert.True(editor.SaveEdit(null));
        editor.ItemPlace(items[c_Washing], ItemSource.Backpack);
        Assert.True(editor.SaveEditStep());
        editor.ItemPlace(items[c_Mailbox], ItemSource.Backpack);
        Assert.True(editor.SaveEdit(null));
        // Both things have left the bag on the client's side before the server has answered.
        Assert.Equal(0, BackpackMgr.Instance.GetItemTotalCount());
        // The washing is real and comes back, the made-up mailbox doesn't, so exactly one thing is
        // in the bag.
        Hand.WaitFor(
            "what was in the bag",
            static () => !OperateMgr.Instance.EnabledEditMode && BackpackMgr.Instance.GetItemTotalCount() == 1
        );
    }

    /// <summary>
    /// The server stops while changes are open, either just confirmed or also sent off with
    /// SaveEdit. In both cases the map is loaded again after the new connection and everything lies
    /// where it was.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task What_the_server_never_heard_of_lies_where_it_was(bool isSaved)
    {
        EnterStreet(
            [(c_Cactus, 0, 0)],
            static player =>
            {
                player.Island.Create(c_Mailbox);
                var washing = player.Street.Create(c_Washing);
                player.Street.Remove(washing);
                Bag.Pack(player, washing);
            }
        );
        int free = TileMgr.Instance.MergeEmptyLivingTileCount;
        Edit("UI/Furnish/Stores");
        TakeOut(c_Mailbox);
        TakeOut(c_Washing);
        Press("Confirm");
        Game.StopServer();
        if (isSaved)
        {
            Assert.True(OperateMgr.Instance.SaveEdit(null));
        }

        await Game.StartServer();
        Hand.WaitFor("the connection", static () => GameEntry.WebSocket.IsConnected);
        Hand.WaitFor(
            "the street as it was",
            static () =>
                MapMgr.Instance is { IsOutOfDate: false, MapDataLoadComplete: true }
                && !OperateMgr.Instance.EnabledEditMode
                && Street == "610101 0,0"
                && BackpackMgr.Instance.GetItemTotalCount() == 1
        );
        WaitForAnswers();
        // The mailbox is on the island again and takes up its tile there, and the washing is back
        // in the bag.
        Assert.Equal(
            (free, 1, 1),
            (
                TileMgr.Instance.MergeEmptyLivingTileCount,
                ItemMgr.Instance.GetItems(c_Mailbox)?.Count,
                BackpackMgr.Instance.GetItemTotalCount()
            )
        );
        // The tiles are asked directly, since a thing that was taken back could still be entered
        // as the occupant of one. The cactus on its tile is the single one left.
        Assert.Single(TileMgr.Instance.LivingTiles, static tile => tile.Occupant is DecorateItemCtrl);
    }

    /// <summary>
    /// Opens the editor and then taps the tool with the given text key. The pause in between lets
    /// the form come to rest before its buttons are tapped.
    /// </summary>
    private void Edit(string tool)
    {
        Hand.Tap(Texts.Get("Function/Edit"));
        Hand.WaitForNode(nameof(OperateMapEditorForm));
        Hand.Wait(1);
        Hand.Tap(Texts.Get(tool));
        Hand.Wait(0.5f);
    }

    // What can be taken out.
    private string Tray() =>
        string.Join(
            "; ",
            Hand.WaitForNode(nameof(OperateMapEditorForm))
                .GetInChildren<OperateMapEditorFormGridAdapter>()!
                .Data.Where(static model => model.ItemDef != null)
                .Select(static model => $"{model.ItemDef!.ID} x{model.Num}")
        );

    /// <summary>
    /// Finds the entry by its id and taps the cell with the same index. With no such entry the
    /// index is -1 and the access to the cells fails, so the storage or row tool has to be open
    /// with the thing in it.
    /// </summary>
    private void TakeOut(int configId)
    {
        var cell = Hand.WaitForNode(nameof(OperateMapEditorForm)).GetInChildren<OperateMapEditorFormGridAdapter>()!;
        int index = cell.Data.ToList().FindIndex(model => model.ItemDef?.ID == configId);
        Hand.TapAt(Hand.ScreenPointOf(cell.Cells[index]));
        Hand.Wait(0.7f);
    }

    private void EnterStreet(params (int ConfigId, int X, int Y)[] things) => EnterStreet(things, static _ => { });

    /// <summary>
    /// Prepares the player before the login and then goes to the street. The land is chosen before
    /// things are put up and before change runs, so what change adds can't shift the corner.
    /// </summary>
    private void EnterStreet((int ConfigId, int X, int Y)[] things, Action<Player> change)
    {
        EnterIslandAfter(player =>
        {
            LateGame.PrepareStreet(player, 1);
            // Clears the island of what could be placed on the street, so trays and counts show
            // just what a test has put there. ToArray is needed because Remove changes the list
            // that is being read.
            foreach (var item in player.Island.Items.Where(static item => World.ItemDefOf(item.ConfigId).PlacementType != 0).ToArray())
            {
                player.Island.Remove(item);
            }

            // The corner is the first tile from which a field 4 wide and 3 deep belongs to the
            // player and is empty. Offsets of 0 to 3 and 0 to 2 are therefore free land; First
            // throws if there is no such field.
            var land = player.Get<HomeData>().Tiles.Select(static tile => (X: tile.X!.Value, Y: tile.Y!.Value)).ToHashSet();
            (m_X, m_Y) = Corner = land.First(tile =>
                new Footprint(tile.X, tile.Y, 4, 3).Cells.All(cell => land.Contains(cell) && player.Street.ItemAt(cell.X, cell.Y) == null)
            );
            foreach (var (id, x, y) in things)
            {
                player.Street.Create(id, new COORD { X = m_X + x, Y = m_Y + y });
            }

            change(player);
            // Comes last so that the comfort includes all that was just put up.
            Vantry.Server.Street.RefreshComfort(player, new RESOURCE());
        });
        GoHome();
    }

    private void GoHome()
    {
        Hand.GoTo(Map.Cloudrow);
        HideFigure();
        // About the middle of the 4 by 3 field, so that its tiles are in view for the taps that
        // follow.
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(m_X + 2, m_Y + 1));
        Hand.Wait(0.5f);
    }

    private static TileCtrl? TileUnder(System.Numerics.Vector2 place)
    {
        var (x, y) = GameUtility.GetCoordByTilePos(place);
        return TileMgr.Instance.GetTile(x, y);
    }

    // Whether a house is seen there.
    private static bool IsHidden(System.Numerics.Vector2 place) =>
        BuildingMgr
            .Instance.BuildTypeDic.Values.SelectMany(static same => same)
            .Any(house => Picking.IsPainted(house.Entity!.AnimComponent.AnimTarget, place));

    /// <summary>
    /// Gives null while nothing is in hand, which callers use as a sign of that. More than one set
    /// of buttons at a time makes SingleOrDefault throw.
    /// </summary>
    private static UINode? EditButton(string name) =>
        GameEntry.Entity.All.OfType<UIMockItemEditEntity>().SingleOrDefault()?.Node.Children[0].Find($"Btns/[IgnoreUGUIClick]Btn{name}")
        as UINode;

    // One of the buttons around the thing in hand.
    private void Press(string name)
    {
        // The buttons come up some time after a thing is chosen, so the search is repeated until
        // one is found, and that one is tapped.
        UINode? button = null;
        Hand.WaitFor(name, () => (button = EditButton(name)) != null);
        Hand.TapAt(ScreenPointOf(button!));
        Hand.Wait(0.5f);
    }

    /// <summary>
    /// The middle of the button whatever its pivot is. With a pivot of 0,0 and a size of 80 by 40
    /// the middle is 40,20 from it; with a pivot in the middle the offset is zero.
    /// </summary>
    private static System.Numerics.Vector2 ScreenPointOf(UINode button) =>
        Camera.Main.WorldToScreen(button.ToWorld((new System.Numerics.Vector2(0.5f) - button.Pivot) * button.Size));

    /// <summary>
    /// Taps the middle of a tile given as an offset from the corner. What the tap does depends on
    /// the tool: it chooses, moves, lays out or puts away.
    /// </summary>
    private void TapTile(int x, int y)
    {
        Hand.TapAt(ScreenPointOf(m_X + x, m_Y + y));
        Hand.Wait(0.5f);
    }

    /// <summary>
    /// Offsets from the corner again. The thing at the start has to be in hand already, or, outside
    /// the merge tool, the drag moves the view instead.
    /// </summary>
    private void DragTile(int fromX, int fromY, int toX, int toY)
    {
        Hand.Drag(ScreenPointOf(m_X + fromX, m_Y + fromY), ScreenPointOf(m_X + toX, m_Y + toY));
        Hand.Wait(0.5f);
    }
}
