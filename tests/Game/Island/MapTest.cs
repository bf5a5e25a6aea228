/*
 * Checks the map as a whole: loading and leaving it, the camera, fog, the search for free places,
 * room for gains, entrances, night and day, backgrounds and the debug window. Most tests enter the
 * island with prepared data, act by taps or straight through the managers, and wait on a condition
 * before they compare. Maps load asynchronously and report through a callback, so those tests keep
 * a flag that the callback sets. RemoveMap comes before another map is loaded. Numbers that depend
 * on the camera or the land are read before the step that changes them.
 */
using System.Numerics;
using GameExpand;
using Vantry.Config;
using Vantry.Game;

namespace Vantry.Tests.Game;

public sealed class MapTest : PlayTest
{
    [Fact]
    public void A_friends_island_is_built_in_place_and_the_own_one_comes_back()
    {
        EnterIsland();
        // A description of the whole board before the visit. The same text has to come out after
        // the return, so a thing that was lost, moved or left over would show.
        string board = DescribeBoard();
        // The friend's island is as small as can be: one tile and one thing on it with two clicks
        // left. Whatever else is found afterwards must have stayed behind from the player's own
        // island.
        var friend = new S_FRIEND_MAP { MapId = 1 };
        friend.Map.Add(
            new CommonMap.MAP
            {
                X = -13,
                Y = 13,
                Status = 1,
                HealingPoint = 0,
                AllHealingPoint = 0,
            }
        );
        friend.Items.Add(
            new CommonMap.ITEM
            {
                ItemId = "theirs",
                ConfigId = ThingId.SandBucket,
                Location = 1,
                MapId = 1,
                CanClickCount = 2,
                Coord = new CommonMap.COORD { X = -13, Y = 13 },
            }
        );
        bool isLoaded = false;
        var map = MapMgr.Instance;
        // The own map is taken down before the friend's is built. The check for a single item
        // below would fail if things of the old one were left.
        map.RemoveMap(false);
        map.LoadFriendMap(1, null, () => isLoaded = true, friend, doNotChangeMapId: false);
        Hand.WaitFor("the friend's island", () => isLoaded);
        Assert.True(map is { isFriendMap: true, IsInSelfMap: false, MapId: 1 });
        Assert.Equal("theirs", Assert.Single(ItemMgr.Instance.ItemDic.Values).Info.ItemId);
        // Nobody takes what a friend's pond has, nor clears a friend's fog.
        TapMap(ScreenPointOf(-13, 13));
        // A short wait, so that a tap that did count would have had its effect before the clicks
        // are compared.
        Hand.Wait(0.5f);
        Assert.Equal(2, ItemAt(-13, 13)!.Info.ClickableNum);
        Assert.All(FogMgr.Instance.FogAreaDic.Values, static area => Assert.Null(area.UIFogUnlockSignEntity));

        // Reset before the second load. Otherwise the flag would still be true from the friend's
        // island and the wait would end at once.
        isLoaded = false;
        map.RemoveMap(false);
        map.BackSelfMap(null, () => isLoaded = true);
        Hand.WaitFor("the own island", () => isLoaded);
        Assert.True(map.IsInSelfMap);
        Assert.Equal(board, DescribeBoard());

        // Something asks for the view while it still comes nearer: it is the player's all the same.
        map.ChangeMap(2);
        Hand.WaitFor("the street's frame", static () => GameEntry.UI.HasUIForm(UIFormId.MockMainForm));
        GameEntry.CameraManager.SetCameraMove(default, 0.1f);
        Hand.WaitFor("a free view", static () => !GameEntry.CameraManager.IsLocked);
        Assert.Empty(Errors);
    }

