/*
 * Tests the widgets that float above the island map: how they look, follow their place, change
 * with the zoom, take taps and go away. A test enters the island and shows a widget as an entity,
 * or lets a thing on the map ask for one. Where it needs the widget itself, it takes it from the
 * OnShow callback and first waits for that variable to be set. Zoom sets how near the camera is,
 * and MiddleOf gives the screen point that Hand taps.
 */
using System.Numerics;
using Vantry.Config;
using Vantry.Game;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>What floats over the things of the map.</summary>
public sealed class OverMapTest : PlayTest
{
    protected override bool HasSamples => true;

    [Fact]
    public void Every_widget_shows_whole_and_goes_without_a_trace()
    {
        EnterIsland();
        Hand.Wait(1);
        // It keeps a clock from when it is first asked for.
        _ = FlotageMgr.Instance;
        var album = new SnapshotFile("OverMap");
        foreach (var (name, show) in Gallery.MapScenes)
        {
            // What was there before the scene is noted in three ways, so that its own entities,
            // texts and motions can be told afterwards from those of the map.
            var before = GameEntry.Entity.All.ToHashSet();
            string[] known = InForms(name);
            int moving = Motions.Count;
            show();
            Hand.Wait(0.5f);
            // The scene is run near and then far, and the texts are read after the far end, so
            // they show the widgets as they are at size 46.
            Zoom(16);
            Hand.Wait(0.1f);
            Zoom(46);
            Hand.Wait(0.1f);
            var shown = GameEntry.Entity.All.Except(before).ToArray();
            album.Add(
                name,
                string.Join(
                    FormText.Gap,
                    shown
                        .OfType<EntityUI>()
                        .Select(static widget => FormText.Of(((WorldCanvas)widget.Node).Content, isWhole: false))
                        .Concat(FormText.FindAdded(known, InForms(name)))
                )
            );
            // As a change of map does it.
            Array.ForEach(shown, static entity => GameEntry.Entity.HideEntity(entity));
            // Pages of the fair come with it.
            GameEntry.UI.CloseUIForm(Vantry.Game.UIGroupId.Default, Vantry.Game.UIGroupId.Dialog);
            Hand.Wait(0.5f);
            // The frame around the map may come back meanwhile, and the map has a life of its own.
            Hand.WaitFor($"{name}: nothing of it moves", () => shown.Length == 0 || Motions.Count <= moving);
            Assert.True(Errors.Count == 0, $"{name}: {string.Join('\n', Errors)}");
        }

        album.AssertSame();

        // The frame around the map changes by itself, so only those look at it that are about it.
        static string[] InForms(string name) =>
            [
                .. GameEntry
                    .UI.UIGroups.SelectMany(static group => group.Node.Children)
                    .OfType<UINode>()
                    .Where(child => child.ActiveSelf && (name.StartsWith("hud") || child.Name != nameof(MergeMainForm)))
                    .SelectMany(static form => FormText.Of(form, isWhole: false).Split(FormText.Gap)),
            ];
    }

