/*
 * Tests touches on the island from the finger to the board: dragging, picking, merging, selecting,
 * moving the camera, fog, hands that point and selling. Hand plays whole gestures and runs the
 * frames, while Input sets single presses, moves and releases where the exact order or frame
 * matters. Most tests lay out a few things, act at points computed from tiles, wait for the result
 * and compare with the server through AssertServerAgrees. Points on the screen depend on the
 * camera, so they have to be computed after it has moved.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

/// <summary>What the island answers to a touch.</summary>
public sealed class TouchTest : PlayTest
{
    private const int c_Marble = 310101;

    [Fact]
    public void What_another_window_takes_out_of_the_hand_goes_back()
    {
        EnterIslandWith((ThingId.Coin, -14, 13), (ThingId.Coin, -13, 13), (ThingId.Coin, -15, 11), (ThingId.SandBucket, -12, 10));
        // Noted before the gesture, since an interrupted drag must leave the board exactly like
        // this.
        string board = DescribeBoard();
        Hand.DragAndHold(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        // Held over (-12, 13), the coin has found the row at -14 and -13. A release here would
        // merge all three.
        Assert.Equal(2, ItemAt(-15, 11)!.MergePartners.Count);
        // Takes the pointer away without a release, as another window does, so the merge that was
        // offered must not happen.
        Input.Reset();
        Hand.Wait(0.5f);
        WaitForAnswers();
        Assert.Equal(board, DescribeBoard());

        // A press that was taken away is no tap either, nor half of a double one.
        Input.Press(0, ScreenPointOf(-12, 10));
        // Lets the press be seen for two frames before it is taken away.
        Hand.RunFrame();
        Hand.RunFrame();
        Input.Reset();
        Hand.Wait(0.5f);
        WaitForAnswers();
        Assert.Equal(board, DescribeBoard());
        Assert.Null(GameEntry.GameEntityMoverManager.PreviousObject);

        // The same drag with a real release now merges, so nothing was left over from the two
        // broken gestures.
        Hand.Drag(ScreenPointOf(-15, 11), ScreenPointOf(-12, 13));
        Hand.WaitFor("the stack", static () => ItemAt(-12, 13)?.Info.DefId == ThingId.CoinStack);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_is_let_go_while_the_board_is_loaded_again_stays_in_nobodys_hand()
    {
        EnterIslandWith((ThingId.Coin, -14, 13), (ThingId.Shell, -12, 11));
        Hand.DragAndHold(ScreenPointOf(-14, 13), ScreenPointOf(-12, 13));
        // The board is asked for within the frame, so that it can't come before the finger has left.
        Scope.Program.Delay(0, MapMgr.Instance.ReloadMap);
        // Released before the next frame runs, and so before the reload queued above can bring its
        // board.
        Input.Release(0, ScreenPointOf(-12, 13));
        Hand.RunFrame();
        // Makes sure that the reload was under way when the finger left; otherwise the test would
        // show nothing.
        Assert.True(MapMgr.Instance.IsOutOfDate);
        WaitForAnswers();
        Assert.Null(GameEntry.GameEntityMoverManager.ActiveObject);
        // A new drag of another thing shows that the mover isn't stuck with the old one.
        Hand.Drag(ScreenPointOf(-12, 11), ScreenPointOf(-15, 11));
        Hand.WaitFor("the shell there", static () => ItemAt(-15, 11)?.Info.DefId == ThingId.Shell);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void After_two_fingers_things_can_be_taken_whichever_leaves_last()
    {
        EnterIslandWith((ThingId.Shell, -12, 11));
        Vector2 left = new(200, 950);
        Vector2 right = new(400, 950);
        Vector2 way = new(0, 5);
        Input.Press(0, left);
        Input.Press(1, right);
        Hand.RunFrame();
        // The first finger leaves first, so the second one alone carries the gesture to its end,
        // 10 steps of 5 pixels.
        Input.Release(0, left);
        for (int i = 1; i <= 10; i++)
        {
            Hand.RunFrame();
            Input.Move(1, right + way * i);
        }

        Input.Release(1, right + way * 10);
        Hand.Wait(1);
        // Would fail if the mover still took the gesture for one of two fingers.
        Hand.Drag(ScreenPointOf(-12, 11), ScreenPointOf(-15, 11));
        Hand.WaitFor("the shell there", static () => ItemAt(-15, 11)?.Info.DefId == ThingId.Shell);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_tap_on_free_land_sends_the_selected_thing_there_however_far()
    {
        EnterIslandWith((ThingId.Shell, -15, 10));
        TapMap(ScreenPointOf(-15, 10));
        // Five tiles away in both directions, on land that isn't next to the shell.
        TapMap(ScreenPointOf(-10, 15));
        Hand.WaitFor("the shell there", static () => ItemAt(-10, 15)?.Info.DefId == ThingId.Shell);
        // The selection ends with the move, so another tap on free land sends nothing.
        Assert.Null(GameEntry.GameEntityMoverManager.PreviousObject);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_tall_item_merges_with_the_tall_one_on_whose_upper_half_it_is_dropped()
    {
        const int pine = 210703;
        EnterIslandWith((pine, -14, 12), (pine, -15, 12), (pine, -12, 10));
        // A point 2.6 units above the foot of the pine, on its upper half.
        var top = Camera.Main.WorldToScreen(ItemAt(-14, 12)!.Entity!.Node.LocalPosition.ToVector2() + new Vector2(0, 2.6f));
        // By the tiles alone this point belongs to (-13, 13), the free place behind. Only the
        // picture of the pine makes it mean (-14, 12).
        Assert.Equal((-13, 13), GameUtility.GetCoordByTilePos(Camera.Main.ScreenToWorld(top)));
        Hand.DragAndHold(ScreenPointOf(-12, 10), top);
        Hand.Wait(0.5f);
        // While it is held there, the goal must already be the tile of the pine and not the one
        // behind.
        Assert.Equal((-14, 12), (ItemAt(-12, 10)!.TargetMetaTile!.CoordXLowerLeft, ItemAt(-12, 10)!.TargetMetaTile!.CoordYLowerLeft));
        // The panel of what is dragged covers no goal.
        Assert.Null(Hand.Find("m_InfoBarPanelTrans"));
        Hand.Drag(ScreenPointOf(-12, 10), top);
        // The next level has the next id, and it appears where the pine stood onto which the other
        // was dropped.
        Hand.WaitFor("what they become", static () => ItemAt(-14, 12)?.Info.DefId == pine + 1);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_marble_means_the_one_over_which_it_is_held_though_the_place_behind_touches_another()
    {
        const int marble = 310103;
        // The point aimed at lies over the tile behind (-14, 12), and that tile also touches the
        // marble at (-13, 12). The result must still appear at (-14, 12).
        EnterIslandWith((marble, -14, 12), (marble, -13, 12), (marble, -12, 10));
        Hand.Drag(
            ScreenPointOf(-12, 10),
            Camera.Main.WorldToScreen(ItemAt(-14, 12)!.Entity!.Node.LocalPosition.ToVector2() + new Vector2(0, 2.6f))
        );
        Hand.WaitFor("what they become", static () => ItemAt(-14, 12)?.Info.DefId == marble + 1);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void What_has_given_something_goes_nowhere_at_the_next_tap()
    {
        EnterIslandWith((ThingId.SandBucket, -15, 10));
        // Read before the tap, to show that the tap took exactly one.
        int left = ItemAt(-15, 10)!.Info.ClickableNum;
        TapMap(ScreenPointOf(-15, 10));
        WaitForAnswers();
        Assert.Equal(left - 1, ItemAt(-15, 10)!.Info.ClickableNum);
        // The same tap on free land would send a thing that is merely selected. This one has just
        // given something, so it must stay.
        TapMap(ScreenPointOf(-10, 15));
        // Leaves time for a move that should not come.
        Hand.Wait(1);
        Assert.Equal(ThingId.SandBucket, ItemAt(-15, 10)?.Info.DefId);
    }

    /// <summary>Where its picture covers the middle of the tile behind, a tall thing is taken, unless nothing else is left of what stands there.</summary>
    [Theory]
    [InlineData(210703, 210703, false)]
    [InlineData(210706, ThingId.Coin, true)]
    public void The_middle_of_a_tall_thing_means_what_is_hidden_there_and_else_that_thing(int tall, int behind, bool isHidden)
    {
        // The tall thing stands in front, and the point tapped is the middle of the tile behind. A
        // pine before another pine is taken itself, but the coin that 210706 hides can be reached
        // in no other place, so there the coin is meant.
        EnterIslandWith((tall, -14, 12), (behind, -13, 13));
        Assert.Equal(
            ItemAt(isHidden ? -13 : -14, isHidden ? 13 : 12)!.Entity,
            (EntityUnder(ScreenPointOf(-13, 13)) as BoardItemInteractive)?.Owner
        );
    }

    [Fact]
    public void What_a_hand_points_at_stands_before_the_others()
    {
        const int pine = 210703;
        EnterIslandWith((pine, -14, 12), (pine, -13, 13));
        var before = (MergeItemEntity)ItemAt(-14, 12)!.Entity!;
        var shown = (MergeItemEntity)ItemAt(-13, 13)!.Entity!;
        // Lies on the pine behind, at a spot where the picture of the front one covers it.
        var heart = shown.Node.LocalPosition.ToVector2() + new Vector2(0, 0.5f);
        // The starting point: without a hand the front pine is found here.
        Assert.Equal(before, Picking.FindItem(heart)?.Owner);
        shown.CheckGuideShowUI("Here!", 0);
        Hand.WaitFor("the hand", () => shown.IsPointedAt);
        // The hand lifts the pointed pine above the front one, both in drawing and in picking.
        Assert.True(shown.SortingGroup.Order > before.SortingGroup.Order);
        Assert.Equal(shown, Picking.FindItem(heart)?.Owner);
        // The hand goes while it is carried.
        Hand.DragAndHold(ScreenPointOf(-13, 13), ScreenPointOf(-15, 10));
        Hand.WaitFor("the end of the hand", () => !shown.IsPointedAt);
        Input.Release(0, ScreenPointOf(-15, 10));
        Hand.Wait(1);
        // Carried back to its old tile, so that order and picking can be compared at the same
        // place as before.
        Hand.Drag(ScreenPointOf(-15, 10), ScreenPointOf(-13, 13));
        Hand.Wait(1);
        // The lift must not outlast the hand: both pines have the same order again, and the front
        // one is found.
        Assert.Equal(before.SortingGroup.Order, shown.SortingGroup.Order);
        Assert.Equal(before, Picking.FindItem(heart)?.Owner);
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_tall_item_is_taken_by_its_upper_half_too()
    {
        const int pine = 210703;
        EnterIslandWith((pine, -14, 12), (ThingId.Shell, -15, 10));
        var item = ItemAt(-14, 12)!.Entity!;
        var top = Camera.Main.WorldToScreen(item.Node.LocalPosition.ToVector2() + new Vector2(0, 2.6f));
        // Proves that the point is outside the pine's own tile, so the drag can only work through
        // its picture.
        Assert.NotEqual((-14, 12), GameUtility.GetCoordByTilePos(Camera.Main.ScreenToWorld(top)));
        Hand.Drag(top, ScreenPointOf(-12, 10));
        Hand.WaitFor("the pine in its new place", static () => ItemAt(-12, 10)?.Info.DefId == pine);
        // Whoever has selected something else selects this instead, and doesn't send the other one to the land behind it. A padlock changes nothing there.
        item = ItemAt(-12, 10)!.Entity!;
        // Runs once unlocked and once locked, with the same outcome expected.
        foreach (bool isLocked in (bool[])[false, true])
        {
            item.AsMergeItem!.SetLock(isLocked);
            TapMap(ScreenPointOf(-15, 10));
            // Taps the picture above the tile behind the pine, while the shell is selected. That
            // land alone would call the shell over.
            TapMap(Camera.Main.WorldToScreen(item.Node.LocalPosition.ToVector2() + new Vector2(0, 2.6f)));
            Assert.Equal(item.Node, GameEntry.GameEntityMoverManager.PreviousObject?.Node);
            // The shell hasn't moved, so the tap was taken for the pine and not for the land.
            Assert.Equal(ThingId.Shell, ItemAt(-15, 10)?.Info.DefId);
        }

        Assert.Equal(pine, ItemAt(-12, 10)?.Info.DefId);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void A_ring_is_taken_by_its_hole_unless_something_stands_there()
    {
        const int ring = 200105;
        EnterIslandWith((ring, -14, 12));
        Hand.Wait(0.5f);
        // Above the foot, in the middle of the opening, where the next two checks show that
        // nothing is painted and the tile behind begins.
        var hole = ItemAt(-14, 12)!.Entity!.Node.Position.ToVector2() + new Vector2(0, 1.8f);
        Assert.False(((SpriteNode)ItemAt(-14, 12)!.Entity!.Node.Find("AnimTarget/Body")!).IsPaintedAt(hole));
        Assert.Equal((-13, 13), GameUtility.GetCoordByTilePos(hole));
        // With nothing behind it, the ring is taken by the hole all the same.
        Hand.Drag(Camera.Main.WorldToScreen(hole), ScreenPointOf(-12, 10));
        Hand.WaitFor("the ring in its new place", static () => ItemAt(-12, 10)?.Info.DefId == ring);

        EnterIslandWith((ring, -14, 12), (ThingId.Shell, -13, 13));
        Hand.Wait(0.5f);
        // Now a shell stands on the tile behind, and seen through the hole it comes before the
        // ring.
        Assert.Equal(ItemAt(-13, 13)!.Entity, Picking.FindItem(hole)?.Owner);
    }

    [Fact]
    public void A_ladder_is_taken_between_its_rungs_too_but_not_where_nothing_is_seen()
    {
        const int ladder = 200204;
        EnterIslandWith((ladder, -14, 12), (ThingId.Shell, -13, 13));
        Hand.Wait(0.5f);
        var foot = ItemAt(-14, 12)!.Entity!.Node.Position.ToVector2();
        // Between two rungs, with the shell's tile behind it, much like the hole of the ring.
        Vector2 gap = foot + new Vector2(0, 1.8f);
        // Beside and above the ladder, where nothing is drawn yet, so nothing may be found there.
        Vector2 bubble = foot + new Vector2(1.4f, 4.3f);
        Assert.False(((SpriteNode)ItemAt(-14, 12)!.Entity!.Node.Find("AnimTarget/Body")!).IsPaintedAt(gap));
        Assert.Equal((-13, 13), GameUtility.GetCoordByTilePos(gap));
        // Unlike the ring, the ladder wins here although the shell stands on the tile behind.
        Assert.Equal(ItemAt(-14, 12)!.Entity, Picking.FindItem(gap)?.Owner);
        // What it gives will be shown there, but it has nothing yet.
        Assert.Null(Picking.FindItem(bubble));
    }

    [Fact]
    public void What_is_drawn_in_front_is_taken_even_by_its_edge()
    {
        const int logs = 210702;
        EnterIslandWith((ThingId.RedKey, -15, 11), (logs, -15, 12), (logs, -14, 12));
        Hand.Wait(0.5f);
        SpriteNode front = BodyOf(-15, 11);
        SpriteNode back = BodyOf(-14, 12);
        var bounds = front.LocalBounds;
        int both = 0;
        // Goes over the whole picture in steps of 0.2, so that its edges are tried as well as its
        // middle.
        for (float x = bounds.Left; x < bounds.Right; x += 0.2f)
        {
            for (float y = bounds.Top; y < bounds.Bottom; y += 0.2f)
            {
                var place = front.ToWorld(new Vector2(x, y));
                // Near the middle of the tiles behind, the things standing there may be meant
                // instead, so these points are left out.
                if (
                    Vector2.Distance(place, GameUtility.GetTileV2PosByCoord(-14, 12)) < 0.5f
                    || Vector2.Distance(place, GameUtility.GetTileV2PosByCoord(-15, 12)) < 0.5f
                )
                {
                    continue;
                }

                // Picking takes whole pixels. The painted check therefore uses the same rounded
                // pixel, or the two could disagree at an edge.
                var screen = Camera.Main.WorldToScreen(place);
                if (
                    front.IsPaintedAt(Camera.Main.ScreenToWorld(new Vector2((int)screen.X, (int)screen.Y)))
                    && GameEntry.InputManager.GetObjectUnderScreenPoint((int)screen.X, (int)screen.Y) is BoardItemInteractive found
                )
                {
                    Assert.Equal(ItemAt(-15, 11)!.Entity, found.Owner);
                    // Counts the points where the thing behind is painted, too.
                    both += back.IsPaintedAt(place) ? 1 : 0;
                }
            }
        }

        // At least one point must lie on both pictures, or the loop would never have tried the
        // case in question.
        Assert.NotEqual(0, both);

        static SpriteNode BodyOf(int x, int y) => (SpriteNode)ItemAt(x, y)!.Entity!.Node.Find("AnimTarget/Body")!;
    }

    [Fact]
    public void A_wide_window_shows_the_island_and_not_the_sea_beside_it()
    {
        Screen.Resize(1280, 720);
        EnterIsland();
        Hand.Wait(1);
        // How far the camera has come from the map's own starting place. More than one unit would
        // mean that the wide window has pushed it aside.
        var away = GameEntry.CameraManager.Position2D - MapMgr.Instance.MapDef!.DefaultCameraPos;
        Assert.InRange(away.Length(), 0, 1);
    }

    [Fact]
    public void What_is_pushed_to_the_side_of_a_very_wide_window_stays_there()
    {
        Screen.Resize(1800, 600);
        EnterIslandAfter(static player => player.Island.PackIntoBubble([player.Island.Create(ThingId.Coin)]));
        var bubble = GameEntry.Entity.All.OfType<ItemBubbleEntity>().Single(static each => each.Available);
        var camera = GameEntry.CameraManager;
        camera.UpdateMainCameraOrthographicSize(99);
        Hand.Wait(1);
        // Puts the bubble 5 units inside the camera's right limit, close to the side but still on
        // the map.
        bubble.Node.LocalPosition = bubble.Node.LocalPosition with { X = camera.Position2D_Max.X - 5 };
        Hand.Wait(1.5f);
        // It must still be there after a second and a half, and not be taken for one that has
        // drifted off.
        Assert.True(bubble.Available);
    }

    [Fact]
    public void The_map_follows_a_finger_and_keeps_to_its_edges()
    {
        EnterIslandWith();
        var camera = GameEntry.CameraManager;
        Vector2 from = new(200, 950);
        Vector2 middle = new(300, 950);
        Vector2 to = new(500, 850);
        Hand.DragAndHold(from, middle);
        // The place on the map under the finger. While the finger is down, this place must stay
        // under it.
        var held = Camera.Main.ScreenToWorld(middle);
        for (int i = 1; i <= 20; i++)
        {
            // Twenty steps of 10 pixels across and 5 down the scale, one a frame, so it is a
            // steady pull and not a jump.
            Input.Move(0, Vector2.Lerp(middle, to, i / 20f));
            Hand.RunFrame();
        }

        AssertNear(held, Camera.Main.ScreenToWorld(to));
        // Let go on its way it glides on for a moment, the same way.
        var left = camera.Position2D;
        Input.Release(0, to);
        Hand.Wait(1);
        var way = camera.Position2D - left;
        // The camera goes against the finger. The finger went by (200, -100), so X must fall and Y
        // must rise.
        Assert.True(way is { X: < -0.5f, Y: > 0.2f }, $"{way}");
        left = camera.Position2D;
        Hand.Wait(0.2f);
        // After the first second the glide has to be over, so a further moment changes nothing.
        Assert.Equal(left, camera.Position2D);
        // A swipe between two frames takes it along, too.
        held = Camera.Main.ScreenToWorld(from);
        // Press, move and release come with no frame between them, so the whole swipe has to be
        // read from the events.
        Input.Press(0, from);
        Input.Move(0, to);
        Input.Release(0, to);
        Hand.Wait(1);
        AssertNear(held, Camera.Main.ScreenToWorld(to));
        left = camera.Position2D;

        // A locked camera ignores the same drag altogether.
        camera.IsLocked = true;
        Hand.Drag(from, to);
        Assert.Equal(left, camera.Position2D);
        camera.IsLocked = false;
        // Asks for a place far outside on each side. The camera has to end nearer than that,
        // within its limits.
        foreach (var far in (Vector2[])[new(9999, 0), new(-9999, 0), new(0, 9999), new(0, -9999)])
        {
            camera.SetCamera(far);
            Assert.InRange(camera.Position2D.Length(), 0, 999);
        }
    }

    [Fact]
    public void The_wheel_brings_the_map_nearer_unless_the_pointer_is_over_a_list()
    {
        EnterIslandWith();
        var camera = GameEntry.CameraManager;
        float size = camera.OrthographicSize;
        Hand.TurnWheel(1);
        Assert.True(camera.OrthographicSize < size);
        // Two steps back after one forward, so the size must end above the first value and not
        // merely return to it.
        Hand.TurnWheel(-2);
        Assert.True(camera.OrthographicSize > size);
        // After a tap the pointer still is on the button.
        Input.Move(0, Hand.ScreenPointOf("BtnUserInfo"));
        size = camera.OrthographicSize;
        Hand.TurnWheel(1);
        Assert.True(camera.OrthographicSize < size);
        Hand.Open(UIFormId.SettingForm);
        Hand.Wait(1);
        // Measured with the form open, because from here on the map must keep its size.
        size = camera.OrthographicSize;
        // Moves the pointer off the button and over the form before the wheel turns.
        Input.Move(0, new Vector2(375, 667));
        Hand.TurnWheel(1);
        Assert.Equal(size, camera.OrthographicSize);
    }

    [Fact]
    public void What_lies_between_two_fingers_stays_there()
    {
        EnterIslandWith();
        float size = GameEntry.CameraManager.OrthographicSize;
        // Puts both fingers down 40 pixels to each side of x = 300. Only then can the later calls
        // move them.
        Spread(40, 0);
        Hand.Wait(0.1f);
        // Both fingers go up by 60 together, which shifts the map. The middle between them is now
        // (300, 760).
        Spread(40, 60);
        var held = Camera.Main.ScreenToWorld(new Vector2(300, 760));
        // Widens the half distance from 40 to 100 in steps of 2, one a frame, around a middle that
        // stays.
        for (int apart = 42; apart <= 100; apart += 2)
        {
            Spread(apart, 60);
        }

        // The view must have come clearly nearer, or the unmoved middle would prove nothing.
        Assert.True(GameEntry.CameraManager.OrthographicSize < size * 0.9f);
        AssertNear(held, Camera.Main.ScreenToWorld(new Vector2(300, 760)));

        void Spread(int apart, int up)
        {
            foreach (var (finger, side) in ((int, int)[])[(0, -1), (1, 1)])
            {
                var place = new Vector2(300 + side * apart, 700 + up);
                // Only the first call presses, finger by finger, because up is 0 and fewer than
                // two are down. Afterwards the fingers are only moved.
                if (Input.Touches.Count < 2 && up == 0)
                {
                    Input.Press(finger, place);
                }

                Input.Move(finger, place);
            }

            Hand.RunFrame();
        }
    }

    [Fact]
    public void The_map_comes_towards_what_is_dragged_to_an_edge()
    {
        EnterIslandWith((ThingId.Coin, -13, 12));
        var camera = GameEntry.CameraManager;
        // Starts with the coin in the middle, so that the camera can move only because of the
        // edge.
        camera.SetCenterAt(GameUtility.GetTileV2PosByCoord(-13, 12));
        Hand.Wait(0.1f);
        var left = camera.Position2D;
        // Holds the coin close to the right edge of the window.
        Hand.DragAndHold(ScreenPointOf(-13, 12), new Vector2(730, 700));
        Hand.Wait(1);
        Assert.True(camera.Position2D.X > left.X + 1, $"{camera.Position2D} after {left}");
        // Beyond the window it stays in sight.
        left = camera.Position2D;
        // Far left of the window. The camera has to turn round and follow that way.
        Input.Move(0, new Vector2(-90, 700));
        Hand.Wait(1);
        Assert.True(camera.Position2D.X < left.X - 1, $"{camera.Position2D} after {left}");
        // The pointer is at -90, but the coin must be kept within 20 pixels of the edge, where it
        // is still seen.
        Assert.InRange(Camera.Main.WorldToScreen(ItemAt(-13, 12)!.Entity!.Node.Position.ToVector2()).X, 0, 20);
        // What is taken from there leaves it where it is.
        Input.Reset();
        Hand.Wait(1);
        // Shifts the centre by the distance between x = 375 and x = 728, so the coin itself now
        // lies near the right edge.
        camera.SetCenterAt(
            GameUtility.GetTileV2PosByCoord(-13, 12)
                + Camera.Main.ScreenToWorld(new Vector2(375, 700))
                - Camera.Main.ScreenToWorld(new Vector2(728, 700))
        );
        Hand.Wait(0.1f);
        left = camera.Position2D;
        // Taken there and moved only upwards, it never comes nearer to the edge than where it was
        // picked up.
        Hand.DragAndHold(ScreenPointOf(-13, 12), ScreenPointOf(-13, 12) + new Vector2(0, 90));
        Hand.Wait(1);
        // Without this check the camera might stand still simply because nothing was taken.
        Assert.True(GameEntry.GameEntityMoverManager.IsDraggingObject);
        AssertNear(left, camera.Position2D);
    }

    [Fact]
    public void A_selection_ends_with_a_button_with_the_sea_and_with_a_pull_at_what_is_locked()
    {
        EnterIslandWith((ThingId.Shell, -13, 12));
        var mover = GameEntry.GameEntityMoverManager;
        Select();
        // A button of the interface ends the selection, though the tap never reaches the map.
        Hand.Tap("BtnUserInfo");
        Assert.Null(mover.PreviousObject);
        GameEntry.UI.CloseUIForm(UIFormId.UserInfoForm);
        Hand.Wait(2);

        Select();
        // Asks for a place far to the left, where the tap below meets the sea instead of land.
        GameEntry.CameraManager.SetCamera(new Vector2(-9999, 12));
        Hand.Wait(0.1f);
        Hand.TapAt(new Vector2(150, 700));
        Assert.Null(mover.PreviousObject);

        ItemAt(-13, 12)!.Entity!.AsMergeItem!.SetLock(true);
        GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(-13, 12));
        Hand.Wait(0.1f);
        // The locked shell can't be carried, but pulling at it must still end the selection, and
        // it must stay where it is.
        Hand.Drag(ScreenPointOf(-13, 12), ScreenPointOf(-13, 12) + new Vector2(100, 0));
        Assert.Null(mover.PreviousObject);
        Assert.NotNull(ItemAt(-13, 12));

        void Select()
        {
            GameEntry.CameraManager.SetCamera(GameUtility.GetTileV2PosByCoord(-13, 12));
            Hand.Wait(0.1f);
            TapMap(ScreenPointOf(-13, 12));
            Hand.Wait(0.5f);
            // Checks each time that something was selected, since the later checks for null would
            // otherwise pass by themselves.
            Assert.NotNull(mover.PreviousObject);
        }
    }

    [Fact]
    public void An_empty_pond_is_pale_until_it_has_something_again()
    {
        EnterIslandWith((ThingId.SandBucket, -13, 12));
        Assert.Equal(0, Pale());
        for (int i = 1; i <= 6; i++)
        {
            TapMap(ScreenPointOf(-13, 12));
            // Waits for each shell before the next tap, so that all six taps are counted.
            Hand.WaitFor($"shell {i}", () => ItemMgr.Instance.GetItemCount(ThingId.Shell) == i);
        }

        // The sixth shell was the last, and only now does the bucket turn pale.
        Assert.NotEqual(0, Pale());
        WallClock.Skip(TimeSpan.FromMinutes(5));
        Hand.WaitFor("its colour", static () => Pale() == 0);
        // Five minutes bring back two. Two minutes more make it three, so refilling doesn't stop
        // at the first.
        Assert.Equal(2, ItemAt(-13, 12)!.Info.ClickableNum);
        // It goes on until it is full.
        WallClock.Skip(TimeSpan.FromMinutes(2));
        Hand.WaitFor("one more", static () => ItemAt(-13, 12)!.Info.ClickableNum == 3);

        // Reads how far the colour is taken out of the picture, with 0 for its full colour.
        static float Pale() => ((SpriteNode)ItemAt(-13, 12)!.Entity!.Node.Find("AnimTarget/Body")!).Desaturation;
    }

    [Fact]
    public void Fog_tells_what_it_waits_for()
    {
        EnterIsland();
        TapMap(ScreenPointOf(-10, 18));
        Hand.WaitForNode("The fog fears brave elves. Three alike merge into a far braver one.");
    }

    [Fact]
    public void Fog_asks_for_no_strength_while_other_fog_can_go()
    {
        EnterIslandAfter(static player => player[CurrencyType.Power] = 50);
        // Picks an area that has no sign of its own and can't be opened yet. It has to point to
        // the queue and not to a lack of strength.
        FogMgr
            .Instance.FogAreaDic.Values.First(static area => area.UIFogUnlockSignEntity == null && !area.FitsUnlockCondition())
            .ShowWhyLocked();
        Hand.WaitForNode(Texts.Get("UI/Fog/Queue"));
    }

    [Fact]
    public void What_a_thing_at_the_top_says_hangs_below_it()
    {
        EnterIsland();
        // On this map a greater sum of x and y lies further up, so the largest sum among things
        // that aren't dead is the highest one.
        var highest = ItemMgr.Instance.ItemDic.Values.Where(static item => !item.Info.Dead).MaxBy(static item => item.X + item.Y)!;
        var thing = highest.Entity!.AsMergeItem!;
        // Aims 100 units below the thing, which brings it towards the top of the view, where words
        // above it would have no room.
        GameEntry.CameraManager.SetCamera(thing.Node.Position.ToVector2() - new Vector2(0, 100));
        thing.CheckGuideShowUI("Here I am.", 0);
        Hand.Wait(0.5f);
        var speaker = (WorldCanvas)GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Single(static each => each.IsPointing).Node;
        // The layout has to be worked out before the rectangle is read, or it would still be
        // without its true size.
        LayoutBox.Refresh(speaker.Content);
        Hand.RunFrame();
        var words = EntityUI.GetScreenRect((UINode)speaker.Content.Find("GuideText/Text")!);
        // The words must end no higher on the screen than the thing, and still within the window.
        Assert.InRange(words.Bottom, 1, Camera.Main.WorldToScreen(thing.Node.Position.ToVector2()).Y);
    }

    [Fact]
    public void The_hand_at_fog_that_is_going_says_nothing()
    {
        EnterIsland();
        var area = FogMgr.Instance.FogAreaDic.Values.First(static area => area.UIFogUnlockSignEntity != null);
        area.ShowGuideUI("Open it!");
        Hand.WaitFor("the hand", static () => UIEntityGuideEntity.IsAnyoneSpeaking);
        // Shows first that the hand does speak at fog that isn't going yet, so that the empty list
        // further down means something.
        Assert.NotEmpty(Words());
        // From here the fog waits for its unlocking, and the same call may bring the hand only
        // without words.
        area.StartWaitUnlock(World.Now, World.Hour);
        area.ShowGuideUI("Open it!");
        Hand.WaitFor("the hand", static () => UIEntityGuideEntity.IsAnyoneSpeaking);
        Assert.Empty(Words());

        static IEnumerable<Text> Words()
        {
            List<Text> words = [];
            // Collects the texts below the one hand that is pointing. Single fails if there are
            // none or several.
            GameEntry.Entity.All.OfType<UIEntityGuideEntity>().Single(static each => each.IsPointing).Node.GetAllInChildren(words);
            return words;
        }
    }

    [Fact]
    public void Fog_on_Cloudrow_behind_other_fog_says_so()
    {
        EnterIslandAfter(static player => player.Data.Level = 20);
        Hand.Give((int)CurrencyType.Comfort, 5000);
        Hand.GoTo(Map.Cloudrow);
        Hand.Wait(2);
        Hand.CloseForms();
        // Needs an area with tiles, because one of them is tapped, and without a sign, because a
        // sign is what the fog in front has.
        var behind = FogMgr.Instance.FogAreaDic.Values.First(static area => area is { UIFogUnlockSignEntity: null, Tiles.Count: > 0 });
        // Half the count gives a tile from the middle of the list: of 7 tiles the one with index
        // 3.
        GameEntry.CameraManager.SetCamera(behind.Tiles[behind.Tiles.Count / 2].Pos.ToVector2());
        Hand.Wait(0.5f);
        Hand.TapAt(Camera.Main.WorldToScreen(behind.Tiles[behind.Tiles.Count / 2].Pos.ToVector2()));
        Hand.WaitForNode(Texts.Get("UI/Fog/Queue"));
    }

    [Fact]
    public void Equal_items_that_touch_at_a_corner_merge_when_one_more_is_dropped_onto_one_of_them()
    {
        // The first two coins differ by one in both x and y, so they touch only at a corner. That
        // has to be enough for a row.
        EnterIslandWith((ThingId.Coin, -14, 12), (ThingId.Coin, -13, 13), (ThingId.Coin, -11, 11));
        Hand.Drag(ScreenPointOf(-11, 11), ScreenPointOf(-14, 12));
        // All three coins are gone, so the two at the corner and the dropped one merged together.
        Hand.WaitFor("the merge", static () => ItemMgr.Instance.GetItemCount(ThingId.Coin) == 0);
        AssertServerAgrees();
    }

    [Fact]
    public void The_button_of_what_is_chosen_leaves_free_what_lies_beside_it()
    {
        const int box = 230301;
        (int X, int Y)[] behind = [(-12, 13), (-13, 14)];
        EnterIslandWith([(box, -14, 12), .. behind.Select(static place => (ThingId.Coin, place.X, place.Y))]);
        TapMap(ScreenPointOf(-14, 12));
        Hand.Wait(1);
        // The button is found 40 pixels above the middle of the tile behind the box.
        Assert.IsType<UIButtonEntityInteractive>(EntityUnder(ScreenPointOf(-13, 13) + new Vector2(0, 40)));
        // The button may cover that one spot, but the coins to both sides must still be found at
        // the middle of their own tiles.
        Assert.All(
            behind,
            place => Assert.Equal(ItemAt(place.X, place.Y)!.Entity!.InteractiveComponent, EntityUnder(ScreenPointOf(place.X, place.Y)))
        );
    }

    [Fact]
    public void A_button_over_a_thing_is_touched_by_its_outline_too()
    {
        const int lobster = 210105;
        EnterIslandWith((lobster, -14, 12));
        TapMap(ScreenPointOf(-14, 12));
        Hand.Wait(1);
        // Finds the button by the end of its path and takes its outline on the screen to measure
        // from.
        var face = EntityUI.GetScreenRect(
            (UINode)Collider.All.Single(static each => each.Node.FullPath.EndsWith("ClickHarvestPart/Btn", StringComparison.Ordinal)).Node
        );
        // Two pixels past the edge still count as the button, and eight pixels no longer do. Its
        // margin must end somewhere between.
        Assert.IsType<UIButtonEntityInteractive>(EntityUnder(new Vector2(face.MidX, face.Bottom + 2)));
        Assert.IsNotType<UIButtonEntityInteractive>(EntityUnder(new Vector2(face.MidX, face.Bottom + 8)));
    }

    [Fact]
    public void A_thing_beside_two_grey_ones_merges_when_it_is_dropped_onto_one_of_them()
    {
        EnterIslandAfter(static player =>
        {
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            player.Island.Create(ThingId.Coin, new CommonMap.COORD { X = -13, Y = 9 });
            foreach (var tile in player.Data.Tiles.Where(static tile => tile is { X: -14 or -15, Y: 9 }))
            {
                // The tile is open only for the moment in which the coin is created, and gets its
                // grey status back straight after.
                tile.Status = 1;
                player.Island.Create(ThingId.Coin, new CommonMap.COORD { X = tile.X, Y = tile.Y }).Location = 6;
                tile.Status = 2;
            }
        });
        // Confirms that the client sees the laid coin as dead, which the rest of the test relies
        // on.
        Assert.True(ItemAt(-14, 9)!.Info.Dead);
        // Whoever only lifts it and puts it back merges nothing.
        Hand.Drag(ScreenPointOf(-13, 9), ScreenPointOf(-13, 9) + new Vector2(15, 0));
        WaitForAnswers();
        // All three coins are still there, although the lifted one lay beside two of its kind all
        // the time.
        Assert.Equal(3, ItemMgr.Instance.ItemDic.Count);
        Hand.Drag(ScreenPointOf(-13, 9), ScreenPointOf(-14, 9));
        // The stack appears at (-13, 9), the free tile the coin came from, and not on the grey one
        // it was dropped on.
        Hand.WaitFor("the stack", static () => ItemAt(-13, 9)?.Info.DefId == ThingId.CoinStack);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    /// <param name="grey">The grey tiles, as x and y. The things lie on the first.</param>
    [Theory]
    [InlineData(ThingId.Coin, 2, "", -14, 9, -15, 9, -14, 10, -14, 8, -13, 9)]
    [InlineData(ThingId.Coin, 1, "Tips/GreyFew", -14, 9)]
    [InlineData(ThingId.Coin, 2, "Tips/GreyInland", -14, 9, -15, 9, -14, 10, -14, 8, -13, 9, -15, 10, -15, 8, -16, 9)]
    [InlineData(c_Marble, 2, "Tips/GreyLand", -14, 9, -15, 9, -14, 10, -14, 8, -13, 9)]
    public void A_thing_dropped_onto_its_like_on_grey_land_merges_beside_any_of_them_or_tells_what_is_missing(
        int thing,
        int things,
        string told,
        params int[] grey
    )
    {
        (int X, int Y)[] land = [.. grey.Chunk(2).Select(static at => (at[0], at[1]))];
        EnterIslandAfter(player =>
        {
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            player.Island.Create(thing, new CommonMap.COORD { X = -12, Y = 13 });
            // Opens a whole block of 7 by 5 tiles first, so that exactly the tiles named by the
            // case are grey in it.
            foreach (var tile in player.Data.Tiles.Where(static tile => tile is { X: >= -17 and <= -11, Y: >= 7 and <= 11 }))
            {
                tile.Status = 1;
            }

            for (int i = 0; i < land.Length; i++)
            {
                // Only the first places get a thing. The remaining grey tiles are there to shut
                // those things in.
                if (i < things)
                {
                    player.Island.Create(thing, new CommonMap.COORD { X = land[i].X, Y = land[i].Y }).Location = 6;
                }

                // Made grey after its thing has been created, as each of these tiles was opened
                // before.
                player.Data.Tiles.Single(tile => (tile.X, tile.Y) == land[i]).Status = 2;
            }
        });
        // The drop always goes to the first grey tile. In the first case (-15, 9) still has open
        // land beside it, so a merge is possible. In the third, grey tiles surround both coins, so
        // they are told to be inland.
        Hand.Drag(ScreenPointOf(-12, 13), ScreenPointOf(-14, 9));
        if (told == "")
        {
            Hand.WaitFor("the stack", static () => ItemMgr.Instance.GetItemCount(ThingId.CoinStack) == 1);
        }
        else
        {
            Hand.WaitForNode(Texts.Get(told));
        }

        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Things_that_merge_no_further_say_so_when_they_lie_together()
    {
        const int painting = 270305;
        EnterIslandAfter(static player =>
        {
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            // Two paintings lie side by side and the third lies apart, so at first there is no row
            // of three.
            foreach (int x in (int[])[-16, -15, -12])
            {
                player.Island.Create(painting, new CommonMap.COORD { X = x, Y = 12 });
            }
        });
        Hand.Drag(ScreenPointOf(-12, 12), ScreenPointOf(-12, 13));
        Hand.Wait(0.5f);
        // Moving it one tile brings it to no other painting, so nothing may be said yet.
        Assert.Null(Hand.Find(Texts.Get("Tips/LastLevel")));
        // At (-14, 12) it makes a row with -16 and -15, and only now the tip has to come.
        Hand.Drag(ScreenPointOf(-12, 13), ScreenPointOf(-14, 12));
        Hand.WaitForNode(Texts.Get("Tips/LastLevel"));
        Assert.Empty(Errors);
    }

    /// <param name="apart">Between the places, in widths of the screen.</param>
    /// <param name="at">Where the first place is seen then.</param>
    [Theory]
    [InlineData(0, 0.5f)]
    [InlineData(0.5f, 0.25f)]
    [InlineData(0.7f, 0.15f)]
    [InlineData(1f, 0.14f)]
    public void Two_places_are_both_in_view_and_if_they_are_too_far_apart_the_one_with_the_words(float apart, float at)
    {
        EnterIsland();
        Vector2 spoken = Camera.Main.ScreenToWorld(ScreenPointOf(-14, 12));
        // Turns a share of the screen's width into pixels and then into units of the map.
        Vector2 other = spoken + new Vector2(apart * Screen.Width, 0) / Camera.Main.PixelsPerUnit;
        GameEntry.CameraManager.ShowBoth(spoken, other, 0.1f);
        Hand.Wait(0.5f);
        // Both places fit while the middle between them is centred: the first is then at 0.5 -
        // apart / 2, so 0.5 gives 0.25 and 0.7 gives 0.15. A distance of 1 would put it on the
        // very edge at 0, so it is kept at 0.14.
        Assert.Equal(at, Camera.Main.WorldToScreen(spoken).X / Screen.Width, 0.01f);
    }

    [Fact]
    public void The_gifts_of_a_level_come_at_once_and_the_form_that_explains_them_soon()
    {
        EnterIslandWith(
            (ThingId.Coin, -15, 13),
            (ThingId.Coin, -14, 13),
            (ThingId.Coin, -12, 13),
            (ThingId.Coin, -11, 13),
            (ThingId.Coin, -13, 11)
        );
        // Dropped into the gap at -13, the fifth coin joins the two pairs to one row from -15 to
        // -11.
        Hand.Drag(ScreenPointOf(-13, 11), ScreenPointOf(-13, 13));
        // The third stack must be there without waiting for the form, which is looked for only
        // afterwards.
        Hand.WaitFor("the gift", static () => ItemMgr.Instance.GetItemCount(ThingId.CoinStack) == 3);
        Hand.Wait(2.5f);
        Assert.True(GameEntry.UI.HasUIForm(UIFormId.PlayerLevelUpForm));
        AssertServerAgrees();
    }

    [Fact]
    public void The_last_home_of_the_elves_stays()
    {
        const int home = 220101;
        EnterIslandWith((home, -13, 12));
        EnterIslandAfter(static player => player.Data.Level = 5);
        TapMap(ScreenPointOf(-13, 12));
        Hand.Wait(0.5f);
        // The button carries the price in its text, so it is found through the value in the item's
        // own row.
        Hand.Tap($"Sell {ItemAt(-13, 12)!.ItemDef.SellValue}");
        Hand.WaitForNode(Texts.Get("Tips/LastElfHouseNeeded"));
        // The refusal must leave the house on the board as well as show the tip.
        Assert.NotNull(ItemAt(-13, 12));
    }

    [Theory]
    [InlineData(210102, false)]
    [InlineData(210103, true)]
    [InlineData(210104, true)]
    [InlineData(220901, true)]
    public void What_is_worth_something_is_sold_only_when_the_player_is_sure(int configId, bool asks)
    {
        EnterIslandWith((configId, -13, 12));
        EnterIslandAfter(static player => player.Data.Level = 5);
        // Read before the sale, so that the price can be checked as a difference.
        int gold = Gold();
        // Kept now, because after the sale there is no item left to ask for its price.
        var row = ItemAt(-13, 12)!.ItemDef;
        TapMap(ScreenPointOf(-13, 12));
        Hand.Wait(0.5f);
        Hand.Tap($"Sell {row.SellValue}");
        if (asks)
        {
            Hand.WaitForNode("DialogImageForm");
            Hand.Wait(0.5f);
            // While the question is open nothing may have been sold. Only the answer does that.
            Assert.NotNull(ItemAt(-13, 12));
            Hand.Tap("OK");
        }

        Hand.WaitFor("the price", () => Gold() == gold + row.SellValue);
        Assert.Null(ItemAt(-13, 12));
        AssertServerAgrees();

        static int Gold() => UserDataManager.Instance.GetCurrencyOrProps((int)CurrencyType.Gold);
    }

    /// <summary>
    /// Compares by distance and allows a quarter of a unit, since points that go through pixels and
    /// a moving camera don't come back exactly.
    /// </summary>
    private static void AssertNear(Vector2 expected, Vector2 place) => Assert.InRange(Vector2.Distance(expected, place), 0, 0.25f);
}