    [Fact]
    public void The_view_moves_unasked_only_while_the_player_rests_and_comes_back_at_a_touch()
    {
        EnterIslandWith((210101, -13, 12));
        var camera = GameEntry.CameraManager;
        var middle = new System.Numerics.Vector2(Screen.Width, Screen.Height) / 2;
        // The position to which the view must return. It is compared for equality, so coming back
        // nearly to the same place isn't enough.
        var before = camera.Position2D;
        var far = camera.Position2D + new System.Numerics.Vector2(0, 40);
        // This tap counts as the player being busy, so the request right after it must leave the
        // view where it is.
        Hand.TapAt(middle);
        camera.TryShowPlace(far, 3);
        Hand.Wait(0.5f);
        Assert.Equal(before, camera.Position2D);
        Hand.WaitFor("rest", static () => GameEntry.UIPopupMgr.CanInterrupt);
        // A house's form holds the view.
        camera.IsLocked = true;
        // The player rests by now, so it is the lock alone that makes this return false.
        Assert.False(camera.TryShowPlace(far, 3));
        camera.IsLocked = false;
        // At first a tap means what was there; later it only brings the view back, and so does a second quick one.
        var shell = ScreenPointOf(-13, 12);
        // Each row is how long the view has been away and how often the player taps. After 0.2
        // seconds the tap still selects the shell; after a second neither one tap nor two quick
        // ones do. The view comes back in all three rows.
        foreach (var (seconds, taps) in ((float, int)[])[(0.2f, 1), (1, 1), (1, 2)])
        {
            camera.TryShowPlace(far, 3);
            Hand.Wait(seconds);
            Assert.NotEqual(before, camera.Position2D);
            for (int i = 0; i < taps; i++)
            {
                Hand.TapAt(shell);
            }

            // The second value is true for the first row alone, since just 0.2 is below 1. So it
            // says both that the shell was selected there and that it wasn't in the other two.
            Assert.Equal((before, seconds < 1), (camera.Position2D, IsSelected()));
            // A second later taps have their usual meaning again. The selection is cleared before
            // and after this proof, or one left over would pass for a new one in this round or the
            // next.
            Hand.Wait(1);
            GameEntry.GameEntityMoverManager.DeSelect();
            Hand.TapAt(shell);
            Assert.True(IsSelected());
            GameEntry.GameEntityMoverManager.DeSelect();
            Hand.WaitFor("rest", static () => GameEntry.UIPopupMgr.CanInterrupt);
        }

        // Whoever drags goes on from there, and carries nothing along.
        camera.TryShowPlace(far, 3);
        Hand.Wait(1);
        Hand.Drag(shell, shell + new System.Numerics.Vector2(-150, 0));
        // Dragging to the left moves the view to the right. Its height must be that of the start
        // and not of the far place, and the shell under the finger has to stay on its tile.
        Assert.Equal((true, before.Y, 210101), (camera.Position2D.X > before.X + 1, camera.Position2D.Y, ItemAt(-13, 12)?.Info.DefId));
        Hand.WaitFor("rest", static () => GameEntry.UIPopupMgr.CanInterrupt);
        // The drag has moved the view, so it is put back to make "before" the starting point
        // again.
        camera.SetCamera(before);
        // Above, with 3, a tap after one second still brought the view back. Here it is 0.5 and
        // the tap comes after 1.5 seconds: too late, so the view stays where it was led.
        camera.TryShowPlace(far, 0.5f);
        Hand.Wait(1.5f);
        var there = camera.Position2D;
        Assert.NotEqual(before, there);
        Hand.TapAt(middle);
        Hand.Wait(0.5f);
        Assert.Equal(there, camera.Position2D);

        static bool IsSelected() => GameEntry.GameEntityMoverManager.PreviousObject != null;
    }