    [Fact]
    public void A_button_floats_with_its_owner_grows_as_the_map_goes_away_and_takes_taps()
    {
        EnterIsland();
        int taps = 0;
        UIInteractiveEntity? widget = null;
        var place = GameUtility.GetTileV3PosByCoord(-13, 12, needPrecise: true);
        int id = GameEntry.Entity.GenerateSerialId();
        var data = new UIInteractiveEntityData(id, place, new Vector2(0, 5), SortingLayers.ItemAndElf, 9)
        {
            IsShowClickToUseInteractiveUI = true,
            ClickToUse = () => taps++,
            OnShow = shown => widget = shown,
        };
        GameEntry.Entity.ShowEntity<UIInteractiveEntity>("EntityUI/UIInteractive", "ItemUI", 90, data);
        Hand.WaitFor("the button", () => widget != null);

        // The scale of 2 at size 46 makes up for part of the shrinking: on the screen the button
        // keeps 2 * 16 / 46, about 0.7 of its near size, instead of 0.35.
        Zoom(16);
        Hand.Wait(0.5f);
        Assert.Equal(1, widget!.Node.LocalScale.X, 3);
        AssertClose(place + new Vector3(0, 5, 0), widget.Node.Position);
        Zoom(46);
        Hand.Wait(0.5f);
        Assert.Equal(2, widget.Node.LocalScale.X, 3);
        // The place passed is that of the owner. The offset (0, 5) from the data is added again,
        // hence the 5 in Y below.
        widget.UpdatePos(place + new Vector3(3, 0, 0));
        AssertClose(place + new Vector3(3, 5, 0), widget.Node.Position);

        // Noted before the tap: if the tap went through the button to the map, the selected object
        // could change.
        var selected = GameEntry.GameEntityMoverManager.PreviousObject;
        Hand.TapAt(MiddleOf(widget));
        Hand.Wait(0.1f);
        Assert.Equal((1, selected), (taps, GameEntry.GameEntityMoverManager.PreviousObject));
        widget.SetTempHide();
        Hand.TapAt(MiddleOf(widget));
        Assert.Equal(1, taps);

        GameEntry.Entity.TryHideEntity(id);
        Assert.False(GameEntry.Entity.HasEntity(id));
        Assert.Empty(Errors);
    }

    /// <summary>
    /// x and y are the shares of the screen's width and height at which the thing is to stand: 0.12
    /// on a screen 1000 wide is 120 from the left.
    /// </summary>
    [Theory]
    [InlineData(0.12f, 0.7f)]
    [InlineData(0.88f, 0.7f)]
    [InlineData(0.15f, 0.43f)]
    [InlineData(0.86f, 0.5f)]
    public void What_is_said_and_offered_lies_beside_the_entrances(float x, float y)
    {
        EnterIslandAfter(static player =>
        {
            player.Data.Level = 30;
            // Copied to a list first, because removing changes the collection being walked.
            player.Island.Items.ToList().ForEach(player.Island.Remove);
            player.Island.Create(ThingId.RedKey, new CommonMap.COORD { X = -13, Y = 12 });
        });
        Hand.CloseForms();
        var thing = (MergeItemEntity)ItemAt(-13, 12)!.Entity!;
        var camera = GameEntry.CameraManager;
        // Moves the camera by the distance from the world point now seen at the wanted spot to the
        // thing. If the spot shows (10, 4) and the thing stands at (13, 5), the camera goes (3, 1)
        // further and the thing lies under the spot.
        camera.SetCamera(
            camera.Position2D
                + thing.Node.Position.ToVector2()
                - Camera.Main.ScreenToWorld(new Vector2(x * Screen.Width, y * Screen.Height))
        );
        thing.CheckClickInteractiveShowUI();
        AssertFree("ClickUsePart/Btn");
        thing.CheckGuideShowUI("Whoever has something to say says it where it can be read.", 0);
        AssertFree("GuideText/Text");

        // Expects exactly one active widget with this part, as Single throws for none or several.
        // Its corners must lie between the screen's sides with no form over them.
        void AssertFree(string part)
        {
            Hand.Wait(0.5f);
            var shown = GameEntry
                .Entity.All.OfType<EntityUI>()
                .Select(widget => ((WorldCanvas)widget.Node).Content.Find(part))
                .OfType<UINode>()
                .Single(static found => found.Active);
            // A new text can change the size of the part, so the layout is brought up to date
            // before the rectangle is read.
            LayoutBox.Refresh(shown);
            Hand.RunFrame();
            var place = EntityUI.GetScreenRect(shown);
            // One pixel comes off each side, so a form that merely touches the edge doesn't count
            // as covering it. The width is checked because the corners of an empty rectangle would
            // prove nothing.
            place.Inflate(-1, -1);
            Assert.True(place.Width > 50, $"{place}");
            foreach (
                var corner in (Vector2[])
                    [new(place.Left, place.Top), new(place.Left, place.Bottom), new(place.Right, place.Top), new(place.Right, place.Bottom)]
            )
            {
                Assert.InRange(corner.X, 0, Screen.Width);
                // Pick doesn't report the floating widget itself, so whatever it finds here lies
                // in front. Asking for the name puts it into the failure message.
                Assert.Null(Framework.Get<Pointers>().Pick(corner)?.Name);
            }
        }
    }

    [Fact]
    public void A_second_tap_on_a_button_that_has_gone_doesnt_reach_what_was_behind_it()
    {
        EnterIslandWith((ThingId.RedKey, -13, 12));
        Hand.CloseForms();
        ((MergeItemEntity)ItemAt(-13, 12)!.Entity!).CheckClickInteractiveShowUI();
        Hand.Wait(0.5f);
        var button = GameEntry
            .Entity.All.OfType<UIInteractiveEntity>()
            .Select(static widget => ((WorldCanvas)widget.Node).Content.Find("ClickUsePart/Btn"))
            .OfType<UINode>()
            .Single();
        var seen = EntityUI.GetScreenRect(button);
        var place = new Vector2(seen.MidX, seen.MidY);
        // Nothing but the button is at this point yet. Once it is tapped and gone, Pick does find
        // something there, which catches a quick second tap before it gets to the map. After a
        // wait the point is free again.
        Assert.Null(Framework.Get<Pointers>().Pick(place));
        Hand.TapAt(place);
        Assert.False(button.Active);
        Assert.NotNull(Framework.Get<Pointers>().Pick(place));
        Hand.Wait(1);
        Assert.Null(Framework.Get<Pointers>().Pick(place));
    }

    [Fact]
    public void What_floats_tells_how_things_are_now()
    {
        EnterIsland();
        var place = GameUtility.GetTileV3PosByCoord(-13, 12, needPrecise: true);
        var mark = GameEntry.RedDot.GetOrAddNode("Test");
        UIBuildRedDotEntity? dot = null;
        UIFoundationTextEntity? name = null;
        UINumberEntity? number = null;
        int Id() => GameEntry.Entity.GenerateSerialId();
        GameEntry.Entity.ShowEntity<UIBuildRedDotEntity>(
            "EntityUI/UIBuildRedDot",
            "ItemUI",
            90,
            new UIBuildRedDotEntityData(Id(), place, default, SortingLayers.ItemAndElf, 1)
            {
                RedDotNode = mark,
                Text = "Open",
                OnShow = shown => dot = shown,
            }
        );
        GameEntry.Entity.ShowEntity<UIFoundationTextEntity>(
            "EntityUI/UIFoundationText",
            "ItemUI",
            90,
            new UIFoundationTextEntityData(Id(), place, default, SortingLayers.ItemAndElf, 1)
            {
                Text = "Bakery",
                Room = new Vector2(20, 5),
                OnShow = shown => name = shown,
            }
        );
        GameEntry.Entity.ShowEntity<UINumberEntity>(
            "EntityUI/UINumber_Merge",
            "ItemUI",
            90,
            new UINumberEntityData(Id(), place, default, SortingLayers.ItemAndElf, 1)
            {
                Number = 12345,
                IsDelayHide = true,
                OnShow = shown => number = shown,
            }
        );
        Hand.WaitFor("all of them", () => dot != null && name != null && number != null);
        // The dot follows the value of its node without a frame in between: hidden before the
        // change, shown right after it.
        Assert.False(Below(dot!, "RedDot").ActiveSelf);
        mark.ChangeValue(1);
        Assert.True(Below(dot!, "RedDot").ActiveSelf);
        Assert.Equal("12K", ((Text)Below(number!, "BG/TxtNumber")).Value);
        // Whole from near, half gone in between, and nothing from far away.
        foreach (var (size, alpha) in ((float, float)[])[(16, 1), (30, 0.87f), (46, 0)])
        {
            // The tolerance is 0.1, so at size 30 anything from 0.77 to 0.97 passes: the name is
            // still mostly opaque there.
            Zoom(size);
            Hand.Wait(0.1f);
            Assert.Equal(alpha, Below(name!, "CanvasGroup").Alpha, 0.1f);
        }

        // The loop above has already waited 3 * 0.1. So the number must still be there after 3.3
        // and gone after 4.0: with IsDelayHide it hides itself in between.
        Hand.Wait(3);
        Assert.True(number!.Available);
        Hand.Wait(0.7f);
        Assert.False(number.Available);

        static UINode Below(EntityUI widget, string path) => (UINode)((WorldCanvas)widget.Node).Content.Find(path)!;
    }