    [Fact]
    public void Enough_power_clears_the_fog_and_shows_what_comes_next()
    {
        EnterIslandAfter(static player => player[CurrencyType.Power] = 45);
        Assert.Equal((0, 0), Cleared());
        // The tile is kept and asked again after the clearing, so the change has to reach this
        // very object.
        var tile = TileMgr.Instance.GetTile(-9, 17)!;
        Assert.True(tile.Fogged);
        // Aims one unit above the sign's position in the world and turns that into a point on the
        // screen. The position has to be known by now, since a missing one would throw here.
        Hand.TapAt(
            Camera.Main.WorldToScreen(
                FogMgr.Instance.GetFogArea(1)!.UIFogUnlockSignPos!.Value.ToVector2() + new System.Numerics.Vector2(0, 1)
            )
        );
        Hand.WaitFor("open land", static () => FogMgr.Instance.IsUnlockedFogArea(1));
        Assert.False(tile.Fogged);
        Assert.Equal(210701, ItemAt(-6, 13)!.Info.DefId);
        Hand.WaitFor("the next sign", static () => FogMgr.Instance.GetFogArea(2)!.UIFogUnlockSignEntity != null);
        // As many signs must be shown as there are areas that have one. A sign that stayed behind
        // from the cleared area would make the second number larger.
        Assert.Equal(
            FogMgr.Instance.FogAreaDic.Values.Count(static area => area.UIFogUnlockSignEntity != null),
            GameEntry.Entity.All.OfType<UIFogUnlockSignEntity>().Count(static sign => sign.Available)
        );
        // The fog takes a while to fade, and its entity may be gone only after the land is open.
        Hand.Wait(3);
        Assert.DoesNotContain(GameEntry.Entity.All, static entity => entity is FogEntity { FogAreaId: 1 });
        AssertServerAgrees();
        Assert.Equal((1, 0), Cleared());
        Assert.Empty(Errors);

        static (int, int) Cleared() => (FogMgr.Instance.GetUnlockedFogAreaCount_Free(), FogMgr.Instance.GetUnlockedFogAreaCount_PayFor());
    }

    /// <summary>
    /// The expected places are offsets from the anchor, and their order counts. A ring starts at
    /// the lower left, goes right along the lower edge, up, back along the upper edge and down
    /// again, and names a corner once.
    /// </summary>
    [Fact]
    public void A_place_is_sought_in_rings_around_the_anchor()
    {
        EnterIslandWith();
        const int x = -13;
        const int y = 13;
        Assert.Equal([(-1, -1), (0, -1), (1, -1), (1, 0), (1, 1), (0, 1), (-1, 1), (-1, 0)], Ring(1, 1, 1));
        // All places of two by two that touch one tile, and the four tiles under a thing of that size.
        Assert.Equal([(-1, -1), (0, -1), (0, 0), (-1, 0)], Ring(1, 0, 2));
        Assert.Equal([(0, 0), (1, 0), (1, 1), (0, 1)], Ring(2, 0, 1));
        // A thing of one tile on an anchor of one tile has no place at radius 0, for the anchor
        // itself isn't offered.
        Assert.Empty(Ring(1, 0, 1));

        // Anchor and size are used for both width and height, so these are squares. Subtracting x
        // and y turns the results into offsets from the anchor.
        IEnumerable<(int, int)> Ring(int anchor, int radius, int size) =>
            TileMgr
                .Instance.GetMetaTileRing(x, y, anchor, anchor, radius, size, size, allowOccupiedTile: false, allowDeadTile: false)
                .Select(static place => (place.CoordXLowerLeft - x, place.CoordYLowerLeft - y));
    }

    [Fact]
    public void What_comes_between_two_maps_is_there_on_the_next_one()
    {
        EnterIslandWith();
        GMManager.Startup();
        var map = MapMgr.Instance;
        map.RemoveMap(false);
        // Given while no map is loaded. The coins have nowhere to appear yet and must be kept
        // until the next map is there.
        GMManager.C_GM_Reward(ThingId.Coin, 3, GMManager.Add);
        Hand.Wait(1);
        // Checked here as well as at the end, so that an error from the time without a map is
        // noticed before loading begins.
        Assert.Empty(Errors);
        bool isLoaded = false;
        map.LoadMap(null, () => isLoaded = true);
        Hand.WaitFor("the island", () => isLoaded);
        Hand.WaitFor("the coins", static () => ItemMgr.Instance.GetItemCount(ThingId.Coin) == 3);
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Fact]
    public void Gains_fit_while_there_is_land_or_a_bubble_for_them()
    {
        // The first entry serves to learn which living tiles are empty. The second puts a coin on
        // all of them but three, and the sums below rest on those three.
        EnterIslandWith();
        (int, int)[] land = [.. TileMgr.Instance.EmptyLivingTiles.Select(static tile => (tile.X, tile.Y))];
        EnterIslandWith(land.Skip(3).Select(static tile => (ThingId.Coin, tile.Item1, tile.Item2)));
        // Four coins for three tiles: the fourth needs a bubble, and there is still room for one.
        Assert.True(MapMgr.Instance.HasSpaceOnMap(ThingId.Coin, 4, isShowErrorCode: false));
        int most = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.BubbleLimit;
        // Fills the bubbles up to the limit. Now just the three tiles are left, so four coins
        // don't fit until a bubble goes.
        EnterIslandAfter(player =>
            player.Island.Bubbles.AddRange(
                Enumerable.Range(0, most).Select(static i => new Vantry.Server.BubbleData { BubbleId = $"b{i}", Healing = 1 })
            )
        );
        Assert.False(MapMgr.Instance.HasSpaceOnMap(ThingId.Coin, 4, isShowErrorCode: false));
        BubbleMgr.Instance.RemoveBubble("b0");
        Assert.True(MapMgr.Instance.HasSpaceOnMap(ThingId.Coin, 4, isShowErrorCode: false));
        // Puts the bubble back so that the limit is reached again for the questions that follow.
        BubbleMgr.Instance.CreateBubble(new CommonMap.BUBBLE { BubbleId = "b0" });
        // Looking reserves nothing, and money needs no land.
        Assert.True(MapMgr.Instance.HasSpaceOnMap(ThingId.Coin, 3, isShowErrorCode: false));
        // Counted together, the coins need the three free tiles and the gold needs none. Were the
        // gold given a place, this would be refused.
        Assert.True(
            MapMgr.Instance.HasSpaceOnMap(
                [new CommonRewardInfo(ThingId.Coin, 3), new CommonRewardInfo((int)CurrencyType.Gold, 100)],
                isShowErrorCode: false
            )
        );
        // The check holds as soon as one of the two questions is answered with no; the second is
        // asked only if the first says yes.
        Assert.False(
            MapMgr.Instance.HasSpaceOnMapBySize(2, 2, 1, isShowErrorCode: false)
                && MapMgr.Instance.HasSpaceOnMapBySize(2, 2, 2, isShowErrorCode: false)
        );
        // On Cloudrow the island's land and bubbles count, too.
        Hand.GoTo(Map.Cloudrow);
        // The same border as on the island: three fit on the free tiles, and the fourth would need
        // a bubble when none is to be had.
        Assert.Equal(
            (true, false),
            (
                MapMgr.Instance.HasSpaceOnMap(ThingId.Coin, 3, isShowErrorCode: false),
                MapMgr.Instance.HasSpaceOnMap(ThingId.Coin, 4, isShowErrorCode: false)
            )
        );
        BubbleMgr.Instance.RemoveBubbleInfo("b0");
        Assert.True(MapMgr.Instance.HasSpaceOnMap(ThingId.Coin, 4, isShowErrorCode: false));
    }

    [Fact]
    public void What_leads_elsewhere_stands_on_the_island_and_answers()
    {
        EnterIsland();
        foreach (
            var type in (GameFunctionType[])
                [GameFunctionType.Stage, GameFunctionType.OperateMap, GameFunctionType.SocialTrade, GameFunctionType.Lantern]
        )
        {
            Assert.Equal(type, MapMgr.Instance.GetEntrance(type)!.GameFunctionType);
            GameEntry.CameraManager.SetCamera(MapMgr.Instance.GetEntrancePos(type).ToVector2());
            Hand.Wait(0.2f);
            // The camera stands at the entrance's foot, so the tap aims 6.5 units higher, at what
            // rises above it.
            Hand.TapAt(Camera.Main.WorldToScreen(MapMgr.Instance.GetEntrancePos(type).ToVector2() + new System.Numerics.Vector2(0, 6.5f)));
            Hand.WaitFor($"what {type} says", static () => Hand.Find("Toast") != null);
            // The tip has to be gone before the next round, or the old one would be taken for the
            // next entrance's answer.
            Hand.WaitFor("the end of the tip", static () => Hand.Find("Toast") == null);
        }
    }