    [Fact]
    public void A_drag_that_begins_on_a_button_moves_the_thing_under_it()
    {
        const int pine = 210703;
        EnterIslandWith((pine, -13, 12));
        int taps = 0;
        UIInteractiveEntity? widget = null;
        var place = GameUtility.GetTileV3PosByCoord(-13, 12, needPrecise: true);
        // Its upper half is before the next tile.
        var top = place + new Vector3(0, 2.6f, 0);
        var data = new UIInteractiveEntityData(GameEntry.Entity.GenerateSerialId(), place, Vector2.Zero, SortingLayers.ItemAndElf, 9)
        {
            IsShowClickToUseInteractiveUI = true,
            ClickToUse = () => taps++,
            OnShow = shown => widget = shown,
        };
        GameEntry.Entity.ShowEntity<UIInteractiveEntity>("EntityUI/UIInteractive", "ItemUI", 90, data);
        Hand.WaitFor("the button", () => widget != null);
        Hand.Wait(0.5f);
        // The widget is placed by its origin, not by the middle of its button, so the distance
        // still missing is added to the place. With the middle 1 above the place and top 2.6 above
        // it, the widget goes up by 1.6.
        var middle = Camera.Main.ScreenToWorld(MiddleOf(widget!)).ToVector3();
        widget!.UpdatePos(place + (top - middle) with { Z = 0 });

        var finger = Camera.Main.WorldToScreen(top.ToVector2());
        // Proves that the finger point really lies on the button. Otherwise the drag could begin
        // beside it and pass for the wrong reason.
        TapMap(finger);
        Assert.Equal(1, taps);
        Hand.Drag(finger, ScreenPointOf(-13, 10));
        WaitForAnswers();
        Assert.Equal((1, pine), (taps, ItemAt(-13, 10)?.Info.DefId));
        AssertServerAgrees();
        Assert.Empty(Errors);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_magnet_gathers_all_of_a_kind_around_one_and_pushes_aside_what_is_in_the_way(bool isFree)
    {
        const int shell = 210101;
        const int log = 200401;
        const int free = 360006;
        const int stone = 350201;
        EnterIslandAfter(player =>
        {
            player.Data.Level = 15;
            // The home of the elves stays.
            foreach (var item in player.Island.Items.Where(static item => !World.ItemDefOf(item.ConfigId).IsElfHouse).ToArray())
            {
                player.Island.Remove(item);
            }

            // Six of a kind: the one at (-13, 12) is the middle of the gathering, and the one at
            // (-15, 11) is locked.
            foreach (var (x, y) in ((int, int)[])[(-13, 12), (-16, 14), (-10, 11), (-13, 11), (-15, 11), (-14, 14)])
            {
                player.Island.Create(shell, new CommonMap.COORD { X = x, Y = y }).Lock = x == -15;
            }

            player.Island.Create(log, new CommonMap.COORD { X = -13, Y = 13 });
            // It makes way for nobody.
            player.Island.Create(stone, new CommonMap.COORD { X = -12, Y = 12 });
            // Two ways to pay: a right with three free uses, or a single magnet. Afterwards two
            // uses or no magnet must be left.
            if (isFree)
            {
                Vantry.Server.Rights.Grant(player, [free]);
            }
            else
            {
                player.Give((int)Vantry.Config.CurrencyType.Magnet, 1, new CommonMap.RESOURCE());
            }
        });
        Hand.Wait(1);
        var prompt = Prompt();
        Assert.Equal(
            isFree ? Texts.Get("Common/FreeCount", 3) : "1",
            ((TextButton)((WorldCanvas)prompt.Node).Content.Find("ConfirmClick/Btn")!).Label
        );
        // All six that were placed are counted, the locked one and the middle included.
        Assert.Equal("x6", ((Text)((WorldCanvas)prompt.Node).Content.Find("ConfirmClick/ItemCount")!).Value);
        // One of them is gone before the player decides.
        ItemMgr.SellItem(ItemAt(-14, 14)!);
        WaitForAnswers();
        Hand.TapAt(MiddleOf(prompt));
        Hand.Wait(1);

        (int X, int Y)[] together = [(-13, 12), (-13, 11), (-13, 13), (-14, 12)];
        // Five are left after the sale and one of them is locked, so four come together. The stone
        // holds (-12, 12), which leaves the other three tiles beside the middle, and the log has
        // to give up (-13, 13) for that.
        Assert.All(together, static at => Assert.Equal(shell, ItemAt(at.X, at.Y)?.Info.DefId));
        // What is locked stays.
        Assert.True(ItemAt(-15, 11)?.Info.IsLock);
        var player = UserDataManager.Instance;
        Assert.Equal(
            (0, isFree ? 2 : 0),
            (
                player.GetCurrencyOrProps((int)Vantry.Config.CurrencyType.Magnet),
                player.GetEffectiveRightsValue((Vantry.Config.RightsType.MagnetFreeTimePerDay, 0))
            )
        );
        AssertServerAgrees();
        Assert.Empty(Errors);

        UIUsePropInteractiveEntity Prompt()
        {
            UIUsePropInteractiveEntity? shown = null;
            var item = ItemAt(-13, 12)!.Entity!.AsMergeItem!;
            int id = GameEntry.Entity.GenerateSerialId();
            // The callback does no more than hide the prompt, so the gathering comes from the
            // widget, which knows the thing through ClickToUseItemEntity.
            var data = new UIUsePropInteractiveEntityData(id, item.Node.LocalPosition, Vector2.Zero, SortingLayers.ItemAndElf, 20)
            {
                ClickToUseItemEntity = item,
                OnShow = prompt => shown = prompt,
                ClickToUse = _ => GameEntry.Entity.TryHideEntity(id),
            };
            GameEntry.Entity.ShowEntity<UIUsePropInteractiveEntity>("EntityUI/UsePropUIInteractive", "ItemUI", 90, data);
            Hand.WaitFor("the prompt", () => shown != null);
            Hand.Wait(1);
            return shown!;
        }
    }

    private static void Zoom(float size) => GameEntry.CameraManager.UpdateMainCameraOrthographicSize(size);

    /// <summary>
    /// Takes the first button found in the widget, or the widget's own place if there is none. From
    /// the pivot to the middle it is (0.5 - pivot) * size: (50, 20) for pivot (0, 0) and size (100,
    /// 40), zero for pivot (0.5, 0.5).
    /// </summary>
    private static Vector2 MiddleOf(EntityUI widget)
    {
        List<Button> buttons = [];
        widget.Node.GetAllInChildren(buttons);
        return buttons.Count == 0
            ? Camera.Main.WorldToScreen(widget.Node.Position.ToVector2())
            : Camera.Main.WorldToScreen(buttons[0].ToWorld((new Vector2(0.5f) - buttons[0].Pivot) * buttons[0].Size));
    }

    private static void AssertClose(Vector3 expected, Vector3 actual) =>
        Assert.True((expected - actual).Length() < 0.001f, $"{expected}, not {actual}");
}