    [Fact]
    public void Nights_come_and_go_with_the_weather()
    {
        EnterIslandAfter(static player => player.Data.Level = 12);
        Assert.Equal(SKColors.White, WorldRenderer.Filter.FilterColor);
        // Night comes first because the island was entered by day, as the white filter shows. An
        // hour's skip brings the change each time.
        foreach (bool isDay in (bool[])[false, true])
        {
            WallClock.Skip(TimeSpan.FromHours(1));
            // FadeFactor below 1 means that the change of light has begun. Without that, the wait
            // for 1 below could end on the value of the last change.
            Hand.WaitFor(
                isDay ? "the day" : "the night",
                () => WeatherMgr.Instance.CurrDRWeather!.DayNight == isDay && WorldRenderer.Filter.FadeFactor < 1
            );
            Hand.WaitFor("its light", static () => WorldRenderer.Filter.FadeFactor == 1);
            Assert.Equal(isDay, WorldRenderer.Filter.FilterColor == SKColors.White);
        }

        WallClock.Skip(TimeSpan.FromHours(-1));
        Hand.WaitFor("the night again, for the clock was set back", static () => !WeatherMgr.Instance.CurrDRWeather!.DayNight);
        // What is called in an hour comes with the next.
        var time = GameTimeMgr.Instance;
        // Sets each hour from 0 to 23 and keeps those after which it isn't night.
        int[] before =
        [
            .. Enumerable
                .Range(0, 24)
                .Where(hour =>
                {
                    time.CurrentTime = hour;
                    return !time.NextTimeIsNight();
                }),
        ];
        // Range takes a start and a count, so this is 5 to 16. At 4 the next hour is still night,
        // and at 16 the next one is the last of the day.
        Assert.Equal(Enumerable.Range(5, 12), before);
    }

    [Fact]
    public void A_far_background_goes_along_with_the_camera()
    {
        EnterIslandWith();
        // The number is the share of the camera's way that a background goes along. For a move of
        // (4, 2) that is nothing at 0, (2, 1) at 0.5 and the whole way at 1.
        var still = Add(0);
        var near = Add(0.5f);
        var far = Add(1);
        var from = (still.LocalPosition, near.LocalPosition, far.LocalPosition);
        GameEntry.CameraManager.SetCamera(GameEntry.CameraManager.Position2D + new Vector2(4, 2));
        Hand.Wait(0.5f);
        Assert.Equal(
            (from.Item1, from.Item2 + new Vector3(2, 1, 0), from.Item3 + new Vector3(4, 2, 0)),
            (still.LocalPosition, near.LocalPosition, far.LocalPosition)
        );

        static Node Add(float multiplier)
        {
            var node = Roots.World.Add(new Node("Background"));
            node.Attach(new ParallaxBackground(new Vector2(multiplier)));
            return node;
        }
    }

    [Fact]
    public void Testers_see_what_the_game_writes_and_no_adverts()
    {
        EnterIslandWith();
        Hand.Press(Key.F1);
        Hand.Wait(0.2f);
        // The window has to open for accounts that may test and stay shut for others, so it is
        // compared with the account's flag and not with true.
        Assert.Equal(AccountCtrl.Instance.IsOpenGM, Framework.Get<DebuggerComponent>().ActiveWindow);
        bool isPaid = false;
        GameEntry.AdMgr.m_AdAdapter = new EditorAdAdapter();
        // There is no wait before the check, so this adapter has to report the video as paid
        // before the call returns.
        GameEntry.AdMgr.ShowRewardedVideo("GlassAds", paid => isPaid = paid);
        Assert.True(isPaid);
        Assert.Empty(Errors);
    }
}
